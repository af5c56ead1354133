// A hero and the merchants of the camp.
#pragma once

#include <gtest/gtest.h>

#include "engine/assets/resources.h"
#include "engine/core/log.h"
#include "engine/scene/game.h"
#include "engine/scene/scene.h"
#include "engine/ui/text/label.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/usables/trader.h"
#include "game/foundation/keys/buildings.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/prefs.h"
#include "game/heroes/carried.h"
#include "game/heroes/character.h"
#include "game/ui/inventory/inventory_manager.h"
#include "game/ui/inventory/inventory_tabs.h"
#include "game/ui/settings/settings_manager.h"
#include "tests/visitor.h"

using engine::as, engine::is, engine::Ref;
using Item = Ref<SO_Item>;
using Names = std::vector<std::string>;
using Prefs = FileBasedPrefs;
using With = Visitor::With;

// Gives tests a hero with an empty inventory in a loaded scene with two merchants. The constructor
// writes the settings, loads the scene, lets it run and only then looks up the objects that the
// helpers work on.
class Trade : public testing::Test {
 protected:
  // Declared first, so it is built before the references below and destroyed after them. The fixed
  // seed keeps the random choices the same in each run.
  engine::Game game{{.content = "content", .baked = "baked", .headless = true, .seed = 3}};
  Ref<Character> hero;
  Ref<InventoryManager> bag;
  Ref<InventoryTabs> tabs;
  Ref<UO_Shop> trader, stranger;

  Trade() {
    SettingsManager::StaticResetAllSettings();
    // Building levels and meetings are stored before the scene is loaded, so that it starts with
    // them.
    Prefs::SetInt(keys::bld_trader, 4);
    for (const char* key : {keys::bld_jeweler, keys::bld_shopUnlocks}) Prefs::SetInt(key, 2);
    for (const char* key : {"metTrader", "metStrangeMerchant"}) Prefs::SetInt(key, 1);
    engine::scenes::load("_shop");
    game.run(1.5);
    hero = GameManager::localHero();
    bag = GameManager::Instance->Inventory;
    tabs = GameManager::Instance->InvTabs;
    trader = engine::findByName("_Trader")->getInChildren<UO_Shop>();
    stranger = engine::findByName("NPC_StrangeMerchant")->getInChildren<UO_Shop>();
    hero->inventory.clear();
  }
  // Any error logged during a test makes it fail, even if its own checks pass.
  ~Trade() override { EXPECT_EQ(engine::log::count(engine::log::Level::Error), 0); }

  // Puts a copy into the inventory and returns that same item, so later changes reach what the
  // hero carries. A price of 0 keeps the model's own, and the count matters only for usable items.
  Item give(const std::string& name, int price = 0, int count = 1) {
    const Item item = Character::ItemCopy(engine::resources::find<SO_Item>(name));
    if (price > 0) item->PriceNormal = price;
    if (const auto stack = as<SO_ItemUsable>(item)) stack->count = count;
    return hero->inventory.emplace_back(item);
  }
  void walkUpTo(const Ref<UO_Shop>& shop) {
    hero->object().position(engine::Vec2(shop->object().position()) + engine::Vec2{-0.9f, 0});
    game.run(0.3);
  }
  void open(const Ref<UO_Shop>& shop) {
    GameManager::Instance->DisplaySell(shop, shop->_onlyTradeItems);
    game.run(0.3);
  }
  static int gold() { return GameManager::Instance->curMoney + GameManager::Instance->moneyMod; }
  static int gems() { return Prefs::GetInt(keys::gems); }
  // Adds the difference: with 300 gold in hand, asking for 100 adds -200.
  static void setGold(int coins) {
    GameManager::Instance->AddMoney(coins - gold(), false, true, false);
  }
  // Keeps only the digits, so "1 250" gives 1250. The label must contain at least one, or stoi
  // throws.
  static int read(const Ref<engine::Label>& price) {
    std::string digits = price->text();
    std::erase_if(digits, [](char c) { return c < '0' || c > '9'; });
    return std::stoi(digits);
  }
  // Writes each item as name and number of pieces, such as "silver:3", so a whole list can be
  // compared at once.
  static Names listed(const std::vector<Item>& items) {
    Names names;
    for (const Item& item : items)
      names.push_back(item->Name + ":" + std::to_string(carried::pieces(item)));
    return names;
  }
};
