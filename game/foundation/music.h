#pragma once

#include <vector>

#include "engine/core/component.h"

// A season: the same days every year, both included. It may run over the new year.
struct LimitedTimeEvent {
  struct Date {
    int date_month = 0;  // 1 to 12
    int date_day = 0;
  };

  Date startDate;
  Date finishDate;

  bool IsNow() const;
};

struct LimitedTimeEventSound : LimitedTimeEvent {
  std::vector<engine::Ref<engine::Sound>> audioClips;
};

// Plays one track after the other from the list that fits the state of the game.
class MusicController : public engine::Component {
 public:
  NESTED_ENUM(MUSIC_STATE, MAIN_MENU = 0, DUNGEON = 1, AMBUSH = 2, BOSS = 3, CAMP = 4, EVENTS = 5,
              SUBLOC = 6)

  static constexpr int createdOrder = 1;

  static engine::Ref<MusicController> Instance;
  static float musicBlockedUntil;  // unscaled time

  // Tracks
  std::vector<engine::Ref<engine::Sound>> musicList_MENU;
  std::vector<engine::Ref<engine::Sound>> musicList_DUNGEON;
  std::vector<engine::Ref<engine::Sound>> musicList_DUNGEON_CATACOMBS;
  std::vector<engine::Ref<engine::Sound>> musicList_DUNGEON_PRISON;
  std::vector<engine::Ref<engine::Sound>> musicList_DUNGEON_CRYPT;
  std::vector<engine::Ref<engine::Sound>> musicList_DUNGEON_HILL;
  std::vector<engine::Ref<engine::Sound>> musicList_DUNGEON_GARDEN;
  std::vector<engine::Ref<engine::Sound>> musicList_DUNGEON_BORDERLANDS;
  std::vector<engine::Ref<engine::Sound>> musicList_DUNGEON_GROTTO;
  std::vector<engine::Ref<engine::Sound>> musicList_DUNGEON_AMBUSH;
  std::vector<engine::Ref<engine::Sound>> musicList_BOSS;
  std::vector<engine::Ref<engine::Sound>> musicList_BOSS_CATACOMBS;
  std::vector<engine::Ref<engine::Sound>> musicList_BOSS_PRISON;
  std::vector<engine::Ref<engine::Sound>> musicList_BOSS_GARDEN;
  std::vector<engine::Ref<engine::Sound>> musicList_MINIBOSS;
  std::vector<engine::Ref<engine::Sound>> musicList_SubLoc_UNDEADTOMB;
  std::vector<engine::Ref<engine::Sound>> musicList_SubLoc_BEAST_LAIR;
  std::vector<engine::Ref<engine::Sound>> musicList_CAMP;
  engine::Ref<engine::Sound> musicList_EVENTS_OnDie;                  // not read
  engine::Ref<engine::Sound> musicList_EVENTS_OnReturnToTheFortress;  // not read
  engine::Ref<engine::Sound> musicList_EVENTS_tutorial;
  LimitedTimeEventSound musicList_LIMITED_EVENT_HALLOWEEN_mainMenu;
  LimitedTimeEventSound musicList_LIMITED_EVENT_HALLOWEEN_dungeons;

  // State
  MUSIC_STATE MusicState = MUSIC_STATE::MAIN_MENU;
  bool enableMute = true;  // tracks fade in and out
  engine::Ref<engine::SoundSource> AS;
  float nextClip = 3;     // unscaled time
  int curClip = -1;       // place in its list; -1: no track that the state has chosen
  float musicVolume = 0;  // what a track fades in to
  bool musicEnd = false;  // the current track fades out

  // Volume and switches
  void Init();
  bool IsMusicEnabled() const;
  void ChangeVolumeMusic(float value);
  static bool IsMusicBlocked();
  static void BlockMusicFor(float seconds);  // real time; never shortens a running block

  // What plays
  void ChangeState(MUSIC_STATE state);
  void ChangeStateEvent(engine::Ref<engine::Sound> clip);
  void NextSampleEvent(engine::Ref<engine::Sound> clip);
  void ChangeSampleFuction(const std::vector<engine::Ref<engine::Sound>>& list);
  void NextSample();
  void NextClip();
  void SmoothVolume();  // a second of silence, then the next track fades in
  void Stop();
  void Continue();

  MusicController();
  ~MusicController() override;
  void created() override;
  void frame() override;
  void quitting() override;

 private:
  void apply(MUSIC_STATE state);
  engine::Routine applyLater(MUSIC_STATE state);  // when no sound asks for silence any more
  void stopRoutines();
  void fallSilent();
  void endTrack();
  engine::Routine waitAndFadeIn();
  engine::Routine rise();
  engine::Routine restart();
  engine::Routine fadeOut();
  engine::RoutineHandle smoothing, pause, fadeIn, endOfTrack, delayedChange;
};

// Replaces what the state would choose.
class CustomAmbienceOnScene : public engine::Component {
 public:
  static engine::Ref<CustomAmbienceOnScene> Instance;

  std::vector<engine::Ref<engine::Sound>> musicList;
  bool activateOnStart = true;

  void Activate();

  void created() override;
  void started() override;
};
