// The inventory, tested in the sandbox.
#include <gtest/gtest.h>

#include <random>

#include "engine/core/time.h"
#include "engine/render/renderer.h"
#include "engine/ui/control.h"
#include "game/combat/effects/effect_asset.h"
#include "game/foundation/keys/buildings.h"
#include "game/foundation/keys/settings.h"
#include "game/input/key_binding.h"
#include "game/monsters/mob.h"
#include "game/skills/character_skill.h"
#include "game/ui/inventory/chest.h"
#include "game/ui/inventory/hero_portrait.h"
#include "game/ui/inventory/inventory_tabs.h"
#include "game/ui/inventory/worn.h"
#include "game/ui/kit/links.h"
#include "game/ui/kit/text_line_rich.h"
#include "game/ui/kit/tooltip.h"
#include "game/ui/popups/warning_consumable.h"
#include "game/ui/rows/item_effect_container.h"
#include "tests/heroes/heroes.h"
#include "tests/ui/rows_support.h"
#include "tests/visitor.h"

using engine::as, engine::Ref;
using Item = Ref<SO_Item>;
using Names = std::vector<std::string>;
using With = Visitor::With;

// Loads the sandbox, removes its monsters and leaves the hero naked with an empty bag. Tests then
// act through a Visitor, as a player would, or call the bag's handlers directly. An index from 0
// up is a cell of the bag; -1 to -9 are the places where items are worn. An error logged during a
// test fails it in the destructor.
class Bag : public testing::Test {
 protected:
  // The seed is fixed, so that chance plays out alike in each run.
  engine::Game game{{.content = "content", .baked = "baked", .headless = true, .seed = 3}};
  Ref<Character> hero;
  Ref<InventoryManager> bag;

  Bag() {
    engine::scenes::load("sandbox");
    game.frame();
    // Nothing may attack the hero or change his HP while a test counts on them.
    for (const Ref<Mob>& monster : engine::findAll<Mob>()) destroy(Ref(&monster->object()));
    game.run(0.3);
    hero = GameManager::localHero();
    bag = GameManager::Instance->Inventory;
    // Level 2 opens the places for rings and artifacts. With level 1, the second ring and the
    // third artifact would stay locked.
    for (const char* key : {keys::bld_jeweler, keys::bld_arts, keys::bld_shopUnlocks})
      FileBasedPrefs::SetInt(key, 2);
    bag->SetCharacter(hero);
    hero->usablesSize = 5;
    undress();
  }
  ~Bag() override { EXPECT_EQ(engine::log::count(engine::log::Level::Error), 0); }

  // Takes off each worn item through the bag's own button, so that the hero's numbers lose its
  // bonuses too. An item taken off lands in the bag, so the bag is emptied before each step to
  // make room, and once more at the end.
  void undress() {
    for (int place = -1; place >= -9; --place) {
      hero->inventory.clear();
      bag->selectedIndex = place;
      bag->EquipThisItemButton();
    }
    hero->inventory.clear();
    hero->usables.assign(5, {});
  }
  // Adds a copy, so a test may change its fields without touching the asset. It goes to the last
  // cell without a check for space. The result stays valid when the item moves to another cell or
  // is worn.
  template <class Kind = SO_Item>
  Ref<Kind> give(const std::string& name) {
    hero->inventory.push_back(Character::ItemCopy(engine::resources::find<SO_Item>(name)));
    return as<Kind>(hero->inventory.back());
  }
  void open() {
    GameManager::Instance->ShowInventory(true, 0, false);
    game.run(0.3);
  }
  Names carried() const {
    Names names;
    for (const Item& item : hero->inventory) names.push_back(item->Name);
    return names;
  }
  // Leaves out drops that did not come from the player, such as loot of the scene.
  static std::vector<Item> lying() {
    std::vector<Item> items;
    for (const auto& drop : engine::findAll<ItemDrop>())
      if (drop->item && drop->isPlayerDrop) items.push_back(drop->item);
    return items;
  }
  Names values() const {  // without the price
    Names all;
    for (const auto& line : bag->detLinesRoot->getAllInChildren<TextLineRich>())
      if (!line->_textValue->text().ends_with("gold")) all.push_back(line->_textValue->text());
    return all;
  }
};

