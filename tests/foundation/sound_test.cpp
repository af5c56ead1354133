/*
 * Plays generated tones through the game's sound and music controllers and checks what the audio
 * engine reports: loudness, sounds started in a frame, and the clip and volume of each source.
 * Sounds are judged from a camera that serves as the listener. Music is judged over time, through
 * its fades, gaps, blocks and changes of track, with five tones of its own so that the playing
 * track can be told by its index. Blocked time and the pretended date outlive a single test, so
 * they are reset.
 */
#include "engine/audio/sound.h"
#include "engine/assets/resources.h"
#include "engine/core/date.h"
#include "engine/core/time.h"
#include "engine/render/camera.h"
#include "engine/scene/scene_object.h"
#include "game/dungeon/run/game_manager.h"
#include "game/foundation/music.h"
#include "game/foundation/sfx.h"
#include "support.h"

using engine::Ref;
using engine::Sound;
using State = MusicController::MUSIC_STATE;

namespace {

// A sine wave of a quarter of full scale at 44100 samples a second; 0.1 seconds give 4410 samples.
// Each call makes a separate sound, so equal tones can still be told apart.
Ref<Sound> tone(double seconds) {
  std::vector<std::int16_t> samples(static_cast<std::size_t>(seconds * 44100));
  for (std::size_t i = 0; i < samples.size(); ++i)
    samples[i] = static_cast<std::int16_t>(8000 * std::sin(static_cast<double>(i) * 0.1));
  return engine::makeSound(std::move(samples));
}

}  // namespace

class Sounds : public HeadlessTest {
 protected:
  // The listener stays at the origin unless a test moves it, so the coordinates given to a sound
  // are also its distance.
  Ref<engine::SceneObject> ears = engine::createObject("camera");
  engine::CameraView& camera = ears->add<engine::CameraView>();
  SFXController& sounds = engine::createObject("sounds")->add<SFXController>();

  // Returns the loudness of the next frame.
  float hear() {
    game.frame();
    const float loud = engine::audio::loudness();
    // Lets a tone of 0.1 seconds die away, so that it cannot add to the next measurement.
    game.run(0.3);
    return loud;
  }
};

TEST_F(Sounds, fadeWithDistance) {
  const auto blow = tone(0.1);
  // With equal limits the pitch cannot vary from play to play, which keeps the loudness
  // comparable.
  sounds.pitchMin = sounds.pitchMax = 1;
  sounds.PlaySFX(blow, true);
  const float full = hear();
  // The reach is a squared distance, and the result is volume * (1 - distance * distance / reach).
  // At 3 cells of 36 that is 1 - 9 / 36 = 0.75; at 6 cells of 64 it is 1 - 36 / 64 = 0.4375.
  const struct {
    float distance, volume, reach, heard;
  } cases[] = {{0, 1, 36, 1},         {3, 1, 36, 0.75f}, {3, 0.5f, 36, 0.375f},
               {5.9f, 1, 36, 0.033f}, {6, 1, 36, 0},     {6, 1, 64, 0.4375f}};
  for (auto [distance, volume, reach, heard] : cases) {
    sounds.PlaySFX(blow, distance, 0, 0, volume, reach);
    EXPECT_NEAR(hear(), full * heard, full * 0.04f) << distance << " cells of " << reach;
  }
  sounds.PlaySFX(blow, 3, 0, 0.1f, 0.1f, 100);  // delayed sounds have full volume within six cells
  EXPECT_EQ(hear(), 0);
  sounds.PlaySFX(blow, 3, 0, 0.02f, 0.1f, 100);
  game.frame();
  game.frame();
  // The result is 1 - 9 / 36 again. Had the given volume 0.1 and reach 100 counted, it would be
  // 0.091.
  EXPECT_NEAR(engine::audio::loudness(), full * 0.75f, full * 0.04f);
}

TEST_F(Sounds, doNotCutEachOtherOff) {
  EXPECT_EQ(sounds.AS.size(), 6);
  EXPECT_EQ(sounds.AS[5]->object().name, "SFX_Source_6");
  const auto blow = tone(0.5), song = tone(0.7);
  // Six sources take turns, so the seventh blow goes back to the first one and leaves nextSource
  // at 1. All seven must have started, and none may use the event source.
  for (int i = 0; i < 7; ++i) sounds.PlaySFX(blow, true);
  game.frame();
  EXPECT_EQ(engine::audio::startedSounds().size(), 7);
  EXPECT_EQ(sounds.nextSource, 1);
  EXPECT_FALSE(sounds.eventSource->isPlaying());
  // The longer sound goes to the event source, at its natural pitch, and so stays out of the turns
  // of the short ones.
  sounds.PlaySFX(song, true);
  EXPECT_TRUE(sounds.eventSource->isPlaying());
  EXPECT_EQ(sounds.eventSource->pitch, 1);
}

