// The heroes' chests in the camp.
#include "game/ui/inventory/chest.h"

#include <gtest/gtest.h>

#include "engine/core/time.h"
#include "engine/core/types/type.h"
#include "engine/ui/control.h"
#include "game/foundation/prefs.h"
#include "game/heroes/carried.h"
#include "game/heroes/character.h"
#include "game/items/equipment.h"
#include "game/items/item_effect.h"
#include "game/ui/inventory/chest_slot.h"
#include "game/ui/inventory/inventory_manager.h"
#include "game/ui/settings/settings_manager.h"
#include "tests/ui/rows_support.h"
#include "tests/visitor.h"

using engine::as, engine::Ref;
using Item = Ref<SO_Item>;
using Prefs = FileBasedPrefs;
using With = Visitor::With;

// Runs a headless game with an empty bag and tests storing, taking back and saving items. Some
// tests work the panels as a player would, others call the chest's classes directly. What lies in
// a place is kept as text in the prefs, "chest0" being the first place, and the tests compare
// those texts. A test that causes errors on purpose must forget them before it ends, because the
// destructor expects none.
class Chest : public testing::Test {
 protected:
  engine::Game game{{.content = "content", .baked = "baked", .headless = true, .seed = 3}};
  Ref<Character> hero;

  Chest() {
    SettingsManager::StaticResetAllSettings();
    Prefs::SetInt("bld_campLevel", 4);
    engine::scenes::load("_shop");
    // The hero is asked for only after the scene has run for a while.
    game.run(1.5);
    hero = GameManager::localHero();
    hero->inventory.clear();
  }
  ~Chest() override { EXPECT_EQ(engine::log::count(engine::log::Level::Error), 0); }

  static Item make(const char* name, int count = 1) {
    // A copy, so that changing its count or quality leaves the shared asset as it was.
    const Item item = Character::ItemCopy(engine::resources::find<SO_Item>(name));
    // Only usable items take the count; for others it is ignored.
    if (const auto stack = as<SO_ItemUsable>(item)) stack->count = count;
    return item;
  }
  // Lists the bag in its order with a space after each item, as in "mace:1 bread:2 "; an empty bag
  // gives an empty text.
  std::string carried() const {
    std::string text;
    for (const Item& item : hero->inventory)
      text += item->Name + ":" + std::to_string(carried::pieces(item)) + " ";
    return text;
  }
};

class ChestWith : public Chest, public testing::WithParamInterface<With> {};
INSTANTIATE_TEST_SUITE_P(EveryDevice, ChestWith, testing::ValuesIn(Visitor::everyDevice));

// One visit from opening the chest to closing it, run once per device. Each step builds on the one
// before, so their order matters. Places are numbered from 1 on screen but from 0 in the prefs:
// "place2" is "chest1".
TEST_P(ChestWith, heStoresTakesBackAndBuysAPlace) {
  Visitor visitor(GetParam());
  const bool pad = GetParam() == With::Gamepad;
  const auto use = [&](const char* control) {
    visitor.use(control);
    game.run(0.5);
  };
  hero->inventory = {make("mace"), make("bread", 3)};
  // Buying the sixth place must use up all his money, as checked near the end.
  GameManager::Instance->AddMoney(5000, false, true, false);
  hero->object().position({18.3f, -5.9f});
  game.run(0.3);
  GetParam() == With::Touch ? visitor.use("btn_useObject") : visitor.press(pad ? "a" : "E");
  game.run(0.5);
  ASSERT_TRUE(Visitor::find("chestPanel"));
  EXPECT_EQ(engine::time::scale(), 0);

  use("place2/GetItemButton");
  // Cells count from 0, so this is the bread.
  pad ? visitor.reach("cell1") : visitor.use("cell1");
  pad ? visitor.press("x") : visitor.use("butSell");
  // Going back closes only the question; the bag must stay open.
  visitor.back();  // the question for the quantity
  game.run(0.5);
  ASSERT_TRUE(Visitor::find("bagPanel"));
  pad ? visitor.press("x") : visitor.use("butSell");
  game.run(0.3);
  // The bread is now first and the mace second, so storing by position would put away the mace.
  std::ranges::reverse(hero->inventory);  // the selected item counts, even if its place has changed
  pad ? visitor.press("a") : visitor.use("btn_get");
  game.run(0.5);
  EXPECT_FALSE(Visitor::find("bagPanel"));
  EXPECT_EQ(carried(), "mace:1 ");
  // The 3 is the count: the whole stack is stored unless the player lowers it.
  EXPECT_TRUE(Prefs::GetString("chest1", "").starts_with("Items/Food/bread:u:3|i:"));
  if (pad) EXPECT_EQ(Visitor::selected(), "GetItemButton");

  use("place2/GetItemButton");
  // One step down from 3 takes two pieces and leaves one in the chest.
  pad ? visitor.press("dpleft") : visitor.use("less");
  pad ? visitor.press("a") : visitor.use("btn_get");
  game.run(0.5);
  EXPECT_EQ(carried(), "mace:1 bread:2 ");
  EXPECT_TRUE(Prefs::GetString("chest1", "").starts_with("Items/Food/bread:u:1|i:"));

  // The sixth place is not his yet. Declining the offer must neither close the chest nor add a
  // place; the pref may still be unset, hence the default of 5.
  use("place6/GetItemButton");
  visitor.back();
  game.run(0.5);
  EXPECT_TRUE(Visitor::find("chestPanel"));
  EXPECT_EQ(Prefs::GetInt("chestSlots", 5), 5);
  use("place6/GetItemButton");
  pad ? visitor.press("x") : visitor.use("BtnSlot_Gold");
  game.run(0.5);
  EXPECT_EQ(Prefs::GetInt("chestSlots"), 6);
  EXPECT_EQ(GameManager::Instance->curMoney + GameManager::Instance->moneyMod, 0);

  visitor.back();
  game.run(0.5);
  EXPECT_FALSE(Visitor::find("chestPanel"));
  // Time stood still while the chest was open and must run again, with the gamepad free.
  EXPECT_EQ(engine::time::scale(), 1);
  EXPECT_FALSE(GameManager::Instance->lockGamepadInput());
}

