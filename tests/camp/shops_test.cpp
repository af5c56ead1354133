// Equipping heroes before a run. No item, coin or gem may get lost.
#include <gtest/gtest.h>

#include "engine/core/log.h"
#include "engine/core/random.h"
#include "engine/input/devices.h"
#include "engine/scene/game.h"
#include "engine/scene/scene.h"
#include "engine/storage/json.h"
#include "engine/ui/control.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/text/label.h"
#include "game/camp/preparation/hero_select.h"
#include "game/camp/preparation/hero_stats.h"
#include "game/camp/preparation/shelves.h"
#include "game/dungeon/run/game_manager.h"
#include "game/flow/exchange.h"
#include "game/foundation/json_helper.h"
#include "game/heroes/character.h"
#include "game/input/key_binding.h"
#include "game/persistence/dungeon_saving.h"
#include "game/persistence/records.h"
#include "game/ui/kit/window_layer.h"
#include "tests/visitor.h"

using engine::Ref;
using Prefs = FileBasedPrefs;
using With = Visitor::With;

class Shops : public testing::Test {
 protected:
  engine::Game game{{.content = "content", .baked = "baked", .headless = true, .seed = 5}};
  Ref<ItemsShopManager> shop;

  Shops() {
    Prefs::SetInt("resetSkillPoints_137", 1);
    Prefs::SetInt("gems", 1000);
    Prefs::SetInt("bld_war", 1);
    Prefs::SetInt("bld_blacksmith", 1);
    Prefs::SetInt("bld_arts", 3);
    for (const char* found : {"necklace", "lantern", "gladius", "barbute"}) Prefs::SetInt(found, 1);
  }
  ~Shops() override { EXPECT_EQ(engine::log::count(engine::log::Level::Error), 0); }

  void enter() {
    engine::scenes::load("characters");
    game.run(1.5);  // until the curtain is open
    shop = ItemsShopManager::Instance;
  }
  void bringHome(const Dung& run, const std::vector<DungItem>& bag) {
    Prefs::SetString("NeedLoading_ReturnToTheFortress_0", engine::json::save(run));
    Prefs::SetString("CurInventory_0", JsonHelper::ToJson(bag));
  }
  int wareOf(const char* supply) const {  // its index in the list
    const auto& sold = shop->SO_ItemsDB->usableItems;
    const auto isIt = [supply](const auto& item) { return item->Name == supply; };
    return int(std::ranges::find_if(sold, isIt) - sold.begin());
  }
};

TEST_F(Shops, equipForTheNextRunByEveryDevice) {
  for (const With device : Visitor::everyDevice) {
    SCOPED_TRACE(int(device));
    for (const char* own : {"gladius", "ragePotion", "necklace"}) Prefs::SetInt(own, 1);
    Prefs::SetInt("gems", 1000);
    Visitor visitor(device);
    const auto confirm = [&](const char* button) {
      device == With::Gamepad ? visitor.press("a") : visitor.use(button);
    };
    enter();
    visitor.use("gearTab");
    visitor.use("wornWeapon");
    game.run(0.5);
    visitor.use("ware~1");
    game.run(0.3);
    const auto question = shop->BuyWarning->getInChildren<engine::Label>();
    EXPECT_NE(question->text().find("Gladius"), std::string::npos);
    confirm("accept");
    game.run(0.5);
    EXPECT_EQ(Prefs::GetInt("gladius"), 105);
    visitor.use("itemsTab");
    visitor.use("taken1");
    game.run(0.5);
    const std::string potion = "ware~" + std::to_string(wareOf("ragePotion"));
    visitor.use(potion);
    game.run(0.3);
    confirm("btn_get");
    game.run(0.5);
    EXPECT_EQ(Prefs::GetInt("ragePotion"), 2);
    if (device == With::Gamepad)
      EXPECT_EQ(Visitor::selected(), potion) << "he has to steer back there for another one";
    device == With::Gamepad ? visitor.press("lefttrigger") : visitor.use("artifactsPage");
    game.run(0.5);
    visitor.use("ware~0");
    game.run(0.3);
    confirm("accept");
    game.run(0.5);
    EXPECT_EQ(Prefs::GetInt("necklace"), 2);
    EXPECT_LT(Prefs::GetInt("gems"), 1000);
  }
  Prefs::SetInt("curDeep", 1);
  engine::scenes::load("floor_catacombs");
  game.run(4);
  Character& hero = *GameManager::localHero();
  EXPECT_EQ(hero.Weapon->Name, "gladius");
  EXPECT_TRUE(hero.HasItem("ragePotion"));
  EXPECT_TRUE(hero.HasItem("necklace") || (hero.Art1 && hero.Art1->Name == "necklace"));
  EXPECT_EQ(Prefs::GetInt("gladius"), 104) << "it does not wear out";
  EXPECT_EQ(Prefs::GetInt("necklace"), 1) << "the next hero would get it too";
}