class BagWith : public Bag, public testing::WithParamInterface<With> {};
INSTANTIATE_TEST_SUITE_P(EveryDevice, BagWith, testing::ValuesIn(Visitor::everyDevice));

TEST_P(BagWith, heWearsDrinksDropsDestroysAndSortsWhileTimeStandsStill) {
  const bool pad = GetParam() == With::Gamepad;
  Visitor visitor(GetParam());
  // Does the same deed by either way of control: a gamepad moves the focus to the cell and presses
  // a button of its own, while mouse and touch use the cell and then the button on the screen.
  const auto act = [&](const char* cell, const char* button, const char* padButton) {
    pad ? visitor.reach(cell) : visitor.use(cell);
    pad ? visitor.press(padButton) : visitor.use(button);
  };
  for (const char* name : {"gladius", "roundShield", "warHammer"}) give(name);
  const auto potions = give<SO_ItemUsable>("healthPotion");
  potions->count = 3;
  give("hood");
  hero->HP = 1;
  pad ? visitor.press("back") : visitor.use("openBag");
  ASSERT_TRUE(Visitor::find("bagPanel"));
  EXPECT_EQ(engine::time::scale(), 0);

  // The cell is the same, but its item changes: first the gladius is worn, then the shield, then
  // the two-handed hammer. The hammer sends the gladius back to cell 0 and the shield to the end
  // of the bag.
  for (int i = 0; i < 3; ++i) act("cell0", "butEquip", "a");
  EXPECT_EQ(hero->Weapon->Name, "warHammer");
  EXPECT_FALSE(hero->Shield);
  ASSERT_EQ(carried(), (Names{"gladius", "healthPotion", "hood", "roundShield"}));

  act("cell1", "quick1", "leftshoulder");
  act("cell1", "butUse", "a");
  act("cell1", "butDrop", "x");
  // The quick slot refers to the same stack that lies in the bag. Of 3 potions one was drunk and
  // one dropped, which leaves 1.
  EXPECT_EQ(hero->usables[0], potions);
  EXPECT_EQ(potions->count, 1);
  ASSERT_EQ(lying().size(), 1u);
  EXPECT_EQ(as<SO_ItemUsable>(lying()[0])->count, 1);

  act("cell0", "butDestroy", "y");
  // Going back declines the question, so the gladius is still there. It goes only after the second
  // question is confirmed.
  visitor.back();
  EXPECT_EQ(carried().size(), 4u);
  act("cell0", "butDestroy", "y");
  visitor.use("destroyIt");
  act("wornWeapon", "butEquip", "a");
  visitor.use("sort");
  visitor.use("Type");
  EXPECT_EQ(carried(), (Names{"hood", "roundShield", "warHammer", "healthPotion"}));
  // On a gamepad one button both chooses and equips. Had the press also reached cell 0, the hood
  // would now be worn.
  EXPECT_FALSE(hero->Head) << "the press that sorts does nothing else";

  pad ? visitor.back() : visitor.use("closeBag");
  EXPECT_FALSE(Visitor::find("bagPanel"));
  EXPECT_EQ(engine::time::scale(), 1);
  // The potion was drunk while time stood still, so its healing is checked after a second of
  // running time.
  game.run(1);
  EXPECT_GT(hero->HP, 10);
}

TEST_F(Bag, itsKeyOpensAndClosesItAndRandomPressesHarmNothing) {
  Visitor visitor(With::Mouse);
  for (const char* close : {"Tab", "Escape"}) {
    visitor.press("Tab");
    EXPECT_EQ(GameManager::Instance->screenState, GameManager::ScreenStates::INVENTORY);
    visitor.press(close);
    EXPECT_EQ(GameManager::Instance->screenState, GameManager::ScreenStates::GAME) << close;
  }
  // Nothing is expected inside the loop. Harm shows as a crash or as a logged error, which the
  // destructor counts.
  for (std::uint64_t round = 0; round < 30; ++round) {
    // Random presses may use up the items, so they are refilled, to 12 at most.
    if (hero->inventory.size() < 8)
      for (const char* name : {"gladius", "gladius", "warHammer", "roundShield", "bread"})
        give(name);
    open();
    visitor.mash(15, round);
  }
}

