#include "game/foundation/music.h"

#include "engine/core/type.h"
#include "engine/core/unbuilt.h"

RECORD(LimitedTimeEvent::Date, date_month, date_day)
RECORD(LimitedTimeEvent, startDate, finishDate)
RECORD(LimitedTimeEventSound, audioClips)
COMPONENT(MusicController, musicList_MENU, musicList_DUNGEON, musicList_DUNGEON_CATACOMBS,
          musicList_DUNGEON_PRISON, musicList_DUNGEON_CRYPT, musicList_DUNGEON_HILL,
          musicList_DUNGEON_GARDEN, musicList_DUNGEON_BORDERLANDS, musicList_DUNGEON_GROTTO,
          musicList_DUNGEON_AMBUSH, musicList_BOSS, musicList_BOSS_CATACOMBS, musicList_BOSS_PRISON,
          musicList_BOSS_GARDEN, musicList_MINIBOSS, musicList_SubLoc_UNDEADTOMB,
          musicList_SubLoc_BEAST_LAIR, musicList_CAMP, musicList_EVENTS_OnDie,
          musicList_EVENTS_OnReturnToTheFortress, musicList_EVENTS_tutorial,
          musicList_LIMITED_EVENT_HALLOWEEN_mainMenu, musicList_LIMITED_EVENT_HALLOWEEN_dungeons,
          enableMute)
COMPONENT(CustomAmbienceOnScene, musicList, activateOnStart)

engine::Ref<MusicController> MusicController::Instance;
float MusicController::musicBlockedUntil = 0;
engine::Ref<CustomAmbienceOnScene> CustomAmbienceOnScene::Instance;

bool LimitedTimeEvent::IsNow() const { return UNBUILT(false); }
void MusicController::Init() { UNBUILT(); }
bool MusicController::IsMusicEnabled() const { return UNBUILT(false); }
void MusicController::ChangeVolumeMusic(float) { UNBUILT(); }
bool MusicController::IsMusicBlocked() { return UNBUILT(false); }
void MusicController::BlockMusicFor(float) { UNBUILT(); }
void MusicController::ChangeState(MUSIC_STATE) { UNBUILT(); }
void MusicController::ChangeStateEvent(engine::Ref<engine::Sound>) { UNBUILT(); }
void MusicController::NextSampleEvent(engine::Ref<engine::Sound>) { UNBUILT(); }
void MusicController::ChangeSampleFuction(const std::vector<engine::Ref<engine::Sound>>&) {
  UNBUILT();
}
void MusicController::NextSample() { UNBUILT(); }
void MusicController::NextClip() { UNBUILT(); }
void MusicController::Stop() { UNBUILT(); }
void MusicController::Continue() { UNBUILT(); }
MusicController::MusicController() = default;
MusicController::~MusicController() = default;
void MusicController::created() { UNBUILT(); }
void MusicController::physicsStep() { UNBUILT(); }
void CustomAmbienceOnScene::Activate() { UNBUILT(); }
void CustomAmbienceOnScene::created() { UNBUILT(); }
void CustomAmbienceOnScene::started() { UNBUILT(); }
