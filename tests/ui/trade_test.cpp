// Buying from and selling to the merchants of the camp.
#include <gtest/gtest.h>

#include <random>

#include "engine/core/time.h"
#include "engine/physics/collider.h"
#include "engine/ui/control.h"
#include "game/camp/people/npc.h"
#include "game/camp/preparation/shelves.h"
#include "game/combat/effects/effect_asset.h"
#include "game/dungeon/usables/smelting.h"
#include "game/dungeon/usables/trader.h"
#include "game/foundation/keys/buildings.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/keys/run.h"
#include "game/foundation/prefs.h"
#include "game/heroes/carried.h"
#include "game/heroes/character.h"
#include "game/heroes/statistics.h"
#include "game/ui/forge/forge_work.h"
#include "game/ui/inventory/chest_slot.h"
#include "game/ui/inventory/identify.h"
#include "game/ui/inventory/inventory_manager.h"
#include "game/ui/inventory/inventory_tabs.h"
#include "game/ui/inventory/prices.h"
#include "game/ui/settings/settings_manager.h"
#include "tests/ui/rows_support.h"
#include "tests/ui/trade_support.h"
#include "tests/visitor.h"

// Gives the device-dependent tests one vocabulary, so that a trade is written once and played with
// each entry of everyDevice. A call names both the button on the screen and its pad counterpart,
// and the helpers pick one of them by `pad`.
class TradeWith : public Trade, public testing::WithParamInterface<With> {
 protected:
  const bool pad = GetParam() == With::Gamepad;
  Visitor visitor{GetParam()};

  // The way to start a talk differs by device: touch uses the button on the screen, the pad
  // presses a, and with the mouse the E key does it.
  void talkTo(const Ref<UO_Shop>& shop) {
    walkUpTo(shop);
    if (GetParam() == With::Touch)
      visitor.use("btn_useObject");
    else
      visitor.press(pad ? "a" : "E");
  }
  // The cell comes first, because the button acts on the item chosen there. With a pad the cell is
  // reached and a shortcut pressed, so `button` is ignored; otherwise `padButton` is.
  void act(const char* cell, const char* button, const char* padButton) {
    pad ? visitor.reach(cell) : visitor.use(cell);
    pad ? visitor.press(padButton) : visitor.use(button);
  }
  // The pad can only step one tab onward and ignores the name. Tests must therefore turn to the
  // tabs in the order in which the shoulder button goes through them: tradeTab, buybackTab,
  // bagTab.
  void turnTo(const char* tab) { pad ? visitor.press("rightshoulder") : visitor.use(tab); }
};
INSTANTIATE_TEST_SUITE_P(EveryDevice, TradeWith, testing::ValuesIn(Visitor::everyDevice));

// Eight presses without a pause leave both potions in the bag, as those after the first come too
// soon after the opening. Once 0.7 s have passed, one press drinks one potion. With full health
// the last press must not waste the other.
TEST_F(Trade, answersTooManyDrinkNothing) {
  Visitor visitor(With::Gamepad);
  const Item potion = give("healthPotion", 60, 2);
  walkUpTo(trader);
  hero->HP = hero->HP_max() / 2;
  for (int press = 0; press < 8; ++press) visitor.press("a");  // the first opens the inventory
  EXPECT_EQ(carried::pieces(potion), 2);
  game.run(0.7);
  visitor.press("a");
  EXPECT_EQ(carried::pieces(potion), 1);
  hero->HP = hero->HP_max();
  game.run(0.7);
  visitor.press("a");  // the item would have no effect
  EXPECT_EQ(carried::pieces(potion), 1);
}

