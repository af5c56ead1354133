// What heroes own after a game that ended in the middle: nothing may be lost or duplicated.
#include <gtest/gtest.h>

#include <set>

#include "engine/assets/resources.h"
#include "engine/core/date.h"
#include "engine/platform/web.h"
#include "engine/scene/scene.h"
#include "engine/storage/json.h"
#include "engine/ui/control.h"
#include "game/combat/effects/effect_asset.h"
#include "game/dungeon/run/dead_character.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/usables/stairs.h"
#include "game/dungeon/usables/trader.h"
#include "game/flow/fading.h"
#include "game/flow/rest.h"
#include "game/foundation/keys/buildings.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/keys/run.h"
#include "game/foundation/keys/saves.h"
#include "game/foundation/keys/settings.h"
#include "game/foundation/prefs.h"
#include "game/heroes/character.h"
#include "game/heroes/perks/perk.h"
#include "game/heroes/perks/perk_screen.h"
#include "game/items/drop.h"
#include "game/items/equipment.h"
#include "game/monsters/bosses/boss_ai.h"
#include "game/ui/forge/crafting_forge_ui.h"
#include "game/ui/inventory/inventory_manager.h"
#include "game/ui/inventory/inventory_tabs.h"
#include "tests/play/player/hands.h"
#include "tests/play/runs/resumed.h"
#include "tests/play/runs/saved_run.h"
#include "tests/scratch.h"

using engine::Ref;
using Prefs = FileBasedPrefs;
using resumed::run, resumed::make, resumed::equip;

// The gold is paid a second after arriving on the next floor. Treasuries and bosses on the way are
// not saved, so closing the game there leads back to the floor before, with its coins.
TEST(Resume, paysOnceWhatAMachineGatheredOnTheFloorBefore) {
  struct Case {
    const char *name, *stop;  // stop: where the game is closed on the way; null: it is killed
    double seconds;
    bool isPaid;
  };
  for (const auto& [name, stop, seconds, isPaid] :
       {Case{"killed on arriving", nullptr, 0, true}, Case{"killed later", nullptr, 2, true},
        Case{"closed in a treasury", "_treasury1", 2, false},
        Case{"closed before a boss", "floor_catacombsBoss", 2, false}}) {
    SCOPED_TRACE(name);
    SavedRun saved(3);
    saved.prepare = [] { Prefs::SetInt("bld_autoLoot", 1); };
    saved.begin("floor_catacombs", 3);
    saved.game->run(2);
    run().floorWasCleared = true;
    engine::findFirst<UO_Stairs>()->OnUse();
    const int gathered = Prefs::GetInt(keys::autoLootCoins);
    ASSERT_GT(gathered, 0);
    if (stop) Fading::LoadScene(stop, false, true, false);
    ASSERT_TRUE(saved.arrive());
    saved.game->run(0.1);
    // Saves the game before the payment.
    for (const bool hasFocus : {false, true}) saved.game->focus(hasFocus);
    run().Continue();
    saved.game->run(seconds);
    Prefs::ManualySave();  // as after changing an option
    saved.game->frame();
    if (stop)
      saved.end();
    else
      saved.kill();
    ASSERT_TRUE(saved.resume());
    saved.game->run(2);
    EXPECT_EQ(run().curMoney + run().moneyMod, isPaid ? gathered : 0);
  }
}

TEST(Resume, paysWhatAMachineGatheredAfterATreasuryOrAtTheEndOfTheRun) {
  for (const bool continues : {true, false}) {
    SCOPED_TRACE(continues);
    SavedRun saved(3);
    saved.prepare = [] { Prefs::SetInt(keys::autoLootCoins, 50); };
    saved.begin("_treasury1", 3);
    saved.game->run(2);
    EXPECT_EQ(run().curMoney + run().moneyMod, 0);
    if (continues) {
      run().floorWasCleared = true;
      UO_Stairs::AutoFloorLoot();  // there must be nothing left to collect
      Fading::LoadScene("floor_catacombs", false, true, false);
      ASSERT_TRUE(saved.arrive());
      saved.game->run(2);
    } else {
      run().CharacterDeath(run().Player_Mine());
    }
    EXPECT_EQ(run().curMoney + run().moneyMod, 50);
    EXPECT_EQ(Prefs::GetInt(keys::autoLootCoins), 0);
  }
}

