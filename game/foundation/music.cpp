/*
 * Chooses music by game state, place and season, and controls how it starts and stops.
 * ChangeState() leads to NextSample(), which selects a list; ChangeSampleFuction() picks a track
 * from it and starts waitAndFadeIn(), which hands over to rise(). frame() waits for the time
 * nextClip and then asks for another track. curClip is the index of the current track, and -1
 * keeps frame() idle. While musicBlockedUntil lies in the future, no new track is chosen. Times
 * are unscaled, and the routines stop one another so that they do not compete for the volume.
 */
#include "game/foundation/music.h"

#include "engine/audio/sound.h"
#include "engine/core/date.h"
#include "engine/core/random.h"
#include "engine/core/time.h"
#include "engine/core/types/type.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/control.h"
#include "game/dungeon/run/game_manager.h"
#include "game/flow/places.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/keys/settings.h"
#include "game/foundation/prefs.h"
#include "game/ui/settings/settings_manager.h"

using engine::Ref;
using engine::Sound;
using Tracks = std::vector<Ref<Sound>>;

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
// A point in unscaled time, not a duration; 0 means that nothing is blocked.
float MusicController::musicBlockedUntil = 0;
engine::Ref<CustomAmbienceOnScene> CustomAmbienceOnScene::Instance;

// --- Seasons ---

bool LimitedTimeEvent::IsNow() const {
  const engine::Date today = engine::Date::local();
  const std::pair now(today.month(), today.day());
  const std::pair from(startDate.date_month, startDate.date_day);
  const std::pair to(finishDate.date_month, finishDate.date_day);
  // A season from 12/20 to 1/10 has a start month greater than its end month, so a day matches if
  // it is after the start or before the end: 12/31 and 1/5 do, 6/1 does not. Pairs compare the
  // month first, and both limits are included.
  const bool overNewYear = startDate.date_month > finishDate.date_month;
  return overNewYear ? now >= from || now <= to : now >= from && now <= to;
}

// --- Service ---

namespace {

float unscaledNow() { return static_cast<float>(engine::time::unscaledNow()); }

float storedVolume() { return FileBasedPrefs::GetFloat(keys::music, 0.75f); }

void addIfInSeason(Tracks& list, const LimitedTimeEventSound& season) {
  if (season.IsNow()) list.insert(list.end(), season.audioClips.begin(), season.audioClips.end());
}

}  // namespace

MusicController::MusicController() = default;
MusicController::~MusicController() = default;

void MusicController::created() {
  Instance = this;
  AS = get<engine::SoundSource>();
  if (AS) AS->volume = 0;
  musicVolume = FileBasedPrefs::GetInt(keys::set_enblMusic, 1) == 1 ? storedVolume() : 0;
  // Extends the list itself, so the season for dungeons is decided once, when the controller is
  // created. menuTracks() checks its season at each call.
  addIfInSeason(musicList_DUNGEON, musicList_LIMITED_EVENT_HALLOWEEN_dungeons);
}

void MusicController::Init() { musicVolume = IsMusicEnabled() ? storedVolume() : 0; }

bool MusicController::IsMusicEnabled() const {
  const auto settings = SettingsManager::Instance;
  // The switch in the settings takes precedence over the stored value.
  if (settings && settings->_sound_toggleMusic) return settings->_sound_toggleMusic->value();
  return FileBasedPrefs::GetInt(keys::set_enblMusic, 1) == 1;
}

// Also runs while the game is paused.
void MusicController::frame() {
  // With curClip at -1, silence or a single event track lasts until something else asks for music.
  if (curClip == -1 || IsMusicBlocked() || !IsMusicEnabled()) return;
  if (unscaledNow() > nextClip) {
    stopRoutines();
    NextSample();
  } else if (enableMute && nextClip - unscaledNow() < 1.2f && !musicEnd) {
    // Happens once per track, shortly before nextClip; musicEnd prevents a new routine in each
    // further frame. For a track of 60 seconds, nextClip is 65 seconds after its start, so this
    // comes after about 63.8.
    endTrack();
    musicEnd = true;
  }
}

