#pragma once

#include <vector>

#include "engine/core/component.h"

// A period that returns every year, including both days. It may extend into the next year.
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

// Plays tracks one after the other, from the list for the current state of the game.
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
  int curClip = -1;       // index in the current list; -1: not from a list
  float musicVolume = 0;  // volume of tracks that have faded in
  bool musicEnd = false;  // the current track fades out

  // Volume and switches
  void Init();
  bool IsMusicEnabled() const;
  void ChangeVolumeMusic(float value);
  static bool IsMusicBlocked();
  static void BlockMusicFor(float seconds);  // real time; never shortens an earlier block

  // What plays
  void ChangeState(MUSIC_STATE state);
  void ChangeStateEvent(engine::Ref<engine::Sound> clip);
  void NextSampleEvent(engine::Ref<engine::Sound> clip);
  void ChangeSampleFuction(const std::vector<engine::Ref<engine::Sound>>& list);
  void NextSample();
  void NextClip();
  void SmoothVolume();  // a second of silence, then a fade-in
  void Stop();
  void Continue();

  MusicController();
  ~MusicController() override;
  void created() override;
  void frame() override;
  void quitting() override;

 private:
  void apply(MUSIC_STATE state);
  engine::Routine applyLater(MUSIC_STATE state);  // once no other sound blocks the music
  void stopRoutines();
  void fallSilent();
  void endTrack();
  engine::Routine waitAndFadeIn();
  engine::Routine rise();
  engine::Routine restart();
  engine::Routine fadeOut();
  engine::RoutineHandle smoothing, pause, fadeIn, endOfTrack, delayedChange;
};

// Replaces the music that the state would select.
class CustomAmbienceOnScene : public engine::Component {
 public:
  static engine::Ref<CustomAmbienceOnScene> Instance;

  std::vector<engine::Ref<engine::Sound>> musicList;
  bool activateOnStart = true;

  void Activate();

  void created() override;
  void started() override;
};
