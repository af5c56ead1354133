#include "game/flow/tower/tower_run.h"

#include <gtest/gtest.h>

#include "engine/core/log.h"
#include "engine/input/devices.h"
#include "engine/render/camera.h"
#include "engine/scene/game.h"
#include "engine/scene/scene.h"
#include "engine/ui/control.h"
#include "engine/ui/dropdown.h"
#include "engine/ui/text/label.h"
#include "game/dungeon/run/game_manager.h"
#include "game/flow/fading.h"
#include "game/flow/tower/tower_mods.h"
#include "game/flow/world_map.h"
#include "game/foundation/keys/settings.h"
#include "game/foundation/prefs.h"
#include "game/input/key_binding.h"
#include "game/ui/rows/tower_row.h"
#include "tests/start.h"
#include "tests/visitor.h"

using Prefs = FileBasedPrefs;
using With = Visitor::With;
using Values = std::vector<std::pair<std::string, int>>;

namespace {

class Tower : public testing::Test {
 protected:
  engine::Game game{{.content = "content", .baked = "baked", .headless = true, .seed = 1}};

  ~Tower() override { EXPECT_EQ(engine::log::count(engine::log::Level::Error), 0); }

  void open(const Values& stored) {
    Prefs::DeleteAll();
    const Values opened{{"catacombs", 1},
                        {"ruinsEndless", 1},
                        {"altarOfLight", 1},
                        {"obsidianTowerEndless", 30},
                        {"CurLocation_0", 15}};
    for (const Values& values : {opened, stored})
      for (const auto& [key, value] : values) Prefs::SetInt(key, value);
    engine::scenes::load("world");
    ASSERT_TRUE(arrivesAt("world"));
  }
  static TowerMapManagerUI& window() { return *engine::findFirst<TowerMapManagerUI>(); }
  static void expect(const Values& values) {
    for (const auto& [key, value] : values) EXPECT_EQ(Prefs::GetInt(key, -77), value) << key;
  }
  static std::vector<int> positions(bool temp) {
    std::vector<int> all;
    for (const auto& [position, place] : TowerMapManagerUI::GetSortedLocations(temp))
      all.push_back(position);
    return all;
  }
};

}  // namespace

TEST_F(Tower, aRunIsMadeUpWithAnyDevice) {
  for (const With device : Visitor::everyDevice) {
    SCOPED_TRACE(int(device));
    open({{"towerMods_MobsMany", 1}, {"towerMods_Darkness", 2}, {"gems", 501}});
    Visitor visitor(device);
    const auto answer = [&](const char* button, const char* onPad) {
      game.run(0.4);
      device == With::Gamepad ? visitor.press(onPad) : visitor.use(button);
      game.run(0.5);
    };
    visitor.use("Btn_Start");
    game.run(0.5);
    visitor.use("toggle_bosses");
    visitor.use("but_locList");
    game.run(0.5);
    visitor.use("places/catacombs");
    visitor.use("acceptPlaces");
    game.run(0.5);
    visitor.use("but_modsList");
    game.run(0.5);
    EXPECT_FALSE(Visitor::find("modifiers/Rush"));  // not found yet
    visitor.use("modifiers/MobsMany");
    answer("WarningPopup/btn_confirm", "a");
    expect({{"gems", 1}, {"towerMods_MobsMany", 2}});
    visitor.use("modifiers/MobsMany");
    visitor.use("modifiers/Darkness");
    EXPECT_EQ(Visitor::find("bonusOfList/text")->get<engine::Label>()->text(), "+35%");
    visitor.use("acceptModifiers");
    game.run(0.5);
    visitor.use("btn_startGame");
    const auto second = std::next(TowerMapManagerUI::GetSortedLocations(false).begin())->second;
    ASSERT_TRUE(arrivesAt("floor_" + engine::enumName(second)));
    expect({{"ObisidianTower_BossMod", 1},
            {"ObsidianTowerMode", 1},
            {"Endless", 1},
            {"CurLocation_0", 15},
            {"towerMods_MobsMany", 3},
            {"towerMods_Darkness", 3}});
    const GameManager& run = *GameManager::Instance;
    EXPECT_EQ(run.curDungLvl, 1);
    EXPECT_FLOAT_EQ(run.TowerModifier(), 1.35f);
    EXPECT_EQ(run.get<TowerGame_ModsManager>()->GetModifiersBonus(), 35);
    EXPECT_TRUE(run.DarknessObject);
    for (const int light : {1, 0}) {
      Prefs::SetInt(keys::set_light, light);
      GameManager::Instance->UpdateLighting();
      EXPECT_EQ(engine::CameraView::main()->ambient.a, light) << "else the floor's own light";
    }
  }
}

TEST_F(Tower, backLeavesTheInnermostWindowAndWhatWasEditedThere) {
  open({{"towerMods_Darkness", 2}});
  Visitor visitor(With::Gamepad);
  visitor.use("Btn_Start");
  game.run(0.5);
  const auto before = positions(false);
  visitor.use("but_locList");
  game.run(0.5);
  visitor.use("places/catacombs");
  EXPECT_EQ(positions(true).front(), -1);
  visitor.back();
  game.run(0.5);
  EXPECT_EQ(positions(true), before);
  visitor.use("but_modsList");
  game.run(0.5);
  visitor.use("modifiers/Darkness");
  visitor.back();
  game.run(0.5);
  expect({{"towerMods_Darkness", 2}, {"towerMods_temp_Darkness", 2}});
  EXPECT_TRUE(window().isOpen());
  visitor.back();
  game.run(0.5);
  EXPECT_FALSE(window().isOpen());
  EXPECT_EQ(engine::scenes::active()->name(), "world");
}