TEST_P(TradeWith, heSellsBuysBuysBackAndSellsFromTheList) {
  // The prices are fixed here so that the sums below can be followed. Silver and steel sell at
  // their full price, potions and bread at half of it.
  give("silver", 100);
  give("healthPotion", 60, 3);
  give("mace")->isLocked = true;
  give("steel_Ingot", 70);
  give("bread", 20, 2);
  FileBasedPrefs::SetInt("bread", 3);  // taken from the shelf at home
  trader->SetInventory({"Items/Potions/antidote:2", "Items/Heads/hood"});
  setGold(100);
  talkTo(trader);
  ASSERT_TRUE(Visitor::find("tradeTab"));
  EXPECT_FALSE(Visitor::find("buybackTab"));
  // The game stands still while the bag is open, and must run again once it is closed at the end.
  EXPECT_EQ(engine::time::scale(), 0);

  // Silver lies in the first cell and brings 100. The next item then moves up into cell0, so the
  // same call sells three potions at 30 each: 200 + 90 = 290. The mace comes up next and stays,
  // being locked.
  act("cell0", "butSell", "x");
  EXPECT_EQ(gold(), 200);
  act("cell0", "butSellAll", "y");
  act("cell0", "butSell", "x");  // locked
  EXPECT_EQ(gold(), 290);

  turnTo("tradeTab");
  // Two antidotes cost 160 together, which leaves 130. That does not pay for the hood, so the next
  // press must change nothing.
  act("cell0", "butSellAll", "y");
  EXPECT_EQ(gold(), 130);
  act("cell0", "butSell", "x");  // too expensive
  turnTo("buybackTab");
  // The silver is the first thing sold and so the first in the list. Buying it back costs 120, a
  // fifth more than the trader paid, and leaves 10.
  act("cell0", "butSell", "x");
  EXPECT_EQ(gold(), 10);
  ASSERT_EQ(listed(hero->inventory),
            (Names{"mace:1", "steel_Ingot:1", "bread:2", "antidote:2", "silver:1"}));

  turnTo("bagTab");
  visitor.use("but_quickSell");
  visitor.use("keepAll");
  visitor.use("but_quickSell");
  visitor.use("sale2");
  // The list counts 70 for the steel, 2 x 10 for the bread and 100 for the silver. The locked mace
  // and the antidotes are not part of it.
  EXPECT_EQ(read(bag->quickSell_textPrice), 190);
  visitor.use("quickSellBtn");
  EXPECT_EQ(gold(), 200);
  EXPECT_EQ(listed(hero->inventory), (Names{"mace:1", "antidote:2"}));
  // Two pieces of bread were sold, so the number for the shelf falls from 3 to 1.
  EXPECT_EQ(FileBasedPrefs::GetInt("bread"), 1);
  using Statistics = CharacterStatisticDatabase;
  // Silver counts twice, as it was sold, bought back and sold again. The steel is the third.
  EXPECT_EQ(Statistics::GetValue_Main(Statistics::StatisticTypesChilds::itemsSell_crafting), 3);
  if (pad) EXPECT_EQ(Visitor::selected(), "but_quickSell");

  pad ? visitor.back() : visitor.use("closeBag");
  EXPECT_FALSE(Visitor::find("bagPanel"));
  EXPECT_EQ(engine::time::scale(), 1);
}

// One piece is missing from a full stack, and the bag is cut down to a single slot. All five
// potions would need a second slot, so the button for all is blocked, while a single one still
// fits. After that the stack is full and the single button is blocked as well.
TEST_F(Trade, onePieceIsBoughtWhereTheStackFindsNoRoom) {
  give("healthPotion", 0, carried::stackLimit() - 1);
  hero->inv_mod = 1 - int(hero->invSize);
  trader->SetInventory({"Items/Potions/healthPotion:5"});
  setGold(1000);
  open(trader);
  Visitor visitor(With::Mouse);
  visitor.use("tradeTab");
  visitor.use("cell0");
  EXPECT_FALSE(bag->butSellAll->isUsable());
  visitor.use("butSell");
  EXPECT_EQ(listed(hero->inventory),
            Names{"healthPotion:" + std::to_string(carried::stackLimit())});
  EXPECT_FALSE(bag->butSell->isUsable());
}

