// Everything that the fortress sells to beginners must make a noticeable difference in a fight.
#include "game/camp/fortress/base_manager.h"
#include "game/camp/fortress/building.h"
#include "game/heroes/hero_values.h"
#include "game/items/items_data_base.h"
#include "tests/heroes/heroes.h"
#include "tests/start.h"

namespace {

// The least gain that counts, 5 percent: 100 health must become at least 105 if nothing else
// changes.
constexpr float felt = 0.05f;

// For each building that raises values: how many levels a third of a run's gold buys at once. They
// are read in a game of their own, which ends before the fight starts.
struct Bargains {
  std::map<std::string, int> levels;
  int highestWalls = 0;

  Bargains() {
    engine::Game game{{.content = "content", .baked = "baked", .headless = true, .seed = 1}};
    skipLessons();
    engine::scenes::load("Base");
    EXPECT_TRUE(arrivesAt("Base"));
    for (const auto& building : BaseManager::Instance->buildingsDB) {
      // Prices are taken off in order, and a level counts while the rest isn't negative. With
      // prices of 300, 500 and 400 the gold goes to 700, 200 and -200, so two levels count.
      int gold = 1000, count = 0;
      for (const auto& level : building->levels)
        if ((gold -= level.price) >= 0) ++count;
      // The prefix makes the names equal to the preference keys, so the tests can use one string
      // for both.
      levels["bld_" + building->nameID] = count;
      if (building->nameID == "defence") highestWalls = building->highestLevel();
    }
  }
};

// Base classes are constructed in order, so Bargains must stay first: its game is over before
// HeroArena sets up the fight.
struct Purchases : Bargains, HeroArena {
  struct Strength {
    float attack, survival, breath;

    // The best of the three ratios, as a share. If only survival rises, from 50 to 56, the gain is
    // 0.12. A purchase needs to help in one respect only.
    float gainOver(const Strength& before) const {
      return std::max(
                 {attack / before.attack, survival / before.survival, breath / before.breath}) -
             1;
    }
  };
  // Against a mix of slashing, piercing and crushing damage.
  static Strength strengthOf(const Character& hero) {
    const auto level = [](const char* key) { return float(FileBasedPrefs::GetInt(key)); };
    // The chance is in percent and becomes a share; each level of the building adds half a point.
    const float critical = 0.01f * (hero.CriticalChance() + 0.5f * level("bld_critChance"));
    // What a hunter has in the shield slot counts towards attack.
    const float bolts =
        hero.charClass == CharacterClasses::HUNTER && hero.Shield ? float(hero.Shield->Armor) : 0;
    DamageStruct blow;
    blow.dmg_phys_slash = blow.dmg_phys_pierc = blow.dmg_phys_bludge = 1;
    // Leaves in the blow what gets through the armour. With 100 health and 2 of the 3 points left,
    // survival is 50.
    blow.UseArmor(armourAgainstHits(hero), 0);
    // A critical share of 0.2 with ten levels of critical damage multiplies the attack by 1 + 0.2
    // * (0.5 + 0.15) = 1.13.
    return {(float(blowDamage(hero, 0.5f)) + bolts) *
                (1 + critical * (0.5f + 0.015f * level("bld_critDmg"))),
            hero.HP_max() / float(blow), hero.ST_max()};
  }
};

}  // namespace

TEST_F(Purchases, strengthenAHeroNoticeably) {
  const std::pair<const char*, const char*> heroes[] = {
      {"Warrior", "rustySword"}, {"Archer", "shortBow"},   {"Wizard", "oakStaff"},
      {"Hunter", "plainDagger"}, {"Berserker", "woodAxe"}, {"Necromancer", "boneMace"}};
  for (const auto& ware : engine::resources::find<ItemsDataBase>("ItemsDB")->defaultItems) {
    const auto gear = engine::as<SO_ItemEquip>(ware);
    if (!gear) continue;
    float gain = 0;  // of the hero who gains most
    for (const auto& [name, weapon] : heroes) {
      Character& one = hero((std::string("Heroes/Character") + name).c_str());
      // Armour and the like are judged on an armed hero. A weapon is compared with the hero as he
      // comes, or the starting weapon would hide its worth.
      if (!engine::is<SO_ItemWeapon>(gear)) one.AddItem(item(weapon), {}, true, false);
      const Strength before = strengthOf(one);
      one.AddItem(gear, {}, true, false);
      gain = std::max(gain, strengthOf(one).gainOver(before));
    }
    EXPECT_GE(gain, felt) << gear->Name;
  }

  const auto soldier = [this]() -> Character& {
    Character& one = hero();
    one.AddItem(item("rustySword"), {}, true, false);
    return one;
  };
  for (const char* key :
       {"bld_hsptl", "bld_fght", "bld_crit", "bld_defence", "bld_critChance", "bld_critDmg"}) {
    const Strength before = strengthOf(soldier());
    // Stays set for the following keys, so each building has to be felt on top of those before it.
    // A new soldier is created for each measurement.
    FileBasedPrefs::SetInt(key, levels.at(key));
    const float gain = strengthOf(soldier()).gainOver(before);
    EXPECT_GE(gain, felt) << key;
  }
}

// Tries every combination of shield, helmet and armour on sale, at the highest quality and behind
// the highest walls.
TEST_F(Purchases, makeNobodyInvulnerable) {
  constexpr float least = 0.15f;  // share of a blow that must get through
  FileBasedPrefs::SetInt("bld_defence", highestWalls);
  const auto& sold = *engine::resources::find<ItemsDataBase>("ItemsDB");
  Character& knight = hero();
  // Fills the slot directly with a copy, so raising the quality doesn't alter the model that the
  // database shares.
  const auto wear = [](auto& place, const auto& model) {
    place = engine::as<std::remove_reference_t<decltype(*place)>>(Character::ItemCopy(model));
    place->ChangeQuality(Qualities::LEGENDARY5, false, false);
  };
  for (const auto& shield : sold.equipmentSecondWeapon_WARRIOR)
    for (const auto& head : sold.equipmentHead)
      for (const auto& body : sold.equipmentBody) {
        wear(knight.Shield, shield);
        wear(knight.Head, head);
        wear(knight.Body, body);
        const auto kept = DamageStruct::GetArmorResistMultipliers(armourAgainstHits(knight), 0);
        // The three physical kinds are averaged, so 0.9, 0.8 and 0.7 pass as 0.8. Magic and
        // elemental resistance must each stay within 0.85 on their own.
        const float physical = (kept.physSlash + kept.physPierc + kept.physBludge) / 3;
        EXPECT_LE(std::max({physical, kept.magic, kept.elemental}), 1 - least)
            << shield->Name << ", " << head->Name << ", " << body->Name;
      }
}
