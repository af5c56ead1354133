#pragma once

#include "engine/core/loaded_dice.h"
#include "game/combat/hit/hit.h"
#include "game/heroes/character.h"
#include "game/monsters/mob.h"
#include "tests/heroes/friends_game.h"
#include "tests/party.h"

// Functions for all tables of cards.
namespace measures {

constexpr float luck = 0.1f;  // accuracy of percentOf, in percentage points

// Returns the chance of an event, in percent. Fixes all random numbers at one value, and searches
// for the highest one at which it still happens.
float percentOf(auto happens) {
  float chance = 0;
  for (float step = 50; step > 0.05f; step /= 2) {
    const engine::LoadedDice dice((chance + step) / 100);
    if (happens()) chance += step;
  }
  return chance;
}

inline Mob& unarmoured(Mob& mob) {
  mob.Armor = 0;
  return mob;
}

inline float lossOf(Creature& victim, const DamageStruct& damage, const HitTerms& terms) {
  if (Partner::present) return friends_game::lossOf(victim, damage, terms);
  victim._defenceAfterDamage = false;
  const float before = victim.HP;
  victim.SetDamage(damage, terms);
  return before - std::exchange(victim.HP, before);
}

// Returns the armour that a hit would meet, without hitting.
inline ArmorStruct armourOf(Creature& victim) {
  Hit hit;
  hit.hero = engine::as<Character>(engine::Ref(&victim));
  hit.monster = engine::as<Mob>(engine::Ref(&victim));
  dodgeAndArmour(victim, hit);
  return hit.armor;
}

}  // namespace measures
