#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

#include "engine/core/log.h"
#include "engine/core/time.h"
#include "engine/input/devices.h"
#include "engine/render/camera.h"
#include "engine/scene/game.h"
#include "engine/scene/scene.h"
#include "engine/ui/graphic.h"
#include "game/dungeon/generation/generation_manager.h"
#include "game/dungeon/run/game_manager.h"
#include "game/flow/analytics.h"
#include "game/flow/fading.h"
#include "game/flow/launch.h"
#include "game/flow/loading.h"
#include "game/foundation/prefs.h"
#include "tests/scratch.h"
#include "tests/start.h"

namespace fs = std::filesystem;
using Prefs = FileBasedPrefs;

// The game's content plus two scenes: one has a broken file, and one fails when it starts.
class SceneFlow : public testing::Test {
 protected:
  static fs::path content() {
    static const fs::path folder = [] {
      const fs::path made = newScratchFolder();
      fs::copy("content/", made, fs::copy_options::recursive);
      std::ofstream(made / "scenes/broken.json") << "{ \"objects\": [ { oh";
      std::ofstream(made / "scenes/failing.json")
          << R"({ "objects": [ { "name": "run", "base": "Run/Controller", "components": [
               { "is": "GameManager", "location": "_ambush", "locationType": "staticLocation" } ],
               "children": [ { "name": "generator", "components": [
               { "is": "GenerationManager", "mapType": "_AMBUSH" } ] } ] } ] })";
      return made;
    }();
    return folder;
  }

  static void TearDownTestSuite() { fs::remove_all(content()); }

  engine::Game game{{.content = content(), .baked = "baked", .headless = true, .seed = 1}};

  void begin(const std::string& scene) {
    engine::scenes::load(scene);
    game.run(2);
  }
  std::string here() { return engine::scenes::active()->name(); }
  // Returns whether this scene is finally shown.
  bool arrives(const std::string& scene) {
    for (int i = 0; i < 80; ++i) {
      game.run(0.25);
      if (here() == scene && Fading::GameStarted()) return true;
    }
    return false;
  }
};

TEST_F(SceneFlow, fadesOutLoadsAndFadesIn) {
  FileBasedPrefs::SetInt("helloWorld", 1);  // otherwise, the greeting would pause the game
  begin("_shop");
  EXPECT_TRUE(Fading::GameStarted());
  Fading::LoadScene("floor_catacombs", false, true, false);
  EXPECT_FALSE(GameManager::Instance->autoSaveEnabled) << "the place is being left";
  game.run(0.5);
  EXPECT_EQ(here(), "_shop");
  EXPECT_FALSE(Fading::GameStarted());
  EXPECT_EQ(engine::time::scale(), 0);
  game.run(1.1);
  EXPECT_EQ(here(), "_loadingScreen");
  EXPECT_TRUE(arrives("floor_catacombs"));
  EXPECT_FALSE(engine::scenes::loaded("_loadingScreen"));
  EXPECT_EQ(engine::time::scale(), 1);
  EXPECT_EQ(Prefs::GetString("loc", ""), "floor_catacombs");
  // Heroes created during loading must not be removed with the loading screen.
  ASSERT_TRUE(GameManager::Instance->Player_Mine());
}

TEST_F(SceneFlow, leadsFromTheFortressIntoTheDungeonAndBack) {
  skipLessons();
  begin("Base");
  FileBasedPrefs::SetInt("bld_war", 1);
  FileBasedPrefs::SetInt("catacombs", 1);
  game.run(1);
  beginRaid();
  ASSERT_TRUE(arrives("floor_catacombs"));
  const auto below = engine::CameraView::main();
  Fading::LoadScene("Base", false, true, false);
  game.run(1.5);
  ASSERT_TRUE(arrives("Base"));
  EXPECT_NE(engine::CameraView::main(), below);
}