TEST_F(Bag, theFirstPressOfAKeyOnlyChooses) {
  Visitor visitor(With::Mouse);
  give("healthPotion");
  hero->HP = 1;
  // The bag is closed between rounds, and the choice must not outlast that. So a single press in
  // the second round again only chooses, and the potion goes at the second press of the third.
  for (const int presses : {1, 1, 2}) {
    ASSERT_EQ(carried().size(), 1u);
    visitor.press("Tab");
    for (int i = 0; i < presses; ++i) visitor.press("E");
    visitor.press("Tab");
  }
  EXPECT_TRUE(carried().empty());
}

TEST_F(Bag, detailsTellEffectsCursesAndTheDifferenceThatTheHeroThenGets) {
  const auto old = give<SO_ItemBody>("chainMail"), next = give<SO_ItemBody>("chainMail");
  old->Armor = 5, old->Armor_alt = 2, old->ArmorType_alt = c::ArmorTypes::Magic, old->Speed = -10;
  next->Armor = 11, next->Armor_alt = 0, next->ArmorType_alt = c::ArmorTypes::None;
  next->Speed = -15;
  const auto sword = give<SO_ItemWeapon>("gladius"), better = give<SO_ItemWeapon>("gladius");
  sword->_damageMin = 4, sword->_damageMax = 6, sword->_speedAttack = 3, sword->CriticalChance = 2;
  better->_damageMin = better->_damageMax = 12.5f, better->_speedAttack = 0;
  better->CriticalChance = 5;
  better->effects = {better->allPossibleEffects.at(0)};
  better->curseEffects = {engine::resources::find<ItemEffectCurse>("Curse - Thirst")};
  open();
  // The sword goes first, because taking cell 2 leaves cell 0 where it is. Afterwards the new mail
  // is in cell 0 and the better sword in cell 1.
  bag->OnSlotDown_RightClick(2);
  bag->OnSlotDown_RightClick(0);

  bag->OnSlotDown(1);
  // The mean damage is compared: 12.5 - (4 + 6) / 2 = 7.5. A point of attack speed counts as 10%,
  // so 0 against 3 is -30%.
  EXPECT_EQ(values(), (Names{"12.5 <size=16><color=green>(+7.5)</color></size>",
                             "0% <color=red>(-30%)</color>", "5% <color=green>(+3%)</color>"}));
  // One ordinary effect and one curse.
  EXPECT_EQ(bag->EffectsContainer->getAllInChildren<ItemEffectContainer>().size(), 2u);
  better->_damageMin = better->_damageMax = 5.04f;  // too small a difference to be shown
  bag->OnSlotDown(1);
  // 5.04 - 5 would be shown as +0.0, so the difference is left out.
  EXPECT_EQ(values().at(0), "5.0");
  better->_damageMin = better->_damageMax = 12.5f;
  bag->OnSlotDown(0);
  // Both kinds of armour are added before comparing: 11 + 0 against 5 + 2 is +4.
  EXPECT_EQ(values(), (Names{"11 <color=green>(+4)</color>", "-15% <color=red>(-5%)</color>"}));
  const float before = float(hero->ArmorDefence());
  bag->EquipThisItemButton();
  // The hero really gains the 4 that the details promised.
  EXPECT_NEAR(float(hero->ArmorDefence()) - before, 4, 0.01);
  // Worn place 4 is index -5, the body. A worn item is not compared with itself, so the
  // differences are gone.
  bag->OnEquipDown(4);
  EXPECT_EQ(values(), (Names{"11", "-15%"}));
  better->isHidden = true;
  bag->OnSlotDown(1);
  EXPECT_EQ(values(), (Names{"???", "???"}));
  EXPECT_EQ(bag->detTitle->text(), "Unknown sword");

  better->isHidden = false;
  // Effects could change the damage as well, and only the weapon's own 7.5 is to be measured.
  better->effects.clear(), better->curseEffects.clear();
  const float damage = std::stof(bag->portrait->damage->text());
  bag->OnSlotDown_RightClick(1);
  // Both numbers are read from displayed text, so rounding calls for a wider tolerance than the
  // check of the hero himself.
  EXPECT_NEAR(std::stof(bag->portrait->damage->text()) - damage, 7.5, 0.11);
  EXPECT_NEAR(float(hero->WeaponDamage()), 12.5, 0.01);
}