// The window closes by itself after a purchase, so a click on its cross may come too late.
TEST_F(Shops, hideNothingThatALateClickOnTheirCrossWouldPress) {
  const Visitor friendsPad(With::Gamepad);
  for (const With device : {With::Mouse, With::Touch}) {
    SCOPED_TRACE(int(device));
    Visitor visitor(device);
    enter();
    if (!KeyBinding::isSplitScreen()) visitor.use("secondPlayer");
    visitor.use("gearTab");
    visitor.use("wornWeapon");
    game.run(0.5);
    const auto cross = Visitor::find("closeShop")->get<engine::RectTransform>()->onScreen();
    visitor.use("closeShop");
    game.run(0.5);
    visitor.point(cross.centre());
    game.run(0.5);
    EXPECT_TRUE(KeyBinding::isSplitScreen()) << "his friend has been sent away";
  }
}

namespace {

int gemsFor(const SO_Item& item) { return item.unique ? item.PriceNormal : item.PriceNormal / 10; }

// The cost of everything bought here, plus the remaining gems.
int gemsInAll() {
  const ItemsShopManager& shop = *ItemsShopManager::Instance;
  int sum = Prefs::GetInt("gems");
  std::vector<Ref<SO_Item>> waiting;
  for (const auto& item : shop.SO_ItemsDB->usableItems)
    if (shelves::record(*item) > 1) waiting.push_back(item);
  for (const auto& item : shop.SO_ItemsDB->passiveItems)
    if (shelves::record(*item) > 1) waiting.push_back(item);
  for (const auto& item : shop.SO_ItemsDB->artifactItems)
    if (shelves::record(*item) > 1) waiting.push_back(item);
  for (const auto& item : waiting) sum += (shelves::record(*item) - 1) * gemsFor(*item);
  shelves::visitAllShelves([&](const auto& shelf) {
    for (const auto& item : (*shop.SO_ItemsDB).*shelf.sold)
      if (const int value = shelves::record(*item); value < 0 || value > shelves::worn)
        sum += gemsFor(*item);
  });
  return sum;
}

int worthOf(const DungItem& entry) {
  return entry.path.empty() ? 0 : DungeonSaving::ResourcesLoad_Item(entry.path)->PriceSell();
}

// Coins, plus the value of all items that came home.
int coinsInAll() {
  int sum = Prefs::GetInt("money");
  Dung run;
  engine::json::load(run, Prefs::GetString("NeedLoading_ReturnToTheFortress_0", ""));
  for (const DungItem* entry : {&run.head, &run.weapon, &run.ring1, &run.art1})
    sum += worthOf(*entry);
  JsonHelper::Wrapper<DungItem> bag;
  engine::json::load(bag, Prefs::GetString("CurInventory_0", ""));
  for (const DungItem& entry : bag.Items) sum += worthOf(entry);
  if (run.bonusChestActive) sum += worthOf({.path = "Items/Passives/bag"});
  return sum;
}

}  // namespace

