/*
 * Holds the scaling, damage and removal rules that traps share. Hits on creatures go out marked as
 * not coming from a player. Hits on containers must first pass decides(), which asks the network
 * layer whether this game is in charge.
 */
#include "game/dungeon/traps/trap_rules.h"

#include "engine/core/types/type.h"
#include "engine/net/session.h"
#include "engine/scene/scene_object.h"
#include "game/dungeon/objects/container.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/traps/trap.h"
#include "game/flow/tower/tower_mods.h"
#include "game/heroes/character.h"
#include "game/net/container.h"

COMPONENT(TrapObject, TrapID, TrapIcon)

namespace traps {

int depth() { return GameManager::Instance ? GameManager::Instance->curDungLvl : 0; }

// Each level adds 5 %, so depth 0 gives 1 and depth 10 gives 1.5. The cast keeps the fraction that
// an integer division would drop.
float depthFactor() { return 1 + float(depth()) / 20; }

float towerFactor(const Creature& creature) {
  if (!TowerMod::isActive(TowerMod::ModTypes::TrapsPower)) return 1;
  return creature.faction == c::Factions::Human ? 3 : 0;
}

bool isHero(const Creature& creature) { return dynamic_cast<const Character*>(&creature); }

bool isCompanion(const Creature& creature) {
  return creature.faction == c::Factions::Human && !isHero(creature);
}

void hit(Creature& creature, const DamageStruct& damage, engine::Ref<engine::Object> source,
         bool strong) {
  creature.SetDamage(damage, {.notPlayerDamage = true, .source = source, .strAttack = strong});
}

void hit(Container& container, float amount) {
  if (container.canBeDestroyedByTrap && decides(container))
    container.SetDamage(amount, true, false, {});
}

// If the container has a CNC, that one's object settles the question, not the container's own.
bool decides(const Container& container) {
  return engine::net::decides(container.CNC ? container.CNC->object() : container.object());
}

void remove(engine::SceneObject& object) {
  // Both conditions are needed: offline, or for an object that only this game has, the local
  // removal is used.
  if (GameManager::isOnline() && engine::net::isShared(object))
    engine::net::destroy(&object);
  else
    engine::destroy(engine::Ref(&object));
}

}  // namespace traps