TEST_F(Bag, showsTheHeroWithAHelmetOn) {
  const HeroPortrait& portrait = *bag->portrait;
  give("lightHelm");
  open();
  bag->OnSlotDown_RightClick(0);
  // With a helmet on, the portrait's head stays empty, the face takes the picture of the hero's
  // hair sprite, and the helmet gets its own layer.
  EXPECT_FALSE(portrait.head->picture);
  EXPECT_EQ(portrait.face->picture, hero->HeadSprite_Hair->picture);
  EXPECT_EQ(portrait.helmet->picture, hero->Head->EquipSprite);
}

TEST_F(Bag, notesWarnAndFoldAndStayFolded) {
  const auto sword = give<SO_ItemWeapon>("broadSword");
  // A skill and an attribute foreign to a warrior, so that the sword has something to warn about.
  sword->defaultSkill = engine::resources::find<CharacterSkill>("skill_spdArchMulti");
  sword->defSkillStat = CharacterStats::AGL;
  give("silver"), give("plainRing"), give("healthPotion");
  // Gives the potion a reason to warn, as the missing jeweller does for the ring.
  hero->canRegen = false;
  FileBasedPrefs::SetInt(keys::bld_jeweler, 0);
  open();
  // Selects the cell first, so each call also changes which item the next fold applies to.
  const auto says = [&](int index, const std::string& words) {
    bag->OnSlotDown(index);
    return bag->detailsDescription->text().find(words) != std::string::npos;
  };
  EXPECT_TRUE(says(2, "Jeweller"));
  EXPECT_TRUE(says(3, "can't heal"));
  bag->SwitchDescrMinimize();
  EXPECT_FALSE(FileBasedPrefs::HasKey("invDet_bast")) << "nothing here folds";
  EXPECT_FALSE(says(0, "not trained")) << "it is of his own kind";
  // While this is true, the skill is meant for other classes only, so this hero gets no warning.
  sword->replaceSkillOnlyOtherClass = false;
  EXPECT_TRUE(says(0, "not trained") && bag->detailsCustomSkill->isActiveAndEnabled());

  const std::string story = hero->inventory[1]->GetDescription(false);
  EXPECT_TRUE(says(1, story));
  const auto label = bag->detailsDescription;
  // The link in the description folds this kind of note, and the choice is stored as 0 under a key
  // of its own.
  label->get<RichLinksHandler>()->HandleLinkClick(label->links().at(0));
  EXPECT_FALSE(says(1, story));
  EXPECT_EQ(FileBasedPrefs::GetInt("invDet_ingots", 1), 0);
  // The first switch folds and the second unfolds. The first is pressed with the silver selected,
  // yet it folds the sword's notes too.
  for (const int unfolded : {0, 1}) {
    bag->SwitchDescrMinimize();
    EXPECT_EQ(says(0, "Agility") && says(0, "both hands and") && says(1, story), unfolded);
    EXPECT_EQ(FileBasedPrefs::GetInt("invDet_skill", -1), unfolded);
  }
}

TEST_F(Bag, aLockedPlaceNamesTheBuildingThatOpensIt) {
  // Level 1 is one short for the second ring and the third artifact, while the first ring and the
  // second artifact are already open.
  FileBasedPrefs::SetInt("bld_arts", 1);
  FileBasedPrefs::SetInt("bld_jeweler", 1);
  const struct {
    const char *place, *hint;
  } cases[] = {{"wornRing2", "Requires Jeweller level 2"},
               {"wornArt3", "Requires Reliquary level 2"},
               {"wornRing1", ""},
               {"wornArt2", ""}};
  for (const With device : {With::Mouse, With::Touch}) {
    Visitor visitor(device);
    visitor.use("openBag");
    for (const auto& [place, hint] : cases) {
      // A mouse shows the hint by hovering, but touch has no hovering and must tap.
      device == With::Mouse ? visitor.reach(place) : visitor.use(place);
      const auto& tip = TipsManager::Instance->tip;
      // A hidden tip may still hold the text of the previous place, so it counts as empty.
      EXPECT_EQ(tip->object().isActiveInHierarchy() ? tip->text() : "", hint) << place;
    }
    visitor.back();
    game.run(0.5);
  }
}