TEST_F(Chest, itsTextsKeepAllThatAnItemIs) {
  const auto sword = as<SO_ItemEquip>(make("mace"));
  sword->ChangeQuality(Qualities::LEGENDARY5, true, true);
  sword->emptySlotsCount = 1;
  sword->CreateUniqueID();
  const auto ring = as<SO_ItemEquip>(make("fireRing"));
  ring->ChangeQuality(Qualities::EPIC4, true, true);
  Ref<SO_ItemRing> finest;  // with more effects than other equipment can have
  // The number of effects varies from one ring to the next, so rings are made until one has at
  // least six.
  do {
    finest = as<SO_ItemRing>(make("plainRing"));
    finest->ChangeQuality(Qualities::LEGENDARY5, true, true);
  } while (finest->RingResultEffects.size() < 6);
  const auto gem = as<SO_ItemTrash>(make("ruby"));
  gem->CraftGem_SetQuality(Qualities::RARE3, true);
  gem->isLocked = true;
  // A fixed id makes the gem's whole text predictable for the last check.
  gem->uniqueID = 0;
  for (const Item& item : std::initializer_list<Item>{sword, ring, finest, gem, make("bread", 4),
                                                      make("robe"), make("pendant")}) {
    // Writing, reading and writing again must give the same text. The selling price is compared as
    // well, because it could reveal a loss that the text does not show.
    const std::string text = ChestItemSlot::saveStringOf(item);
    const Item back = ChestItemSlot::LoadItemFromSaveString(text);
    ASSERT_TRUE(back) << text;
    EXPECT_EQ(ChestItemSlot::saveStringOf(back), text);
    EXPECT_EQ(back->PriceSell(), item->PriceSell()) << text;
  }
  // Pins the format itself. If writing and reading changed together, the loop above would still
  // pass, but chests already saved could no longer be read.
  EXPECT_EQ(ChestItemSlot::saveStringOf(gem), "Items/Gems/ruby:t:0:2||i:0:1");
}

TEST_F(Chest, unreadableItemsStayUntilSomethingElseIsPutThere) {
  // The first names an item that does not exist, the second has a count that is no number.
  const std::string texts[] = {"Items/Gone/halberd:t:0||i:0:0", "Items/Food/bread:u:many|i:0:0"};
  Prefs::SetString("chest0", texts[0]);
  Prefs::SetString("chest1", texts[1]);
  GameManager::Instance->ShowChestScreen("", 0);
  game.run(0.5);
  EXPECT_FALSE(ChestContainer::Instance->slots[0]->item ||
               ChestContainer::Instance->slots[1]->item);
  // Both places look empty, yet only one error is logged for the two.
  EXPECT_EQ(engine::log::count(engine::log::Level::Error), 1);
  engine::log::forget();
  // Switching to another chest must not save the empty-looking places over the texts.
  GameManager::Instance->ShowChestScreen("_Second", 0);
  EXPECT_EQ(Prefs::GetString("chest0", "") + Prefs::GetString("chest1", ""), texts[0] + texts[1]);
}

TEST_F(Chest, damagedTextsEndNothing) {
  // Missing parts at the end are accepted, so a bare path gives an item. A usable item whose count
  // is missing, as in "bread:u", gives none.
  const struct {
    const char* text;
    bool isThing;
  } cases[] = {{"|", false},
               {"||i:0:0", false},
               {":", false},
               {"|:*", false},
               {"Items/Food/bread", true},
               {"Items/Food/bread|", true},
               {"Items/Food/bread|i:", true},
               {"Items/Food/bread:u", false},
               {"Items/Gems/ruby:t||:", true}};
  for (const auto& [text, isThing] : cases)
    EXPECT_EQ(bool(ChestItemSlot::LoadItemFromSaveString(text)), isThing) << text;
  engine::log::forget();
}

TEST_F(Chest, aFullBagLetsThingsFallToTheGround) {
  // The mace is stored and the bag filled before the chest is shown, so taking it out finds no
  // room.
  ChestItemSlot::SaveItem(make("mace"), 0, "");
  while (hero->IsInventoryHasPlace()) hero->inventory.push_back(make("hood"));
  GameManager::Instance->ShowChestScreen("", 0);
  game.run(0.5);
  ChestContainer::Instance->slots[0]->Btn_PutOrGetItem();
  game.run(0.3);
  // The chest closes, its place is emptied and the mace lies in the scene, so it is neither lost
  // nor doubled.
  EXPECT_FALSE(Visitor::find("chestPanel"));
  EXPECT_EQ(Prefs::GetString("chest0", ""), "");
  EXPECT_TRUE(engine::findByName("mace_drop"));
}
