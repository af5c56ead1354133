/*
 * Runs the camp scene "_shop" headless and with a fixed seed. In one test a simulated player
 * trades with a stocked trader and must then leave by himself. The other two use the things that
 * open windows and check that nothing stays open, either after the bag or the pause came on top,
 * or after a return to the fortress. For them buildCamp writes the preferences first, then
 * enterCamp loads the scene and returns the things to use, and innermost tells which window is on
 * top.
 */
#include <gtest/gtest.h>

#include <set>

#include "engine/assets/resources.h"
#include "engine/core/time.h"
#include "engine/core/types/type.h"
#include "engine/scene/game.h"
#include "engine/scene/scene.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/usables/lids.h"
#include "game/dungeon/usables/shrines.h"
#include "game/dungeon/usables/smelting.h"
#include "game/dungeon/usables/talk.h"
#include "game/dungeon/usables/trader.h"
#include "game/dungeon/usables/usable_object.h"
#include "game/foundation/keys/buildings.h"
#include "game/foundation/prefs.h"
#include "game/heroes/character.h"
#include "game/items/equipment.h"
#include "game/ui/forge/crafting_forge_ui.h"
#include "game/ui/inventory/inventory_manager.h"
#include "game/ui/inventory/worn.h"
#include "game/ui/kit/display.h"
#include "game/ui/kit/window_layer.h"
#include "game/ui/settings/settings_manager.h"
#include "tests/play/player/player.h"
#include "tests/play/player/witness.h"
#include "tests/start.h"
#include "tests/visitor.h"

TEST(Camp, aVeteranWearsHisBestFindSellsTheRestBuysPotionsAndGoesOn) {
  engine::Game game{{.content = "content", .baked = "baked", .headless = true, .seed = 3}};
  SettingsManager::StaticResetAllSettings();
  FileBasedPrefs::SetInt(keys::bld_trader, 4);
  Player player;
  Witness witness;
  engine::scenes::load("_shop");
  game.run(1.5);
  const auto hero = player.hero();
  // The search includes inactive objects, so the shop is found even while its object is switched
  // off.
  const auto trader =
      engine::findByName("_Trader")->getInChildren<UO_Shop>(engine::SceneObject::Inactive::Include);
  // A fixed stock makes the outcome countable: the three potions have to be bought and the hood
  // has to be left.
  trader->SetInventory({"Items/Heads/hood", "Items/Potions/healthPotion:3"});
  // Of these five, one ends up worn and four are sold. The four amounts expected below add up to
  // 65 + 182 + 312 + 150 = 709, and 360 for the potions leaves 349.
  for (const char* name : {"rustySword", "gladius", "warAxe", "huntBow", "silver"})
    hero->AddItem(engine::resources::find<SO_Item>(name), {}, false, false);

  // The frame limit ends the loop if he gets stuck; the check of doing() below then fails.
  for (int frame = 0; frame < 1800 && player.doing() != "going down"; ++frame) {
    player.play();
    game.frame();
    witness.look(player);
  }
  // Comparing with an empty vector prints the faults when the check fails, which a check of
  // empty() would not.
  EXPECT_EQ(witness.faults, std::vector<std::string>{});
  EXPECT_EQ(player.doing(), "going down");
  EXPECT_EQ(hero->Weapon->Name, "warAxe");
  // This has to be an assertion, because the next line reads the first element.
  ASSERT_EQ(trader->ItemsForTrade().size(), 1u);
  EXPECT_EQ(trader->ItemsForTrade()[0]->Name, "hood");
  // 65 % of 100, 280 and 480, and all of 150; minus three potions at twice 60.
  EXPECT_EQ(GameManager::Instance->curMoney + GameManager::Instance->moneyMod,
            65 + 182 + 312 + 150 - 360);
}

template <class... Kinds>
static bool isOneOf(const engine::Ref<IUO>& thing) {
  // The fold stops at the first kind that matches.
  return (engine::is<Kinds>(thing) || ...);
}

// Returns everything that opens a window.
static std::vector<engine::Ref<IUO>> enterCamp(engine::Game& game) {
  engine::scenes::load("_shop");
  game.run(1.5);
  // The statue is spawned before the search below, so that it is there to be found.
  engine::spawn(engine::resources::find<engine::SceneObject>("Usables/SacrificeStatue"))
      ->position(GameManager::localHero()->object().position());
  game.run(0.5);
  auto things = engine::findAll<IUO>();
  // Another kind of thing that opens a window has to be added here, and its window to the set of
  // names below.
  std::erase_if(things, [](const auto& thing) {
    return !isOneOf<UO_ItemSmelting, UO_CrystalShop, UO_CraftingForge, UO_Chest, UO_PetsTrapper,
                    UO_RemovePerks, UO_SacrificeCompanion>(thing);
  });
  return things;
}

static void buildCamp() {
  SettingsManager::StaticResetAllSettings();
  storeProgress();
  for (const char* key : {"bld_petTrapper", "mysticInCamp", "dog0"}) FileBasedPrefs::SetInt(key, 1);
  FileBasedPrefs::SetInt("bld_campLevel", 4);
  // The value names the "dog0" entry that the loop above has set.
  FileBasedPrefs::SetString("pet0", "dog0");
}

