#pragma once

#include <functional>
#include <string>

#include "engine/core/maths.h"
#include "game/combat/creature/creature.h"
#include "game/monsters/mob.h"

// Where a guest's cards are measured: a bare place in the game of his friend, who makes the
// monsters, lets them strike, and tells what they have lost.
namespace friends_game {

constexpr engine::Vec2 centre{14, 13};

// In a process of its own, whose host does what the guest asks for. What fails there fails here.
void playAsGuest(const std::function<void()>& part);

// The guest's side
engine::Ref<engine::SceneObject> make(const std::string& name, engine::Vec2 at, float angle = 0);
Mob& foe(engine::Vec2 at, MobClassess kind);  // awake, but he bides his time
void sendAway(engine::SceneObject& object);
void clear();                 // away with all of them
void change(const Mob& mob);  // what a test has set holds in the host's game too
float healthOf(Mob& mob);     // and armour: the host's, which the guest must see

// There, where also what this game knows may be asked.
float measure(float (*there)());

float lossOf(Creature& victim, const DamageStruct& damage, const HitTerms& terms);

}  // namespace friends_game
