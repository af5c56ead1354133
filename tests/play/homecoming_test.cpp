// Leaving a run alive, alone and together, and the way back into the same run.
#include "engine/assets/resources.h"
#include "engine/scene/scene.h"
#include "engine/ui/text/label.h"
#include "game/camp/preparation/items_shop_manager.h"
#include "game/dungeon/usables/stairs.h"
#include "game/dungeon/usables/teleports.h"
#include "game/input/key_binding.h"
#include "game/input/player_input_manager.h"
#include "game/items/equipment.h"
#include "game/ui/inventory/inventory_manager.h"
#include "tests/play/runs/result.h"
#include "tests/play/runs/whole_run.h"
#include "tests/visitor.h"

using engine::Ref;
using Names = std::vector<std::string>;

class Homecoming : public RunEnd {
 protected:
  static Ref<SO_Item> item(const char* name) {
    return Character::ItemCopy(engine::resources::find<SO_Item>(name));
  }
  Names bagOf(int player) {
    Names names;
    for (const auto& thing : run().Player_Mine(player)->inventory) names.push_back(thing->Name);
    std::ranges::sort(names);
    return names;
  }
  void useWithE(const engine::Component& thing) {
    run().Player_Mine(0)->object().position(thing.object().position());
    game.run(0.3);
    press("E");
  }
  void takeRuneToCamp() {
    const auto hero = run().Player_Mine(0);
    hero->inventory.insert(hero->inventory.begin(), item("RunePortal_Camp"));
    press("Tab");
    click("cell0");
    click("butUse");
    if (!GameManager::isInGame()) press("Tab");
    const auto portal = engine::findByName("Portal_Yellow (Clone)");
    ASSERT_TRUE(portal);
    useWithE(*portal->get<UO_Move_to_Location>());
    ASSERT_TRUE(arrives("_shop"));
  }
};

TEST_F(Homecoming, aRuneLeadsToTheCampAndBackOnce) {
  goDown();
  EXPECT_EQ(bagOf(0), (Names{"bread", "healthPotion"}));  // and nothing that costs gems
  const engine::Vec2 stairs = engine::findFirst<UO_Stairs>()->object().position();
  const engine::Vec2 start = run().Player_Mine()->object().position();
  ASSERT_NO_FATAL_FAILURE(takeRuneToCamp());

  // A second one would lead from the camp into the camp.
  run().Player_Mine()->AddItem(item("RunePortal_Camp"), {}, false, false);
  for (const char* slot : {"1", "2", "3", "4", "5"}) press(slot);
  EXPECT_FALSE(engine::findByName("Portal_Yellow (Clone)"));

  useWithE(*engine::findFirst<UO_Stairs>());
  ASSERT_TRUE(arrives("floor_catacombs"));
  EXPECT_EQ(run().curDungLvl, 1);
  EXPECT_EQ(engine::Vec2(engine::findFirst<UO_Stairs>()->object().position()), stairs);
  EXPECT_LT((engine::Vec2(run().Player_Mine()->object().position()) - start).length(), 3);
  EXPECT_FALSE(engine::findByName("Portal_Yellow (Clone)"));
  EXPECT_EQ(std::ranges::count(bagOf(0), "RunePortal_Camp"), 1);
}

TEST_F(Homecoming, aPortalLeadsToTheStairsOfAClearedFloor) {
  goDown();
  run().PIM->CharacterStats_ShowPortal(true);
  click("btn_createPortal");
  const auto fromHero = [&](const auto& portal) {
    return (portal->object().position() - run().Player_Mine()->object().position()).length();
  };
  const auto portals = engine::findAll<UO_RandomTeleport>();
  const auto nearest = std::ranges::min_element(portals, {}, fromHero);
  ASSERT_NE(nearest, portals.end());
  useWithE(**nearest);
  EXPECT_LT(fromHero(engine::findFirst<UO_Stairs>()), 3);
}