TEST_F(Shops, loseAndDoubleNothingWhateverIsClicked) {
  const std::set<std::string> leadsOut = {"BackButton", "NextButton",   "more",     "uniquePage",
                                          "help",       "secondPlayer", "BuyButton"};
  engine::Random dice(11);
  std::set<std::string> used;
  for (int round = 0; round < 6; ++round) {
    if (round % 2 == 0)
      bringHome({.head = {.path = "Items/Heads/barbute"},
                 .weapon = {.path = "Items/Weapons/gladius"},
                 .art1 = {.path = "Items/Artifacts/necklace"},
                 .ring1 = {.path = "Items/Rings/plainRing"},
                 .bonusChestActive = true},
                {{.path = "Items/Passives/luckyCoin", .count = 1}});
    enter();  // as if the game had been killed: leaving must not be what saves
    const int gems = gemsInAll(), coins = coinsInAll();
    for (int press = 0; press < 120; ++press) {
      std::vector<Ref<engine::Button>> usable;
      for (const auto& button :
           WindowLayer::innermost()->object().getAllInChildren<engine::Button>())
        if (button->isUsable() && !leadsOut.contains(button->object().name))
          usable.push_back(button);
      if (usable.empty()) continue;
      const auto sale =
          std::ranges::find(usable, "sell", [](const auto& b) { return b->object().name; });
      const auto& button = sale != usable.end() && dice.range(0, 2) == 0
                               ? *sale
                               : usable[std::size_t(dice.range(0, int(usable.size())))];
      used.insert(button->object().name);
      button->click();
      if (dice.range(0, 3) > 0) game.run(dice.range(0, 2) == 0 ? 0.3 : 0.02);
      ASSERT_EQ(gemsInAll(), gems) << button->object().name;
      ASSERT_EQ(coinsInAll(), coins) << button->object().name;
      ASSERT_GE(Prefs::GetInt("gems"), 0);
    }
    int waiting = 0, inBasket = 0;
    for (const auto& item : shop->SO_ItemsDB->artifactItems)
      waiting += std::max(shelves::record(*item) - 1, 0);
    for (const auto& item : shop->SO_ItemsDB->items) inBasket += engine::is<SO_ItemTrash>(item);
    EXPECT_EQ(inBasket, waiting);
  }
  for (const char* name : {"accept", "btn_get", "sell", "taken1", "wornHead"})
    EXPECT_TRUE(used.contains(name)) << name;
}

TEST_F(Shops, takeBackWhatWaitsForTheNextRun) {
  bringHome({.bonusChestActive = true}, {{.path = "Items/Passives/luckyCoin", .count = 1}});
  enter();
  shop->TabButton(int(ItemsShopManager::ShopTabs::Items));
  const int coins = coinsInAll();
  shop->ShowShop(true);
  shop->BuyItemButton(wareOf("healthPotion"));
  game.run(0.7);
  for (const char* button : {"WarningConsumable/more", "WarningConsumable/more", "btn_get"})
    Visitor::find(button)->get<engine::Button>()->click();
  game.run(0.3);
  EXPECT_EQ(Prefs::GetInt("healthPotion"), 4);
  EXPECT_EQ(Prefs::GetInt("gems"), 1000 - 3 * 6);
  shop->CloseShop();
  game.run(0.3);
  for (const int slot : {2, 1, 0}) {  // the potions, the coin, and the bag in use
    shop->SlotBut(slot);
    shop->WarningComplete();
    EXPECT_EQ(coinsInAll(), coins);
  }
  EXPECT_EQ(Prefs::GetInt("healthPotion"), 1);
  EXPECT_EQ(Prefs::GetInt("gems"), 1000);
  EXPECT_EQ(Prefs::GetInt("money"), coins) << "something is left to sell";
  enter();
  EXPECT_TRUE(shop->dungHasItems.empty());
}

TEST_F(Shops, stackWhatIsBoughtPieceByPiece) {
  enter();
  shop->TabButton(int(ItemsShopManager::ShopTabs::Items));
  shop->ShowShop(true);
  shop->index = wareOf("healthPotion");
  for (int i = 0; i < 9; ++i) shop->WarningConfirmConsumable(1);
  EXPECT_EQ(Prefs::GetInt("healthPotion"), 1 + 9);
  EXPECT_EQ(shop->SO_ItemsDB->items.size(), 3u);
}

TEST_F(Shops, sellNobodyASecondCharmOfTheKindThatHeBroughtHome) {
  Prefs::SetInt("luckyCoin", 1);
  bringHome({}, {{.path = "Items/Passives/luckyCoin", .count = 1}});
  enter();
  shop->TabButton(int(ItemsShopManager::ShopTabs::Items));
  shop->ShowShop(true);
  shop->TabButtonShop(int(ItemsShopManager::ItemsTabs::Passive));
  const auto& sold = shop->SO_ItemsDB->passiveItems;
  const auto coin =
      std::ranges::find(sold, "luckyCoin", [](const auto& item) { return item->Name; });
  for (const bool isBasketFull : {false, true}) {
    if (isBasketFull) {
      shop->dungHasItems.clear();
      shop->SO_ItemsDB->items.assign(8, shop->SO_ItemsDB->usableItems.at(0));
    }
    shop->BuyItemButton(int(coin - sold.begin()));
    shop->WarningComplete();
    EXPECT_EQ(Prefs::GetInt("luckyCoin"), 1);
    EXPECT_EQ(Prefs::GetInt("gems"), 1000);
  }
}

