/*
 * Measures the mixed sound of the running game in decibels and checks which clips play in a scene.
 * Recording gathers the mix frame by frame, so the game has to advance before each addFrame, and
 * its level functions then average over what was gathered. Three tests judge loudness this way: a
 * fight against a walk, the ambience in a music pause, and warnings against the loudest music. The
 * other two load scenes and look at the sound sources themselves.
 */
#include <gmock/gmock.h>

#include <fstream>

#include "engine/assets/resources.h"
#include "engine/audio/mix.h"
#include "engine/audio/sound.h"
#include "engine/render/camera.h"
#include "engine/scene/game.h"
#include "engine/scene/scene.h"
#include "game/dungeon/traps/runes.h"
#include "game/dungeon/traps/trap_arrows.h"
#include "game/foundation/keys/settings.h"
#include "game/foundation/music.h"
#include "game/foundation/prefs.h"
#include "game/foundation/sfx.h"
#include "game/foundation/show.h"
#include "game/monsters/wind_up.h"
#include "game/ui/settings/settings_manager.h"
#include "tests/play/player/player.h"
#include "tests/play/runs/journey.h"

using engine::Ref;
using testing::ContainsRegex;

namespace {

struct Recording {
  std::vector<float> samples;

  void addFrame() {
    const auto mix = engine::audio::mix();
    samples.insert(samples.end(), mix.begin(), mix.end());
  }
  // Two channels lie interleaved in the list, hence the division by 2.
  double seconds() const { return double(samples.size()) / 2 / engine::audio::mixRate; }
  double decibels() const {
    // The tiny start value keeps the logarithm finite for silence. A steady level of 0.1 has a
    // mean square of 0.01 and gives -20 dB. An empty recording would divide by zero, so check its
    // length first.
    double squares = 1e-12;
    for (const float sample : samples) squares += double(sample) * sample;
    return 10 * std::log10(squares / double(samples.size()));
  }
  // Loudness as heard by people, who hardly notice low frequencies.
  double heard() const {
    double squares = 1e-12, lows[2] = {};
    for (std::size_t i = 0; i < samples.size(); ++i) {
      // Neighbouring samples belong to different channels, so each channel keeps its own running
      // average. Subtracting it leaves the higher frequencies: a first sample of 1 moves the
      // average to 0.03 and counts as 0.97.
      double& low = lows[i % 2];
      low += 0.03 * (samples[i] - low);  // frequencies below 200 Hz
      squares += (samples[i] - low) * (samples[i] - low);
    }
    return 10 * std::log10(squares / double(samples.size() + 1));
  }
  // The share of samples beyond full scale, which the limiter has to reduce.
  double clippedShare() const {
    const auto clips = [](float sample) { return std::fabs(sample) > 1; };
    return double(std::count_if(samples.begin(), samples.end(), clips)) / double(samples.size());
  }
  // For work on the mix, see content/sounds/README.md.
  void keep(const std::string& name) const {
    // Writes nothing unless the variable is set. The file holds bare floats without a header, and
    // the folder must exist already, as the stream doesn't create it.
    if (const char* folder = std::getenv("QUARRYDEEP_RECORDINGS"))
      std::ofstream(std::string(folder) + "/" + name + ".f32", std::ios::binary)
          .write(reinterpret_cast<const char*>(samples.data()),
                 std::streamsize(samples.size() * sizeof(float)));
  }
};

}  // namespace

// Records the sound on the first floor, with the settings of a new game.
TEST(Mix, aFightSoundsFullerThanAWalk) {
  Recording walk, fight;
  long calmFrom = 5 * 60;  // after the sound of the floor's title
  const auto listen = [&](const Player& player, long frame) {
    if (player.doing().starts_with("fighting")) {
      fight.addFrame();
      // After a fight last seen at frame 1000, the walk is recorded from frame 1090 on, so the end
      // of the fight doesn't make it louder.
      calmFrom = frame + 90;
    } else if (player.doing().starts_with("smashing")) {
      // The maximum keeps a smash at frame 1010 from shortening that wait to 1040.
      calmFrom = std::max(calmFrom, frame + 30);  // neither a fight nor a walk
    } else if (frame >= calmFrom) {
      walk.addFrame();
    }
  };
  Journey{.seed = 1, .lastFloor = 2, .minutes = 0.75, .look = listen}.play();
  walk.keep("walk");
  fight.keep("fight");

  ASSERT_GT(walk.seconds(), 5);
  ASSERT_GT(fight.seconds(), 5);
  EXPECT_NEAR(fight.decibels(), -20, 3);
  // With a fight at -20 dB, the walk has to lie between -31 and -24.
  EXPECT_LT(walk.decibels(), fight.decibels() - 4);
  EXPECT_GT(walk.decibels(), -31);
  EXPECT_LT(fight.clippedShare(), 1e-4);
}

TEST(Mix, theAmbienceIsHeardWhileTheMusicPauses) {
  engine::Game game{{.content = "content", .baked = "baked", .headless = true, .seed = 1}};
  Journey{.lastFloor = 1}.play(game);
  // The block has to outlast both the run of 8 and the 180 recorded frames, or music would be
  // measured too.
  MusicController::BlockMusicFor(20);
  game.run(8);  // after the sound of the floor's title
  Recording pause;
  for (int frame = 0; frame < 180; ++frame) {
    game.frame();
    pause.addFrame();
  }
  ASSERT_NEAR(pause.seconds(), 3, 0.1);
  EXPECT_NEAR(pause.decibels(), -37, 6);
}

