#pragma once

#include <functional>
#include <string>

#include "engine/core/maths.h"
#include "game/combat/creature/creature.h"
#include "game/monsters/mob.h"

// Lets a guest test cards in an empty place of a friend's game. The friend is the host, whose game
// creates the monsters, makes them attack, and sends the health that they have lost.
namespace friends_game {

constexpr engine::Vec2 centre{14, 13};

// Runs a part as a guest in a process of its own, with a host that does what it asks for. Failures
// there also fail this test.
void playAsGuest(const std::function<void()>& part);

// Called by the guest:
engine::Ref<engine::SceneObject> make(const std::string& name, engine::Vec2 at, float angle = 0);
Mob& foe(engine::Vec2 at, MobClassess kind);  // active, but doesn't attack
void sendAway(engine::SceneObject& object);
void clear();                 // removes all of them
void change(const Mob& mob);  // sends the monster's changed values to the host
float healthOf(Mob& mob);     // and armour, as in the host's game; fails if the guest sees others

// Runs the function in the host's game, which also has data that guests don't get.
float measure(float (*there)());

float lossOf(Creature& victim, const DamageStruct& damage, const HitTerms& terms);

}  // namespace friends_game