// Mouse button 1 is pressed and released while the pointer rests on the bag's button. That must
// neither open the bag nor swallow the next press of Tab.
TEST_F(Bag, aBlowAtItsButtonLeavesItsKeyAlone) {
  Visitor visitor(With::Mouse);
  visitor.reach("openBag");
  for (const bool down : {true, false}) {
    engine::input::fake::mouseButton(1, down);
    game.run(0.1);
  }
  EXPECT_FALSE(Visitor::find("bagPanel"));
  visitor.press("Tab");
  EXPECT_TRUE(Visitor::find("bagPanel"));
}

TEST_F(Bag, heldTriggerComparesAndHeldYDestroysAllOfAKind) {
  namespace fake = engine::input::fake;
  Visitor visitor(With::Gamepad);
  const int pad = engine::input::gamepads().at(0).id;
  for (const char* name : {"mace", "gladius", "gladius", "hood"}) give(name);
  open();
  // The mace is now worn, which leaves two gladii and the hood. Holding the trigger describes the
  // worn mace, and letting go returns to the gladius in cell 0.
  bag->OnSlotDown_RightClick(0);
  visitor.reach("cell0");
  for (const auto& [pull, shown] : {std::pair{1.f, "mace"}, {0.f, "gladius"}}) {
    fake::padAxis(pad, "lefttrigger", pull);
    game.run(0.1);
    EXPECT_EQ(bag->lastItem->Name, shown);
  }
  // Held for 0.35 seconds, the button destroys nothing. Held for 1.2 seconds, it destroys both
  // gladii and leaves the hood.
  for (const auto& [seconds, left] : {std::pair{0.35, 3u}, {1.2, 1u}}) {
    fake::padButton(pad, "y", true);
    game.run(seconds);
    fake::padButton(pad, "y", false);
    game.run(0.1);
    EXPECT_EQ(hero->inventory.size(), left) << seconds;
  }
}

TEST_F(Bag, aChestAsksHowManyOfAStack) {
  GameManager::Instance->ShowChestScreen("", 0);
  const auto bread = give<SO_ItemUsable>("bread");
  bread->count = 3;
  // The store keeps the number plus one, so 4 matches the stack of 3.
  FileBasedPrefs::SetInt("bread", 4);
  GameManager::Instance->DisplayChestInventory();
  game.run(0.3);
  Visitor visitor(With::Mouse);
  visitor.use("butSell");
  // Leaving the question must take nothing.
  visitor.back();
  EXPECT_EQ(FileBasedPrefs::GetInt("bread"), 4);
  for (const char* control : {"cell0", "butSell"}) visitor.use(control);
  // The question begins with the whole stack of 3. One less takes 2, so the stack falls to 1 and
  // the stored value to 2.
  GameManager::Instance->WarningConsumable->BtnLess();
  visitor.use("btn_get");
  EXPECT_EQ(bread->count, 1);
  EXPECT_EQ(FileBasedPrefs::GetInt("bread"), 2);
  EXPECT_FALSE(Visitor::find("bagPanel"));
}