void MusicController::stopRoutines() {
  // Also drops the call that apply() has scheduled. delayedChange is not stopped here, because it
  // must survive fallSilent() to apply its state after a block.
  cancel("NextSample");
  for (const auto& routine : {smoothing, pause, fadeIn, endOfTrack}) stop(routine);
}

void MusicController::fallSilent() {
  curClip = -1;
  stopRoutines();
  if (!AS) return;
  AS->stop();
  // Without a clip, ChangeVolumeMusic() cannot bring the old track back.
  AS->clip = {};
}

// --- Other sounds ask for silence ---

// Another game may follow in the same program, and its time starts from 0.
void MusicController::quitting() { musicBlockedUntil = 0; }

bool MusicController::IsMusicBlocked() { return unscaledNow() < musicBlockedUntil; }

void MusicController::BlockMusicFor(float seconds) {
  if (seconds <= 0) return;
  // A shorter request never ends a longer block: if it lasts until 20, asking for 3 seconds at
  // time 10 changes nothing.
  musicBlockedUntil = std::max(musicBlockedUntil, unscaledNow() + seconds);
  if (Instance) Instance->fallSilent();
}

// --- What the game is doing ---

void MusicController::ChangeState(MUSIC_STATE state) {
  if (!IsMusicEnabled()) {  // when music is enabled again, it will fit this state
    // The old index belongs to another state's list, so frame() must not continue from it.
    if (state != MusicState) curClip = -1;
    MusicState = state;
    return;
  }
  if (!IsMusicBlocked()) return apply(state);
  // The state is noted at once but applied after the block. Since fallSilent() sets curClip to -1,
  // apply() then takes its direct path although the state is no longer new. Stopping the previous
  // routine lets only the latest request count.
  MusicState = state;
  fallSilent();
  stop(delayedChange);
  delayedChange = start(applyLater(state));
}

void MusicController::apply(MUSIC_STATE state) {
  // The same state again while a track is playing means a change of track after one second. Until
  // then, curClip at -1 keeps frame() from choosing one itself.
  if (state == MusicState && curClip != -1 && enableMute) {
    curClip = -1;
    endTrack();
    later("NextSample", 1, [this] { NextSample(); });
    return;
  }
  // An index from the old list must not exclude a track of the new one.
  if (state != MusicState) curClip = -1;
  MusicState = state;
  NextSample();
}

engine::Routine MusicController::applyLater(MUSIC_STATE state) {
  while (IsMusicBlocked()) co_await engine::nextFrame();
  musicBlockedUntil = 0;
  if (IsMusicEnabled()) apply(state);
}

// Plays a single track. No other follows until the state changes.
void MusicController::ChangeStateEvent(Ref<Sound> clip) {
  if (!IsMusicEnabled()) return;
  // Keeps frame() from continuing with a normal track when this one is over.
  curClip = -1;
  endTrack();
  NextSampleEvent(clip);
}

void MusicController::NextSampleEvent(Ref<Sound> clip) {
  if (!clip || !AS || !IsMusicEnabled()) return;
  nextClip = unscaledNow() + clip->length() + 5;
  AS->clip = clip;
  AS->volume = musicVolume;
  AS->play();
}

// --- Which track ---

