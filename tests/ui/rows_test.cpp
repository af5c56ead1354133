/*
 * Checks what the rows for items, effects and places show for given data. Each test spawns a row
 * through the fixture, fills items, preferences or the run with chosen values, and calls the row's
 * initialising method. It then compares label texts, picture paths and visibility with the
 * expected ones. Many tests feed one row several times, because a row has to drop what an earlier
 * call left on it. Prices and records are read from the preferences and the run, so these are set
 * before the row is initialised.
 */
#include "engine/render/picture.h"
#include "engine/storage/texts.h"
#include "engine/ui/scroll_view.h"
#include "game/combat/effects/effect_asset.h"
#include "game/foundation/colours.h"
#include "game/foundation/prefs.h"
#include "game/heroes/character.h"
#include "game/persistence/records.h"
#include "game/ui/inventory/inventory_manager.h"
#include "game/ui/kit/text_line_rich.h"
#include "game/ui/rows/inventory_slot.h"
#include "game/ui/rows/item_effect_container.h"
#include "game/ui/rows/item_preview_full.h"
#include "game/ui/rows/item_short_data_ui.h"
#include "game/ui/rows/location_row.h"
#include "tests/ui/rows_support.h"

using engine::Ref;
using Texts = std::vector<std::string>;

namespace {

// An image without a picture gives an empty path, so a missing icon can be compared like any
// other.
std::string pathOf(const Ref<engine::Image>& image) {
  return image->picture ? engine::resources::pathOf(*image->picture) : "";
}

// Asks for the state in the hierarchy, so a part below a hidden parent counts as hidden too.
bool isShown(const Ref<engine::Component>& part) { return part->object().isActiveInHierarchy(); }

// Keeps the order in which the lines are found below root_stats; the expected lists depend on it.
Texts valuesOn(const ItemPreviewFull& card) {
  Texts values;
  for (const auto& line : card.root_stats->getAllInChildren<TextLineRich>())
    values.push_back(line->_textValue->text());
  return values;
}

Texts effectsOn(const ItemPreviewFull& card) {
  Texts titles;
  for (const auto& row : card.object().getAllInChildren<ItemEffectContainer>())
    titles.push_back(row->label_Title->text());
  return titles;
}

}  // namespace

using Rows = RowsTest;

// One cell goes through a cursed sword, potions, nothing and a hidden sword, so each step also
// proves that the marks of the step before are gone.
TEST_F(Rows, aCellShowsKindQualityCountAndCurseAndForgetsThem) {
  auto& slot = make<InventorySlot>("ui/rows/inventory_slot");
  const auto sword = item<SO_ItemWeapon>("runeSword");
  sword->Quality = Qualities::EPIC4;
  sword->isCursed = sword->isLocked = true;
  slot.Initialize(0, sword);
  // Remembered to see below that the overlay is switched off for the potions and that the same
  // object serves the next cursed item, instead of a second one being made.
  const auto overlay = slot.instanced_overlay_cursedItem;
  EXPECT_EQ(pathOf(slot.img_bg), "art/ui_slot_epic");
  EXPECT_TRUE(overlay->isActive() && isShown(slot.img_lockIcon));
  EXPECT_FALSE(isShown(slot.txt_consumCount));

  const auto potions = item<SO_ItemUsable>("healthPotion");
  potions->count = 12;
  slot.Initialize(0, potions);
  EXPECT_EQ(pathOf(slot.img_bg), "art/ui_slot_consumables");
  EXPECT_EQ(slot.txt_consumCount->text(), "12");
  EXPECT_FALSE(overlay->isActive() || isShown(slot.img_lockIcon));

  slot.Initialize(0, {});
  EXPECT_EQ(pathOf(slot.img_bg), "art/ui_slot");
  EXPECT_FALSE(slot.HasItem() || isShown(slot.txt_consumCount));

  // The sword is still EPIC4, cursed and locked here. Hiding it must replace the icon and the
  // background of its quality, while the overlay object stays the one from the start.
  sword->isHidden = true;
  sword->weaponTypeAdditional = WeaponTypesAdditional::crossbow;
  slot.Initialize(0, sword);
  EXPECT_EQ(pathOf(slot.img_icon), "art/unknown_sword");
  EXPECT_EQ(pathOf(slot.img_bg), "art/ui_slot") << "its quality is a secret";
  EXPECT_EQ(slot.instanced_overlay_cursedItem, overlay);
}

