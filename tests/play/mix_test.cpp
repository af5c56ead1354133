#include <gmock/gmock.h>

#include <fstream>

#include "engine/audio/mix.h"
#include "engine/audio/sound.h"
#include "engine/scene/game.h"
#include "engine/scene/scene.h"
#include "game/foundation/music.h"
#include "tests/play/player/player.h"
#include "tests/play/runs/journey.h"

using testing::ContainsRegex;

namespace {

struct Recording {
  std::vector<float> samples;

  void addFrame() {
    const auto mix = engine::audio::mix();
    samples.insert(samples.end(), mix.begin(), mix.end());
  }
  double seconds() const { return double(samples.size()) / 2 / engine::audio::mixRate; }
  double decibels() const {
    double squares = 1e-12;
    for (const float sample : samples) squares += double(sample) * sample;
    return 10 * std::log10(squares / double(samples.size()));
  }
  // Beyond full scale: what the limiter before the speakers has to catch.
  double clippedShare() const {
    const auto clips = [](float sample) { return std::fabs(sample) > 1; };
    return double(std::count_if(samples.begin(), samples.end(), clips)) / double(samples.size());
  }
  // For whoever works on the mix: see content/sounds/README.md.
  void keep(const std::string& name) const {
    if (const char* folder = std::getenv("QUARRYDEEP_RECORDINGS"))
      std::ofstream(std::string(folder) + "/" + name + ".f32", std::ios::binary)
          .write(reinterpret_cast<const char*>(samples.data()),
                 std::streamsize(samples.size() * sizeof(float)));
  }
};

}  // namespace

// What comes out of the speakers on the first floor, with the settings of a new game.
TEST(Mix, aFightSoundsFullerThanAWalk) {
  Recording walk, fight;
  long calmFrom = 5 * 60;  // when the floor's title has died away
  const auto listen = [&](const Player& player, long frame) {
    if (player.doing().starts_with("fighting")) {
      fight.addFrame();
      calmFrom = frame + 90;
    } else if (player.doing().starts_with("smashing")) {
      calmFrom = std::max(calmFrom, frame + 30);  // no fight, and no walk either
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
  EXPECT_LT(walk.decibels(), fight.decibels() - 4);
  EXPECT_GT(walk.decibels(), -31);
  EXPECT_LT(fight.clippedShare(), 1e-4);
}

TEST(Mix, theAmbienceIsHeardWhileTheMusicPauses) {
  engine::Game game{{.content = "content", .baked = "baked", .headless = true, .seed = 1}};
  Journey{.lastFloor = 1}.play(game);
  MusicController::BlockMusicFor(20);
  game.run(8);  // the floor's title has died away
  Recording pause;
  for (int frame = 0; frame < 180; ++frame) {
    game.frame();
    pause.addFrame();
  }
  ASSERT_NEAR(pause.seconds(), 3, 0.1);
  EXPECT_NEAR(pause.decibels(), -37, 6);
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
    engine::Game game{{.content = "content", .baked = "baked", .headless = true, .seed = 1}};
    engine::scenes::load(scene);
    game.run(3);
    const auto source = MusicController::Instance->AS;
    EXPECT_THAT(source->clip->path(), ContainsRegex(tune)) << scene;
    EXPECT_TRUE(source->isPlaying()) << scene;
    EXPECT_GT(source->volume, 0.4f) << scene;
  }
}
