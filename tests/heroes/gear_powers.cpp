/*
 * Measures what an item effect changes in a fight and compares that with the number on its card.
 * The constructor gathers the rows of all tables under the first part of the effects' names, and
 * check() walks through one such family. For each row it makes a new hero twice, first without the
 * effect and then with it, and runs the row's measure on both. carrierOf() finds an item that may
 * have the effect and with() prepares a copy of it, while curses go straight onto the hero. The
 * actions at the end are the building blocks of the measures and act on the current hero, so
 * newHero() has to come first.
 */
#include "gear_powers.h"

#include "engine/core/random.h"
#include "game/combat/effects/effect_asset.h"
#include "game/foundation/keys/buildings.h"
#include "game/monsters/companion.h"
#include "game/skills/character_skill.h"
#include "measures.h"

namespace {

using engine::as;
using engine::Ref;
using engine::resources::find;

// An index from zero into the lists of level values. with() and numberOnCard() have to share it,
// or the worn item and its card would speak of different levels.
constexpr int level = 2;  // the third

template <class Effect>
bool has(const std::vector<Ref<Effect>>& effects, const Ref<ItemEffect>& effect) {
  return std::ranges::find(effects, as<Effect>(effect)) != effects.end();
}

template <class Item>
bool canHave(const Item& item, const auto& pool, const Ref<ItemEffect>& effect) {
  return has(pool, effect) || has(item.defaultEffects, effect);
}

// Effects do nothing on items that the class cannot use.
bool canHave(const SO_Item& item, const Ref<ItemEffect>& effect, CharacterClasses wearer) {
  // Each branch returns at once, so a weapon of another class or grip is refused here and not
  // tried as anything else.
  if (const auto* weapon = dynamic_cast<const SO_ItemWeapon*>(&item))
    return weapon->characterClass == wearer && weapon->gripType == WeaponGrip::OneHanded &&
           canHave(*weapon, weapon->allPossibleEffects, effect);
  if (const auto* shield = dynamic_cast<const SO_ItemShield*>(&item))
    return std::ranges::count(shield->characterClasses, wearer) > 0 &&
           canHave(*shield, shield->allEffects, effect);
  if (const auto* body = dynamic_cast<const SO_ItemBody*>(&item))
    return canHave(*body, body->allEffects, effect);
  if (const auto* head = dynamic_cast<const SO_ItemHead*>(&item))
    return canHave(*head, head->allEffects, effect);
  if (const auto* ring = dynamic_cast<const SO_ItemRing*>(&item))
    return has(ring->AllRandomEffects, effect);
  const auto* artifact = dynamic_cast<const SO_ItemTrash*>(&item);
  return artifact && has(artifact->ArtEffects, effect);
}

// Takes the first match in the order of the resources, or gives a null reference if there is none.
Ref<SO_Item> carrierOf(const Ref<ItemEffect>& effect, CharacterClasses wearer) {
  for (const auto& item : engine::resources::all<SO_Item>())
    if (canHave(*item, effect, wearer)) return item;
  return {};
}

// Returns a copy that only has this effect, or none.
Ref<SO_Item> with(const Ref<SO_Item>& model, const Ref<ItemEffect>& effect) {
  // All changes below are made to the copy, so the game's own item keeps its effects for later
  // rows.
  const auto item = Character::ItemCopy(model);
  const auto fill = [&]<class Effect>(std::vector<Ref<Effect>>& effects) {
    effects.clear();
    if (effect) effects.push_back(as<Effect>(effect));
  };
  // A cast to a type that the item does not have gives null, so just the fitting lines act.
  if (const auto weapon = as<SO_ItemWeapon>(item)) fill(weapon->effects);
  if (const auto shield = as<SO_ItemShield>(item)) fill(shield->effects);
  if (const auto body = as<SO_ItemBody>(item)) fill(body->effects);
  if (const auto head = as<SO_ItemHead>(item)) fill(head->effects);
  if (const auto artifact = as<SO_ItemTrash>(item)) fill(artifact->ArtEffects);
  if (const auto gear = as<SO_ItemEquip>(item)) {
    gear->effectsLvl = {};
    if (effect && !effect->customLvlValues.empty()) gear->effectsLvl[effect] = level;
  }
  if (const auto ring = as<SO_ItemRing>(item)) {
    ring->Quality = Qualities::LEGENDARY5;  // ordinary rings have no effect levels
    ring->RingResultEffects.clear();
    // Cloned because customLvl and resultSkill are written below, which would otherwise change the
    // shared effect.
    if (effect) ring->RingResultEffects = {engine::clone(as<ItemEffectArtifact>(effect))};
    for (const auto& own : ring->RingResultEffects) {
      if (const auto taught = as<ItemEffectArt_RingSkill>(own))
        taught->resultSkill = find<CharacterSkill>("skill_spdAtck");
      // Stays within shorter lists: one level gives min(2, 0) = 0. The cast to int matters for an
      // empty list, which gives -1 where an unsigned size would wrap round to a huge number.
      own->customLvl = std::min(level, int(own->customLvls.size()) - 1);
    }
  }
  return item;
}

// Curses hold their number directly, and other gear effects have it read from the card's text.
// Artifact and ring effects use their level values if they have some, otherwise the plain value,
// which is in tenths if decimalValues is set: 15 then means 1.5.
float numberOnCard(const Ref<ItemEffect>& effect) {
  if (const auto curse = as<ItemEffectCurse>(effect)) return float(curse->value);
  const auto artifact = as<ItemEffectArtifact>(effect);
  if (!artifact) return firstNumberOf(effect->GetDescription(level));
  if (!artifact->customLvls.empty()) return artifact->customLvls[level].value1;
  return float(artifact->value) / (artifact->decimalValues ? 10 : 1);
}

}  // namespace

