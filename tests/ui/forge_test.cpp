// The smith of the camp.
#include <fmt/format.h>
#include <gtest/gtest.h>

#include <random>

#include "engine/core/time.h"
#include "engine/ui/control.h"
#include "engine/ui/graphic.h"
#include "game/foundation/keys/saves.h"
#include "game/foundation/prefs.h"
#include "game/heroes/carried.h"
#include "game/heroes/character.h"
#include "game/ui/forge/forge_work.h"
#include "game/ui/inventory/inventory_manager.h"
#include "game/ui/kit/tooltip.h"
#include "game/ui/kit/window.h"
#include "game/ui/rows/item_stat_line.h"
#include "game/ui/settings/settings_manager.h"
#include "tests/ui/rows_support.h"
#include "tests/visitor.h"

using engine::as, engine::Ref;
using forge::Item;
using Prefs = FileBasedPrefs;
using With = Visitor::With;

// Each test begins in the camp with the three workshops at level 4, an empty bag and plenty of
// money. A disabled button therefore speaks about the items or a building, not about an empty
// purse. The saved values must be set before the scene loads.
class Smithy : public testing::Test {
 protected:
  engine::Game game{{.content = "content", .baked = "baked", .headless = true, .seed = 3}};
  Ref<Character> hero;
  Ref<GameManager> run;
  Ref<CraftingForgeUI> screen;