// The table pairs what the player owns with the price he should see. Owning exactly the price is
// enough: with asked coins a price of asked stays normal, while at anger 2 it becomes twice asked
// and turns red. A price in gems goes before the one in coins, so 10 gems are too dear for an
// owner of 9, however many coins he has.
TEST_F(Rows, aCellAsksTheTradersPriceAndReddensWhatIsTooDear) {
  using State = InventoryManager::InventoryStates;
  auto& slot = make<InventorySlot>("ui/rows/inventory_slot");
  const auto sword = item("runeSword");
  const auto grouped = [](int n) { return engine::texts::number(n, "N0"); };
  const int asked = sword->PriceTrade();
  run.Inventory->sell = true;
  FileBasedPrefs::SetInt("gems", 9);
  const struct {
    State state;
    int anger, coins, gemsPrice;
    std::string text;
    bool red;
  } cases[] = {{State::def, 2, 0, 0, grouped(sword->PriceSell()), false},
               {State::trade, 0, asked, 0, grouped(asked), false},
               {State::trade, 2, asked, 0, grouped(2 * asked), true},
               {State::buyback, 2, 0, 0, grouped(sword->PriceTradeBuyback()), true},
               {State::trade, 0, 0, 9, "9", false},
               {State::trade, 0, asked, 10, "10", true}};
  for (const auto& c : cases) {
    run.Inventory->CurrentState = c.state;
    // The coins are split over both fields, for example 7 into 3 and 4, so a price checked against
    // one of them alone would turn red wrongly.
    run.curMoney = c.coins / 2;
    run.moneyMod = c.coins - run.curMoney;
    sword->gemsPrice = c.gemsPrice;
    FileBasedPrefs::SetInt("tragerAngry", c.anger);
    slot.Initialize(0, sword);
    EXPECT_TRUE(isShown(slot.txt_tradePrice));
    EXPECT_EQ(slot.txt_tradePrice->text(), c.text);
    EXPECT_EQ(isSame(slot.txt_tradePrice->colour, tooDear), c.red) << c.text;
  }

  run.Inventory->character = engine::spawn(find("CharacterWarrior"))->get<Character>();
  // Anger 6 makes the price four times as high and the buff takes 75 percent off, so 100 would
  // become 400 and then 100 again.
  run.Inventory->character->buff_itemsPriceMod = 75;
  FileBasedPrefs::SetInt("tragerAngry", 6);
  // The last case left a price of 10 gems, which would be shown instead of the coins.
  sword->gemsPrice = 0;
  slot.Initialize(0, sword);
  EXPECT_EQ(slot.txt_tradePrice->text(), grouped(asked)) << "a quarter of four times the price";
  // A negative index stands for a worn item, which shows no price even while the trade is open.
  slot.Initialize(-2, sword);
  EXPECT_FALSE(isShown(slot.txt_tradePrice)) << "what he wears has no price among the wares";

  // A locked item shows no price either, though its index is that of an ordinary cell.
  sword->isLocked = true;
  slot.Initialize(0, sword);
  EXPECT_FALSE(isShown(slot.txt_tradePrice));
}

