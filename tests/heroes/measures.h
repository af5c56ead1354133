#pragma once

#include "engine/core/time.h"
#include "game/combat/hit/hit.h"
#include "game/heroes/character.h"
#include "game/monsters/mob.h"
#include "tests/heroes/friends_game.h"
#include "tests/party.h"

// What the tables of cards have in common.
namespace measures {

constexpr float luck = 2.5f;  // percent points, in so many tries
constexpr int tries = 1200;

// Where each try takes a guest some frames, he has fewer of them.
float percentOf(int times, auto happens) {
  const double start = engine::time::now();
  constexpr int fewer = 120;
  int yes = 0, tried = 0;
  while (tried < times && (tried < fewer || !Partner::present || engine::time::now() == start)) {
    yes += bool(happens());
    ++tried;
  }
  return 100.f * float(yes) / float(tried);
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