namespace {

struct PlaceMusic {
  // Pointers to members name a list without needing a controller. A place that sets only one of
  // them uses the general list for the other.
  Tracks MusicController::*calm = &MusicController::musicList_DUNGEON;
  Tracks MusicController::*boss = &MusicController::musicList_BOSS;
};

std::optional<PlaceMusic> musicHere() {
  using M = MusicController;
  if (!GameManager::Instance) return {};
  const Locations here = GameManager::Instance->location;
  if (const WorldPlace* place = WorldPlace::find(here)) return PlaceMusic{.calm = place->music};
  // The hall of a boss is not a world place itself, so it is looked up through the place that it
  // belongs to.
  if (const WorldPlace* crossed = WorldPlace::ofHall(here))
    return PlaceMusic{.boss = crossed->boss->music};
  switch (here) {
    case Locations::miniBossArena:
      return PlaceMusic{.boss = &M::musicList_MINIBOSS};
    case Locations::subloc_undeadTomb:
      return PlaceMusic{.calm = &M::musicList_SubLoc_UNDEADTOMB};
    case Locations::subloc_beastLair:
      return PlaceMusic{.calm = &M::musicList_SubLoc_BEAST_LAIR};
    case Locations::subLocMini_ratLair:
      return PlaceMusic{.calm = &M::musicList_DUNGEON_CATACOMBS};
    default:
      return {};
  }
}

// The last tracks in the menu require progress. Those of a season are for everybody.
Tracks menuTracks(const MusicController& music) {
  const auto reached = [](const char* place) { return FileBasedPrefs::GetInt(place, 0) != 0; };
  // Number of tracks held back at the end of the list. Of 5 tracks, 3 are available at first, 4
  // with the prison, and all 5 with the ruins or waterDung.
  const std::size_t later = reached(keys::ruins) || reached(keys::waterDung) ? 0
                            : reached(keys::prison)                          ? 1
                                                                             : 2;
  Tracks tracks = music.musicList_MENU;
  // The limit keeps the subtraction from going below zero for a short list. Tracks of the season
  // are added afterwards so that the cut does not affect them.
  tracks.resize(tracks.size() - std::min(later, tracks.size()));
  addIfInSeason(tracks, music.musicList_LIMITED_EVENT_HALLOWEEN_mainMenu);
  return tracks;
}

}  // namespace

void MusicController::NextSample() {
  // A scene with tracks of its own overrides every state.
  if (CustomAmbienceOnScene::Instance)
    return ChangeSampleFuction(CustomAmbienceOnScene::Instance->musicList);
  const auto here = musicHere();
  // Three times out of four the place's own list is used, otherwise the general one, for variety
  // in dungeons and boss fights.
  const bool ofPlace = here && engine::cosmeticRandom().percentChance(75);
  switch (MusicState) {
    case MUSIC_STATE::MAIN_MENU:
      return ChangeSampleFuction(menuTracks(*this));
    case MUSIC_STATE::DUNGEON:
      return ChangeSampleFuction(ofPlace ? this->*here->calm : musicList_DUNGEON);
    case MUSIC_STATE::AMBUSH:
      return ChangeSampleFuction(musicList_DUNGEON_AMBUSH);
    case MUSIC_STATE::BOSS:
      return ChangeSampleFuction(ofPlace ? this->*here->boss : musicList_BOSS);
    case MUSIC_STATE::CAMP:
      return ChangeSampleFuction(musicList_CAMP);
    case MUSIC_STATE::SUBLOC:
      // Relies on the order of Locations: the values from subloc_undeadTomb onwards count as side
      // areas. Elsewhere the current track is left alone.
      if (here && GameManager::Instance->location >= Locations::subloc_undeadTomb)
        ChangeSampleFuction(this->*here->calm);
      return;
    case MUSIC_STATE::EVENTS:
      // These tracks are passed to ChangeStateEvent() directly, so there is no list to choose
      // from.
      return;
  }
}

void MusicController::NextClip() {
  if (!IsMusicEnabled() || IsMusicBlocked()) return;
  // Pending fades and delayed calls belong to the old track and would interfere with the new one.
  stopRoutines();
  NextSample();
}

// Never plays the same track twice in a row if there are others.
void MusicController::ChangeSampleFuction(const Tracks& list) {
  if (list.empty() || !AS || IsMusicBlocked() || !IsMusicEnabled()) return;
  const auto count = static_cast<int>(list.size());
  int next = 0;
  // Draws again until the index differs from curClip. A single track would make this endless,
  // hence the check of the count; with curClip at -1 any index is accepted.
  if (count > 1) do
      next = engine::cosmeticRandom().range(0, count);
    while (next == curClip);
  curClip = next;
  // An empty entry leaves the previous clip in the source, and nextClip is then based on that
  // clip's length.
  if (const auto& track = list[static_cast<std::size_t>(next)]) {
    AS->clip = track;
    AS->play();
  }
  stop(pause);
  pause = start(waitAndFadeIn());
  nextClip = unscaledNow() + (AS->clip ? AS->clip->length() : 0) + 5;
  musicEnd = false;
}