TEST_F(Bag, onASplitScreenItKeepsToItsPlayerAndHisHalf) {
  Visitor visitor(With::Gamepad);
  KeyBinding::Instance->_splitScreenMod = KeyBinding::SplitScreenMod::TwoGamepads;
  KeyBinding::Instance->AddPlayer();
  KeyBinding::_splitScreenHalfInventory = true;
  // The flag is static, so it would reach later tests. This resets it even if an assertion ends
  // the test early.
  const engine::OnExit restore([] { KeyBinding::_splitScreenHalfInventory = false; });
  for (const char* name : {"mace", "hood"}) give(name);
  FileBasedPrefs::SetInt(keys::input, int(InputTypes::PC));  // only counts for a single player
  open();
  visitor.reach("cell1");
  EXPECT_EQ(bag->lastItem, hero->inventory[1]) << "what has the focus is described";
  // The other player's new item must not turn this bag over to him.
  engine::findByName("archer")->get<Character>()->AddItem(hero->inventory[0], {}, false, false);
  EXPECT_EQ(bag->character, hero);
  // In half a screen only one of the two panels fits beside the details. A pull of the trigger
  // swaps them, so the second round expects the opposite.
  for (const auto& [seen, hidden] :
       {std::pair{"bagPanel", "heroPanel"}, {"heroPanel", "bagPanel"}}) {
    EXPECT_FALSE(Visitor::find(hidden));
    for (const char* name : {seen, "detailsPanel"}) {
      const engine::Rect place = Visitor::find(name)->get<engine::RectTransform>()->onScreen();
      // His half reaches from 0 to 640, and no panel may cross into the other one.
      EXPECT_TRUE(place.x >= 0 && place.max().x <= 640) << name;
    }
    for (const float pull : {1.f, 0.f}) {
      engine::input::fake::padAxis(engine::input::gamepads().at(0).id, "lefttrigger", pull);
      game.run(0.1);
    }
  }
  KeyBinding::_splitScreenHalfInventory = false;
  GameManager::Instance->InvTabs->ChangeTab(0);
  EXPECT_TRUE(Visitor::find("bagPanel") && Visitor::find("heroPanel"));
}

TEST_F(Bag, destroyingAllSparesTheLockedAndTheRareAndPaysForEach) {
  for (int i = 0; i < 5; ++i) give("hood")->PriceNormal = 2000;
  // Of five hoods, one is spared for its lock and one for its quality, so three are destroyed.
  hero->inventory[1]->isLocked = true;
  as<SO_ItemEquip>(hero->inventory[2])->Quality = Qualities::RARE3;
  const std::vector<Item> spared{hero->inventory[1], hero->inventory[2]};
  const int worth = hero->inventory[0]->PriceSell();
  const GameManager& run = *GameManager::Instance;
  // Money is counted as this sum throughout, since the payment may arrive in either part.
  const int coins = run.curMoney + run.moneyMod;
  open();
  // The middle click must leave the locked hood in place and still locked.
  bag->OnSlotDown_MiddleClick(1);
  bag->OnSlotDown(0);
  Visitor visitor(With::Mouse);
  visitor.use("butDestroyAll");
  // The bounds are rounded down for one item and then tripled. With a worth of 200, each item
  // would pay 4 to 11, so three pay 12 to 33.
  const int low = 3 * (worth / 50), high = 3 * (worth * 3 / 50 - 1);
  for (const int announced : {low, high})
    EXPECT_NE(bag->txt_destroyWarning->text().find(std::to_string(announced)), std::string::npos)
        << bag->txt_destroyWarning->text();
  visitor.use("destroyIt");
  EXPECT_EQ(hero->inventory, spared);
  EXPECT_GE(run.curMoney + run.moneyMod - coins, low);
  EXPECT_LE(run.curMoney + run.moneyMod - coins, high);
}

TEST_F(Bag, automaticSortingRemembersItsKeyAndFollowsChanges) {
  for (const auto& [name, price] : {std::pair{"hood", 500}, {"mace", 900}, {"robe", 100}})
    give(name)->PriceNormal = price;
  open();
  Visitor visitor(With::Mouse);
  for (const char* button : {"sort", "Auto", "Price"}) visitor.use(button);
  // Price sorts from dear to cheap: 900, 500, 100.
  EXPECT_EQ(carried(), (Names{"mace", "hood", "robe"}));
  visitor.use("Reverse");
  // The robe is put on and taken off again. It would return to the end of the bag, but sorting
  // moves it back to the front.
  bag->OnSlotDown_RightClick(0);
  bag->OnSlotDown_RightClick(-5);
  EXPECT_EQ(carried(), (Names{"robe", "hood", "mace"}));
  for (const char* button : {"sort", "Auto"}) visitor.use(button);
  // Switching Auto off stores -1 as the key and also forgets the reversal.
  EXPECT_EQ(FileBasedPrefs::GetInt("invSortType"), -1);
  EXPECT_EQ(FileBasedPrefs::GetInt("invSortReverse"), 0);
}

