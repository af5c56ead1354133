#pragma once

#include <vector>

#include "engine/core/maths.h"
#include "engine/core/types/values.h"
#include "game/combat/forward.h"
#include "game/dungeon/forward.h"
#include "game/heroes/forward.h"
#include "game/items/forward.h"

// What swings, skills and explosions have in common.
namespace blow {

bool isMonster(const Controller& attacker);  // led by the program, on whichever side
// Another player's game reckons what it does; here it only shows.
bool isElsewhere(Controller& attacker);
bool isBoss(const Creature& creature);  // nothing stuns it
float criticalChance(const Creature& attacker);
// Of both hands.
std::vector<engine::Ref<ItemEffectWeapon>> weaponEffects(const Creature& attacker);
// Of the main hand alone.
std::vector<engine::Ref<ItemEffectWeapon>> mainWeaponEffects(const Creature& attacker);
bool shoots(const Character& hero);          // with what he holds
bool likesCrowds(const Creature& attacker);  // his weapon does more for each enemy that it strikes
float crowdFactor(const Creature& attacker,
                  const std::vector<engine::Ref<engine::Collider>>& struck);
float pushBonus(const Creature& attacker);  // of a hero's rings; 0.5 is half as much again

void pay(Creature& attacker, float price, float factor = 1);  // in stamina
engine::Ref<Creature> enemyOf(const Creature& attacker,
                              const engine::Ref<engine::Collider>& thing);  // none: it is none

// The middle of the ground that a monster's blow strikes.
engine::Vec2 centre(const Controller& attacker);

// Not launched yet. None without a template.
engine::Ref<engine::SceneObject> makeProjectile(const engine::Ref<engine::SceneObject>& model,
                                                engine::Vec2 at);

void leaveScorchMark(engine::Vec2 at);  // for a minute, in arenas for good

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