// --- How tracks begin and end ---

engine::Routine MusicController::waitAndFadeIn() {
  // Without enableMute there are no fades, and the track already started by ChangeSampleFuction()
  // simply gets its volume.
  if (!enableMute) {
    AS->volume = musicVolume;
    co_return;
  }
  // Silences the track that was just started; rise() plays it again after the short pause.
  AS->stop();
  AS->volume = 0;
  stop(fadeIn);
  stop(endOfTrack);
  co_await engine::realSeconds(0.3);
  if (IsMusicEnabled()) fadeIn = start(rise());
}

engine::Routine MusicController::rise() {
  // Reads the setting again, as it may have changed during the wait.
  musicVolume = IsMusicEnabled() ? storedVolume() : 0;
  stop(endOfTrack);
  stop(pause);
  if (musicVolume <= 0) {
    AS->volume = 0;
    AS->stop();
    co_return;
  }
  AS->play();
  if (!enableMute) co_return;
  while (AS->volume < musicVolume) {
    if (!IsMusicEnabled()) {
      AS->volume = 0;
      AS->stop();
      co_return;
    }
    // Rises by 1 in 1.5 seconds, so a volume of 0.75 is reached after 1.125 seconds. The limit
    // makes the loop end exactly at musicVolume.
    AS->volume = std::min(AS->volume + engine::time::unscaledDelta() / 1.5f, musicVolume);
    co_await engine::nextFrame();
  }
}

void MusicController::SmoothVolume() {
  stop(smoothing);
  if (AS) smoothing = start(restart());
}

engine::Routine MusicController::restart() {
  if (enableMute) AS->volume = 0;
  for (const auto& routine : {fadeIn, endOfTrack, pause}) stop(routine);
  AS->stop();
  if (enableMute) co_await engine::seconds(1);
  if (!IsMusicEnabled()) co_return;
  // Needed for the choice of the clip. Playing it is left to rise(), which also stops the
  // waitAndFadeIn() started by this call.
  NextSample();
  AS->stop();
  fadeIn = start(rise());
}

void MusicController::endTrack() {
  stop(endOfTrack);
  endOfTrack = start(fadeOut());
}

// Tracks end by themselves. Only music that was disabled fades out.
engine::Routine MusicController::fadeOut() {
  stop(fadeIn);
  stop(pause);
  // While music is enabled the loop is skipped, and the routine's only effect is to stop a
  // fade-in. Otherwise the volume falls by 2 per second, from 1 to 0 in half a second.
  while (enableMute && !IsMusicEnabled() && AS && AS->volume > 0) {
    AS->volume = std::max(AS->volume - 2 * engine::time::unscaledDelta(), 0.f);
    co_await engine::nextFrame();
  }
}

// --- Volume and pauses ---

void MusicController::ChangeVolumeMusic(float value) {
  if (!AS) return;
  const bool wasSilent = musicVolume <= 0;
  musicVolume = AS->volume = value;
  if (value <= 0 || !IsMusicEnabled()) {
    // Comes first so that no running fade raises the volume again.
    stopRoutines();
    AS->stop();
    musicVolume = AS->volume = 0;
  } else if (wasSilent && AS->clip && curClip != -1 && !AS->isPlaying()) {
    stop(fadeIn);
    // rise() takes its goal from the stored setting and not from value, so the new volume must be
    // stored before this call for the two to agree.
    fadeIn = start(rise());
  }
}

void MusicController::Stop() {
  if (AS) AS->pause();
}

void MusicController::Continue() {
  // Music that was disabled in the meantime stays paused.
  if (AS && IsMusicEnabled()) AS->resume();
}

// --- Places with tracks of their own ---

void CustomAmbienceOnScene::created() { Instance = this; }

void CustomAmbienceOnScene::started() {
  // Without this, the list still takes effect at the next NextSample(), because created() has
  // already set Instance.
  if (activateOnStart) Activate();
}

void CustomAmbienceOnScene::Activate() {
  if (MusicController::Instance) MusicController::Instance->ChangeSampleFuction(musicList);
}