// The scenes follow each other, as in a real game.
TEST(Mix, everyKindOfSceneHasOneAmbience) {
  // One game serves the whole list, so an ambience that plays on from the scene before counts as a
  // second one and fails the test.
  engine::Game game{{.content = "content", .baked = "baked", .headless = true, .seed = 1}};
  SettingsManager::StaticResetAllSettings();
  for (const char* scene :
       {"mainMenu", "Base", "characters", "world", "floor_catacombs", "floor_catacombsBoss",
        "floor_prison", "floor_prisonBoss", "floor_waterDungBoss", "_miniBoss_SUN_MONK", "_shop"}) {
    engine::scenes::load(scene);
    game.run(2);
    std::vector<std::string> heard;
    for (const auto& source : engine::findAll<engine::SoundSource>())
      if (source->loop && source->isPlaying() && source->volume > 0.3f &&
          source->clip->path().starts_with("sounds/ambience_"))
        heard.push_back(source->clip->path());
    EXPECT_EQ(heard.size(), 1) << scene << testing::PrintToString(heard);
  }
}

// Tested with the settings of a new game, from two cells away.
TEST(Mix, warningSoundsAreHeardAboveAnyMusic) {
  engine::Game game{{.content = "content", .baked = "baked", .headless = true, .seed = 1}};
  game.draws = true;
  SettingsManager::StaticResetAllSettings();
  engine::createObject("ears")->add<engine::CameraView>();
  auto& sounds = engine::createObject("sounds")->add<SFXController>();
  const auto hear = [&](int frames) {
    Recording all;
    while (frames-- > 0) {
      game.frame();
      all.addFrame();
    }
    return all.heard();
  };

  auto& player = engine::createObject("music")->add<engine::SoundSource>();
  player.volume = FileBasedPrefs::GetFloat(keys::music, 0);
  double music = -100;
  for (const auto& track : engine::resources::all<engine::Sound>()) {
    if (!track->name.starts_with("music_")) continue;
    player.clip = track;
    player.play();
    player.time(track->length() / 2);
    music = std::max(music, hear(240));
  }
  // The last track would otherwise sound along with the warnings and raise their level.
  player.stop();

  // As a set, it tests a clip that several models share once for each different volume.
  std::set<std::pair<Ref<engine::Sound>, float>> warnings;  // with their volume at that distance
  const auto add = [&](const auto& clips, float volume = 1, float reach = 36) {
    // The volume falls in a straight line to zero at the reach. At distance 4, a reach of 36
    // leaves about 0.89 and a reach of 8 leaves 0.5.
    for (const auto& clip : clips) warnings.emplace(clip, volume * (1 - 4 / reach));
  };
  for (const auto& model : engine::resources::all<engine::SceneObject>()) {
    if (const auto monster = model->get<WindUp>()) add(monster->sounds), add(monster->areaSounds);
    if (const auto trap = model->get<VolleyWarning>()) add(std::array{trap->sound});
    if (const auto rune = model->get<TrapRune>()) add(std::array{rune->ActivateSound});
    if (!engine::resources::pathOf(*model).starts_with("Traps/")) continue;
    // The first sound is the warning, the second the attack.
    if (const auto trap = model->getInChildren<AudioSourceSimple>();
        trap && trap->sfx_array.size() > 1)
      add(std::array{trap->sfx_array[0]}, trap->volume, trap->maxDist);
  }
  // With no warnings found, the loop below would pass without testing anything.
  ASSERT_GT(warnings.size(), 15);
  for (const auto& [warning, volume] : warnings) {
    sounds.PlayOnPoolOrEvent(warning, volume);
    double loudest = -100;
    // Takes the loudest of eight stretches of 6 frames, because an average over the whole time
    // would mix a short warning with the silence after it.
    for (int i = 0; i < 8; ++i) loudest = std::max(loudest, hear(6));
    EXPECT_GT(loudest, music + 2) << warning->path();
    game.run(2);
  }
}

TEST(Mix, everyKindOfSceneHasATuneOfItsOwn) {
  const struct {
    const char *scene, *tune;
  } cases[] = {{"Base", "music_(fortress|menu)_"},
               {"characters", "music_heroes"},
               {"world", "music_world"},
               {"_treasury1", "music_treasury"},
               {"_ambush", "music_ambush"},
               {"subLocMini_altarLair", "music_altar"},
               {"_tutorial_light", "music_tutorial"}};
  for (const auto& [scene, tune] : cases) {
    // A new game for each case, so that no tune can be left over from the scene before.
    engine::Game game{{.content = "content", .baked = "baked", .headless = true, .seed = 1}};
    engine::scenes::load(scene);
    game.run(3);
    const auto source = MusicController::Instance->AS;
    EXPECT_THAT(source->clip->path(), ContainsRegex(tune)) << scene;
    EXPECT_TRUE(source->isPlaying()) << scene;
    EXPECT_GT(source->volume, 0.4f) << scene;
  }
}
