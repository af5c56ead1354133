/*
 * Wins five maps with new heroes, and also visits them without playing to see what stays behind.
 * The first test starts a new game for each map and seed, and prints how long the win took and how
 * close the hero came to death. The second compares two data folders, one after 9 visits and one
 * after 20: the number of components at home must be equal, and the longer series may not have
 * stored additional keys.
 */
#include <gtest/gtest.h>

#include <cstdio>

#include "engine/core/log.h"
#include "engine/scene/game.h"
#include "engine/scene/scene.h"
#include "engine/storage/store_database.h"
#include "game/dungeon/run/game_manager.h"
#include "game/heroes/character.h"
#include "game/maps/play.h"
#include "game/scenario/runtime/scenario_objective_tracker.h"
#include "tests/play/runs/own_map.h"
#include "tests/scratch.h"
#include "tests/start.h"
#include "tests/visitor.h"

namespace {

constexpr OwnMap::Name all[] = {OwnMap::Name::DrownedChapel, OwnMap::Name::GrubnaksRing,
                                OwnMap::Name::AstronomersHouse, OwnMap::Name::FloodedWell,
                                OwnMap::Name::TollHouse};

}  // namespace

TEST(OwnMaps, areWonByANewHero) {
  for (const OwnMap::Name name : all)
    for (std::uint64_t seed = 1; seed <= 6; ++seed) {
      engine::Game game({.content = "content", .baked = "baked", .headless = true, .seed = seed});
      startNewGame();
      const OwnMap map(name);
      // A fatal failure inside begin() ends just that function, so it has to be passed on here to
      // stop the test.
      ASSERT_NO_FATAL_FAILURE(map.begin());
      long frames = 0;
      // The lowest share of his full health, where 1 means unhurt. Frames without a hero count
      // towards the time but leave this as it is.
      float least = 1;
      const std::string trouble = map.win(15, [&](const Player& player) {
        ++frames;
        if (const auto hero = player.hero()) least = std::min(least, hero->HP / hero->HP_max());
      });
      // 3600 frames make a minute at 60 per second, so 27,000 frames are printed as 7.5.
      std::printf("map %d, seed %d: %.1f minutes, %.0f %% of his health at the worst moment\n",
                  int(name), int(seed), double(frames) / 3600, double(least) * 100);
      EXPECT_EQ(trouble, "") << "map " << int(name) << ", seed " << seed;
      ASSERT_NO_FATAL_FAILURE(map.goHome());
      EXPECT_EQ(engine::log::count(engine::log::Level::Error), 0);
    }
}

namespace {

// A player with a data folder who starts maps, but doesn't play them.
class Visits {
 public:
  const std::string folder = newScratchFolder();
  ~Visits() { removeScratchFolder(folder); }

  // Starts each map, gives up, tries again and leaves. Returns the number of objects at home.
  std::size_t pay(int visits) const {
    engine::Game game(
        {.content = "content", .baked = "baked", .data = folder, .headless = true, .seed = 1});
    startNewGame();
    for (int i = 0; i < visits; ++i) {
      if (Visitor::find("questsWindow")) Visitor(Visitor::With::Mouse).back();
      // The maps take turns: visit 5 starts the first one again, as 5 % 5 is 0. Nine visits
      // already include all five maps, so a longer series just repeats them.
      const OwnMap map(all[i % std::ssize(all)]);
      map.begin();
      giveUp(game);
      Visitor(Visitor::With::Mouse).use("ButRes");
      EXPECT_TRUE(arrivesAt("CUSTOM_MAP"));
      giveUp(game);
      map.goHome();
      // The expectations above don't leave the function, so a failed visit would otherwise be
      // followed by visits that start from the wrong place.
      if (testing::Test::HasFailure()) break;
    }
    EXPECT_FALSE(CustomMapManager::Current());
    EXPECT_FALSE(QD_ScenarioObjectiveTracker::ScenarioObjectiveMode());
    EXPECT_EQ(engine::log::count(engine::log::Level::Error), 0);
    return engine::findAll<engine::Component>(engine::SceneObject::Inactive::Include).size();
  }

  // Reads the database from the folder itself. This works after pay() has returned and its game is
  // gone, because the folder lives as long as this object.
  std::vector<std::string> storedKeys() const {
    std::vector<std::string> keys;
    for (const auto& [key, value] :
         engine::store::Database(folder + "/preferences.db").read().values)
      keys.push_back(key);
    return keys;
  }

 private:
  static void giveUp(engine::Game& game) {
    game.run(2);
    GameManager::Instance->FinishGame();
    game.run(6);
  }
};

}  // namespace

TEST(OwnMaps, visitsStoreNothingNew) {
  const Visits few, many;
  const std::size_t things = few.pay(9);  // by then, the daily quests have been shown
  EXPECT_EQ(many.pay(20), things);
  const std::vector<std::string> before = few.storedKeys(), after = many.storedKeys();
  std::vector<std::string> added;
  // Needs both lists in ascending order. It finds keys that exist after 20 visits but not after 9,
  // and ignores those that exist just after 9.
  std::ranges::set_difference(after, before, std::back_inserter(added));
  EXPECT_EQ(added, std::vector<std::string>());
  // Two empty lists would pass the comparison above, so there must be a fair number of keys.
  EXPECT_GT(before.size(), 50u);
}
