// The automatic player empties each treasury, solves its riddles and leaves.
#include <gtest/gtest.h>

#include "engine/assets/resources.h"
#include "engine/core/log.h"
#include "engine/scene/game.h"
#include "engine/scene/scene.h"
#include "game/dungeon/objects/container.h"
#include "game/dungeon/places/lairs.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/usables/stairs.h"
#include "game/flow/fading.h"
#include "game/foundation/keys/run.h"
#include "game/foundation/prefs.h"
#include "game/heroes/character.h"
#include "game/heroes/statistics.h"
#include "game/items/equipment.h"
#include "tests/play/player/player.h"
#include "tests/play/runs/resumed.h"
#include "tests/play/runs/saved_run.h"
#include "tests/start.h"

// A treasury's scene and the number of chests that may remain in it when the hero leaves.
struct Vault {
  const char* scene;
  std::size_t chestsLeft;
};

class Treasury : public testing::TestWithParam<Vault> {};

// The hero can't die, so this only fails if the automatic player gets stuck, leaves too many or
// too few chests, or causes errors.
TEST_P(Treasury, isEmptiedByAHeroWhoSolvesItsRiddle) {
  engine::Game game{{.content = "content", .baked = "baked", .headless = true, .seed = 5}};
  FileBasedPrefs::SetInt("helloWorld", 1);
  startNewGame();
  storeProgress();
  FileBasedPrefs::SetString("loc", "floor_catacombs");
  engine::scenes::load(GetParam().scene);
  ASSERT_TRUE(arrivesAt(GetParam().scene));
  const auto hero = GameManager::localHero();
  hero->Immortal = true;
  Player player;
  // Stays at 99 if no frame inside was ever counted, which matches none of the expected numbers.
  std::size_t chests = 99;
  // These are 21600 frames, or six minutes at 60 frames per second. A player who is stuck ends in
  // the check of the scene below, with what he was doing.
  for (int frame = 0; frame < 60 * 60 * 6; ++frame) {
    player.play();
    game.frame();
    // Has to come before the counting: the number must remain that of the last frame inside, not
    // of the chests on the next floor.
    if (engine::scenes::active()->name() != GetParam().scene) break;
    chests = std::size_t(std::ranges::count_if(engine::findAll<Container>(), [](const auto& box) {
      return box->containerType == Container::ContainerType::Chest;
    }));
  }
  EXPECT_NE(engine::scenes::active()->name(), GetParam().scene) << player.doing();
  EXPECT_EQ(chests, GetParam().chestsLeft);
  using Statistics = CharacterStatisticDatabase;
  EXPECT_EQ(Statistics::GetValue_Main(Statistics::StatisticTypesChilds::floors_treasutres), 1);
  EXPECT_EQ(engine::log::count(engine::log::Level::Error), 0);
}

// The test names leave out the leading underscore, so "_treasury1" becomes "treasury1", as
// GoogleTest wants names without underscores.
INSTANTIATE_TEST_SUITE_P(All, Treasury,
                         testing::Values(Vault{"_treasury1", 1}, Vault{"_treasury3", 0},
                                         Vault{"_treasury4", 0}, Vault{"_treasury5", 0},
                                         Vault{"_treasury6", 0}, Vault{"_treasury7", 0}),
                         [](const auto& test) { return std::string(test.param.scene + 1); });

TEST(TreasuryDoors, countOnceNoneOfThemIsLocked) {
  SavedRun saved(3);
  saved.begin("_treasury5");
  const auto vaults = engine::findFirst<LM_TreasuryManager>();
  using Statistics = CharacterStatisticDatabase;
  // Asks the manager to check the doors, then reads the statistic. One open door must leave it at
  // 0, and only the second brings it to 1.
  const auto counted = [&] {
    vaults->CheckOtherDoors();
    return Statistics::GetValue_Main(Statistics::StatisticTypesChilds::floors_treasutres);
  };
  EXPECT_EQ(counted(), 0);
  vaults->OpenDoorRight();
  EXPECT_EQ(counted(), 0);
  vaults->OpenDoorLeft();
  EXPECT_EQ(counted(), 1);
}

