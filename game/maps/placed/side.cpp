#include "game/maps/placed/side.h"

#include "engine/physics/layers.h"
#include "engine/scene/scene_object.h"
#include "game/combat/creature/creature.h"
#include "game/monsters/ai/ai_controller.h"

using engine::layers::number;

void takeSide(Creature& creature, c::Factions faction) {
  creature.faction = faction;
  engine::SceneObject& object = creature.object();
  if (faction == c::Factions::Human || object.layer != number("Pets")) return;
  // Companions look for monsters only, and heroes do not strike what is on their layer.
  object.layer = number("Mobs");
  if (const auto ai = creature.get<AIController>())
    ai->targets.bits |= engine::LayerMask::of({number("Character"), number("Pets")}).bits;
}
