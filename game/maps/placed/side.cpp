/*
 * Moves a creature from one faction to another and keeps the run's list of monsters in step with
 * that. takeSide stores the faction first, and calls countAsEnemy for a Mob only if Human is its
 * old or its new side.
 */
#include "game/maps/placed/side.h"

#include "engine/physics/layers.h"
#include "engine/scene/scene_object.h"
#include "game/combat/creature/creature.h"
#include "game/dungeon/run/game_manager.h"
#include "game/foundation/lists.h"
#include "game/monsters/ai/ai_controller.h"
#include "game/monsters/ai/brain.h"
#include "game/monsters/ai/feeding.h"
#include "game/monsters/mob.h"

using engine::layers::number;

void countAsEnemy(Mob& mob, bool isEnemy) {
  // The flag is stored even if there is no run or the monster is not in its list. An unchanged
  // flag ends the call, so a listed monster is not taken out and added again.
  if (std::exchange(mob.uncheckInGM, !isEnemy) == !isEnemy) return;
  const auto run = GameManager::Instance;
  const auto ai = mob.get<AIController>();
  if (!run || !ai || !contains(run->mobsAI, ai)) return;
  // A living monster may have been the last one needed for clearing the map.
  mob.initialed && !isEnemy ? uncountFriend(*ai) : brain::leaveRun(*ai);
  run->AddMob(ai, true);
}

void takeSide(Creature& creature, c::Factions faction) {
  const bool wasAlly = std::exchange(creature.faction, faction) == c::Factions::Human;
  const bool isAlly = faction == c::Factions::Human;
  if (auto* mob = dynamic_cast<Mob*>(&creature); mob && (wasAlly || isAlly))
    countAsEnemy(*mob, !isAlly);
  engine::SceneObject& object = creature.object();
  if (isAlly || object.layer != number("Pets")) return;
  // Companions only attack monsters, and heroes cannot hit anything on their layer.
  object.layer = number("Mobs");
  if (const auto ai = creature.get<AIController>())
    ai->targets.bits |= engine::LayerMask::of({number("Character"), number("Pets")}).bits;
}