// After a deal the next item moves up into the chosen cell. A second press 0.15 s later would hit
// that item, which the player did not choose. For each action the tests check that the neighbour
// survives.
TEST_P(TradeWith, aDoublePressTakesNothingButWhatWasChosen) {
  // Chooses the first cell once and then presses twice without choosing again. The wait at the end
  // lets the next pair start afresh, so that its first press counts.
  const auto pressTwice = [&](auto press) {
    pad ? visitor.reach("cell0") : visitor.use("cell0");
    for (int i = 0; i < 2; ++i) press(), game.run(0.15);
    game.run(0.2);
  };
  // Clicks the button directly instead of going through the visitor, whose own presses take time
  // and would spoil the short gap.
  const auto deal = [&] { bag->butSell->click(); };
  give("mace"), give("hood"), give("silver");
  trader->SetInventory({"Items/Potions/antidote:2", "Items/Heads/hood", "Items/Weapons/mace"});
  setGold(5000);
  talkTo(trader);
  // The mace is sold, and the hood that takes its place must stay.
  pressTwice(deal);
  EXPECT_EQ(listed(hero->inventory), (Names{"hood:1", "silver:1"}));
  turnTo("tradeTab");
  pressTwice(deal);  // each press buys one piece of the stack
  EXPECT_EQ(listed(trader->ItemsForTrade()), (Names{"hood:1", "mace:1"}));
  // The hood is a single piece, so the second press finds the mace in its cell and must not buy
  // it, although there is gold enough.
  pressTwice(deal);
  EXPECT_EQ(listed(trader->ItemsForTrade()), Names{"mace:1"});
  GameManager::Instance->ShowInventory(false, 0, false);
  GameManager::Instance->ShowInventory(true, 0, false);
  game.run(0.3);
  // The bag holds a hood, silver, two antidotes and the bought hood. Only the first hood may be
  // destroyed.
  pressTwice([&] { bag->DestroyWarningConfirm(); });
  EXPECT_EQ(listed(hero->inventory), (Names{"silver:1", "antidote:2", "hood:1"}));

  // Shift is held for one frame before the click so that the bag sees it as down. It is released
  // at once, or it would change the clicks that follow.
  const auto middleClickWithShift = [&] {
    engine::input::fake::key("Left Shift", true);
    game.frame();
    bag->OnSlotDown_MiddleClick(0);
    engine::input::fake::key("Left Shift", false);
  };
  // In each row `first` is what the press uses up, drops or puts on, and `next` is what then moves
  // into its cell and must stay there.
  const struct {
    const char *first, *next;
    std::function<void()> press;
  } presses[] = {{"bread", "antidote", [&] { bag->butUse->click(); }},
                 {"mace", "antidote", [&] { bag->butDrop->click(); }},
                 {"fireRing", "hood", [&] { bag->butEquip->click(); }},
                 {"fireRing", "antidote", [&] { bag->OnSlotDown_RightClick(0); }},
                 {"mace", "antidote", [&] { bag->OnSlotDown_MiddleClick(0); }},
                 {"mace", "antidote", middleClickWithShift}};
  for (const auto& [first, next, press] : presses) {
    // Empty ring and head slots keep a round from putting an item worn since the last one back
    // into the bag, which would alter the list expected below.
    hero->Ring1 = hero->Ring2 = {};
    hero->Head = {};
    hero->inventory.clear();
    give(first), give(next), give("silver");
    bag->redraw();
    pressTwice(press);
    EXPECT_EQ(listed(hero->inventory), (Names{next + std::string(":1"), "silver:1"}))
        << &first - &presses[0].first;
  }
}

TEST_P(TradeWith, unknownGoodsAreRevealedAndMakeTheOthersDearer) {
  stranger->_chanceOfRareQuality = 1;
  stranger->SetInventory({"Items/Weapons/mace", "Items/Heads/hood"});
  // Keeps hold of the ware itself, so that the checks after the purchase look at the same object
  // and see it revealed and without its price in gems.
  const auto mace = as<SO_ItemEquip>(stranger->ItemsForTrade()[0]);
  give("silver");
  Prefs::SetInt(keys::gems, 200);
  talkTo(stranger);
  EXPECT_EQ(tabs->currentTab, InventoryTabs::Tabs::TRADE);
  turnTo("bagTab");
  pad ? visitor.reach("cell0") : visitor.use("cell0");
  // Calls the sale directly, past the missing button. The silver must still be in the bag after
  // the purchase below.
  bag->SellThis(0, true);
  EXPECT_FALSE(Visitor::find("butSell")) << "he buys nothing";

  turnTo("tradeTab");
  act("cell0", "butSell", "x");
  // The mace cost 140 of the 200 gems. The 60 that remain are too few for the hood, which now
  // costs 150.
  EXPECT_EQ(gems(), 60);
  EXPECT_EQ(listed(hero->inventory), (Names{"silver:1", "mace:1"}));
  EXPECT_FALSE(mace->isHidden);
  EXPECT_EQ(mace->gemsPrice, 0);

  // By now, 0.4 s have passed. A press takes 0.4 s as well, and skips 0.5 s.
  const InventoryItemIdentify& popup = *bag->itemIdentifyPopup;
  visitor.use("btn_confirm");
  // The reveal lasts 3 s and 0.9 s more for each effect. So far 0.4 + 0.4 + 0.5 = 1.3 s of it are
  // gone, so this run ends 0.3 s before the end. The next 0.4 s pass it by 0.1 s. With two effects
  // that means 4.8 s in all, checked at 4.5 s and 4.9 s.
  game.run(3 + 0.9 * mace->EffectsCount() - 1.6);
  EXPECT_FALSE(popup.IsFinished());
  game.run(0.4);
  EXPECT_TRUE(popup.IsFinished());
  EXPECT_EQ(popup.label_itemTitle->text(), mace->InGameTitle());
  visitor.use("btn_confirm");
  game.run(0.4);
  EXPECT_FALSE(Visitor::find("go_ui"));
  if (!pad) visitor.use("cell0");  // the next item has moved up, and must be selected first
  EXPECT_EQ(read(bag->txt_butSellPrice), 150);
  EXPECT_FALSE(bag->butSell->interactable());
  visitor.back();
  EXPECT_FALSE(Visitor::find("bagPanel")) << "his wares are where it opened";
}

