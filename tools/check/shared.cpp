#include "shared.h"

#include "engine/assets/resources.h"
#include "engine/net/entity.h"
#include "game/combat/creature/creature.h"
#include "game/combat/projectiles/arrow_controller.h"
#include "game/foundation/lists.h"
#include "game/items/drop.h"
#include "game/monsters/saveable.h"
#include "game/net/protocol/template_ids.h"

using engine::SceneObject;

namespace {

// It lives, flies, lies on a floor, or stands there so that a saved one brings it back. What only
// serves as a base has a small letter.
bool isMet(const SceneObject& model) {
  if (std::islower(model.name[0])) return false;
  return model.get<Creature>() || model.get<ArrowController>() || model.get<ItemDrop>() ||
         model.get<SavingObject>() || contains(netPrefabs(), model.templateName());
}

std::string problemWith(const SceneObject& model) {
  const auto entity = model.get<engine::net::Entity>();
  if (!entity)
    return isMet(model)
               ? "other players would not see it (content/README.md: What several players see)"
               : "";
  const auto state = engine::net::makeProperties(entity->stateClass);
  if (!dynamic_cast<engine::net::State*>(state.get()))
    return "no state is called \"" + entity->stateClass + "\"";
  return model.get<engine::net::EntityListener>() ? "" : "nothing on it keeps its state";
}

}  // namespace

void checkShared() {
  for (const auto& model : engine::resources::all<SceneObject>())
    if (const std::string problem = problemWith(*model); !problem.empty())
      engine::resources::report({"content/" + engine::resources::pathOf(*model) + ".json", 1,
                                 "engine::net::Entity", problem});
}