// Opening the dead hero's body deletes it, so from then on the floor's save must have his items.
TEST(Resume, keepsWhatWasTakenFromAFallenHeroAfterACrash) {
  SavedRun saved(3);
  saved.begin("floor_catacombs", 3);
  saved.game->run(3);  // until the floor's first save is finished
  const std::string warriorsBody = keys::DeadCharacterData_ + std::string("0");
  const auto hero = run().Player_Mine();
  equip(hero);
  // Except for what he wears.
  const auto found = [] {
    std::multiset<std::string> names;
    for (const auto& item : run().Player_Mine()->inventory) names.insert(item->Name);
    for (const auto& drop : engine::findAll<ItemDrop>())
      if (drop->item) names.insert(drop->item->Name);
    std::erase_if(names, [](const std::string& name) {
      return name != "barbute" && name != "chainMail" && name != "rustySword" && name != "fireRing";
    });
    return names;
  };
  run().SaveDeadCharacterItems(hero);
  for (const Ref<SO_Item>& worn :
       std::initializer_list<Ref<SO_Item>>{hero->Head, hero->Body, hero->Weapon, hero->Ring1})
    ++worn->uniqueID;  // as if the next hero wore other items
  engine::spawn(engine::resources::find<engine::SceneObject>("Objects/FallenWarrior"),
                {engine::Vec2(hero->object().position())});
  saved.game->run(0.3);
  Hands hands;
  hands.tap(Hands::Deed::Use);
  saved.game->run(0.3);
  hands.endTaps();
  const auto before = found();
  ASSERT_GE(before.size(), 4u);
  ASSERT_FALSE(Prefs::HasKey(warriorsBody));
  saved.kill();
  ASSERT_TRUE(saved.resume());
  EXPECT_EQ(found(), before);
  EXPECT_FALSE(Prefs::HasKey(warriorsBody));
}

TEST(Resume, goesOnWithWhatIsLeftOfTheHerosRest) {
  SavedRun saved(3);
  saved.prepare = [] {
    Prefs::SetInt(keys::bld_tavern, 1);
    TimePrefs::SaveRestBuffRemaining(0, 10);
  };
  const auto rest = [] { return run().Player_Mine()->BuffsGet(BuffTypes::XP_mod_rest); };
  engine::web::useStandIn([](const engine::web::Request&) {
    return std::optional(engine::web::Answer{{}, "", {{"date", engine::Date::utc().toHttp()}}});
  });
  saved.begin("floor_catacombs", 3);
  saved.game->run(13);
  for (const auto leave : {&SavedRun::end, &SavedRun::kill}) {
    ASSERT_TRUE(rest());
    EXPECT_NEAR(rest()->timeReal() / 60, 9.75, 0.1);
    (saved.*leave)();
    ASSERT_TRUE(saved.resume());
    saved.game->run(1);
  }
  ASSERT_TRUE(rest());
  rest()->timeReal(0);
  saved.game->run(0.2);
  EXPECT_FALSE(rest());
  EXPECT_EQ(TimePrefs::LoadRestBuffRemaining(0), 0);
  engine::web::useStandIn(engine::web::localServer);
}