TEST_F(Trade, heldButtonsSellTheListButDestroyNothingAfterASale) {
  Visitor visitor(With::Gamepad);
  // Holds a pad button for a time and then releases it. The 0.3 s afterwards separate one hold
  // from the next.
  const auto hold = [&](const char* button, double seconds) {
    engine::input::fake::padButton(engine::input::gamepads().at(0).id, button, true);
    game.run(seconds);
    engine::input::fake::padButton(engine::input::gamepads().at(0).id, button, false);
    game.run(0.3);
  };
  give("bread", 20, 2), give("silver", 100);
  open(trader);
  visitor.reach("cell0");
  // The bread is sold early in this second, and the silver moves up while y is still down. The
  // hold must neither sell nor destroy it.
  hold("y", 1);
  EXPECT_EQ(listed(hero->inventory), Names{"silver:1"});
  visitor.use("but_quickSell");
  // A hold of 0.4 s is too short to sell the list and one of 0.6 s is long enough, so the limit
  // lies between them. The short hold must not count towards the long one.
  hold("x", 0.4);
  EXPECT_EQ(hero->inventory.size(), 1u);
  hold("x", 0.6);
  // Both things are among those sold, which shows that nothing was destroyed on the way.
  EXPECT_EQ(listed(trader->ItemsPlayerSold()), (Names{"bread:2", "silver:1"}));
  EXPECT_FALSE(GameManager::Instance->lockGamepadInput());
}

TEST_F(Trade, angerAndFavourChangeThePriceOfWares) {
  trader->SetInventory({"Items/Food/bread"});
  trader->ItemsForTrade()[0]->PriceNormal = 25;  // the trader asks twice that
  open(trader);
  tabs->ChangeTab(4);
  // Each step of anger adds 25 to the 50 asked, and favour then takes off its percentage. Halves
  // go to the even number: 75 x 0.5 = 37.5 is shown as 38, and 125 x 0.5 = 62.5 as 62.
  for (const auto& [anger, favour, price] :
       {std::tuple{0, 0, 50}, {1, 0, 75}, {-1, 0, 25}, {0, 10, 45}, {1, 50, 38}, {3, 50, 62}}) {
    Prefs::SetInt(keys::tragerAngry, anger);
    hero->buff_itemsPriceMod = float(favour);
    // The cell is chosen again in each round, so that the label is written with the new anger and
    // favour.
    bag->OnSlotDown(0);
    EXPECT_EQ(read(bag->txt_butSellPrice), price) << anger << ", " << favour;
  }
}