TEST_F(Bag, afterThousandsOfDeedsEachItemIsInOnePlaceAndTheNakedHeroIsHisOldSelf) {
  const Names kinds{"gladius",   "broadSword", "warHammer", "roundShield", "barbute", "chainMail",
                    "powerRing", "fireRing",   "runeSword", "pendant",     "clover",  "toothChain"};
  // A fixed seed repeats the same deeds, so the number in a failure message leads back to the same
  // one.
  std::mt19937 dice(5);
  // Serves as the price of each new item and so as its identity. It runs on through both classes,
  // so no number returns.
  int made = 0;
  std::multiset<int> owned;  // by their prices, which are all different
  // Lists the nine worn places from -1 down to -9, so place p is element -p - 1. Empty places stay
  // in the list as empty references.
  const auto wornNow = [&] {
    std::vector<Item> items;
    for (int place = worn::Ring1; place >= worn::Art3; --place)
      items.push_back(worn::at(*hero, place));
    return items;
  };
  open();
  for (const auto heroClass : {CharacterClasses::WARRIOR, CharacterClasses::BERSERKER}) {
    hero->charClass = heroClass;
    undress();
    owned.clear();
    // The numbers of the naked hero, taken after the class has changed, to compare with at the
    // end.
    auto first = numbersOf(*hero);
    for (int deed = 0; deed < 1500; ++deed) {
      // Picks a worn place or a cell. With 3 items in the bag, the range is -9 to 2.
      const int index = int(dice() % (hero->inventory.size() + 9)) - 9, kind = int(dice() % 10);
      const Item item = index < 0 ? wornNow()[-index - 1] : hero->inventory[index];
      // With a full bag this branch is skipped, and the deed becomes a right click instead.
      if (kind < 3 && hero->IsInventoryHasPlace()) {
        const Item find = give(kinds[dice() % kinds.size()]);
        if (const auto gear = as<SO_ItemEquip>(find))
          gear->ChangeQuality(Qualities(dice() % 5), true, false);
        find->isLocked = dice() % 40 == 0;
        // Set after ChangeQuality, so that the number stays whatever that does to the price.
        owned.insert(find->PriceNormal = ++made);
      } else if (kind < 7) {
        bag->OnSlotDown_RightClick(index);
      } else if (kind == 7) {
        bag->OnSlotDown_MiddleClick(index);
      } else if (kind == 8 && item) {
        bag->QuickDestroy(item, index);
        // A locked item survives QuickDestroy, so it must still be found afterwards.
        if (!item->isLocked) owned.erase(item->PriceNormal);
      } else {
        bag->SortContainerSet(int(dice() % 6));
      }
      std::multiset<int> found;
      // An item may be in the bag, on the hero or on the ground. One that got lost is missing from
      // the set, and one that was doubled appears twice, which a plain set would hide.
      for (const auto& place : {hero->inventory, wornNow(), lying()})
        for (const Item& there : place)
          if (there) found.insert(there->PriceNormal);
      ASSERT_EQ(found, owned) << "deed " << deed;
      ASSERT_LE(int(hero->inventory.size()), int(hero->invSize) + hero->inv_mod);
      ASSERT_FALSE(hero->Shield && hero->Weapon && hero->Weapon->gripType == WeaponGrip::TwoHanded);
      for (const auto& drop : engine::findAll<ItemDrop>()) {
        // A dropped item was counted once above. Now it leaves the books and the ground, so later
        // deeds do not meet it again.
        if (drop->item && drop->isPlayerDrop) owned.erase(drop->item->PriceNormal);
        destroy(Ref(&drop->object()));
      }
      if (deed % 20 == 0) game.frame();
    }
    undress();
    // Bonuses that were added but not taken back in 1500 deeds would show here. HP and ST are left
    // out, as they are current amounts that change by themselves.
    EXPECT_TRUE(hero->equiped.empty());
    for (const auto& [name, value] : numbersOf(*hero))
      if (name != "HP" && name != "ST") EXPECT_NEAR(value, first[name], 0.01) << name;
  }
}
