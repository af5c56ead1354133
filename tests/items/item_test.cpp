/*
 * Pins down what items tell the player and what becomes of them when they are copied, turned into
 * a shield, listed in the catalogue or sorted. Each test builds items by hand or finds authored
 * ones by name in the resources, changes a few fields and reads the result back. The title,
 * description and catalogue tests compare with the game's own content, so a change there can fail
 * them although the code is the same. Authored items are copied before a test alters them, whereas
 * the catalogue is altered in place.
 */
#include "engine/assets/resources.h"
#include "engine/core/log.h"
#include "game/items/items_data_base.h"
#include "support.h"

TEST_F(ItemTest, copiesOwnWhatChangesAndShareTheRest) {
  const auto sword = engine::makeAsset<SO_ItemWeapon>();
  sword->name = "rustySword";
  sword->defaultEffects = weaponEffects(1);
  sword->effects = sword->defaultEffects;
  sword->effectsLvl[sword->effects[0]] = 2;
  sword->isHidden = true;
  sword->gemsPrice = 5;

  const auto copy = SO_ItemWeapon::Copy(sword);
  // The copy has its own effect list and its own level table, so one more effect and a level of 4
  // here must leave the original with one effect at level 2.
  copy->effects.push_back(weaponEffect(WeaponEffects::pain));
  copy->effectsLvl[copy->effects[0]] = 4;
  EXPECT_EQ(sword->effects.size(), 1u);
  EXPECT_EQ(sword->effectsLvl.at(sword->effects[0]), 2);
  EXPECT_EQ(copy->name, "rustySword");
  // Not everything is carried over: the hidden flag and the gem price start afresh in the copy.
  EXPECT_FALSE(copy->isHidden);
  EXPECT_EQ(copy->gemsPrice, 0);

  // Copying an item whose ID is 0 draws a new one for the copy and leaves the original at 0. An
  // item that already has an ID passes it on.
  EXPECT_EQ(sword->uniqueID, 0);
  EXPECT_GE(copy->uniqueID, 100000);
  EXPECT_LE(copy->uniqueID, 999998);
  EXPECT_EQ(SO_ItemWeapon::Copy(copy)->uniqueID, copy->uniqueID);
  EXPECT_FALSE(SO_ItemWeapon::Copy({}));

  const auto ring = engine::makeAsset<SO_ItemRing>();
  ring->RingResultEffects = {ringEffect(ArtifactEffects::AddHP)};
  const auto ringCopy = SO_ItemRing::Copy(ring);
  // A ring effect holds its level in itself, so the copy needs its own effect objects. If they
  // were shared, this line would raise the level of the original too.
  ringCopy->RingResultEffects.at(0)->customLvl = 3;
  EXPECT_EQ(ring->RingResultEffects[0]->customLvl, 0);
}

TEST_F(ItemTest, aSecondWeaponBecomesAShield) {
  // Half the mean damage becomes armour: 10 to 14 has the mean 12 and gives 6. The outer rows
  // leave that rule, which would give 0.75 and 200 where 1 and 100 are expected.
  const struct { float min, max, armor; } cases[] = {{1, 2, 1}, {10, 14, 6}, {300, 500, 100}};
  for (const auto& c : cases) {
    const auto axe = engine::makeAsset<SO_ItemWeapon>();
    axe->_damageMin = c.min, axe->_damageMax = c.max;
    axe->effects = weaponEffects(2);
    axe->effectsLvl[axe->effects[1]] = 3;
    SO_ItemShield shield;
    shield.Init(axe);
    EXPECT_FLOAT_EQ(shield.Armor, c.armor);
    // The axe has two effects but a level for the second alone. The shield takes over both effects
    // and that single level.
    EXPECT_EQ(shield.effectsWeaponLvl.Count(), 1u);
    EXPECT_EQ(shield.effectsWeaponLvl.at(axe->effects[1]), 3);
    EXPECT_EQ(shield.EffectsCount(), 2);
  }
}

