// The game's state at the next start, after it was killed or the power failed.
#include <gtest/gtest.h>

#include "engine/assets/resources.h"
#include "engine/scene/game.h"
#include "engine/scene/scene.h"
#include "engine/storage/store.h"
#include "engine/storage/store_database.h"
#include "engine/ui/control.h"
#include "game/camp/fortress/base_manager.h"
#include "game/camp/fortress/building.h"
#include "game/camp/preparation/hero_select.h"
#include "game/dungeon/run/game_manager.h"
#include "game/flow/exchange.h"
#include "game/foundation/keys/maps.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/keys/settings.h"
#include "game/foundation/prefs.h"
#include "game/heroes/character.h"
#include "game/maps/play.h"
#include "game/ui/companions/companion_upgrade.h"
#include "game/ui/companions/pet_ui_controller.h"
#include "game/ui/hud/counters.h"
#include "game/ui/settings/settings_manager.h"
#include "game/ui/sheet/sheet.h"
#include "tests/scratch.h"
#include "tests/start.h"
#include "tests/visitor.h"

using engine::store::Value, engine::store::Values;
using Prefs = FileBasedPrefs;

namespace {

class SuddenEnd : public testing::Test {
 protected:
  const std::string data = newScratchFolder();
  std::optional<engine::Game> game{engine::GameOptions{
      .content = "content", .baked = "baked", .data = data, .headless = true, .seed = 3}};

  ~SuddenEnd() override {
    game.reset();
    removeScratchFolder(data);
  }

  void enter(const char* scene) {
    engine::scenes::load(scene);
    game->run(2);
  }

  bool reachesTheDisk(const std::map<std::string, int>& wanted) const {
    const Values values = storeOnDisk(data);
    return std::ranges::all_of(wanted, [&](const auto& pair) {
      const auto found = values.find(pair.first);
      return found != values.end() && found->second == Value(pair.second);
    });
  }
};

}  // namespace

TEST_F(SuddenEnd, keepsWhatWasBoughtAndSetOutsideOfARun) {
  skipLessons();
  for (const char* building : {"bld_base", "bld_war"}) Prefs::SetInt(building, 1);
  Prefs::SetInt("resetSkillPoints_137", 1);
  Prefs::SetInt(keys::money, 1000);
  Prefs::SetInt(keys::gems, 100);
  Prefs::SetInt("curPoints0", 10);
  enter("Base");
  BaseManager& camp = *BaseManager::Instance;
  const auto pockets =
      std::ranges::find(camp.buildingsDB, "pockets", [](const auto& b) { return b->nameID; });
  camp.ButtBuilding(int(pockets - camp.buildingsDB.begin()));
  camp.ButBuy();
  game->frame();
  const int left = Prefs::GetInt(keys::money);
  EXPECT_LT(left, 1000);
  EXPECT_TRUE(reachesTheDisk({{keys::money, left}, {"bld_pockets", 1}}));

  MoneyGemsPanel::Instance->OpenExchange();
  game->run(0.5);
  const auto exchange = engine::findFirst<PurchaseManagerData>();
  exchange->BuyGold_Button(0);
  Visitor::readQuestion();
  exchange->BuyGold_Accept();
  game->frame();
  EXPECT_LT(Prefs::GetInt(keys::gems), 100);
  EXPECT_TRUE(reachesTheDisk(
      {{keys::money, Prefs::GetInt(keys::money)}, {keys::gems, Prefs::GetInt(keys::gems)}}));

  enter("characters");
  engine::findFirst<ChoseCharsManager>()->UpgradeAttribute(0);
  game->frame();
  EXPECT_TRUE(reachesTheDisk({{"curPoints0", 9}, {"WARRIOR_endurance", 1}}));
}

