// What a hero finds, carries and uses.
#include "engine/animation/animator.h"
#include "game/combat/effects/effect_asset.h"
#include "game/heroes/control/player_controller.h"
#include "game/items/item_effect.h"
#include "tests/heroes/heroes.h"

// Runs the hero's item handling on real heroes of the arena. Each test fills the bag through
// AddItem or the saved stock, then compares the whole bag as a list of texts, so that order, stack
// sizes and unexpected extra items are checked at once.
struct Bag : HeroArena {
  // Gives the entries in bag order: usables as name and count, such as "bread 4", others by name
  // alone, such as "silver". Worn items don't appear here. Each entry must be set, because its
  // name is read without a check.
  std::vector<std::string> contents(const Character& hero) {
    std::vector<std::string> all;
    for (const auto& item : hero.inventory) {
      const auto usable = engine::as<SO_ItemUsable>(item);
      all.push_back(item->Name + (usable ? " " + std::to_string(usable->count) : ""));
    }
    return all;
  }
  using Contents = std::vector<std::string>;
};

TEST_F(Bag, stacksFillUpAndTheRestGoesOn) {
  FileBasedPrefs::SetInt("bld_stacks", 2);
  FileBasedPrefs::SetInt("bld_pockets", 3);
  Character& warrior = hero();
  const auto bread = item<SO_ItemUsable>("bread");
  for (int i = 0; i < 4; ++i) warrior.AddItem(bread, {}, false, false);
  // Four single pieces of the same asset end up in one stack, not in four entries.
  EXPECT_EQ(contents(warrior), (Contents{"bread 4"}));

  const auto found = engine::as<SO_ItemUsable>(Character::ItemCopy(bread));
  // The count is set on a copy, so that the bread used above and below keeps its own. With 4
  // pieces in the bag this makes 12, and at five to a stack they become 5, 5 and 2.
  found->count = 8;
  warrior.AddItem(found, {}, false, false);
  EXPECT_EQ(contents(warrior), (Contents{"bread 5", "bread 5", "bread 2"}));
  // Quick slots hold the very objects of the bag, not copies, so a count changed in one place
  // shows in the other.
  EXPECT_EQ(warrior.usables[0], warrior.inventory[0]);
  EXPECT_EQ(warrior.usables[2], warrior.inventory[2]);

  warrior.RemoveItem(bread, 9);  // removes no more than the first stack
  EXPECT_EQ(contents(warrior), (Contents{"bread 5", "bread 2"}));
  // The bag closes the gap, but the quick slot stays empty: the other stacks don't move up to slot
  // 0.
  EXPECT_FALSE(warrior.usables[0]);
}

TEST_F(Bag, bringsWhatTheFortressHoldsForHim) {
  // The stock is written before the hero is created, since he takes his share on entering. One
  // piece of food stays behind: 4 breads give him 3, and 1 cheese gives none. For gear the stock
  // must be above 100: the gladius at 101 comes along and leaves 100, the hood at 100 stays.
  FileBasedPrefs::SetInt("bread", 4);
  FileBasedPrefs::SetInt("cheese", 1);
  FileBasedPrefs::SetInt("gladius", 101);
  FileBasedPrefs::SetInt("hood", 100);
  const Character& warrior = hero();
  EXPECT_EQ(contents(warrior), (Contents{"bread 3"}));
  EXPECT_EQ(FileBasedPrefs::GetInt("bread", 0), 4) << "paid when it is eaten";
  ASSERT_TRUE(warrior.Weapon);
  EXPECT_EQ(warrior.Weapon->Name, "gladius");
  EXPECT_TRUE(warrior.Weapon->wasCreatedInFortress);
  EXPECT_EQ(FileBasedPrefs::GetInt("gladius", 0), 100);
  EXPECT_FALSE(warrior.Head);
}