TEST_F(ItemTest, titlesNameCurseAndLastEffect) {
  const auto fire = engine::resources::find<ItemEffectWeapon>("Weapon Effect - Damage Fire");
  const auto life = engine::resources::find<ItemEffectArtifact>("Ring Effect - Health");
  const auto thorns = engine::resources::find<ItemEffectArmor>("Armor Effect - Mirror");
  ASSERT_TRUE(fire && life && thorns);

  const auto sword = SO_ItemWeapon::Copy(engine::resources::find<SO_ItemWeapon>("rustySword"));
  sword->effects = {fire};
  EXPECT_EQ(sword->InGameTitle(), "Rusty Sword") << "a common weapon";
  sword->Quality = Qualities::UNCOMMON2;
  sword->isCursed = true;
  EXPECT_EQ(sword->InGameTitle(), "Cursed Rusty Sword of Flames");

  const auto ring = SO_ItemRing::Copy(engine::resources::find<SO_ItemRing>("plainRing"));
  ring->RingResultEffects = {life};
  EXPECT_EQ(ring->InGameTitle(), "Plain Ring of Life") << "even when it is common";

  const auto shield = SO_ItemShield::Copy(engine::resources::find<SO_ItemShield>("roundShield"));
  shield->Quality = Qualities::RARE3;
  shield->effectsWeapon = {fire};
  EXPECT_EQ(shield->InGameTitle(), "Round Shield of Flames");
  // Weapon effects supply the ending while the shield has no armour effect; as soon as it has one,
  // that one is named instead.
  shield->effects = {thorns};
  EXPECT_EQ(shield->InGameTitle(), "Round Shield of Thorns");

  SO_ItemTrash gem;
  gem.titleLocalized = ring->titleLocalized;
  gem.isCursed = true;
  gem.Quality = Qualities::LEGENDARY5;
  EXPECT_EQ(gem.InGameTitle(), "Cursed Plain Ring");
  // Quality gives no prefix to plain trash. With a gem picture the same object is titled as a gem,
  // and the word for its quality goes before the curse.
  gem.craftGem_sprites.resize(1);
  EXPECT_EQ(gem.InGameTitle(), "Flawless Cursed Plain Ring");
}

TEST_F(ItemTest, describesEffectsWithTheValueOfTheirLevel) {
  const auto fire = engine::resources::find<ItemEffectWeapon>("Weapon Effect - Damage Fire");
  const auto undead = engine::resources::find<ItemEffectWeapon>("Weapon Effect - Undead");
  EXPECT_EQ(fire->GetDescription(2), "Adds <color=yellow>4</color> fire damage");
  EXPECT_EQ(undead->GetDescription(0), "<color=yellow>10%</color> more damage to the undead");
  // Level 7 is beyond the values of this effect, which shows as 0.
  EXPECT_EQ(fire->GetDescription(7), "Adds <color=yellow>0</color> fire damage");

  const auto ring = ringEffect(ArtifactEffects::AddHP);
  ring->descriptionLocalized = fire->descriptionLocalized;
  ring->value = 3;
  // Decimal values are divided by ten: level 1 of the helper's 5, 10, 15 is 10 and shows as 1.0.
  // Without the table the plain value 3 steps in and shows as 0.3. A customValue goes before that
  // and comes back undivided, as 8.
  ring->decimalValues = true;
  EXPECT_EQ(ring->GetDescription(1), "Adds <color=yellow>1.0</color> fire damage");
  EXPECT_FLOAT_EQ(ring->GetCustomValue(1), 1);
  ring->customLvlValues.clear();
  EXPECT_EQ(ring->GetDescription(1), "Adds <color=yellow>0.3</color> fire damage");
  ring->customValue = 8;
  EXPECT_FLOAT_EQ(ring->GetCustomValue(1), 8);

  const auto potion = engine::resources::find<SO_ItemUsable>("regenPotion");
  EXPECT_EQ(potion->GetDescription(true),
            "Gives <color=yellow>1.6</color> health every second for 20 s");
  EXPECT_EQ(potion->GetDescription(false), "Works slowly, like all good wine.");
}

TEST_F(ItemTest, theCatalogueSellsByPriceWhatCanBeARecipe) {
  const auto db = engine::resources::find<ItemsDataBase>("ItemsDB");
  ASSERT_TRUE(db);
  // The authored list has to be in price order already, since sorting must not move anything.
  const auto before = db->equipmentWeapon_WARRIOR;
  db->SortByPrice();
  EXPECT_EQ(db->equipmentWeapon_WARRIOR, before);
  EXPECT_EQ(db->GetStoreWeaponsForClass(CharacterClasses::ARCHER), db->equipmentWeapon_ARCHER);
  EXPECT_TRUE(db->GetStoreWeaponsForClass(CharacterClasses(6)).empty());

  const auto warnings = [&] {
    // Counts the difference, so that warnings logged earlier don't matter.
    const int count = engine::log::count(engine::log::Level::Warning);
    db->CheckRecipes();
    return engine::log::count(engine::log::Level::Warning) - count;
  };
  EXPECT_EQ(warnings(), 0);
  db->equipmentHead.push_back(db->equipmentHead[0]);
  EXPECT_EQ(warnings(), 1) << "twice in the list";
  // The first entry was also appended at the end, so it survives this erase. Only the second is
  // gone from the list, hence one warning and not two.
  db->equipmentHead.erase(db->equipmentHead.begin(), db->equipmentHead.begin() + 2);
  EXPECT_EQ(warnings(), 1) << "not sold";
}

TEST_F(ItemTest, sortsNamesByTheirNumbers) {
  std::vector<engine::Ref<SO_Item>> items;
  // Compared as plain text, sword10 would come before sword2.
  for (const char* name : {"sword10", "sword2", "sword1"}) {
    items.push_back(engine::makeAsset<SO_Item>());
    items.back()->name = name;
  }
  std::string names;
  for (const auto& item : SO_ItemExtensions::CustomSort(items)) names += item->name + " ";
  EXPECT_EQ(names, "sword1 sword2 sword10 ");
}