TEST_F(Shops, keepTheRunsThatGearHasLeft) {
  Prefs::SetInt("rustySword", 103);
  Prefs::SetInt("gladius", -4);
  Prefs::SetInt("warAxe", 100);  // its last run is over
  enter();
  EXPECT_EQ(Prefs::GetInt("warAxe"), 1);
  EXPECT_EQ(shop->Weapon_WARRIOR->Name, "rustySword");
  shop->CCManager->ChoseSkillButton(0);  // its page is next to the hero
  shop->TabButton(int(ItemsShopManager::ShopTabs::Equipment));
  shop->ShowEquipmentShop(2);
  shop->BuyEquipmentButton(1);
  EXPECT_EQ(Prefs::GetInt("rustySword"), -3);
  EXPECT_EQ(Prefs::GetInt("gladius"), 104);
  EXPECT_EQ(shop->Weapon_WARRIOR->Name, "gladius");
  const auto figure = shop->CCManager->CharacterStats->character;
  EXPECT_EQ(figure->Weapon->Name, "gladius") << "he puts it on";
  shop->ShowEquipmentShop(2);
  shop->BuyEquipmentButton(1);
  EXPECT_EQ(Prefs::GetInt("gladius"), -4);
  EXPECT_FALSE(shop->Weapon_WARRIOR);
  EXPECT_EQ(Prefs::GetInt("gems"), 1000) << "he paid for what was his";
}

TEST_F(Shops, showAHandThatHasNoRoomForAShield) {
  Prefs::SetInt("warHammer", 103);
  Prefs::SetInt("roundShield", 103);
  bringHome({.shield = {.path = "Items/Shields/roundShield"}}, {});  // the sword has been sold
  enter();
  shop->TabButton(int(ItemsShopManager::ShopTabs::Equipment));
  const engine::SceneObject& hand = *Visitor::find("wornOffHand");
  EXPECT_FALSE(hand.get<engine::Button>()->interactable());
  EXPECT_EQ(hand.child("durability")->get<engine::Label>()->text(), "");
  EXPECT_FALSE(hand.child("silhouette")->isActive());
  shop->ShowEquipmentShop(2);
  shop->BuyEquipmentButton(5);  // takes the hammer off
  EXPECT_EQ(Prefs::GetInt("warHammer"), -3);
  EXPECT_TRUE(hand.get<engine::Button>()->interactable());
}

TEST_F(Shops, askMoreForEachResetAndNeverMoreThanThereIs) {
  Prefs::SetInt("gems", 360);
  enter();
  shop->TabButton(int(ItemsShopManager::ShopTabs::Items));
  const auto buy = [&](int ware) {
    shop->ShowShop(true);
    shop->TabButtonShop(int(ItemsShopManager::ItemsTabs::Unique));
    shop->BuyItemButton(ware);
    shop->WarningComplete();
    shop->WarningComplete();  // as if pressed twice
    return Prefs::GetInt("gems");
  };
  const int reset = wareOf("oblivionGreat"), point = wareOf("xpScroll");
  EXPECT_EQ(buy(point), 300);
  EXPECT_TRUE(Visitor::find("wareList")) << "more points can be bought in a row";
  EXPECT_EQ(buy(reset), 200);
  EXPECT_EQ(buy(reset), 0);
  EXPECT_EQ(buy(point), 0);
  EXPECT_EQ(Prefs::GetInt("curPoints0"), 1);
}