TEST_F(Tower, placesChangeTheirTurnAndStayInOrOut) {
  open({});
  WorldManager::Instance->StartObisidianTower();
  window().But_LocScreenShow();
  const auto placeAt = [](int position) {
    return TowerMapManagerUI::GetSortedLocations(true).at(position);
  };
  const Locations first = placeAt(1), second = placeAt(2);
  window().LocScreen_ChangeActive(1, false);
  window().LocScreen_ChangeIndex(2, true);  // skips one that is left out
  EXPECT_EQ(placeAt(1), second);
  EXPECT_EQ(placeAt(-2), first);
  window().LocScreen_ChangeIndex(1, true);  // already the first
  EXPECT_EQ(placeAt(1), second);
  for (const int position : positions(true)) window().LocScreen_ChangeActive(position, false);
  window().But_LocScreenAccept();
  EXPECT_FALSE(window().btn_startGame->interactable());
}

TEST_F(Tower, keepsTheChosenFloorBesideARunThatWaits) {
  open({});
  Prefs::SetInt("CurDeepChar_0_location_15", 37);
  WorldManager::Instance->StartObisidianTower();
  auto& floors = *window().dd_locationStartFloor;
  EXPECT_EQ(floors.options[1], "Floor 1");
  for (const int entry : {2, 0, 1}) {
    floors.value(entry);
    window().But_LocScreenShow();
    window().But_LocScreenAccept();
    window().But_ModScreenShow();
    window().But_ModScreenCancel();
    EXPECT_EQ(floors.value(), entry);
    expect({{"tower_locationStartFloor", entry}});
  }
}

TEST_F(Tower, beginsWhereTheHeroHasBeen) {
  const struct {
    int own, chosen;  // own: floor of his own run, or -1; chosen: the selected entry
    std::size_t offered;
    int floor, bosses, skipped;
  } cases[] = {{-1, 0, 4, 1, 0, 0},
               {-1, 3, 4, 25, 11, 25},
               {37, 0, 5, 37, 3, 4},
               {37, 3, 5, 10, 3, 4},
               {-1, 5, 4, 25, 11, 25}};
  for (const auto& c : cases) {
    SCOPED_TRACE(c.own * 10 + c.chosen);
    open({{"towerBossLvlCounter0", 3},
          {"tower_locationSize", 7},
          {"towerMods_RareCamp", 3},
          {"tower_locationStartFloor", c.own < 0 ? c.chosen : 0}});
    Prefs::SetInt("CurDeepChar_0_location_15", c.own);
    Prefs::SetInt("addClearedFloors_0_15", 4);
    WorldManager::Instance->StartObisidianTower();
    auto& floors = *window().dd_locationStartFloor;
    EXPECT_EQ(floors.options.size(), c.offered);
    if (c.own > 0) floors.value(c.chosen);
    window().But_StartGame();
    expect({{"curDeep", c.floor},
            {"towerBossLvlCounter0", c.bosses},
            {"addClearedFloors_0_15", c.skipped},
            {"ObsidianTowerMode_NextDeep", c.floor - 1 + 3}});
    if (c.own > 0 && c.chosen == 0) continue;
    ASSERT_TRUE(arrivesAt("floor_catacombs"));
    EXPECT_EQ(Fading::TraderChance(0), 0) << "ten floors without a camp have just begun";
    Prefs::SetInt("CurDeepChar_0_location_15", -1);
    Prefs::SetInt("reloadDung", 1);  // as when the run is restarted
    engine::scenes::load("world");
    ASSERT_TRUE(arrivesAt("floor_catacombs"));
    EXPECT_EQ(GameManager::Instance->curDungLvl, c.floor);
    EXPECT_EQ(Fading::TraderChance(0), 0) << "restarted";
  }
}

// The second player's hero may later continue alone.
TEST_F(Tower, aFriendWithoutARunOfHisOwnCountsAsTheFirstPlayerDoes) {
  open({});
  engine::input::fake::connectPad();
  KeyBinding::Instance->AutoAddSecondPlayer();
  const struct {
    int own, chosen;  // own: the first hero's floor, or -1; chosen: the selected entry
    int bosses, skipped;
  } cases[] = {{-1, 3, 11, 25}, {37, 0, 3, 4}};
  for (const auto& c : cases) {
    SCOPED_TRACE(c.own);
    open({{"curCharAlt", 2}, {"towerBossLvlCounter0", 3}, {"towerBossLvlCounter2", 7}});
    ASSERT_TRUE(KeyBinding::isSplitScreen());
    Prefs::SetInt("tower_locationStartFloor", c.chosen);
    Prefs::SetInt("CurDeepChar_0_location_15", c.own);
    Prefs::SetInt("addClearedFloors_0_15", 4);
    WorldManager::Instance->StartObisidianTower();
    window().But_StartGame();
    expect({{"towerBossLvlCounter2", c.bosses}, {"addClearedFloors_2_15", c.skipped}});
  }
}