// Plays random deals against a simple model: the price on the button, read before the click, is
// exactly what the purse must gain or lose. The pieces in the bag and in the lists of both traders
// must add up to the same counts after each deed.
TEST_F(Trade, overThousandsOfDealsThePriceShownIsPaidAndEveryPieceIsSomewhere) {
  const Names finds{"hood", "hood", "mace", "silver", "bread", "healthPotion", "fireRing"};
  const Names gemWares{"Items/Weapons/mace", "Items/Food/bread:4", "Items/Materials/silver"};
  // A fixed seed makes a failure repeatable. The visit and deed in the messages tell where it
  // happened.
  std::mt19937 dice(7);
  // Counts the pieces by name over the bag, the wares and the things sold, so a deal may move a
  // piece but not create or lose one. The set compares the items themselves: one that lies in two
  // lists at once would make it smaller than the vector.
  const auto everything = [&] {
    std::map<std::string, int> pieces;
    std::vector<Item> all = hero->inventory;
    for (const auto& shop : {trader, stranger})
      for (const auto* list : {&shop->ItemsForTrade(), &shop->ItemsPlayerSold()})
        all.insert(all.end(), list->begin(), list->end());
    for (const Item& item : all) pieces[item->Name] += carried::pieces(item);
    EXPECT_EQ(std::set(all.begin(), all.end()).size(), all.size());
    return pieces;
  };
  std::map<std::string, int> deals;
  for (int visit = 0; visit < 60; ++visit) {
    GameManager::Instance->ShowInventory(false, 0, false);
    hero->inventory.clear();
    for (int i = int(dice() % 6) + 10; i > 0; --i)
      give(finds[dice() % finds.size()], 0, int(dice() % 3) + 1)->isLocked = dice() % 6 == 0;
    trader->ItemsForTrade().clear(), trader->RemovePlayerSoldItems(), trader->InitializeShop();
    stranger->SetInventory(gemWares);
    setGold(int(dice() % 3000));
    Prefs::SetInt(keys::gems, int(dice() % 600));
    Prefs::SetInt(keys::tragerAngry, int(dice() % 4) - 1);
    Prefs::SetInt("invSortAutomod", visit % 2);
    hero->buff_itemsPriceMod = float(dice() % 3 * 15);
    // Copies the list of locked items before trading starts, to check after each deed that they
    // are still in the bag, each exactly once.
    std::vector<Item> locked = hero->inventory;
    std::erase_if(locked, [](const Item& item) { return !item->isLocked; });
    const auto pieces = everything();
    // Each third visit goes to the stranger, who takes gems. The trader takes gold.
    const auto shop = visit % 3 ? trader : stranger;
    GameManager::Instance->DisplaySell(shop, shop->_onlyTradeItems);

    for (int deed = 0; deed < 50; ++deed) {
      if (dice() % 4 == 0) tabs->ChangeTab(int(dice() % 7));
      // The range goes one past the last item, so an empty cell is chosen at times. It also keeps
      // the divisor above zero when nothing is shown.
      bag->OnSlotDown(int(dice() % (bag->shownItems().size() + 1)));
      const int kind = int(dice() % 30);
      if (kind == 0) tabs->but_quickSell->click();
      // While the quick sale is open its own button is the one to press. Otherwise about two
      // presses in three deal with one piece and the rest with all.
      const auto button = bag->isQuickSellOpen() ? bag->quickSellBtn
                          : kind % 3             ? bag->butSell
                                                 : bag->butSellAll;
      const auto label = button == bag->butSell      ? bag->txt_butSellPrice
                         : button == bag->butSellAll ? bag->txt_butSellAllPrice
                                                     : bag->quickSell_textPrice;
      const bool buys = bag->showsTradersItems();
      // A locked item stops the single sale, and the sale of all if it is a usable. For other
      // locked items the price on the button for all still counts.
      const bool isKept = !bag->isQuickSellOpen() && bag->lastItem && bag->lastItem->isLocked &&
                          (button == bag->butSell || as<SO_ItemUsable>(bag->lastItem));
      // A blocked button or a kept item must leave the purse as it is. Buying turns the sign: a
      // label of 50 means -50.
      const int change = button->isUsable() && !isKept ? read(label) * (buys ? -1 : 1) : 0;
      const std::pair due{gold() + (shop == trader ? change : 0),
                          gems() + (shop == trader ? 0 : change)};
      button->click();
      // Closes the list and the reveal, so that neither one covers the bag in the next deed.
      bag->Btn_ShowQuickSell(false);
      bag->itemIdentifyPopup->closeAtOnce();
      // Counts only deals that moved money, by button and kind of trade.
      deals[button->object().name + (shop == stranger ? " gems"
                                     : buys           ? " buys"
                                                      : "")] += change != 0;
      ASSERT_EQ(std::pair(gold(), gems()), due) << visit << ", " << deed;
      ASSERT_GE(std::min(gold(), gems()), 0);
      ASSERT_EQ(everything(), pieces) << visit << ", " << deed;
      for (const Item& item : locked) ASSERT_EQ(std::ranges::count(hero->inventory, item), 1);
    }
    game.frame();
  }
  // Without this check the run could pass while some kind of deal did not happen even once.
  for (const char* kind : {"butSell", "butSell buys", "butSell gems", "butSellAll",
                           "butSellAll buys", "butSellAll gems", "quickSellBtn"})
    EXPECT_GT(deals[kind], 0) << kind;
}