// The run's purse is saved together with its floor. Otherwise, a coin could be in both.
TEST_F(SuddenEnd, keepsAnOptionThatIsSetInARunButNothingElse) {
  SettingsManager::StaticResetAllSettings();
  Prefs::SetInt(keys::gems, 5);
  enter("sandbox");
  ASSERT_TRUE(reachesTheDisk({{keys::gems, 5}, {keys::camShake, 1}}));
  Prefs::SetInt(keys::gems, 6);
  SettingsManager::Instance->_cam_shake->value(false);
  game->frame();
  EXPECT_TRUE(reachesTheDisk({{keys::camShake, 0}}));
  EXPECT_EQ(storeOnDisk(data).at(keys::gems), Value(5));
}

// Test play must not change progress. After a map, the player's own hero must be selected again.
TEST_F(SuddenEnd, leavesWhatWasThereBeforeAMap) {
  const std::string map = engine::resources::find<engine::TextAsset>("Maps/TollHouse")->text;
  const char* const killsOfRaid = "statsCur_char1_killedCreatures";
  for (const bool isTest : {false, true}) {
    Prefs::SetString(keys::customMapDATA, map);
    Prefs::SetInt(keys::Editor_FromGameBrowser, !isTest);
    Prefs::SetInt(keys::gems, 5);
    Prefs::SetInt(keys::curChar, 1);
    Prefs::SetInt(killsOfRaid, 1);
    enter("CUSTOM_MAP");
    for (const char* start : {"first", "second"}) {
      for (const char* key : {keys::gems, keys::curChar, killsOfRaid}) Prefs::SetInt(key, 4);
      engine::store::flushNow();
      const Values values = storeOnDisk(data);
      EXPECT_EQ(values.at(keys::gems), Value(isTest ? 5 : 4)) << start;
      EXPECT_EQ(values.at(keys::curChar), Value(1)) << start;
      EXPECT_EQ(values.at(killsOfRaid), Value(1)) << start;
      if (start == std::string("first")) CustomMapManager::Current()->RestartMap();
      game->run(4);
    }
    enter("EDITOR_Scene_New");
    EXPECT_EQ(Prefs::GetInt(keys::gems), isTest ? 5 : 4);
    EXPECT_EQ(Prefs::GetInt(keys::curChar), 1);
    EXPECT_EQ(Prefs::GetInt(killsOfRaid), 1);
    EXPECT_FALSE(Prefs::HasKey(keys::customMapDATA)) << "each start would read it";
  }
  Prefs::SetString(keys::customMapDATA, map);
  enter("CUSTOM_MAP");
  Prefs::SetInt(keys::gems, 4);
  game.reset();
  EXPECT_EQ(storeOnDisk(data).at(keys::gems), Value(5)) << "after a window that was closed";
}

TEST_F(SuddenEnd, keepsWhatPointsWereSpentOnInARun) {
  skipLessons();
  for (const auto& [key, value] : std::map<std::string, int>{
           {"bld_petTrapper", 1}, {"bld_animals", 4}, {"dog0", 1}, {"curPoints0", 60}})
    Prefs::SetInt(key, value);
  Prefs::SetString("pet0", "dog0");
  enter("_shop");
  game->run(2);  // until the place has been saved
  GameManager& run = *GameManager::Instance;
  run.CSM->SetCharacter(run.Player_Mine());
  run.CSM->UpgradeAttribute(0);
  run.CSM->ApplyUpgrades();
  game->frame();
  EXPECT_TRUE(reachesTheDisk({{"WARRIOR_endurance", 1}, {"curPoints0", 59}}));

  const auto trapper =
      engine::spawn(engine::resources::find<engine::SceneObject>("ui/companions/camp"),
                    run.canvas_menu)
          ->get<PetUpgradeInCamp>();
  trapper->Initialize(run.Player_Mine(), {});
  game->run(0.5);
  trapper->petUI->Upd(1);
  game->frame();
  EXPECT_TRUE(reachesTheDisk({{"dog0_dmg", 1}, {"curPoints0", 58}}));
}
