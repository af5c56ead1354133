#pragma once

#include <functional>

#include "engine/core/maths.h"
#include "game/combat/damage.h"
#include "game/foundation/constants.h"

class Character;
class Creature;
class Event_CorpseExploded;
class Mob;

// What the death of some creatures does to whoever stands around them. All games see it, and each
// reckons the harm to what it owns.
struct Explosion {
  const Creature* dead = nullptr;  // none: it has gone already
  engine::Vec3 at;
  float radius = 0;
  DamageStruct damage;
  c::Factions faction = c::Factions::Monster;  // of the dead one
  float toFriends = 1, toFoes = 0;             // factors of the damage
  std::function<bool(engine::Vec3)> reaches;   // behind no wall
};

void explode(const Explosion& explosion);
// A dead monster may burst or rise as a shadow. The side is that on which it fell: if a hero led
// it, it has gone back to its own since.
void leaveRemains(Creature& dead, c::Factions side);
void lookLikeShadow(Mob& mob);  // of the side on which it is
void showExplosionTrace(engine::Vec3 at);

// The other games know of no explosion when a hero's ring has caused it.
void tellExplosion(const Creature& dead, const Character& killer);
void hearExplosion(const Event_CorpseExploded& event);