TEST_F(SceneFlow, fallsBackWhenASceneCannotBeLoaded) {
  begin("_shop");
  const struct {
    const char *target, *backup, *expected;
  } cases[] = {{"floor_nowhere", "floor_catacombs", "floor_catacombs"},
               {"floor_nowhere", "neither", "_shop"},
               {"broken", "broken", "_shop"},
               {"failing", "", "_shop"}};
  for (const auto& [target, backup, expected] : cases) {
    Prefs::SetString("locationStringBckp", backup);
    Fading::LoadScene(target, false, true, false);
    game.run(1.5);  // the screen is dark by then
    EXPECT_TRUE(arrives(expected)) << target << ", but at " << here();
  }
  Fading::LoadScene("broken", false, false, false);  // the same without a loading screen
  game.run(1.5);
  EXPECT_TRUE(arrives("_shop"));
}

TEST_F(SceneFlow, aStopOnTheWayRemembersBothEnds) {
  begin("floor_catacombs");
  GameManager::Instance->curDungLvl = 8;
  for (int tries = 0; tries < 100 && Prefs::GetInt("lastShopFloor") == 0; ++tries) {
    Fading::LoadScene("floor_crypt");
    EXPECT_EQ(Prefs::GetString("loc", ""), "floor_crypt");
  }
  EXPECT_EQ(Prefs::GetInt("lastShopFloor"), 8);
  EXPECT_EQ(Prefs::GetString("prevLocation", ""), "floor_catacombs");
  EXPECT_TRUE(arrives("_shop"));

  Fading::LoadScene("floor_catacombs");  // no stop on the way when coming from the camp
  EXPECT_FALSE(Prefs::HasKey("prevLocation"));
}

TEST_F(SceneFlow, aTelevisionNotesItsControllerBeforeAnybodyPresses) {
  auto& launch = engine::createTemplate("launch")->add<OnGameLaunch>();
  // Another component runs the routine, because `launch` itself would open the menu.
  auto& runner = engine::createObject("runner")->add<AnalyticsManager>();
  engine::input::fake::connectPad();
  game.frame();
  runner.start(launch.WaitController());
  game.run(0.2);
  EXPECT_EQ(Prefs::GetInt("input"), int(InputTypes::GAMEPAD));
}

TEST_F(SceneFlow, resumesWhereTheTargetIsNotKnown) {
  const struct {
    const char *asked, *resumed, *started, *expected;
  } cases[] = {{"floor_crypt", "floor_tomb", "", "floor_crypt"},
               {" ", "floor_tomb", "floor_ruins", "floor_tomb"},
               {"_loadingScreen", "", "floor_ruins", "floor_ruins"},
               {"", "", " ", "_shop"}};
  for (const auto& [asked, resumed, started, expected] : cases) {
    Prefs::SetString("loc", resumed);
    Prefs::SetString("locationStringBckp", started);
    EXPECT_EQ(LoadingManager::ResolveSceneName(asked), expected);
  }
}

TEST_F(SceneFlow, placesOnTheWayComeAtFairDistances) {
  begin("_shop");
  const struct {
    int building, floorsSince;
    float expected;
  } cases[] = {{3, 2, -0.1f}, {0, 7, 0.47f}, {5, 4, 0.27f}, {1, -3, 0.15f}};
  Prefs::SetInt("lastShopFloor", 10);
  for (const auto& [building, floorsSince, expected] : cases) {
    GameManager::Instance->curDungLvl = 10 + floorsSince;
    EXPECT_NEAR(Fading::TraderChance(building), expected, 1e-5f) << floorsSince;
  }
  EXPECT_EQ(Fading::AmbushChance(), 0);
  Prefs::SetInt("prisonEndless", 1);
  EXPECT_FLOAT_EQ(Fading::AmbushChance(), 0.06f);
  Prefs::SetInt("ObsidianTowerMode", 1);
  Prefs::SetInt("towerMods_Ambushes", 3);
  Prefs::SetInt("towerMods_RareCamp", 3);
  Prefs::SetInt("trapperAngry", 1);
  EXPECT_FLOAT_EQ(Fading::AmbushChance(), 0.48f);
  EXPECT_FLOAT_EQ(Fading::TraderChance(0), 0);
}
