#pragma once

#include <functional>
#include <vector>

#include "engine/core/types/values.h"
#include "game/combat/forward.h"
#include "game/foundation/constants.h"
#include "game/heroes/forward.h"
#include "game/monsters/forward.h"
#include "game/skills/forward.h"

class Event_ArmourWorn;

// What injectors do, for blows and projectiles alike.
namespace injections {

// Damage. mainType: what an injector without a type of its own works on.
void changeDamage(const SkillDamageInjectContainer& injector, const engine::Ref<Character>& hero,
                  int lvl, DamageStruct& damage, c::DamageTypes mainType);
void typeDamage(DamageStruct& damage, const SkillLvl& block);  // what has no type takes the block's

float reachFactor(const engine::Ref<Controller>& source);  // of what he wears and feels
// What summons or controls adds to the level; 0 for any other injector.
int addedLevels(const SkillDamageInjectContainer& injector, int lvl);

// On a target. What it has already is not added again.
void addDebuffs(const SkillDamageInjectContainer& injector, Creature& target, int lvl);
void raiseMeter(const SkillDamageInjectContainer& injector, Creature& target, int lvl,
                std::function<void()> whenFull = {});
void wearArmour(Creature& target, float amount, engine::Vec2 from, float seconds);
void chisel(Mob& target, float amount);  // for good, and shows nothing
void hear(const Event_ArmourWorn& event);

// On the caster
engine::Ref<Buff> buffFor(const SkillDamageInjectContainer& injector, int lvl, float valueFactor,
                          float timeFactor);

}  // namespace injections
