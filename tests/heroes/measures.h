#pragma once

#include "engine/core/loaded_dice.h"
#include "game/combat/hit/hit.h"
#include "game/heroes/character.h"
#include "game/monsters/mob.h"
#include "tests/heroes/friends_game.h"
#include "tests/party.h"

// What the tables of cards have in common.
namespace measures {

constexpr float luck = 0.1f;  // percent points, that this leaves open

// How likely it is: each throw of the dice gives the same, in between what is enough and what
// isn't.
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

// What a hit meets, without its being dealt.
inline ArmorStruct armourOf(Creature& victim) {
  Hit hit;
  hit.hero = engine::as<Character>(engine::Ref(&victim));
  hit.monster = engine::as<Mob>(engine::Ref(&victim));
  dodgeAndArmour(victim, hit);
  return hit.armor;
}

}  // namespace measures