TEST_F(Homecoming, twoHeroesSellBothBagsAndGoOnWithTheirOwnGear) {
  goDownTogether();
  for (const auto& [player, name] : {std::pair{0, "mace"}, {1, "longBow"}})
    run().Player_Mine(player)->Weapon = engine::as<SO_ItemWeapon>(item(name));
  ASSERT_NO_FATAL_FAILURE(takeRuneToCamp());
  Prefs::SetInt("curDeep", 3);
  run().Player_Mine(0)->inventory = {item("silver")};
  run().Player_Mine(1)->inventory = {item("silver"), item("silver"), item("lifeCross")};
  run().Player_Mine(0)->get<PlayerController>()->AddScore(5000);
  const int score = run().Player_Mine(0)->get<PlayerController>()->GetScore();
  run().FinishGame();
  ASSERT_TRUE(skipsResult());
  EXPECT_EQ(resultLines().at(DeathResultLine::ResultType::ItemsSell), "450");
  ASSERT_TRUE(goesHome());

  goDownTogether();
  ASSERT_EQ(heroes(), 2);
  EXPECT_EQ(run().curMoney, 450);
  EXPECT_EQ(run().curDungLvl, 3);
  EXPECT_EQ(Prefs::GetInt("towerScoreOnStart"), score);  // his, not his friend's
  EXPECT_EQ(run().Player_Mine(0)->Weapon->Name, "mace");
  EXPECT_EQ(run().Player_Mine(1)->Weapon->Name, "longBow");
  EXPECT_EQ(std::ranges::count(bagOf(0), "lifeCross"), 0);
  EXPECT_EQ(std::ranges::count(bagOf(1), "lifeCross"), 1);
}

TEST_F(Homecoming, whoCameHomeAsAGhostLivesWhenHeGoesDownAlone) {
  goDownTogether();
  kill(1);
  run().ReturnToTheFortress();
  ASSERT_TRUE(goesHome());
  goDown({.hero = CharacterClasses::ARCHER});
  ASSERT_EQ(heroes(), 1);
  EXPECT_TRUE(run().Player_Mine()->alive);
}

TEST_F(Homecoming, whatHeSellsAtHomeIsGoneWhenHeGoesOn) {
  goDown();
  const auto hero = run().Player_Mine();
  hero->Weapon = engine::as<SO_ItemWeapon>(item("mace"));
  hero->Art1 = engine::as<SO_ItemTrash>(item("necklace"));
  hero->inventory = {item("luckyCoin"), item("lantern")};
  ASSERT_NO_FATAL_FAILURE(takeRuneToCamp());
  run().FinishGame();
  ASSERT_TRUE(goesHome());

  engine::scenes::load("characters");
  game.run(1.5);
  ItemsShopManager& shop = *ItemsShopManager::Instance;
  const int coins = Prefs::GetInt("money");
  const int worth = shop.dungHasItems.at(0)->PriceSell() + item("necklace")->PriceSell();
  shop.TabButton(int(ItemsShopManager::ShopTabs::Items));
  shop.SlotBut(0);
  shop.WarningComplete();
  shop.TabButton(int(ItemsShopManager::ShopTabs::Equipment));
  shop.ShowEquipmentShop(6);
  shop.Btn_SellEquipment();
  shop.WarningComplete();
  EXPECT_EQ(Prefs::GetInt("money"), coins + worth);

  engine::scenes::load("Base");
  ASSERT_TRUE(arrives("Base"));
  goDown();
  EXPECT_EQ(run().Player_Mine()->Weapon->Name, "mace");
  EXPECT_FALSE(run().Player_Mine()->Art1);
  EXPECT_EQ(std::ranges::count(bagOf(0), "luckyCoin"), 0);
  EXPECT_EQ(std::ranges::count(bagOf(0), "lantern"), 1);
}

TEST_F(Homecoming, whoComesHomeGoesOnInTheRaidThatHeLeft) {
  Prefs::SetInt("catacombsEndless", 1);
  goDown({.place = "catacombsEndless"});
  run().Player_Mine()->get<PlayerController>()->AddScore(2000);
  ASSERT_NO_FATAL_FAILURE(takeRuneToCamp());
  run().FinishGame();
  ASSERT_TRUE(goesHome());
  EXPECT_EQ(Prefs::GetInt("catacombs_score"), 200);  // the camp has no record of its own

  goDown();  // the map leads him back
  EXPECT_TRUE(GameManager::isEndless());
  run().Player_Mine()->get<PlayerController>()->AddScore(500);
  kill(0);
  ASSERT_TRUE(skipsResult());
  EXPECT_EQ(resultLines().at(DeathResultLine::ResultType::Score), "250");
  EXPECT_EQ(Prefs::GetInt("catacombs_score"), 250);
  ASSERT_TRUE(goesHome());

  goDown({.place = "catacombs"});
  EXPECT_FALSE(GameManager::isEndless());
}