// The number in Prefs falls when a piece from home is put down and must rise again when the hero
// takes it back. The piece has to carry its origin with it, on the ground as well as through the
// text of a chest.
TEST_F(Trade, anItemPutDownIsBackOnItsShelfOnceHeHasItAgain) {
  using Way = std::function<Item(const Item&)>;
  const Way ways[] = {[&](const Item& potion) {
                        bag->Drop(potion, 1);
                        const auto drop = engine::findFirst<ItemDrop>();
                        // Takes the piece before the drop is destroyed. The drop must be gone by
                        // the next round, or findFirst could return the old one.
                        const Item piece = drop->item;
                        engine::destroy(&drop->object());
                        game.frame();
                        return piece;
                      },
                      [&](const Item& potion) {
                        return ChestItemSlot::LoadItemFromSaveString(
                            ChestItemSlot::saveStringOf(carried::putDown(*hero, potion, 1)));
                      }};
  bag->SetCharacter(hero);
  for (const Way& putDown : ways)
    for (const int shelf : {3, 1}) {  // 3: two of them came from home; 1: all were found
      hero->inventory.clear();
      const Item potion = give("healthPotion", 0, 2);
      Prefs::SetInt("healthPotion", shelf);
      const Item piece = putDown(potion);
      // From 3 the number goes to 2 and back to 3. At 1 it stays, and taking back a found piece
      // must not raise it to 2.
      EXPECT_EQ(Prefs::GetInt("healthPotion"), std::max(shelf - 1, 1));
      hero->AddItem(piece, {}, false, false);
      EXPECT_EQ(Prefs::GetInt("healthPotion"), shelf);
      EXPECT_EQ(listed(hero->inventory), Names{"healthPotion:2"});
    }
}

// Even with a huge gold bonus and a high landfill, scrapping must not pay more than selling.
// Something worth 100 may bring at most 100 gold, but must bring more than 8.
TEST_F(Trade, noBonusMakesScrapDearerThanASale) {
  bag->SetCharacter(hero);
  Prefs::SetInt(keys::bld_landfill, 5);
  hero->getGoldModEffect = 900;
  for (const char* name : {"silver", "clover", "runeSword"}) {
    const Item item = give(name);
    // Both values are read first, as DestroyThis changes the gold and uses up the item.
    const int before = gold(), worth = item->PriceSell();
    bag->DestroyThis(item, 0);
    EXPECT_LE(gold() - before, worth) << name;
    EXPECT_GT(gold() - before, worth * 0.08) << name;
  }
}

// Bread sold from the shelf lowers its number, but here the numbers must stay as they were,
// whether three pieces go at once or a single one does.
TEST_F(Trade, sellingAllOfAKindLeavesTheRunsOfTheOneThatHeBought) {
  constexpr int ownedForThreeRuns = 103;
  Prefs::SetInt("gladius", ownedForThreeRuns);
  for (int i = 0; i < 3; ++i) give("gladius");
  open(trader);
  bag->OnSlotDown(0);
  bag->butSellAll->click();
  EXPECT_TRUE(hero->inventory.empty());
  EXPECT_EQ(Prefs::GetInt("gladius"), ownedForThreeRuns);

  Prefs::SetInt("luckyCoin", 2);  // another one is at home
  give("luckyCoin", 100);
  bag->OnSlotDown(0);
  bag->butSell->click();
  EXPECT_TRUE(hero->inventory.empty());
  EXPECT_EQ(Prefs::GetInt("luckyCoin"), 2);
}