GearPowers::GearPowers() {
  FileBasedPrefs::SetInt(keys::bld_jeweler, 2);
  assets.eff_d_stun = find<Debuff>("eff_d_stun");
  assets.eff_d_weaponParalisys = find<Debuff>("eff_d_weaponParalisys");
  // The keys must match the effects' names to the letter, since check() looks for the key, " - "
  // and the row's name.
  families = {{"Weapon Effect", {ofWeapons(), commonOfWeapons()}},
              {"Armor Effect", {ofArmour(), commonOfArmour(), ofQuivers()}},
              {"Ring Effect", {ofRings(), commonOfRings()}},
              {"Artifact Effect", {ofArtifacts(), commonOfArtifacts()}},
              {"Curse", {ofCurses()}}};
}

void GearPowers::check(const std::string& family, const Power& power) {
  SCOPED_TRACE(power.name);
  const auto effect = find<ItemEffect>(family + " - " + power.name);
  // A failed assertion leaves this row alone; the loop in the other check() goes on with the next.
  ASSERT_TRUE(effect);
  const auto measure = [&](bool isWorn) {
    newHero(power.wearer);
    if (const auto curse = as<ItemEffectCurse>(effect)) {
      if (isWorn) hero->AddCurses({curse});
    } else {
      // The hero without the effect wears the same item, only emptied. Its own armour or damage
      // thus counts in both runs and cancels out.
      putOn(with(carrierOf(effect, hero->charClass), isWorn ? effect : nullptr));
    }
    return power.measure();
  };
  const float without = measure(false), now = measure(true);
  const float promised = power.promised != 0 ? power.promised : numberOnCard(effect);
  // Without a scatter the tolerance is 0.1 plus a hundredth of the promise: 0.4 for a promise of
  // 30.
  expect(power.says, without, now, promised,
         power.scatter > 0 ? power.scatter : 0.1f + promised / 100);
}

void GearPowers::check(const std::string& family) {
  for (const auto& powers : families.at(family))
    for (const Power& power : powers) check(family, power);
}

// --- Actions ---

float GearPowers::hit(Creature& victim, const DamageStruct& damage, HitTerms terms) {
  return measures::lossOf(victim, damage, terms);
}

float GearPowers::taken(const DamageStruct& damage, float critical) {
  // A listed opponent is used again, so repeated calls in a trial loop need no new foe each time.
  const auto attacker = others.empty() ? foe().ctrl : others[0]->get<Mob>()->ctrl;
  return hit(*hero, damage, {.critical = critical, .source = attacker});
}

void GearPowers::slay(Mob& victim) {
  if (isAmongFriends) {  // hits sent to the host are too weak
    victim.HP = 1;
    friends_game::change(victim);
  }
  // The weapon's effects are passed along because this damage is dealt directly, not by a swing,
  // and powers that act on a kill depend on them.
  victim.SetDamage(1e6f, {.source = player, .effects = hero->Weapon->effects});
  if (isAmongFriends) frames(10);
}

// Halves the step from 1.6 down to 0.025 and keeps each distance at which a fresh foe is still
// hit. For a reach of 2.0, 1.6 hits, 2.4 misses, 2.0 hits and all finer steps miss. The largest
// possible result is about 3.2.
float GearPowers::reach() {
  float farthest = 0;
  for (float step = 1.6f; step > 0.02f; step /= 2) {
    if (strike(foe({farthest + step, 0})) > 0) farthest += step;
    sendAway();
  }
  return farthest;
}

MobPet& GearPowers::companion() {
  const auto object = CustomNetwork::Instantiate("PetNew_Slime", start + engine::Vec2(0, 1));
  MobPet& pet = *object->get<MobPet>();
  frames(2);
  pet.HP = pet.hpMax = 100;
  pet.attackDamage = 10;
  player->Pets.push_back(object);
  others.push_back(object);
  // The bonuses come after the plain values of 100 and 10, which would otherwise overwrite them.
  hero->ApplyCompanionEquipmentBonuses(&pet);
  for (const auto& effect : hero->effectsForAllPets) pet.AddEffect(effect);
  return pet;
}

// Learns the skill as a speed attack, whatever its usual kind, because that holder is the one
// activated. Starting from 500, a skill that leaves 460 has cost 40.
float GearPowers::priceOf(const char* skill) {
  learn(SkillType::SpeedAttack, skill);
  hero->ST = 500;
  player->characterSkillHolder_Spd.Activate(1, player, true);
  return 500 - hero->ST;
}