// The time shown is the remaining time multiplied by timerMod. 8.26 s is rounded to 8.3 s, 100 s
// times 1.5 is 150 s and reads 2 min 30 s, and 80 s times 1.5 reads 2 min without any seconds.
TEST_F(Rows, aBuffTellsItsTimeAndItsStrengthenedValue) {
  const auto buff = engine::clone(find<Buff>("Effects/Usables/WisdomPotion"));
  const std::string title = buff->GetTitle();
  const struct {
    float seconds, timerMod;
    const char* time;
  } cases[] = {{8.26f, 1, " <color=yellow>[8.3 s]</color>"},
               {10, 1.5f, " <color=yellow>[15.0 s]</color>"},
               {100, 1.5f, " <color=yellow>[2 min 30 s]</color>"},
               {80, 1.5f, " <color=yellow>[2 min]</color>"},
               {0, 1.5f, " <color=yellow>[9.0 s]</color>"}};  // not active yet
  // This full duration is used while timeReal is 0: 6 s times 1.5 gives the 9.0 s of the last
  // case.
  buff->time(6);
  auto& row = make<ItemEffectContainer>("ui/rows/effect_row");
  for (auto [seconds, timerMod, time] : cases) {
    buff->timeReal(seconds);
    row.Initialize(buff, 1, false, true, timerMod);
    EXPECT_EQ(row.label_Title->text(), title + time);
  }
  // The second argument strengthens the value: 10 times 1.2 is shown as 12.
  buff->value(10);
  row.Initialize(buff, 1.2f, false, false, 1);
  EXPECT_NE(row.label_Descr->text().find("<color=yellow>12</color>"), std::string::npos);
}

// Unlike a buff, a debuff keeps to seconds, so 150 s is not turned into minutes. At 499 s, and at
// 0, the title stands alone.
TEST_F(Rows, aDebuffTellsOnlyAShortTime) {
  const auto debuff = engine::clone(find<Debuff>("Effects/Skills/skillSlow"));
  auto& row = make<ItemEffectContainer>("ui/rows/effect_row");
  for (auto [seconds, time] :
       {std::pair{150.f, " <color=yellow>[150.0 s]</color>"}, {499, ""}, {0, ""}}) {
    debuff->timeReal(seconds);
    row.Initialize(debuff, false, true);
    EXPECT_EQ(row.label_Title->text(), debuff->titleLocalized.text() + time);
  }
  // Without a debuff the row reports false instead of showing anything.
  EXPECT_FALSE(row.Initialize(Ref<Debuff>(), false, true));
}

// Each kind of item has its own set of lines. An Armor_alt of 0 gives the helmet no line, whereas
// the shield's Armor of 0 is still written as "+0". The same DamageDefence of 0.35 reads "+35%" on
// a shield and "-35%" on a book.
TEST_F(Rows, aCardListsTheValuesOfEachKindAndOnlyOfTheNewestItem) {
  const auto body = item<SO_ItemBody>("chainMail");
  body->Armor = 7, body->Armor_alt = 2, body->Speed = -5;
  const auto head = item<SO_ItemHead>("barbute");
  head->Armor = 3, head->Armor_alt = 0, head->FOW_main = 3;
  const auto shield = item<SO_ItemShield>("roundShield");
  shield->Armor = 0, shield->DamageDefence = 0.35f;
  // The book is made from the shield, so the two cases differ in nothing but the slot, and the
  // slot alone has to change the lines.
  const auto book = SO_ItemShield::Copy(shield);
  book->EquipSlot = EquipmentSlots::Book;
  const auto sword = item<SO_ItemWeapon>("runeSword");
  sword->_damageMin = 9, sword->_damageMax = 12;
  sword->damageSecondaryMin = 2, sword->damageSecondaryMax = 4;
  // An attack speed of 2 is expected as "+20%", so one point counts for ten percent, while the
  // critical chance is shown as it is.
  sword->_speedAttack = 2, sword->CriticalChance = 4;
  const struct {
    Ref<SO_Item> item;
    Qualities quality;
    Texts values;
  } cases[] = {{sword, Qualities::RARE3, {"Rare (+3)", "9 - 12", "2 - 4", "+20%", "4%"}},
               {body, Qualities::COMMON1, {"7", "+2", "-5%"}},
               {head, Qualities::COMMON1, {"3", "75%"}},
               {shield, Qualities::COMMON1, {"+0", "+35%"}},
               {book, Qualities::COMMON1, {"-35%"}},
               {item("bread"), Qualities::RARE3, {}}};
  auto& card = make<ItemPreviewFull>("ui/rows/item_card");
  for (const auto& c : cases) {
    // The sword fills the card first and no frame passes before the next call, so lines left over
    // from it would turn up in the values. Bread, which has none of its own, shows this best.
    card.ShowItemPreview(sword, Qualities::LEGENDARY5, 0);
    card.ShowItemPreview(c.item, c.quality, 3);
    game.run(0.05);
    EXPECT_EQ(valuesOn(card), c.values) << c.item->name;
    EXPECT_FALSE(isShown(card.scroll_effects));
  }
}