TEST_F(Trade, randomPressesHarmNothing) {
  Visitor visitor(With::Mouse);
  setGold(5000);
  Prefs::SetInt(keys::gems, 2000);
  for (std::uint64_t round = 0; round < 24; ++round) {
    while (hero->inventory.size() < 6) give("gladius"), give("bread", 0, 3);
    // The presses of the last round may have left some window open. Going back to the game gives
    // each round the same start, and the lock on the pad must not have outlived that window.
    GameManager::Instance->ChangeState(GameManager::ScreenStates::GAME);
    EXPECT_FALSE(GameManager::Instance->_lockGamepadInput);
    open(round % 3 ? trader : stranger);
    // Odd rounds start among the wares, with one deal already tried. Rounds 2, 8, 14 and 20 start
    // in the trader's quick sale.
    if (round % 2) tabs->ChangeTab(4), bag->SellThis(1, true);
    if (round % 6 == 2) bag->Btn_ShowQuickSell(true);
    visitor.mash(12, round);
  }
}

TEST_F(Trade, theStockFollowsDepthAndBuildingsAndAlwaysComesToAnEnd) {
  // Fills the shop from a given pool and returns what it offers. The names are sorted because the
  // order of the wares does not matter here.
  const auto stock = [&](const Names& pool, bool byPrice) {
    trader->_itemsForTrade_all.clear();
    for (const auto& name : pool)
      trader->_itemsForTrade_all.push_back(engine::resources::find<SO_Item>(name));
    trader->_itemsForTrade_all_Additional = {engine::resources::find<SO_Item>("greatHealth")};
    trader->defaultItemsPrice = 500, trader->addItemPricePerFloor = 50;
    trader->itemCountFromPrice = byPrice;
    trader->ItemsForTrade().clear();
    trader->InitializeShop();
    Names names = listed(trader->ItemsForTrade());
    std::ranges::sort(names);
    return names;
  };
  Prefs::SetInt(keys::realDeep, 40);
  // The sum is 500 + 40 x 50 = 2500. After 22 potions 2420 are spent, so one more is added, and
  // the stock may go over the sum by part of a piece.
  EXPECT_EQ(stock({"regenPotion"}, true), Names{"regenPotion:23"});  // 2500 gold at 110 each
  Prefs::SetInt(keys::bld_trader, 5);
  // The fifth level raises the sum by half and brings in the additional ware. Twenty pieces make
  // 3600, so a 21st follows.
  EXPECT_EQ(stock({"regenPotion"}, true), Names{"greatHealth:21"});  // 3750 gold at 180 each
  Prefs::SetInt(keys::bld_jeweler, 0);
  // Without the jeweler the ring is left out, and the other two are offered once each.
  EXPECT_EQ(stock({"fireRing", "hood", "mace"}, false), (Names{"hood:1", "mace:1"}));
  // With a single name in the pool, filling must stop after it instead of looking for more.
  EXPECT_EQ(stock({"bread"}, false), Names{"bread:1"});
}

TEST_F(Trade, theFifthLevelOfHisBuildingBringsBetterWares) {
  const auto model = engine::resources::find<engine::SceneObject>("People/_Trader");
  // Returns the average price of a piece, so a stack of three counts three times. Each visit
  // spawns a new trader, whose stock is drawn afresh, and 40 visits even out the luck of the draw.
  const auto worthOfAWare = [&](int building) {
    Prefs::SetInt(keys::bld_trader, building);
    int gold = 0, pieces = 0;
    for (int visit = 0; visit < 40; ++visit) {
      const auto guest = engine::spawn(model);
      const auto shop = guest->getInChildren<UO_Shop>();
      shop->Initialize();
      for (const Item& ware : shop->ItemsForTrade()) {
        gold += ware->Price() * carried::pieces(ware);
        pieces += carried::pieces(ware);
      }
      engine::destroy(guest);
    }
    return float(gold) / float(pieces);
  };
  for (const int depth : {1, 10, 40}) {
    Prefs::SetInt(keys::realDeep, depth);
    EXPECT_GT(worthOfAWare(5), 1.3f * worthOfAWare(4)) << depth;
  }
}