TEST_F(Shops, sellOnePointToAnImpatientFinger) {
  for (const With device : Visitor::everyDevice) {
    SCOPED_TRACE(int(device));
    Prefs::SetInt("gems", 1000);
    Visitor visitor(device);
    enter();
    shop->TabButton(int(ItemsShopManager::ShopTabs::Items));
    shop->ShowShop(true);
    shop->TabButtonShop(int(ItemsShopManager::ItemsTabs::Unique));
    game.run(0.3);
    visitor.use("ware~" + std::to_string(wareOf("xpScroll")));
    const auto place = Visitor::find("accept")->get<engine::RectTransform>()->onScreen().centre();
    for (int press = 0; press < 3; ++press) {
      if (device == With::Gamepad) {
        const int pad = engine::input::gamepads().back().id;
        for (const bool down : {true, false})
          engine::input::fake::padButton(pad, "a", down), game.frame();
      } else {
        visitor.point(place);
      }
      game.run(0.12);
    }
    EXPECT_EQ(Prefs::GetInt("gems"), 1000 - 60);
    EXPECT_FALSE(Visitor::find("accept"));
  }
}

TEST_F(Shops, openTheExchangeAboveTheirPage) {
  enter();
  shop->TabButton(int(ItemsShopManager::ShopTabs::Items));
  shop->TabButton(5);
  game.run(0.5);
  EXPECT_TRUE(Visitor::find("BuyGold1"));
  EXPECT_EQ(shop->tab, ItemsShopManager::ShopTabs::Items);
}

TEST_F(Shops, offerWhatThePlayerCanPayAfterAnExchange) {
  Prefs::SetInt("bld_animals", 1);
  Prefs::SetInt("gems", 0);
  enter();
  const auto canBuy = [&](const char* ware, int gems) {
    Prefs::SetInt("gems", gems);
    game.run(0.1);
    return Visitor::find(ware)->get<engine::Button>()->interactable();
  };
  shop->TabButton(int(ItemsShopManager::ShopTabs::Equipment));
  shop->ShowEquipmentShop(2);
  EXPECT_FALSE(canBuy("ware~1", 0));
  EXPECT_TRUE(canBuy("ware~1", 1000));
  shop->TabButton(int(ItemsShopManager::ShopTabs::Pets));
  shop->ShowPetsList();
  EXPECT_FALSE(canBuy("ware~0", 0));
  EXPECT_TRUE(canBuy("ware~0", 1000));
}

TEST_F(Shops, hireCompanionsWithEveryDevice) {
  Prefs::SetInt("bld_animals", 1);
  for (const With device : Visitor::everyDevice) {
    SCOPED_TRACE(int(device));
    Prefs::SetInt("gems", 1000);
    Prefs::SetInt("dog0", 0);
    Prefs::SetString("pet0", "");
    enter();
    Visitor visitor(device);
    visitor.use("companionsTab");
    visitor.use("companions");
    game.run(0.5);
    visitor.use("ware~0");
    game.run(0.3);
    device == With::Gamepad ? visitor.press("a") : visitor.use("hireForGems");
    game.run(0.5);
    EXPECT_EQ(Prefs::GetString("pet0", ""), "dog0");
    EXPECT_EQ(Prefs::GetInt("gems"), 1000 - 300);
    EXPECT_FALSE(Visitor::find("hiringPanel"));
  }
}

TEST_F(Shops, letEachHeroHaveOneCompanion) {
  Prefs::SetInt("bld_animals", 1);
  enter();
  shop->TabButton(int(ItemsShopManager::ShopTabs::Pets));
  const auto choose = [&](int pet) {
    shop->ShowPetsList();
    shop->BuyPetButton(pet);
    game.run(0.2);
    shop->WarningComplete();
    game.run(0.2);
    return Prefs::GetString("pet0", "");
  };
  const std::string first = choose(0), second = choose(1);
  EXPECT_EQ(Prefs::GetInt("gems"), 1000 - 300 - 450);
  EXPECT_EQ(Prefs::GetInt(first), -1);
  EXPECT_EQ(Prefs::GetInt(second), 1);
  EXPECT_EQ(choose(0), first);
  EXPECT_EQ(Prefs::GetInt(second), -1);
  EXPECT_EQ(choose(0), "") << "he stays at home";
  EXPECT_EQ(Prefs::GetInt("gems"), 1000 - 300 - 450);
}

TEST_F(Shops, theSmithNamesThePowersOfHisWares) {
  Prefs::SetInt("centurionHelm", 1);
  enter();
  Visitor visitor(With::Mouse);
  visitor.use("gearTab");
  visitor.use("wornHead");
  game.run(0.3);
  std::string rows;
  for (const auto& row : engine::findAll<BuyButton>())
    if (row->Description) rows += row->Description->text();
  EXPECT_NE(rows.find("\nGrit"), std::string::npos) << rows;
}
