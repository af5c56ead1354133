#pragma once

#include "game/combat/hit/hit.h"
#include "game/heroes/character.h"
#include "game/monsters/mob.h"
#include "tests/heroes/friends_game.h"
#include "tests/party.h"

// What the tables of cards have in common.
namespace measures {

constexpr float luck = 2.5f;  // percent points, in so many tries
constexpr int tries = 1200;

float percentOf(int times, auto happens) {
  int yes = 0;
  for (int i = 0; i < times; ++i) yes += bool(happens());
  return 100.f * float(yes) / float(times);
}
float percentOf(auto happens) { return percentOf(tries, happens); }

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