TEST(Resume, keepsWhatWasBoughtInTheCampAfterACrash) {
  SavedRun saved(3);
  saved.prepare = [] {
    Prefs::SetInt("metTrader", 1);  // he trades without a dialogue first
    Prefs::SetInt(keys::bld_trader, 4);
  };
  saved.begin("_shop", 4);
  saved.game->run(3);  // until the camp's first save is finished
  for (const bool hasFocus : {false, true}) saved.game->focus(hasFocus);  // saves it again
  const auto carried = [] {
    std::multiset<std::string> names;
    for (const auto& item : run().Player_Mine()->inventory) names.insert(item->Name);
    return names;
  };
  const auto before = carried();
  run().AddMoney(50'000, false, true, false);
  const auto shop = engine::findFirst<UO_Shop>();
  run().DisplaySell(shop, shop->_onlyTradeItems);
  run().InvTabs->ChangeTab(int(InventoryTabs::Tabs::TRADE));
  InventoryManager& bag = *run().Inventory;
  for (int ware = 0; ware < 5 && carried() == before; ++ware) {
    bag.OnSlotDown(ware);
    bag.butSell->click();
  }
  const auto bought = carried();
  ASSERT_NE(bought, before);
  const int gold = run().curMoney + run().moneyMod;
  saved.game->frame();
  saved.kill();
  ASSERT_TRUE(saved.resume());
  EXPECT_EQ(carried(), bought);
  EXPECT_EQ(run().curMoney, gold);
}

// The heroes take the stairs while the bar is filling, so the cards appear while it is dark.
TEST(Resume, paysOnceForACardThatIsTakenOnTheStairs) {
  SavedRun saved(3);
  saved.begin("floor_catacombs", 3);
  saved.game->run(3);
  const auto lies = [] {
    return std::ranges::count_if(engine::findAll<ItemDrop>(), [](const auto& drop) {
      return drop->item && drop->item->Name == "mace";
    });
  };
  const auto stairs = engine::findFirst<UO_Stairs>();
  make("mace")->CreateDrop(stairs->object().position(), false);
  run().KillThemAll();
  saved.game->run(0.5);
  const auto maces = lies();
  ASSERT_GE(maces, 1);
  stairs->OnUse();
  for (int frame = 0; frame < 900 && !PassiveSkillsUI::isActive(); ++frame) saved.game->frame();
  saved.game->run(1);
  ASSERT_TRUE(PassiveSkillsUI::isActive());
  const auto screen = PassiveSkillsUI::Instance;
  const int gold = run().curMoney + run().moneyMod;
  screen->SetData(run().Player_Mine(), {engine::resources::find<Perk>("Perks/Bonuses/AddGold")});
  screen->DecideAtRandom();
  const Ref<GameManager> left = GameManager::Instance;
  for (int frame = 0; frame < 900 && left; ++frame) saved.game->frame();
  const int paid = Prefs::GetInt(keys::money);
  ASSERT_GT(paid, gold);
  saved.game.reset();  // before the next place is saved
  ASSERT_TRUE(saved.resume());
  EXPECT_EQ(run().curMoney, paid);
  EXPECT_EQ(run().Player_Mine()->PerksCounter(), 1);
  EXPECT_EQ(lies(), maces) << "the floor was saved before it was cleared away";
}

// Gems remain after the run. With an older save, he could find them again.
TEST(Resume, savesTheFloorWithWhatReachesTheDisk) {
  SavedRun saved(3);
  saved.begin("floor_catacombs", 3);
  saved.game->run(3);
  for (int gems = 1; gems <= 3; ++gems) {
    run().AddCrystall(1, false, false);
    Prefs::ManualySave();
    saved.game->frame();
    const auto disk = storeOnDisk(saved.folder);
    EXPECT_EQ(disk.at(keys::gems), engine::store::Value(gems));
    EXPECT_EQ(disk.at(keys::counter_gems), engine::store::Value(gems));  // saved with the floor
  }
  run().AddMoney(7, false, true, false);
  Fading::Instance->start(Fading::Instance->FadeToBlack_Simple());  // as when using a ladder
  saved.game->frame();
  const auto disk = storeOnDisk(saved.folder);
  EXPECT_EQ(disk.at(keys::money), engine::store::Value(7));
  EXPECT_EQ(disk.at(keys::counter_coins), engine::store::Value(7));
}

TEST(Resume, letsTheBossKeepAFallenHerosThingsAfterACrashInTheArena) {
  const std::string body = keys::DeadCharacterData_ + std::string("0");
  const std::string fallen =
      engine::json::save(DeadCharacterData{.location = c::MapTypes::CATACOMBS_BOSS,
                                           .floor = 1,
                                           .equipment = {R"({"path":"Items/Heads/hood"})"}});
  for (const bool cameFromAFloor : {true, false}) {
    SCOPED_TRACE(cameFromAFloor);
    SavedRun saved(3);
    saved.prepare = [&] { Prefs::SetString(body, fallen); };
    saved.begin(cameFromAFloor ? "floor_catacombs" : "floor_catacombsBoss", 5);
    if (cameFromAFloor) {
      saved.game->run(3);
      Fading::LoadScene("floor_catacombsBoss", false, true, false);
      ASSERT_TRUE(saved.arrive());
    }
    saved.game->run(0.5);
    engine::findFirst<BossAI>()->_creature->SetDamage(99999,
                                                      {.critical = -100, .notPlayerDamage = true});
    saved.game->run(0.5);
    ASSERT_FALSE(Prefs::HasKey(body));
    saved.game.reset();
    ASSERT_EQ(saved.resume(), cameFromAFloor);
    EXPECT_EQ(Prefs::GetString(body, ""), fallen);
  }
}

TEST(Resume, bringsBackWhatLayInTheForgeAsItWasForged) {
  SavedRun saved(3);
  saved.begin("_shop", 4);
  run().Player_Mine()->inventory.clear();
  run().AddMoney(50'000, false, true, false);
  const auto smith = CraftingForgeUI::Instance;
  smith->Show(0);
  smith->temp_buyForGold = true;
  smith->selectedItem_1 = make("broadSword");
  for (const char* ingredient : {"silver", "ruby"}) {
    smith->selectedItem_2 = make(ingredient);
    smith->CraftingAnimation_Finish();
  }
  smith->selectedItem_2 = make("steel_Ingot");
  const float damage = engine::as<SO_ItemWeapon>(smith->selectedItem_1)->MiddleDamage();
  ASSERT_TRUE(run().AutoSave(false));
  saved.end();
  ASSERT_TRUE(saved.resume());

  const auto& bag = run().Player_Mine()->inventory;
  ASSERT_EQ(bag.size(), 2u);
  const auto sword = engine::as<SO_ItemWeapon>(bag[0]);
  EXPECT_EQ(sword->Name, "runeSword");
  EXPECT_EQ(sword->MiddleDamage(), damage);
  EXPECT_EQ(sword->effects.size(), 1u);
  EXPECT_EQ(sword->emptySlotsCount, 0);
  EXPECT_EQ(bag[1]->Name, "steel_Ingot");
}

// Two partly used stacks become one, so all items behind it move.
TEST(Resume, leavesEachQuickSlotItsThing) {
  SavedRun saved(3);
  saved.begin("floor_catacombs", 1, 2);
  for (const int player : {0, 1}) {
    const auto hero = run().Player_Mine(player);
    hero->inventory = {make("silver"), make("bread"), make("bread"), make("manaPotion")};
    for (const int slot : {0, 1})
      hero->usables[slot] = engine::as<SO_ItemUsable>(hero->inventory[slot ? 1 : 3]);
  }
  saved.end();
  ASSERT_TRUE(saved.resume());
  for (const int player : {0, 1}) {
    const auto& slots = run().Player_Mine(player)->usables;
    EXPECT_EQ(slots[0]->Name + " " + slots[1]->Name, "manaPotion bread");
  }
}