// The order on the card is fixed: curses first, then effects, then one "- Empty -" row for each
// free socket.
TEST_F(Rows, aCardListsCursesEffectsAndFreeSocketsBelowItsLines) {
  const auto frost = find<ItemEffectWeapon>("Weapon Effect - Frost");
  const auto curse = find<ItemEffectCurse>("Curse - Daze");
  const auto sword = item<SO_ItemWeapon>("runeSword");
  sword->effects = {frost};
  // The key is a clone and not the asset in the effects list, so the level has to be found by
  // something other than the object's identity. Levels count from zero: 2 is shown as III and
  // takes the picture art/ui_effect_3.
  sword->effectsLvl[engine::clone(frost)] = 2;
  sword->curseEffects = {curse};
  sword->emptySlotsCount = 1;
  auto& card = make<ItemPreviewFull>("ui/rows/item_card");
  card.ShowItemPreview(sword, Qualities::EPIC4, 0);
  game.run(0.05);
  EXPECT_EQ(effectsOn(card), (Texts{curse->GetTitle(), frost->GetTitle() + " (III)", "- Empty -"}));
  const auto row = card.object().getAllInChildren<ItemEffectContainer>().at(1);
  EXPECT_NE(row->label_Descr->text().find("<color=yellow>4"), std::string::npos);
  EXPECT_EQ(pathOf(row->Icon->object().parent()->get<engine::Image>()), "art/ui_effect_3");
  EXPECT_TRUE(card.cursed_overlay->isActive());
  // The top of the effect list may not rise above the fifth line of values, or the two would
  // overlap.
  EXPECT_LE(card.scroll_effects->get<engine::RectTransform>()->onScreen().max().y,
            card.root_stats->child(4)->get<engine::RectTransform>()->onScreen().y);

  const auto health = find<ItemEffectArtifact>("Ring Effect - Health");
  // These are effects in their saved form, a name and a level parted by "~". A folder before the
  // name is ignored, an unknown name gives no row, and parts after the level are skipped. Level 77
  // has no numeral, so its brackets stay empty.
  card.ShowItemPreview(item("plainRing"), Qualities::RARE3, 0,
                       {"Old/Ring Effect - Health~3", "Lost~1", "Ring Effect - Health~77~x"});
  game.run(0.05);
  EXPECT_EQ(effectsOn(card), (Texts{health->GetTitle() + " (IV)", health->GetTitle() + " ()"}));
  // The levels 3 and 77 must not have been written into the asset, since each item with this
  // effect uses it.
  EXPECT_EQ(health->customLvl, 0) << "the asset is shared";

  const auto ring = item<SO_ItemRing>("plainRing");
  const auto second = engine::clone(health), levelless = engine::clone(health);
  second->customLvl = 1;
  // With no list of levels there is nothing to count, so the title stands without brackets.
  levelless->customLvls.clear();
  ring->RingResultEffects = {second, levelless};
  // With no free socket the card must not add an "- Empty -" row to the two effects.
  ring->emptySlotsCount = 0;
  card.ShowItemPreview(ring, Qualities::RARE3, 0);
  game.run(0.05);
  EXPECT_EQ(effectsOn(card), (Texts{health->GetTitle() + " (II)", health->GetTitle()}));
}