TEST_F(Sounds, thatStartTogetherPlayOnceForEachViewer) {
  const std::vector blow{tone(0.1)}, other{tone(0.1)};
  // Three calls in one frame start the blow once. The far call at 13 comes last and must not undo
  // the nearer ones.
  for (const float distance : {11.f, 5.f, 13.f}) sounds.PlayInView(blow, {distance, 0});
  sounds.PlayInView(other, {0, 11});
  sounds.PlayInView(other, {0, 13});
  game.frame();
  EXPECT_EQ(engine::audio::startedSounds(), (std::vector{blow[0], other[0]}));
  // In a new frame the same sounds may start again. Alone, the call at 13 is out of view, while 11
  // is still within it.
  sounds.PlayInView(blow, {13, 0});
  sounds.PlayInView(other, {0, 11});
  game.frame();
  EXPECT_EQ(engine::audio::startedSounds(), other);
}

TEST_F(Sounds, areHeardInAllTheirTakes) {
  const struct {
    const char* named;
    std::size_t takes;
  } cases[] = {{"sounds/hit_bone_1", 4}, {"sounds/trap_blade_2", 2}, {"sounds/ui_click", 1}};
  for (const auto& [named, takes] : cases) {
    std::set<std::string> heard;
    // Each play may pick another take. If four takes are equally likely, the chance that forty
    // plays leave one out is about 4 in 100,000.
    for (int i = 0; i < 40; ++i) {
      sounds.PlaySFX(engine::resources::find<Sound>(named), i % 2 == 0);
      game.frame();
      for (const auto& begun : engine::audio::startedSounds()) heard.insert(begun->path());
    }
    EXPECT_EQ(heard.size(), takes) << named;
    EXPECT_TRUE(heard.contains(named));
  }
}

TEST_F(Sounds, allFollowTheirSetting) {
  const auto torch = engine::createObject("torch");
  const engine::SoundSource& crackle = torch->add<engine::SoundSource>();
  AudioVolume& volume = torch->add<AudioVolume>();
  volume.volumeMod = 0.5f;
  sounds.ChangeVolumeSound(0.3f);
  for (const auto& source : sounds.AS) EXPECT_EQ(source->volume, 0.3f);
  EXPECT_EQ(sounds.eventSource->volume, 0.3f);
  // The setting and the source's own factor are multiplied: 0.3 * 0.5 = 0.15.
  EXPECT_FLOAT_EQ(crackle.volume, 0.15f);
  // This limit is a squared distance too. At 5 cells half of the volume is left, 1 - 25 / 50, and
  // at 8 cells 64 exceeds 50, which must give 0 and not a negative volume.
  volume.maxDist = 50;
  for (const auto& [distance, heard] : {std::pair{5.f, 0.075f}, {8.f, 0.f}}) {
    ears->position({distance, 0});
    game.frame();
    EXPECT_FLOAT_EQ(crackle.volume, heard) << distance;
  }
}

TEST_F(Sounds, ofAnimationsAreDroppedWhileASceneStarts) {
  AudioSourceSimple& door = engine::createObject("door")->add<AudioSourceSimple>();
  door.sfx_array = {tone(0.1)};
  // The scene has only just begun, so this call must stay silent. The same call is heard once the
  // scene has run for over two seconds.
  door.PlaySFX();
  EXPECT_EQ(hear(), 0);
  game.run(2);
  door.PlaySFX();
  EXPECT_GT(hear(), 0);
}

class Music : public HeadlessTest {
 protected:
  GameManager& run = engine::createObject("run")->add<GameManager>();
  Ref<engine::SceneObject> object = engine::createObject("music");
  engine::SoundSource& source = object->add<engine::SoundSource>();
  std::vector<Ref<Sound>> tracks;

  Music() {
    // This value is static and may still hold a block from an earlier test, which would keep the
    // music silent here.
    MusicController::musicBlockedUntil = 0;
    for (int i = 0; i < 5; ++i) tracks.push_back(tone(2));
  }
  // The lists must be set before the component is enabled, as in the game's content.
  MusicController& begin(const std::function<void(MusicController&)>& author) {
    object->setActive(false);
    MusicController& music = object->add<MusicController>();
    author(music);
    object->setActive(true);
    return music;
  }
  // Gives the index of the track being played, or -1 when the source is silent or plays a clip
  // from elsewhere.
  int playing() const {
    const auto found = std::ranges::find(tracks, source.clip);
    return source.isPlaying() && found != tracks.end() ? static_cast<int>(found - tracks.begin())
                                                       : -1;
  }
};

