/*
 * Checks rules of the tower and the bestiary directly on their classes, without playing a scene.
 * What the tests share is the store of preferences: it holds gems, bought modifiers, the place in
 * the queue and the kills, and the tests write to it to set up a case and read the results from
 * it.
 */
#include <gtest/gtest.h>

#include "engine/scene/game.h"
#include "engine/scene/scene.h"
#include "game/flow/analytics.h"
#include "game/flow/tower/tower_mods.h"
#include "game/flow/world_map.h"
#include "game/foundation/prefs.h"
#include "game/monsters/mob.h"

using Prefs = FileBasedPrefs;
using Mods = TowerMod::ModTypes;

class FlowRules : public testing::Test {
 protected:
  engine::Game game{{.content = "content", .baked = "baked", .headless = true}};
};

TEST_F(FlowRules, towerModifiersAreFoundBoughtAndSwitchedOn) {
  const auto all = TowerModsDB::Instance();
  EXPECT_EQ(all->GetAllMods().size(), 23u);
  const auto big = all->GetTowerMod(Mods::LocationsBig),
             giant = all->GetTowerMod(Mods::LocationsGiant);
  bool refresh = false;
  // A modifier that has not been bought cannot be switched on.
  giant->ChangeStateTemp(true, refresh);
  EXPECT_FALSE(giant->isActive(true));

  // Without gems the purchase does nothing, which is why it is tried once before and once after
  // they are stored.
  giant->Buy();
  EXPECT_FALSE(giant->IsBuyed());
  Prefs::SetInt("gems", 10000);
  giant->Buy();
  big->Buy();
  big->ChangeStateTemp(true, refresh);
  EXPECT_FALSE(refresh);
  giant->ChangeStateTemp(true, refresh);
  EXPECT_TRUE(refresh);  // the two exclude each other
  EXPECT_FALSE(big->isActive(true));
  EXPECT_TRUE(giant->isActive(true));

  // Unlike the temporary state above, the stored one counts only inside the tower: there is no
  // bonus until ObsidianTowerMode is 1.
  Prefs::SetInt("towerMods_LocationsGiant", 3);
  const auto bonus = [&] {
    auto& inRun = engine::createObject("run")->add<TowerGame_ModsManager>();
    inRun.modifiersList = {big, giant};
    inRun.RefreshList();
    return inRun.GetModifiersBonus();
  };
  EXPECT_FALSE(TowerMod::isActive(Mods::LocationsGiant));
  EXPECT_EQ(bonus(), 0);
  Prefs::SetInt("ObsidianTowerMode", 1);
  EXPECT_TRUE(TowerMod::isActive(Mods::LocationsGiant));
  EXPECT_EQ(bonus(), giant->modScoreValue);
}

TEST_F(FlowRules, towerLeadsThroughItsPlacesInTurn) {
  const auto places = WorldManager::AllAvailableLocations();
  // Each call moves the queue on by itself. With ten places it would start at 8 and give the
  // places 8, 9 and then 0.
  Prefs::SetInt("tower_queueNumber", int(places.size()) - 2);
  EXPECT_EQ(WorldManager::GetNextLocation(), places.end()[-2]);
  EXPECT_EQ(WorldManager::GetNextLocation(), places.back());
  EXPECT_EQ(WorldManager::GetNextLocation(), places.front());
}

TEST_F(FlowRules, killsAreCountedForTheBestiary) {
  Mob& mob = engine::createObject("mob")->add<Mob>();
  mob.creatureID = "rat";
  mob.faction = c::Factions::Monster;
  // The weaker rat comes second, so the highest level has to stay 5.
  for (int level : {5, 3}) {
    mob.lvl = level;
    AnalyticsManager::OnKillingMob(&mob);
  }
  mob.upper = MobUppers::vampire;
  AnalyticsManager::OnKillingMob(&mob);
  mob.faction = c::Factions::Human;
  AnalyticsManager::OnKillingMob(&mob);
  // The vampire counts both as a rat and under its own key, which makes three. The human is left
  // out, although its creatureID is the same.
  EXPECT_EQ(Prefs::GetInt("besty_count_rat", 0), 3);
  EXPECT_EQ(Prefs::GetInt("besty_max_rat", 0), 5);
  EXPECT_EQ(Prefs::GetInt("besty_upper_vampire_rat", 0), 1);
}