TEST_F(Rows, aShortRowCountsAndShowsFourEffectsAtMost) {
  auto& row = make<ItemShortDataUI>("ui/rows/item_row");
  const auto iconsShown = [&] { return std::ranges::count_if(row.effectsPreview, isShown); };
  const auto sword = item<SO_ItemWeapon>("runeSword");
  // Six effects are more than the row has room for, so two of them must be left out without an
  // error.
  sword->effects.assign(6, find<ItemEffectWeapon>("Weapon Effect - Frost"));
  row.Initialize(sword, 2);
  EXPECT_EQ(row.itemTitle->text(), sword->InGameTitle() + " (x2)");
  EXPECT_EQ(iconsShown(), 4);

  row.InitializeFromDungItem({.path = "bread"}, 3);
  EXPECT_EQ(row.itemTitle->text(), item("bread")->InGameTitle() + " (x3)");

  // If no item is found, the path itself becomes the title. The icon and the four effects of the
  // sword shown before must be gone as well.
  row.InitializeFromDungItem({.path = "Items/Lost"}, 1);
  EXPECT_EQ(row.itemTitle->text(), "Items/Lost");
  EXPECT_EQ(pathOf(row.iconPreview), "");
  EXPECT_EQ(iconsShown(), 0);
}

// A first floor of 1 and a last floor of 99 count as open ends, so 5 to 99 reads "5+", 1 to 5
// reads "5-", and 1 to 99 needs no caption. Equal floors give one number, and a first floor of 0
// reads "0" whatever the last one is.
TEST_F(Rows, aPlaceTellsItsFloors) {
  const struct {
    int first, last;
    const char* caption;
  } cases[] = {{1, 99, ""}, {5, 99, "5+"}, {1, 5, "5-"}, {3, 7, "3-7"},
               {4, 4, "4"}, {0, 7, "0"},   {-1, -1, ""}};
  auto& preview = make<LocationPreview>("ui/rows/location_preview");
  for (auto [first, last, caption] : cases) {
    preview.Initialize(first, last, {});
    // A hidden label counts as an empty caption, so a text left over from the case before does no
    // harm as long as it is not shown.
    EXPECT_EQ(isShown(preview.floorText) ? preview.floorText->text() : "", caption);
  }
}

TEST_F(Rows, anEndlessPlaceShowsRecordAndRaidTowardsTheNextMilestone) {
  auto& entry = make<LocationsClass>("ui/rows/location_entry");
  entry.location = Locations::prison;
  entry.Endless = true;
  entry.Init(3);
  // Without a stored record the place is closed and no text has been created yet.
  EXPECT_FALSE(entry.Opened() || entry.myText);
  FileBasedPrefs::SetInt("prisonEndless", 7);
  entry.Init(3);
  EXPECT_EQ(entry.myText->text(), "7");
  EXPECT_FALSE(isShown(entry.clearProgress));

  FileBasedPrefs::SetInt("curChar", 1);
  // The key is put together from curChar, here 1, and the number given to Init, here 3. Its value
  // is the orange 4 checked at the end.
  FileBasedPrefs::SetInt("CurDeepChar_1_location_3", 4);
  // The bar moves in tenths towards the next milestone. At a record of 24 that is 25, so 23 gives
  // 0.92 and shows 0.9. At 49 it is 50, so 20 gives 0.4, but a record of 50 already aims at 100,
  // where the same 20 gives 0.2.
  const struct {
    int record, cleared;
    float fill;
  } cases[] = {{4, 0, 0},   {10, 1, 0.1f},  {24, 23, 0.9f},
               {24, 25, 1}, {49, 20, 0.4f}, {50, 20, 0.2f}};
  for (auto [record, cleared, fill] : cases) {
    FileBasedPrefs::SetInt("prisonEndless", record);
    FileBasedPrefs::SetInt("CurClearedChar_1_location_3", cleared);
    entry.Init(3);
    EXPECT_FLOAT_EQ(entry.clearProgress->fillAmount(), fill) << record;
  }
  EXPECT_EQ(entry.myText->text(), "<color=orange>4</color>\n\n50");
  // Init has run many times by now and must have replaced its text instead of adding another.
  EXPECT_EQ(entry.textRoot->childCount(), 1);
}