TEST_F(Music, followsPlaceAndDanger) {
  MusicController& music = begin([&](MusicController& m) {
    m.musicList_DUNGEON_CATACOMBS = m.musicList_DUNGEON = {tracks[0]};
    m.musicList_DUNGEON_CRYPT = {tracks[1]};
    m.musicList_DUNGEON_AMBUSH = {tracks[2]};
    m.musicList_BOSS = {tracks[3]};
    m.musicList_BOSS_CATACOMBS = {tracks[4]};
  });
  const struct {
    Locations place;
    State state;
    int track;  // most frequent track
  } cases[] = {{Locations::catacombs, State::DUNGEON, 0},
               {Locations::crypt, State::DUNGEON, 1},
               {Locations::crypt, State::AMBUSH, 2},
               {Locations::crypt, State::BOSS, 3},
               {Locations::catacombsBoss, State::BOSS, 4}};
  for (auto [place, state, track] : cases) {
    run.location = place;
    int usual = 0;
    for (int i = 0; i < 40; ++i) {
      // Forgetting the current clip forces a new choice even though place and state are unchanged.
      // Other tracks may come up now and then, so the expected one needs more than half of the
      // forty choices.
      music.curClip = -1;
      music.ChangeState(state);
      if (source.clip == tracks[static_cast<std::size_t>(track)]) ++usual;
    }
    EXPECT_GT(usual, 20) << engine::enumName(place) << ", " << engine::enumName(state);
  }
}

TEST_F(Music, risesPausesAndChangesTracks) {
  MusicController& music = begin([&](MusicController& m) {
    m.musicList_CAMP = {tracks[0], tracks[1]};
  });
  // The fades and gaps of the music must run on real time, or nothing below would happen while the
  // game is paused.
  engine::time::scale(0);  // paused, as by the inventory
  music.ChangeState(State::CAMP);
  EXPECT_EQ(playing(), -1);  // silent for a moment
  game.run(0.5);
  const int first = playing();
  EXPECT_GE(first, 0);
  EXPECT_LT(source.volume, 0.3f);
  game.run(1.5);
  EXPECT_FLOAT_EQ(source.volume, 0.75f);
  // Five seconds have passed in all, and a track lasts 2, so this falls into the silence between
  // tracks.
  game.run(3);
  EXPECT_EQ(playing(), -1);
  game.run(3);
  // With two tracks, 1 - first is the other one: the same track must not follow itself.
  EXPECT_EQ(playing(), 1 - first);
}

TEST_F(Music, beginsAnewAfterASecondOfSilence) {
  MusicController& music = begin([&](MusicController& m) {
    m.musicList_CAMP = {tracks[0], tracks[1]};
  });
  music.ChangeState(State::CAMP);
  game.run(0.5);
  const int first = playing();
  // The current track ends here. The source is still silent after 0.9 seconds, and by 1.1 the
  // other track has begun.
  music.SmoothVolume();
  game.run(0.9);
  EXPECT_EQ(playing(), -1);
  game.run(0.2);
  EXPECT_EQ(playing(), 1 - first);
}

TEST_F(Music, waitsWhileItIsBlocked) {
  MusicController& music = begin([&](MusicController& m) { m.musicList_BOSS = {tracks[0]}; });
  MusicController::BlockMusicFor(1);
  // A shorter block must not cut the longer one short. The music is still silent after 0.9
  // seconds, far beyond 0.2.
  MusicController::BlockMusicFor(0.2f);
  music.ChangeState(State::BOSS);
  game.run(0.9);
  EXPECT_EQ(playing(), -1);
  game.run(0.6);
  EXPECT_EQ(playing(), 0);
}

