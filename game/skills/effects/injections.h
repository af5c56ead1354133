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

// The effects of injectors, for both strikes and projectiles.
namespace injections {

// Damage. `mainType` is for injectors without their own type.
void changeDamage(const SkillDamageInjectContainer& injector, const engine::Ref<Character>& hero,
                  int lvl, DamageStruct& damage, c::DamageTypes mainType);
void setDamageType(DamageStruct& damage,
                   const SkillLvl& block);  // untyped damage gets `block`'s type

float reachFactor(const engine::Ref<Controller>& source);  // from equipment and effects
// Returns the levels that it adds to summoned or controlled creatures. 0 for other injectors.
int addedLevels(const SkillDamageInjectContainer& injector, int lvl);

// On a target. Debuffs that it already has are not added again.
void addDebuffs(const SkillDamageInjectContainer& injector, Creature& target, int lvl);
void raiseMeter(const SkillDamageInjectContainer& injector, Creature& target, int lvl,
                std::function<void()> whenFull = {});
void damageArmour(Creature& target, float amount, engine::Vec2 from, float seconds);
void reduceArmourForGood(Mob& target, float amount);  // permanent, and without any effect to see
void hear(const Event_ArmourWorn& event);

// On the caster
engine::Ref<Buff> buffFor(const SkillDamageInjectContainer& injector, int lvl, float valueFactor,
                          float timeFactor);

}  // namespace injections