// Returns an empty string when no window is open, so the tests compare with "" to prove that
// everything is closed.
static std::string innermost() {
  const auto layer = WindowLayer::innermost();
  return layer ? layer->object().templateName() : "";
}

// Both window tests must see exactly these. A thing that opens nothing adds "" to the seen names
// and so fails the comparison too. There are fewer names than kinds of things, because some kinds
// share a window.
static const std::set<std::string> windows{"ChestScreen", "InventoryGO", "forgeWindow",
                                           "money_scales", "sacrifice"};

// Uses the keyboard, which also reaches the game behind a window.
TEST(Camp, noWindowIsLeftOpenWhileTheGameGoesOn) {
  engine::Game game{{.content = "content", .baked = "baked", .headless = true, .seed = 3}};
  buildCamp();
  const auto things = enterCamp(game);
  GameManager& run = *GameManager::Instance;
  const auto hero = GameManager::localHero();
  Visitor visitor(Visitor::With::Mouse);

  std::set<std::string> seen;
  for (const auto& thing : things) {
    // Each thing is used twice, first with the bag opened over its window and then with the pause.
    for (const bool opensBag : {true, false}) {
      thing->target(hero);
      thing->OnUse();
      game.run(0.5);
      const std::string window = innermost();
      SCOPED_TRACE(window + (opensBag ? " and the bag" : " and the pause"));
      seen.insert(window);
      if (opensBag) {
        // Tab may open the bag or close it, depending on whether the window already shows it.
        // Pressing until it is hidden covers both cases.
        do visitor.press("Tab");
        while (display::isShown(run.InventoryGO));
      } else {
        run.focusChanged(false);
        run.focusChanged(true);
        visitor.back();
      }
      // One step back may only have closed the upper of two layers, so a second one is allowed,
      // but no more.
      if (run.screenState != GameManager::ScreenStates::GAME) visitor.back();
      game.run(1);
      EXPECT_EQ(innermost(), "");
      EXPECT_EQ(run.screenState, GameManager::ScreenStates::GAME);
      // A window or pause that stopped or slowed time must have given it back.
      EXPECT_EQ(engine::time::scale(), 1);
    }
  }
  EXPECT_EQ(seen, windows);
}

// Other players can take him along at any time. The result screen doesn't close other windows, so
// one that stayed open would get the presses meant for the result.
TEST(Camp, noWindowIsLeftOpenOnTheWayHome) {
  engine::Game game{{.content = "content", .baked = "baked", .headless = true, .seed = 3}};
  buildCamp();
  std::set<std::string> kinds, seen;
  // The count of 1 only lets the loop begin; the real one is known once the camp is loaded. The
  // camp is entered anew in each pass while the index carries on, so this relies on the things
  // coming in the same order each time.
  for (std::size_t i = 0, count = 1; i < count; ++i) {
    const auto things = enterCamp(game);
    count = things.size();
    // Uses the dynamic type, so one thing of each kind is tried. With a forge, two chests and a
    // trapper, the passes use indices 0, 1 and 3.
    const auto isNew = [&](const IUO& thing) { return kinds.insert(typeid(thing).name()).second; };
    while (i < count && !isNew(*things[i])) ++i;
    if (i == count) break;
    const auto hero = GameManager::localHero();
    GameManager& run = *GameManager::Instance;
    run.Inventory->SetCharacter(hero);
    // He wears a copy, so that the resource itself is not what gets sold or changed.
    run.Inventory->EquipItem(
        engine::as<SO_ItemEquip>(Character::ItemCopy(engine::resources::find<SO_Item>("gladius"))));
    things[i]->target(hero);
    things[i]->OnUse();
    game.run(0.5);
    const std::string window = innermost();
    SCOPED_TRACE(window);
    seen.insert(window);
    // At the forge the weapon leaves his hand, so the check after the return proves that he gets
    // it back.
    if (CraftingForgeUI::Instance->IsActive()) {
      run.ShowInventory_SelectItem(true);
      run.Inventory->SellThis(worn::Weapon, false);
      EXPECT_FALSE(hero->Weapon);
    }
    // The bag goes on top, so the return has to close more than the window that the thing opened.
    run.ShowInventory(true, 0, false);
    game.run(0.5);
    run.ReturnToTheFortress();
    EXPECT_EQ(hero->Weapon->Name, "gladius");
    game.run(1);
    EXPECT_EQ(innermost(), "");
  }
  EXPECT_EQ(seen, windows);

  enterCamp(game);
  GameManager::Instance->ShowPauseMenu(true);
  GameManager::Instance->ShowSettings(true);
  game.run(0.5);
  // Without this check the last one would also pass if the settings had never opened.
  EXPECT_NE(innermost(), "");
  GameManager::Instance->ReturnToTheFortress();
  game.run(1);
  EXPECT_EQ(innermost(), "");
}