// If the game ends inside, the gate is used up, so he must keep what he had taken.
TEST(TreasuryGate, letsInOnceAndLeadsBackToTheSameFloor) {
  // He returns either by resuming after the run ended inside or by taking the stairs. Both must
  // lead to the same result.
  for (const bool isKilledInside : {false, true}) {
    SCOPED_TRACE(isKilledInside);
    SavedRun saved(3);
    saved.begin("floor_catacombs", 3);
    const engine::Vec2 here = resumed::run().Player_Mine()->object().position();
    const auto gate = engine::spawn(
        engine::resources::find<engine::SceneObject>("Objects/Gates_u_Treasury"), {here});
    // Counted before the gate is used, to compare with the floor he returns to.
    const auto monsters = resumed::run().mobsGo.size();
    const auto carried = resumed::run().Player_Mine()->inventory.size();
    // Gives the gate time to notice the hero before the key is pressed.
    saved.game->run(0.3);
    Hands hands;
    hands.tap(Hands::Deed::Use);
    ASSERT_TRUE(saved.arrive());
    hands.endTaps();
    EXPECT_EQ(resumed::run().location, Locations::_treasury);
    resumed::run().Player_Mine()->AddItem(resumed::make("gladius"), {}, false, false);
    resumed::run().Player_Mine()->AddUnlockProgress("found");
    // Losing and regaining the focus inside must not change what he returns to.
    for (const bool hasFocus : {false, true}) saved.game->focus(hasFocus);
    if (isKilledInside) {
      saved.end();
      ASSERT_TRUE(saved.resume());
    } else {
      engine::findFirst<UO_Stairs>()->OnUse();
      ASSERT_TRUE(saved.arrive());
    }
    EXPECT_EQ(engine::scenes::active()->name(), "floor_catacombs");
    EXPECT_EQ(resumed::run().curDungLvl, 3);
    EXPECT_EQ(resumed::run().mobsGo.size(), monsters);
    // The sword found inside must be there exactly once: with 3 things before, he returns with 4.
    EXPECT_EQ(resumed::run().Player_Mine()->inventory.size(), carried + 1);
    EXPECT_EQ(resumed::run().Player_Mine()->GetUnlocksProgress().size(), 1);
    // The gate must have been replaced by its spent form, or he could enter a second time.
    EXPECT_FALSE(engine::findByName("Gates_u_Treasury (Clone)"));
    EXPECT_TRUE(engine::findByName("Gates_u_Treasury_Spent (Clone)"));
    EXPECT_EQ(resumed::errors(), 0);
  }
}

// These places are only entered at random, so heroes could not return for what they lose.
TEST(PlacesBesideTheWay, leaveTheHeroesWhatTheyTookWhenTheProgramEndsThere) {
  constexpr std::pair<const char*, bool> cases[] = {
      {"_treasury1", false}, {"_treasury1", true}, {"_ambush", false}};
  for (const auto& [place, crashes] : cases) {
    SCOPED_TRACE(std::string(place) + (crashes ? ", crash" : ""));
    SavedRun saved(3);
    saved.begin("floor_catacombs", 3);
    const auto carried = resumed::run().Player_Mine()->inventory.size();
    const engine::Vec3 stood = resumed::run().Player_Mine()->object().position();
    // The place is loaded directly instead of through a gate, so the test itself stores the
    // location to return to.
    Fading::LoadScene(place, false, true, false);
    FileBasedPrefs::SetString(keys::prevLocation, "floor_catacombs");
    ASSERT_TRUE(saved.arrive());
    resumed::run().Player_Mine()->AddItem(resumed::make("gladius"), {}, false, false);
    resumed::run().curMoney += 70;
    const int money = resumed::run().curMoney;
    // A crash is played by destroying the game without saved.end(). The 2.5 seconds before it are
    // the time in which the gains must have been stored.
    if (crashes) {
      saved.game->run(2.5);
      saved.game.reset();
    } else {
      saved.end();
    }
    ASSERT_TRUE(saved.resume());
    EXPECT_EQ(engine::scenes::active()->name(), "floor_catacombs");
    EXPECT_EQ(resumed::run().curDungLvl, 3);
    // The sword and the 70 coins must have survived, while the hero stands again exactly where he
    // was before he left the floor.
    EXPECT_EQ(resumed::run().Player_Mine()->inventory.size(), carried + 1);
    EXPECT_EQ(resumed::run().curMoney, money);
    EXPECT_EQ(resumed::run().Player_Mine()->object().position(), stood);
    EXPECT_EQ(resumed::errors(), 0);
  }
}