TEST_F(Music, ofTheMenuGrowsWithProgress) {
  const auto ofSeason = tone(2);
  MusicController& music = begin([&](MusicController& m) {
    m.musicList_MENU = tracks;
    m.musicList_LIMITED_EVENT_HALLOWEEN_mainMenu.startDate = {10, 25};
    m.musicList_LIMITED_EVENT_HALLOWEEN_mainMenu.finishDate = {11, 5};
    m.musicList_LIMITED_EVENT_HALLOWEEN_mainMenu.audioClips = {ofSeason};
  });
  // The cases build on one another, as what is reached stays stored. The menu begins with three of
  // its five tracks, "prison" adds the fourth and "waterDung" the fifth. The first of November
  // lies within the season and adds its one track to the three.
  const struct {
    const char* reached;
    int month;
    std::size_t tracks;
  } cases[] = {{"nothing", 6, 3}, {"nothing", 11, 4}, {"prison", 6, 4}, {"waterDung", 6, 5}};
  for (auto [reached, month, count] : cases) {
    engine::Date::pretend(engine::Date::of(2024, month, 1));
    FileBasedPrefs::SetInt(reached, 1);
    std::set<const Sound*> heard;
    // Sixty choices make it very unlikely that an available track is never picked.
    for (int i = 0; i < 60; ++i) {
      music.NextSample();
      heard.insert(source.clip.get());
    }
    EXPECT_EQ(heard.size(), count) << reached << ", month " << month;
    EXPECT_EQ(heard.contains(ofSeason.get()), month == 11) << reached;
  }
  // The pretended date is shared by all tests of the program, so it must be taken back.
  engine::Date::pretend({});
}

TEST_F(Music, catchesUpWithWhatHappenedWhileItWasOff) {
  MusicController& music = begin([&](MusicController& m) {
    m.musicList_CAMP = {tracks[0]};
    m.musicList_BOSS = {tracks[1]};
  });
  music.ChangeState(State::CAMP);
  game.run(1);
  FileBasedPrefs::SetInt("set_enblMusic", 0);
  music.ChangeVolumeMusic(0);
  // The state changes while the music is off. It must be remembered without starting anything.
  music.ChangeState(State::BOSS);
  game.run(1);
  EXPECT_EQ(playing(), -1);
  EXPECT_EQ(music.curClip, -1) << "the switch asks for another track";
  FileBasedPrefs::SetInt("set_enblMusic", 1);
  // The same state is requested again, which would change nothing if the current clip had not been
  // forgotten. Now it starts the boss track.
  music.ChangeState(music.MusicState);
  game.run(1);
  EXPECT_EQ(playing(), 1);
}

TEST(Season, includesBothDaysAndMayRunOverTheNewYear) {
  // The winter season starts in a later month than it finishes in, so a date belongs to it when it
  // is after the start or before the finish. January 10 is the last day inside, and January 15 and
  // December 15 are outside.
  LimitedTimeEvent autumn, winter;
  autumn.startDate = {10, 25}, autumn.finishDate = {11, 5};
  winter.startDate = {12, 20}, winter.finishDate = {1, 10};
  const struct {
    int month, day;
    bool autumn, winter;
  } cases[] = {{10, 24, false, false}, {10, 25, true, false},  {11, 5, true, false},
               {11, 6, false, false},  {12, 15, false, false}, {12, 20, false, true},
               {1, 1, false, true},    {1, 10, false, true},   {1, 15, false, false}};
  for (auto [month, day, isAutumn, isWinter] : cases) {
    engine::Date::pretend(engine::Date::of(2024, month, day));
    EXPECT_EQ(autumn.IsNow(), isAutumn) << month << '/' << day;
    EXPECT_EQ(winter.IsNow(), isWinter) << month << '/' << day;
  }
  engine::Date::pretend({});
}

TEST_F(Music, letsAnnouncementsThroughWhileItBegins) {
  SFXController& sounds = engine::createObject("sounds")->add<SFXController>();
  MusicController& music = begin([&](MusicController& m) { m.musicList_CAMP = {tracks[0]}; });
  music.ChangeState(State::CAMP);
  game.run(0.6);  // still fading in
  // The announcement must still be playing 0.3 seconds later, even though the music's own fade is
  // under way.
  sounds.PlaySFX_Override(tone(1));
  game.run(0.3);
  EXPECT_TRUE(sounds.eventSource->isPlaying());

  FileBasedPrefs::SetFloat("music", 0.75f);
  game.run(1.5);
  sounds.PlaySFX_Override(tone(1));
  game.run(0.3);
  // Two fifths of the set volume 0.75 are 0.3. Steps of a tenth lead over 0.65, 0.55, 0.45 and
  // 0.35 to 0.25, the first value below it.
  EXPECT_NEAR(source.volume, 0.25f, 1e-4) << "by tenths, until it is below two fifths";
  game.run(0.6);
  // The comparison is exact, so no rounding error from the steps may remain once the volume is
  // back.
  EXPECT_EQ(source.volume, 0.75f);
}
