#pragma once

#include <vector>

#include "engine/core/maths.h"
#include "engine/core/values.h"
#include "game/combat/forward.h"
#include "game/dungeon/forward.h"
#include "game/items/forward.h"

// What swings, skills and explosions have in common.
namespace blow {

bool isBoss(const Creature& creature);  // nothing stuns it
float criticalChance(const Creature& attacker);
// Of both hands.
std::vector<engine::Ref<ItemEffectWeapon>> weaponEffects(const Creature& attacker);

// The middle of the ground that a monster's blow strikes.
engine::Vec2 centre(const Controller& attacker);

// Not launched yet. None without a template.
engine::Ref<engine::SceneObject> makeProjectile(const engine::Ref<engine::SceneObject>& model,
                                                engine::Vec2 at);

bool isHidden(Controller& attacker, const engine::Collider& thing);
// With all that the attacker's weapon and perks do to it.
void hitContainer(Controller& attacker, const engine::Collider& thing, Container& container,
                  float factor = 1);
// A plain amount. It counts as a player's hit, whoever deals it.
void damageContainer(Creature& attacker, Container& container, float damage);
// Levers, walls and parts of bosses. What is hidden may still be the next kind of thing; false: it
// is none.
bool hitThing(Controller& attacker, const engine::Collider& thing, bool levers = true);

}  // namespace blow
