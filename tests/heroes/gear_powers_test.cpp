/*
 * Runs the tables of GearPowers against the game's cards and adds tests for what a single row
 * cannot express. Five tests check one family each, and another repeats rings and artifacts with a
 * second player. haveARowEach guards the tables themselves, failing for an effect that has neither
 * a row nor an exception. The remaining tests cover effects worn twice or together, summoned
 * servants, light and prices, either on a hero of their own or from the numbers in the resources.
 */
#include "gear_powers.h"

#include <set>

#include "engine/render/light.h"
#include "game/combat/effects/effect_asset.h"
#include "game/skills/character_skill.h"
#include "game/ui/inventory/prices.h"

using engine::as;
using engine::Ref;
using engine::resources::find;

TEST_F(GearPowers, ofWeaponsAreWhatTheirCardsSay) { check("Weapon Effect"); }

TEST_F(GearPowers, ofArmourAreWhatTheirCardsSay) { check("Armor Effect"); }

TEST_F(GearPowers, ofRingsAreWhatTheirCardsSay) { check("Ring Effect"); }

TEST_F(GearPowers, ofArtifactsAreWhatTheirCardsSay) { check("Artifact Effect"); }

TEST_F(GearPowers, ofCursesAreWhatTheirCardsSay) { check("Curse"); }

TEST_F(GearPowers, ofRingsAndArtifactsServeTheSecondPlayerToo) {
  // Has to come before check(), which makes its heroes anew for every measurement.
  sitDownSecond();
  for (const char* family : {"Ring Effect", "Artifact Effect"}) check(family);
}

// Effects without a row are tested elsewhere.
TEST_F(GearPowers, haveARowEach) {
  std::set<std::string> known = {
      "Armor Effect - Curse Pulse",  // in the tests for auras
      "Artifact Effect - Map",       // in the tests for the map
      "Artifact Effect - Secrets",   // in dungeons with secrets
  };
  // Names are joined just as in check(). Effects with two rows, such as Harmony, fall together in
  // the set.
  for (const auto& [family, tables] : families)
    for (const auto& powers : tables)
      for (const Power& power : powers) known.insert(family + " - " + power.name);
  for (const auto& effect : engine::resources::all<ItemEffect>())
    EXPECT_TRUE(known.contains(effect->name)) << effect->name;
}

TEST_F(GearPowers, ofNecromancersBooks) {
  const auto summon = [this](int times) {
    learn(SkillType::SpecialSkill, "skill_necrSpec_Skeletons", 5);
    for (int i = 0; i < times; ++i) {
      // Refilled before each cast, so that mana does not limit the number of servants.
      hero->ST = 1000;
      player->characterSkillHolder_Spec.Activate(1, player, true);
      frames(30);
    }
    // Entries whose servant is gone are null and would be counted by size().
    std::erase(player->SpawnedMobs, nullptr);
    return player->SpawnedMobs.size();
  };
  newHero("CharacterNecromancer");
  const std::size_t usual = summon(8);
  newHero("CharacterNecromancer");
  putOn(Character::ItemCopy(find<SO_Item>("servantBook")));
  EXPECT_EQ(summon(8), usual + 1);
}

TEST_F(GearPowers, aLanternAddsItsLightToATorch) {
  newHero("CharacterWarrior");
  const auto brightness = [this] {
    float sum = 0;
    for (const auto& light : hero->object().getAllInChildren<engine::Light>())
      sum += light->intensity;
    return sum;
  };
  float before = brightness();
  for (const char* item : {"torch", "lantern"}) {
    hero->AddEffect(find<SO_ItemUsable>(item)->effect);
    EXPECT_GT(brightness(), before) << item;
    // Moves the mark up, so the lantern has to outshine the hero with the torch, not the bare
    // hero.
    before = brightness();
  }
}

// The second weapon is worn in place of a shield. Both slots know its effects.
TEST_F(GearPowers, aSecondWeaponGivesThemOnce) {
  newHero("CharacterBerserker");
  // Both hands are emptied first, so that the two axes find free slots and the damage before them
  // is that of a hero without weapons.
  for (const auto hand : {EquipmentSlots::Shield, EquipmentSlots::Weapon}) bag.UnequipItem(hand);
  const auto axe = [](const char* effect) {
    const auto made = as<SO_ItemWeapon>(Character::ItemCopy(find<SO_Item>("warAxe2")));
    const auto power = find<ItemEffectWeapon>(effect);
    made->effects = {power};
    made->effectsLvl[power] = 2;
    return made;
  };
  const float before = hero->damageMod_Value;
  putOn(axe("Weapon Effect - Torture"));
  putOn(axe("Weapon Effect - Sharpness"));
  ASSERT_TRUE(hero->ShieldWeapon);
  // Sharpness gives 3 at this level. Counted by both slots it would give 6, and taking the axe off
  // must leave nothing behind.
  EXPECT_EQ(hero->damageMod_Value, before + 3);
  bag.UnequipItem(EquipmentSlots::Shield);
  EXPECT_FALSE(hero->ShieldWeapon);
  EXPECT_EQ(hero->damageMod_Value, before);
}

// Every worn item may have the same effect.
TEST_F(GearPowers, theSameOnAllThingsMakesNobodyInvincible) {
  // Multiplies the highest level by the number of things that can have the effect. Three times 33
  // makes 99 and passes, three times 34 makes 102 and fails.
  for (const auto& [power, things] :
       {std::pair{"Arrow Ward", 3}, std::pair{"Ghost Ward", 2}, std::pair{"Resilience", 3}}) {
    const auto effect = find<ItemEffect>(std::string("Armor Effect - ") + power);
    EXPECT_LT(things * effect->customLvlValues.back(), 100) << power;
  }
  EXPECT_LT(3 * find<ItemEffectArtifact>("Artifact Effect - Traps")->value, 100);
}

TEST_F(GearPowers, noHagglerEarnsByBuyingBack) {
  newHero("CharacterWarrior");
  bag.SetCharacter(hero);
  // Set directly to the highest level, without armour, as prices depend on this number. The bag
  // needs to know the hero beforehand.
  hero->buff_itemsPriceMod =
      float(find<ItemEffect>("Armor Effect - Haggler")->customLvlValues.back());
  for (const auto& item : engine::resources::all<SO_Item>()) {
    // The state is switched before each price is asked for, so both are compared as they are in
    // their own kind of trade. Equal prices pass.
    bag.CurrentState = InventoryManager::InventoryStates::trade;
    const int gain = bulkPrice(bag, item);
    bag.CurrentState = InventoryManager::InventoryStates::buyback;
    EXPECT_LE(gain, item->PriceTradeBuyback()) << item->Name;
  }
}

TEST_F(GearPowers, aSecondGhostWardStillHides) {
  newHero("CharacterWarrior");
  const auto ward = find<Buff>("Effects/Gear/GhostWard");
  hero->AddEffect(ward, {.customValue = 15});
  hero->AddEffect(ward, {.customValue = 22});
  // The different values, 15 and 22, tell the two wards apart on removal. The flag must outlast
  // the first removal and end with the second.
  hero->RemoveEffect(ward, 15);
  EXPECT_TRUE(hero->ghostIgnore);
  hero->RemoveEffect(ward, 22);
  EXPECT_FALSE(hero->ghostIgnore);
}