  Smithy() {
    SettingsManager::StaticResetAllSettings();
    for (const char* key : {"bld_campForge", "bld_campForgeAlchemist", "bld_campForgeEnchanter"})
      Prefs::SetInt(key, 4);
    Prefs::SetInt("metBlacksmith", 1);
    engine::scenes::load("_shop");
    game.run(1.5);
    hero = GameManager::localHero();
    run = GameManager::Instance;
    screen = CraftingForgeUI::Instance;
    hero->inventory.clear();
    run->AddMoney(9'000'000, false, true, false);
    run->AddCrystall(900'000, true, false);
  }
  ~Smithy() override { EXPECT_EQ(engine::log::count(engine::log::Level::Error), 0); }

  // `number` is the quality, or the size of a stack.
  static Item make(const std::string& name, int number = 0) {
    const Item item = Character::ItemCopy(engine::resources::find<SO_Item>(name));
    if (const auto stack = as<SO_ItemUsable>(item)) stack->count = std::max(number, 1);
    if (const auto gem = forge::asGem(item)) gem->CraftGem_SetQuality(Qualities(number), true);
    if (const auto gear = as<SO_ItemEquip>(item)) {
      gear->ChangeQuality(Qualities(number), false, true);
      gear->emptySlotsCount = number;
    }
    return item;
  }
  void give(const std::string& name, int number = 0) {
    hero->inventory.push_back(make(name, number));
  }
  // Puts items straight on the anvil without taking them from the bag. UpdateStats must follow, as
  // it refreshes the preview, the prices and the buttons.
  void lay(const Item& first, const Item& second) {
    screen->selectedItem_1 = first;
    screen->selectedItem_2 = second;
    screen->UpdateStats();
  }
  static int priceOn(const Ref<engine::Button>& button) {
    std::string digits =
        button->object().child("face/cost/TextPrice")->get<engine::Label>()->text();
    // Drops separators and other signs, so "1,250" becomes 1250. A text without digits counts as
    // 0, because std::stoi would throw on it.
    std::erase_if(digits, [](char c) { return c < '0' || c > '9'; });
    return digits.empty() ? 0 : std::stoi(digits);
  }
  // Describes an item by what forging can change, so that a whole result is compared in one text.
  // Sockets are the free ones: a gem that is set lowers the number.
  static std::string told(const Item& item) {
    if (const auto gear = as<SO_ItemEquip>(item))
      return fmt::format("{} q{} points {} sockets {}", gear->Name, int(gear->Quality),
                         gear->upgradeProgress, gear->emptySlotsCount);
    const auto gem = forge::asGem(item);
    return gem ? fmt::format("{} q{}", gem->Name, int(gem->Quality)) : item->Name;
  }
  // Each entry ends with a space, and so do the expected texts.
  std::string bag() const {
    std::string text;
    for (const Item& item : hero->inventory)
      text += fmt::format("{}:{} ", item->Name, carried::pieces(item));
    return text;
  }
  // Counts the pieces that a save would contain.
  int pieces() const {
    // Worn gear is added by hand, one for each place that isn't empty. The list that follows
    // includes what lies on the anvil, so moving an item there doesn't change the count.
    int count = !!hero->Weapon + !!hero->Shield + !!hero->Head + !!hero->Body;
    for (const Item& item : CraftingForgeUI::inventoryWithSlots(*hero))
      count += carried::pieces(item);
    return count;
  }
};

// Smithy is already a testing::Test, so only the parameter interface is added. TestWithParam would
// bring in a second one.
class SmithyWith : public Smithy, public testing::WithParamInterface<With> {};
INSTANTIATE_TEST_SUITE_P(EveryDevice, SmithyWith, testing::ValuesIn(Visitor::everyDevice));

TEST_P(SmithyWith, heSetsAGemTakesItOutAndCombinesPotions) {
  Visitor visitor(GetParam());
  const bool pad = GetParam() == With::Gamepad;
  const auto use = [&](const char* control) {
    visitor.use(control);
    // The window stops the game's time, but its own animations still need these frames.
    game.run(0.6);
  };
  give("mace", 1);
  give("ruby");
  give("healthPotion", 3);
  give("healthPotion", 2);
  // The bag holds 3 + 2 = 5 health potions, while the store at home counts 6. It may shrink only
  // by those that are really used up.
  Prefs::SetInt("healthPotion", 6);  // as if brought from home
  hero->object().position({5.4f, -6.6f});
  game.run(0.3);
  GetParam() == With::Touch ? visitor.use("btn_useObject") : visitor.press(pad ? "a" : "E");
  game.run(0.6);
  ASSERT_TRUE(screen->IsActive());
  EXPECT_EQ(engine::time::scale(), 0);

  for (const char* slot : {"forgeSlot1", "forgeSlot2"}) {
    use(slot);
    // The first cell is right both times: once the mace lies on the anvil, the ruby is the first
    // one shown. While a slot is being filled, the button for selling lays the item there.
    pad ? visitor.reach("cell0") : visitor.use("cell0");
    pad ? visitor.press("x") : visitor.use("butSell");
    game.run(0.3);
  }
  ASSERT_FALSE(screen->isWorking());
  pad ? visitor.press("x") : visitor.use("btn_buy_gold");
  game.run(1.5);
  ASSERT_EQ(forge::ownEffects(screen->selectedItem_1).size(), 1u);
  // Exactly one effect, that of the ruby, has been recorded as seen.
  EXPECT_EQ(std::ranges::count(Prefs::GetString("crafting_allEffectsValues", ""), '1'), 1);

  const int gems = forge::purse().gems;
  use("effect_row/removeEffectButton");
  pad ? visitor.press("y") : visitor.use("removeWarning_Buy");
  game.run(0.6);
  EXPECT_EQ(forge::purse().gems, gems - 50);
  // Taking the gem out costs 50 gems and frees the socket again.
  EXPECT_EQ(told(screen->selectedItem_1), "mace q1 points 0 sockets 1");

  use("openPotions");
  // The tip names what will remain, the new potion as well as the odd one left over.
  EXPECT_EQ(Visitor::find("combinePotionButton_Max")->get<TipOnSelect>()->GetText(),
            "Ironskin Potion\nHealth Potion");
  use("combinePotionButton_Max");
  // Four of the five potions become one Ironskin Potion and one remains. The store at home loses
  // the same four: 6 - 4 = 2. The mace isn't listed because it still lies on the anvil.
  EXPECT_EQ(bag(), "ironPotion:1 healthPotion:1 ");
  EXPECT_EQ(Prefs::GetInt("healthPotion"), 2);
  GetParam() == With::Touch ? visitor.use("closePotions") : visitor.back();
  game.run(0.6);
  ASSERT_TRUE(screen->IsActive());
  // With a gamepad something must be selected after the panel closes, or the player couldn't go
  // on.
  if (pad) EXPECT_EQ(Visitor::selected(), "forgeSlot1");
  GetParam() == With::Touch ? visitor.use("closeForge") : visitor.back();
  game.run(0.3);
  // Closing the forge puts the mace back into the bag, at the end.
  EXPECT_EQ(bag(), "ironPotion:1 healthPotion:1 mace:1 ");
  EXPECT_EQ(run->screenState, GameManager::ScreenStates::GAME);
  EXPECT_EQ(engine::time::scale(), 1);
}

TEST_F(Smithy, thePreviewIsTheResultAndTheShownPriceIsPaid) {
  screen->Show(0);
  // Silver adds 2 points; a second item of the same kind and at least the same quality lifts the
  // first by one step. The empty results cover gear and gems of the highest quality, a missing
  // socket and a potion that can't be combined.
  const struct {
    Item first, second;
    std::string result;  // empty: the buttons are disabled
  } cases[] = {
      {make("mace"), make("mace"), "mace q1 points 0 sockets 1"},
      {make("mace", 1), make("silver"), "mace q1 points 2 sockets 1"},
      {make("mace", 1), make("mace", 3), "mace q2 points 0 sockets 2"},
      {make("hood", 2), make("ruby", 2), "hood q2 points 0 sockets 1"},
      {make("ruby", 1), make("ruby", 1), "ruby q2"},
      {make("healthPotion"), make("healthPotion"), "greatHealth"},
      {make("plainDagger"), make("rustySword"), "gladius q0 points 0 sockets 0"},
      {make("woodAxe"), make("woodAxe"), "warAxe q0 points 0 sockets 0"},
      {make("silver"), make("lightHelm", 1), "barbute q1 points 2 sockets 1"},
      {make("mace", 4), make("silver"), ""},
      {make("mace"), make("ruby"), ""},
      {make("ruby", 2), make("ruby", 2), ""},
      {make("antidote"), make("antidote"), ""},
  };
  bool withGold = false;
  for (const auto& [first, second, result] : cases) {
    SCOPED_TRACE(told(first) + " and " + told(second));
    lay(first, second);
    // Gold and gems take turns, beginning with gold, so both buttons are tried over the whole
    // list. The turn changes even for pairs that can't be forged.
    const auto button = (withGold = !withGold) ? screen->btn_buy_gold : screen->btn_buy_gems;
    ASSERT_EQ(button->interactable(), !result.empty());
    if (result.empty()) continue;
    // Takes the shown price from only one of the two purses. The other must stay as it was, which
    // is why both are compared afterwards.
    forge::Price left = forge::purse();
    (withGold ? left.gold : left.gems) -= priceOn(button);
    // Must be read before the click, since the work replaces the items and the preview with them.
    const auto preview = screen->img_resultPreview->picture;
    button->click();
    game.run(3);
    EXPECT_EQ(told(screen->selectedItem_1), result);
    EXPECT_EQ(screen->selectedItem_1->Icon, preview);
    // An improved gem must be worth as much as one made with that quality from the start.
    if (const auto gem = forge::asGem(screen->selectedItem_1))
      EXPECT_EQ(gem->Price(), make(gem->Name, int(gem->Quality))->Price());
    EXPECT_FALSE(screen->selectedItem_2);
    EXPECT_EQ(forge::purse().gold, left.gold);
    EXPECT_EQ(forge::purse().gems, left.gems);
  }
  // The successful recipes are remembered. The first place stands for the dagger with the sword,
  // the recipe that the bag asks for in the next test.
  EXPECT_EQ(Prefs::GetString("forge_knownRecipes", ""), "1000");
  EXPECT_EQ(Prefs::GetString("forge_knownRecipesWithSteel", ""), "010");

  // Each level is the highest at which the work is still refused, and one more must allow it. A
  // mace of quality 2 is refused at forge level 2 and accepted at 3.
  const std::tuple<const char*, int, Item, Item> unbuilt[] = {
      {"bld_campForge", 2, make("mace", 2), make("silver")},
      {"bld_campForgeAlchemist", 0, make("healthPotion"), make("healthPotion")},
      {"bld_campForgeEnchanter", 2, make("ruby"), make("ruby")},
      {"bld_campForgeEnchanter", 0, make("mace", 1), make("ruby")}};
  for (const auto& [building, level, first, second] : unbuilt)
    for (const int more : {0, 1}) {
      // Laying the items again is needed after the change, as the buttons are only refreshed by
      // UpdateStats.
      Prefs::SetInt(building, level + more);
      lay(first, second);
      EXPECT_EQ(screen->btn_buy_gold->interactable(), more == 1) << building;
    }
}

TEST_F(Smithy, theBagShowsWhatFitsTheFirstItem) {
  const struct {
    Item first, item;
    bool fits;
  } cases[] = {
      {make("mace"), make("mace", 3), true},
      {make("mace"), make("hood"), false},
      {make("mace"), make("steel_Ingot"), true},
      {make("mace"), make("ruby"), false},
      {make("mace", 4), make("ruby"), true},
      {make("mace", 4), make("silver"), false},
      {make("mace", 4), make("mace"), false},
      {make("plainRing"), make("plainRing"), false},
      {make("ruby", 1), make("ruby", 1), true},
      {make("ruby", 1), make("ruby"), false},
      {make("ruby", 2), make("ruby", 2), false},
      {make("ruby"), make("topaz"), false},
      {make("healthPotion"), make("healthPotion"), true},
      {make("antidote"), make("antidote"), false},
  };
  for (const auto& [first, item, fits] : cases)
    EXPECT_EQ(CraftingForgeUI::CanCraft(item, first), fits) << told(first) << " and " << told(item);

  const Item sword = make("rustySword"), dagger = make("plainDagger");
  EXPECT_FALSE(CraftingForgeUI::CanCraft(sword, dagger)) << "a recipe that he does not know";
  // Once the recipe is known, the same pair fits.
  screen->knownRecipes[0] = true;
  EXPECT_TRUE(CraftingForgeUI::CanCraft(sword, dagger));
}

TEST_F(Smithy, betterItemsKeepTheirGemsAndTheirHistory) {
  screen->Show(0);
  // Finishes the work directly, without button, payment or animation, and leaves the result in the
  // first slot for the next step.
  const auto forge = [&](const Item& item, const Item& ingredient) {
    lay(item, ingredient);
    screen->CraftingAnimation_Finish();
    EXPECT_FALSE(screen->selectedItem_2);
    return as<SO_ItemEquip>(screen->selectedItem_1);
  };
  // Lists the level of each effect, so "2 " means one gem of quality 2 that came through the work
  // unharmed.
  const auto levels = [](const Ref<SO_ItemEquip>& gear) {
    std::string text;
    for (const auto& effect : forge::ownEffects(gear))
      text += std::to_string(gear->effectsLvl[effect]) + " ";
    return text;
  };
  const auto priceToRemove = [&] {
    screen->TryRemoveEffect(forge::ownEffects(screen->selectedItem_1).at(0));
    return priceOn(screen->removeWarning_Buy);
  };
  // The free sockets go 1, 0 with the ruby, 1 at quality 2, 2 when the ruby is taken out, 1 with
  // the new one and 2 at quality 3. A set gem stays in its place while the better quality brings
  // one more socket.
  forge(make("mace", 1), make("ruby", 2));
  EXPECT_EQ(levels(forge(screen->selectedItem_1, make("mace", 2))), "2 ");
  EXPECT_EQ(priceToRemove(), 50);
  Visitor::readQuestion();
  screen->RemoveEffect_Confirm();
  forge(screen->selectedItem_1, make("ruby"));
  forge(screen->selectedItem_1, make("mace", 4));
  EXPECT_EQ(told(screen->selectedItem_1), "mace q3 points 0 sockets 2");
  // Taking a gem out of the mace costs 50 at quality 2 and 75 at quality 3.
  EXPECT_EQ(priceToRemove(), 75);
  screen->RemoveEffect_Hide();

  // A recipe makes a different item, so the gem has to be carried over to it with its level.
  for (const char* name : {"lightHelm", "broadSword"}) {  // made by a recipe
    const auto gear = forge(make(name, 1), make("ruby", 2));
    EXPECT_EQ(levels(forge(gear, make("silver"))), "2 ") << name;
  }
}

TEST_F(Smithy, comparesPotionsOnlyWithTheirLike) {
  screen->Show(0);
  // Two health potions become a greater one, so old and new value stand side by side. Two of the
  // greater ones give nothing comparable, and the arrow must stay hidden.
  for (const auto& [name, compared] : {std::pair{"healthPotion", true}, {"greatHealth", false}}) {
    lay(make(name), make(name));
    game.frame();
    const auto rows = screen->statsRoot->getAllInChildren<CraftingForgeUI_ItemStat>();
    ASSERT_FALSE(rows.empty());
    EXPECT_EQ(rows[0]->nextArrow->isActive(), compared) << name;
  }
}

TEST_F(Smithy, showsTheNextQualityOnlyIfTheBarFills) {
  screen->Show(0);
  // The points needed are read from the mace and used for all four items, so they must agree at
  // quality 1.
  const int needed = as<SO_ItemEquip>(make("mace", 1))->NextQualityProgress();
  // Silver brings 2 points. With needed - 3 the bar ends one point short, with needed - 2 it is
  // just full. The four kinds of gear have different stats, and each row must follow the same
  // rule.
  for (const char* name : {"mace", "hood", "breastplate", "checkedShield"})
    for (const int progress : {needed - 3, needed - 2}) {
      SCOPED_TRACE(fmt::format("{} with {} points", name, progress));
      const auto gear = as<SO_ItemEquip>(make(name, 1));
      gear->upgradeProgress = progress;
      lay(gear, make("silver"));
      game.frame();
      const bool fills = progress + 2 >= needed;
      for (const auto& row : screen->statsRoot->getAllInChildren<CraftingForgeUI_ItemStat>())
        EXPECT_EQ(row->nextArrow->isActive(), fills);
      // The frame shows the quality after the work: 2 if the bar fills, otherwise still 1.
      EXPECT_EQ(screen->img_resultPreview_BG->object().parent()->get<engine::Image>()->picture,
                run->Inventory->QualitySlotBg.at(fills ? 2 : 1));
      const int sockets = screen->effectsRoot->childCount() - 1;  // below the description
      EXPECT_EQ(sockets, fills ? 2 : 1);
    }
}

TEST_F(Smithy, priceDependsOnItemIngredientAndAlchemist) {
  // An item without a price still costs 300 gold, or 150 if the quality isn't completed. The
  // alchemist only matters for potions: the antidote falls from 550 gold to 100 at level 2 and to
  // nothing at level 3.
  const struct {
    int price;
    Item ingredient;
    bool full;
    int points, alchemist, gold, gems;
  } cases[] = {
      {0, make("mace"), true, 1, 0, 300, 20},        {0, make("mace"), false, 1, 0, 150, 10},
      {1000, make("mace"), true, 3, 0, 4200, 60},    {1000, make("ruby", 2), false, 0, 0, 3500, 60},
      {1000, make("silver"), false, 2, 0, 2100, 40}, {400, make("antidote"), true, 1, 0, 550, 20},
      {400, make("antidote"), true, 1, 2, 100, 5},   {400, make("antidote"), true, 1, 3, 0, 0}};
  for (const auto& c : cases) {
    Prefs::SetInt("bld_campForgeAlchemist", c.alchemist);
    int gold = 0, gems = 0;
    // The price comes back through gold and gems, which start at 0 for each case.
    CraftingForgeUI::GetUpgradePrice(c.price, gold, gems, c.ingredient, c.full, c.points, false);
    EXPECT_EQ(std::pair(gold, gems), std::pair(c.gold, c.gems)) << c.ingredient->Name;
  }
}

TEST_F(Smithy, closingStopsTheWork) {
  screen->Show(0);
  lay(make("mace"), make("steel_Ingot"));
  const int gold = forge::purse().gold;
  screen->btn_buy_gold->click();
  // Half a second is too short for the work to end. The 3 seconds after closing would reveal one
  // that still finishes in the background.
  game.run(0.5);
  run->ChangeState(GameManager::ScreenStates::GAME);
  game.run(3);
  // Both items return to the bag and no gold is gone.
  EXPECT_EQ(bag(), "mace:1 steel_Ingot:1 ");
  EXPECT_EQ(forge::purse().gold, gold);
}

// In games with friends, time goes on while the window is open.
TEST_F(Smithy, gearOnTheAnvilLiesWithAHeroWhoDiesThere) {
  screen->Show(0);
  lay(make("mace", 1), {});
  // Marks the mace as worn before it was laid down. It is then neither in the bag nor on the hero,
  // so only the anvil can tell that it was his.
  screen->selected_wasEquiped_1 = true;
  run->CharacterDeath(hero);
  // The record of the dead hero must name the mace, although nothing else he carries does.
  const std::string left = Prefs::GetString(keys::DeadCharacterData_ + std::string("0"), "");
  EXPECT_NE(left.find("mace"), left.npos) << left;
}

TEST_F(Smithy, onlyPotionsThatAreUsedUpLeaveTheirShelfAtHome) {
  give("healthPotion", 2);
  Prefs::SetInt("healthPotion", 3);
  // The first round only lays the potions down and closes, so the store keeps its 3. The second
  // uses up two: 3 - 2 = 1.
  for (const bool brews : {false, true}) {
    screen->Show(0);
    for (const bool first : {true, false}) {
      // With a slot chosen, SellThis moves one piece from the stack to the anvil, so the two
      // potions fill both slots.
      screen->SelectForgeItem(first);
      run->Inventory->SellThis(0, false);
    }
    ASSERT_TRUE(screen->selectedItem_2);
    if (brews) screen->CraftingAnimation_Finish();
    screen->Hide();
    EXPECT_EQ(Prefs::GetInt("healthPotion"), brews ? 1 : 3);
  }
  EXPECT_EQ(bag(), "greatHealth:1 ");
}

TEST_F(Smithy, nothingIsLostOrDoubledByRandomDeeds) {
  // A fixed seed repeats the same deeds in each run, so the number of a failing deed is enough to
  // find it again.
  std::mt19937 dice(5);
  const char* wares[] = {"mace", "mace", "silver", "steel_Ingot", "ruby", "healthPotion", "hood"};
  const auto inventory = run->Inventory;
  int expected = pieces(), crafts = 0;
  for (int deed = 0; deed < 2000; ++deed) {
    if (!screen->IsActive()) screen->Show(0);
    // Keeps the bag small. The last entry may be a stack, so its pieces are subtracted and not
    // just one.
    if (hero->inventory.size() > 8) {
      expected -= carried::pieces(hero->inventory.back());
      hero->inventory.pop_back();
    } else if (deed % 3 == 0) {
      give(wares[dice() % std::size(wares)]);
      ++expected;
    }
    if (screen->btn_buy_gold->interactable()) {
      // Two pieces go in and one comes out, which lowers the sum by one.
      screen->CraftingAnimation_Finish();
      --expected;
      ++crafts;
    } else if (dice() % 12 == 0) {
      screen->Hide();
    } else {
      // Fills the first slot if it is empty, otherwise mostly the second. One time in five the
      // first is chosen again, which has to return the item that lies there.
      screen->SelectForgeItem(!screen->selectedItem_1 || dice() % 5 == 0);
      if (run->InventoryGO->isActive())
        inventory->SellThis(int(dice() % 12) - 6 + deed % 2 * 4, false);
      // If the choice came to nothing, the bag is still open and is closed before the next deed.
      if (run->InventoryGO->isActive()) run->ShowInventory(false, 0, false);
    }
    if (deed % 20 == 0) game.run(0.02);
    ASSERT_EQ(pieces(), expected) << "deed " << deed;
  }
  // Guards against a run that proves nothing because hardly anything was forged.
  EXPECT_GT(crafts, 20);
}

TEST_F(Smithy, randomPressesLeaveNothingOnTheAnvil) {
  Visitor visitor(With::Mouse);
  // Each seed stands for another series of 40 presses, and each begins with a mace and a ruby on
  // the anvil.
  for (std::uint64_t seed = 1; seed <= 3; ++seed) {
    screen->Show(0);
    lay(make("mace", 1), make("ruby"));
    game.run(0.6);
    visitor.mash(40, seed);
    // Whatever the presses opened, returning to the game must clear both slots and close the forge
    // and the potions.
    run->ChangeState(GameManager::ScreenStates::GAME);
    game.run(0.3);
    EXPECT_FALSE(CraftingForgeUI::HasAnyItem());
    EXPECT_FALSE(Visitor::find("forgeAnvil") || Visitor::find("potionPanel"));
  }
}