// Texts that name nothing, name something other than an item or have a negative count are left
// out, so two wares remain of five.
TEST_F(Trade, theStockComesBackFromItsTextsWithItsMarkup) {
  stranger->_chanceOfRareQuality = 1;
  stranger->SetInventory(
      {"Items/Weapons/mace", "Items/gone", "Mobs/Rat", "Items/Food/meat:-4", "Items/Food/bread:3"});
  for (int visit = 0; visit < 5; ++visit) {  // the quality of equipment must be kept, too
    const Names saved = stranger->GetInventory();
    const auto quality = as<SO_ItemEquip>(stranger->ItemsForTrade()[0])->Quality;
    stranger->SetInventory(saved);
    // The markup is set anew after each loading. The prices must stay at 240 and 150 in all five
    // rounds, so it may not build up from one round to the next.
    stranger->SetMarkup(2);
    EXPECT_EQ(stranger->GetInventory(), saved);
    EXPECT_EQ(listed(stranger->ItemsForTrade()), (Names{"mace:1", "bread:3"}));
    EXPECT_EQ(as<SO_ItemEquip>(stranger->ItemsForTrade()[0])->Quality, quality);
    EXPECT_TRUE(stranger->ItemsForTrade()[0]->isHidden);
    EXPECT_EQ(stranger->ItemsForTrade()[0]->gemsPrice, 240);
    EXPECT_EQ(stranger->ItemsForTrade()[1]->gemsPrice, 150);
  }
}

TEST_F(Trade, hisBuildingsOpenHisWaresAndTheQuickSale) {
  // The two rows lie on either side of the limit: levels 3 and 1 offer neither the wares nor the
  // quick sale, 4 and 2 offer both.
  for (const auto& [level, unlocks, isOffered] : {std::tuple{3, 1, false}, {4, 2, true}}) {
    Prefs::SetInt(keys::bld_trader, level);
    Prefs::SetInt(keys::bld_shopUnlocks, unlocks);
    open(trader);
    EXPECT_EQ(bool(Visitor::find("tradeTab")), isOffered);
    EXPECT_EQ(bool(Visitor::find("but_quickSell")), isOffered);
    EXPECT_EQ(tabs->currentTab == InventoryTabs::Tabs::TRADE, isOffered) << "his bag is empty";
    GameManager::Instance->ShowInventory(false, 0, false);
  }
}

TEST_F(Trade, aTradeAreaBuysWithoutAStockAndGivesNothingBack) {
  Visitor visitor(With::Gamepad);
  give("silver", 100), give("bread", 20, 2);
  const auto area = engine::createObject("area"), sign = engine::createObject("sign");
  sign->setActive(false);
  area->position(hero->object().position());
  area->add<ShopTrigger>().ShopButton = sign;
  area->add<engine::CircleCollider>().isTrigger(true);
  // The area is created around a hero who already stands there. The trigger needs some steps of
  // physics to notice him and show the sign.
  game.run(0.3);
  EXPECT_TRUE(sign->isActive());
  // The first y opens the bag. In it, x sells the silver for 100 and the second y sells both
  // pieces of bread for 20.
  visitor.press("y");
  visitor.reach("cell0");
  visitor.press("x");
  visitor.press("y");
  EXPECT_EQ(gold(), 120);
  EXPECT_FALSE(Visitor::find("tradeTab") || Visitor::find("buybackTab"));
}

TEST_F(Trade, aCrystalShopMakesItsWindowOnce) {
  auto& stall = engine::createObject("stall")->add<UO_CrystalShop>();
  stall.template_shopUI = engine::resources::find<engine::SceneObject>("ui/widgets/panel");
  stall.target(hero);
  stall.OnUse();
  const auto window = GameManager::Instance->CrystalShop();
  ASSERT_TRUE(window);
  // Hides the window instead of destroying it. The second use must show this same object again.
  window->setActive(false);
  stall.OnUse();
  EXPECT_TRUE(window->isActiveInHierarchy());
  EXPECT_EQ(GameManager::Instance->screenState, GameManager::ScreenStates::OTHER);
}

TEST_F(Trade, aWoundedTraderRefusesAndTheLadderLeadsHome) {
  Visitor visitor(With::Mouse);
  walkUpTo(trader);
  // Half of his health is enough for the trader to refuse, so E must not open the bag.
  trader->npc->HP /= 2;
  visitor.press("E");
  EXPECT_FALSE(Visitor::find("bagPanel"));

  hero->object().position(engine::Vec2(engine::findByName("WayHome")->position()) +
                          engine::Vec2{0, -0.4f});
  game.run(0.6);
  // The key brings up a warning, and the way home starts once its button is used.
  visitor.press("E");  // a single press must not sell the inventory
  EXPECT_FALSE(GameManager::Instance->returnToTheFortressMode);
  game.run(0.5);
  visitor.use("WarningPopup/btn_confirm");
  EXPECT_TRUE(GameManager::Instance->returnToTheFortressMode);
}
