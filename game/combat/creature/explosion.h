#pragma once

#include <functional>

#include "engine/core/maths.h"
#include "game/combat/damage.h"
#include "game/foundation/constants.h"

class Character;
class Creature;
class Event_CorpseExploded;
class Mob;

// An explosion at the death of a creature. All players' games show it, and each calculates the
// damage to the creatures that it owns.
struct Explosion {
  const Creature* dead = nullptr;  // null: already removed
  engine::Vec3 at;
  float radius = 0;
  DamageStruct damage;
  c::Factions faction = c::Factions::Monster;  // of the dead creature
  float toFriends = 1, toFoes = 0;             // factors on the damage
  std::function<bool(engine::Vec3)> reaches;   // whether no wall is in between
};

void explode(const Explosion& explosion);
// Lets a dead monster explode or rise as a shadow. `side` is the faction on which it died, because
// a monster controlled by a hero has returned to its own since.
void leaveRemains(Creature& dead, c::Factions side);
void lookLikeShadow(Mob& mob);  // in the colour of its faction
void showExplosionTrace(engine::Vec3 at);

// Sends the explosion to the other games, which cannot know about one caused by a hero's ring.
void sendExplosion(const Creature& dead, const Character& killer);
void receiveExplosion(const Event_CorpseExploded& event);