TEST_F(Bag, traderTakesBackPieceByPiece) {
  Character& warrior = hero();
  for (int i = 0; i < 3; ++i) warrior.AddItem(item("bread"), {}, false, false);
  warrior.AddItem(item("gladius"), {}, false, false);
  warrior.AddItem(item("hood"), {}, false, false);
  ASSERT_TRUE(warrior.Head) << "worn at once";
  // RemoveFromInventory works on this list itself: it takes out what it found on the hero and
  // leaves the rest. Two of three breads and the worn hood go, so one bread stays in the bag and
  // the mace in the list.
  std::vector<engine::Ref<SO_Item>> stolen = {item("bread"), item("hood"), item("mace"),
                                              item("bread")};
  warrior.RemoveFromInventory(stolen);
  EXPECT_EQ(contents(warrior), (Contents{"bread 1"}));
  EXPECT_FALSE(warrior.Head);
  ASSERT_EQ(stolen.size(), 1u);
  EXPECT_EQ(stolen[0]->Name, "mace") << "he never had it";

  // The list goes on with just the mace, which this hero holds in his second hand. That place has
  // to be searched too.
  Character& berserker = hero("Heroes/CharacterBerserker");
  berserker.ShieldWeapon = item<SO_ItemWeapon>("mace");
  berserker.RemoveFromInventory(stolen);
  EXPECT_TRUE(stolen.empty());
  EXPECT_FALSE(berserker.ShieldWeapon || berserker.Shield);
}

TEST_F(Bag, withoutAStolenWeaponHeFightsAsBefore) {
  Character& warrior = hero();
  const auto player = engine::as<PlayerController>(warrior.ctrl);
  // Skill and layer weight are compared together, because a weapon changes both the attack and the
  // way it is animated.
  const auto style = [&] {
    const auto animator = warrior.get<engine::Animator>();
    return std::pair(player->GetSkill(SkillType::SpeedAttack)->skill, animator->layerWeight(4));
  };
  const auto usual = style();
  bag.SetCharacter(&warrior);
  for (const char* weapon : {"huntBow", "warHammer"}) {
    // The weapon becomes the sole entry, so index 0 is sure to select it.
    warrior.inventory = {Character::ItemCopy(item(weapon))};
    bag.selectedIndex = 0;
    bag.EquipThisItemButton();
    // Without this check, the last one would also pass if the weapon had not been equipped at all.
    EXPECT_NE(style(), usual) << weapon;
    // This is not the object he holds, which is a copy, so the theft can't depend on identity.
    std::vector<engine::Ref<SO_Item>> stolen = {item(weapon)};
    warrior.RemoveFromInventory(stolen);
    EXPECT_EQ(style(), usual) << weapon;
  }
}

TEST_F(Bag, carriedItemsWorkBesideWornOnesAndAfterABlessing) {
  Character& warrior = hero();
  const auto gourmet = engine::makeAsset<ItemEffectArmor>();
  gourmet->effect = ArmorEffect::_addEffect;
  gourmet->effectBuff = engine::makeAsset<Buff>();
  gourmet->effectBuff->buffType = BuffTypes::HealthItemsEffs;
  gourmet->effectBuff->Passive = true;
  gourmet->effectBuff->value(20);
  const auto hood = engine::as<SO_ItemHead>(Character::ItemCopy(item("hood")));
  hood->effects = {gourmet};
  // The blessing has the same buff type as the hood's effect, but is temporary and worth 50. It is
  // active while the pouches are added, so its end must take away its own 50 and nothing of
  // theirs.
  const auto blessing = engine::clone(gourmet->effectBuff);
  blessing->Passive = false;
  blessing->value(50);
  blessing->time(60);
  const auto lose = [&](const char* name) {
    std::vector<engine::Ref<SO_Item>> stolen = {item(name)};
    warrior.RemoveFromInventory(stolen);
    return warrior.healthEffectsMod;
  };
  warrior.AddItem(hood, {}, false, false);
  warrior.AddEffect(blessing);
  for (int pouches = 0; pouches < 2; ++pouches)
    warrior.AddItem(item("herbPouch"), {}, false, false);  // adds 20, like the hood
  warrior.RemoveEffect(blessing);
  // The hood gives 20 and the two pouches together 20, because equal carried items count once.
  // Losing one pouch therefore changes nothing, losing the second leaves 20, and losing the hood
  // leaves 0.
  EXPECT_EQ(warrior.healthEffectsMod, 40);
  EXPECT_EQ(lose("herbPouch"), 40) << "he has another one";
  EXPECT_EQ(lose("herbPouch"), 20);
  EXPECT_EQ(lose("hood"), 0);

  warrior.AddItem(item("tome"), {}, false, false);
  EXPECT_FLOAT_EQ(warrior.xpMod, 0.1f);
  EXPECT_FALSE(warrior.BuffsContainsType(BuffTypes::XP_mod)) << "a lucky lesson would not come";
}

