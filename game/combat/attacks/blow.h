#pragma once

#include <vector>

#include "engine/core/maths.h"
#include "engine/core/types/values.h"
#include "game/combat/forward.h"
#include "game/dungeon/forward.h"
#include "game/heroes/forward.h"
#include "game/items/forward.h"

// Helpers shared by swings, skills and explosions.
namespace blow {

bool isMonster(const Controller& attacker);  // controlled by the AI, on either side
bool isBoss(const Creature& creature);       // bosses cannot be stunned
float criticalChance(const Creature& attacker);
// Returns the effects of the weapons in both hands.
std::vector<engine::Ref<ItemEffectWeapon>> weaponEffects(const Creature& attacker);
// Returns only the effects of the weapon in the main hand.
std::vector<engine::Ref<ItemEffectWeapon>> mainWeaponEffects(const Creature& attacker);
bool shoots(const Character& hero);            // whether the hero uses a bow or staff
bool hasCrowdBonus(const Creature& attacker);  // with a weapon that hits harder among many enemies
float crowdFactor(const Creature& attacker,
                  const std::vector<engine::Ref<engine::Collider>>& struck);
float pushBonus(const Creature& attacker);  // from a hero's rings; 0.5 means 50 % more

void payStamina(Creature& attacker, float price, float factor = 1);  // takes stamina
engine::Ref<Creature> enemyOf(const Creature& attacker,
                              const engine::Ref<engine::Collider>& thing);  // empty: not an enemy

// Returns the centre of the area that a melee attack hits.
engine::Vec2 centre(const Controller& attacker);

// Creates a projectile without launching it. Returns an empty reference if there is no template.
engine::Ref<engine::SceneObject> makeProjectile(const engine::Ref<engine::SceneObject>& model,
                                                engine::Vec2 at);

void leaveScorchMark(engine::Vec2 at);  // lasts a minute, or forever in boss arenas

bool isHidden(Controller& attacker, const engine::Collider& thing);
// Hits a container, with everything that the attacker's weapon and perks add.
void hitContainer(Controller& attacker, const engine::Collider& thing, Container& container,
                  float factor = 1);
// Deals exactly this damage, which always counts as dealt by a player.
void damageContainer(Creature& attacker, Container& container, float damage);
// Hits a lever, a wall or a part of a boss. Hidden levers and walls are not hit. Returns false if
// nothing was hit.
bool hitThing(Controller& attacker, const engine::Collider& thing, bool levers = true);

}  // namespace blow
