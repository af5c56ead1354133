#include "game/maps/placed/side.h"

#include "engine/physics/layers.h"
#include "engine/scene/scene_object.h"
#include "game/combat/creature/creature.h"
#include "game/dungeon/run/game_manager.h"
#include "game/foundation/lists.h"
#include "game/monsters/ai/ai_controller.h"
#include "game/monsters/ai/brain.h"
#include "game/monsters/mob.h"

using engine::layers::number;

namespace {

// Allies are none of those to be defeated.
void countAs(Mob& mob, bool isAlly) {
  if (std::exchange(mob.uncheckInGM, isAlly) == isAlly) return;
  const auto run = GameManager::Instance;
  const auto ai = mob.get<AIController>();
  if (!run || !ai || !contains(run->mobsAI, ai)) return;
  brain::leaveRun(*ai);
  run->AddMob(ai, true);
}

}  // namespace

void takeSide(Creature& creature, c::Factions faction) {
  creature.faction = faction;
  if (auto* mob = dynamic_cast<Mob*>(&creature)) countAs(*mob, faction == c::Factions::Human);
  engine::SceneObject& object = creature.object();
  if (faction == c::Factions::Human || object.layer != number("Pets")) return;
  // Companions look for monsters only, and heroes do not strike what is on their layer.
  object.layer = number("Mobs");
  if (const auto ai = creature.get<AIController>())
    ai->targets.bits |= engine::LayerMask::of({number("Character"), number("Pets")}).bits;
}