TEST_F(Bag, entriesThatAreGoneFreeTheirPlaces) {
  Character& warrior = hero();
  warrior.AddItem(item("bread"), {}, false, false);
  // Fills the bag up to its size with null entries behind the bread. The mere search below must
  // cope with them and also drop them, which leaves one entry.
  warrior.inventory.resize(std::size_t(warrior.invSize));
  EXPECT_TRUE(warrior.InventoryContainsItem(item("bread")));
  EXPECT_EQ(warrior.inventory.size(), 1u);
}

TEST_F(Bag, theVerySameThingIsNeverGotTwice) {
  Character& warrior = hero();
  for (const char* name : {"hood", "silver"}) {  // the first is worn, the second carried
    const auto found = Character::ItemCopy(item(name));
    warrior.AddItem(found, {}, false, false);
    // Adding the same object again has no effect, whether it is worn or carried. Another copy of
    // the hood does count, and goes into the bag because the head is taken.
    warrior.AddItem(found, {}, false, false);
  }
  warrior.AddItem(item("hood"), {}, false, false);  // another copy
  EXPECT_EQ(contents(warrior), (Contents{"silver", "hood"}));
}

TEST_F(Bag, quickSlotsSelectTheNearestFilledOne) {
  Character& warrior = hero();
  const auto food = engine::makeAsset<SO_ItemUsable>();
  // The start slot itself is not a result: from 1 to the left, {1, 3} gives -1. From 2 both
  // neighbours are one step away, and the right one wins. With {0, 6}, slot 0 is two steps from 2
  // and slot 6 four, so 0 is found.
  const struct {
    std::vector<int> filled;
    int from;
    bool left, right;
    int found;
  } cases[] = {
      {{1, 3}, 1, false, true, 3}, {{1, 3}, 1, true, false, -1}, {{1, 3}, 2, true, true, 3},
      {{0, 6}, 2, true, true, 0},  {{0, 6}, 1, false, true, -1}, {{}, 0, true, true, -1},
  };
  for (const auto& c : cases) {
    warrior.usables.assign(7, {});
    for (const int slot : c.filled) warrior.usables[std::size_t(slot)] = food;
    EXPECT_EQ(warrior.UsableGetNeighbour(c.from, c.left, c.right), c.found) << c.from;
  }
}

TEST_F(Bag, eatingTheLastPieceEmptiesTheSlot) {
  FileBasedPrefs::SetInt("bld_pockets", 3);
  FileBasedPrefs::SetInt("cheese", 2);
  Character& warrior = hero();  // starts with one
  warrior.AddItem(item("bread"), {}, false, false);
  warrior.InitUsableSlots();
  EXPECT_EQ(warrior.curUsableIndex, 0);
  // The single cheese in slot 0 is used up: its entry disappears, the stock falls from 2 to 1 only
  // now, and the selection moves on to the bread in slot 1.
  warrior.UseQuickSlot(0);
  EXPECT_EQ(contents(warrior), (Contents{"bread 1"}));
  EXPECT_EQ(FileBasedPrefs::GetInt("cheese", 0), 1);
  EXPECT_EQ(warrior.curUsableIndex, 1);
  warrior.UseQuickSlot(2);  // empty, so nothing happens
  EXPECT_EQ(contents(warrior), (Contents{"bread 1"}));
}
