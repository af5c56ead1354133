/*
 * Examines each SceneObject resource for what would keep it, or a part of it, from working in
 * other players' games. problemWith looks at the model's own entity and at the components that
 * write to its state, and problemWithParts at the entities below it and the templates they are
 * made from. Both return the first problem they find, or an empty text, so one model gets two
 * reports at most.
 */
#include "shared.h"

#include "engine/assets/resources.h"
#include "engine/net/entity.h"
#include "game/combat/creature/creature.h"
#include "game/combat/projectiles/arrow_controller.h"
#include "game/dungeon/usables/lids.h"
#include "game/dungeon/usables/talk.h"
#include "game/dungeon/usables/usable_object.h"
#include "game/foundation/lists.h"
#include "game/heroes/character.h"
#include "game/items/drop.h"
#include "game/monsters/saveable.h"
#include "game/net/arrow_net_controller.h"
#include "game/net/protocol/listeners.h"
#include "game/net/protocol/states.h"
#include "game/net/protocol/template_ids.h"
#include "game/net/static_objects.h"

using engine::SceneObject;

namespace {

// The camp is the same for all players, except for each hero's chest and work tables.
bool isOwn(const SceneObject& model) {
  // A creature that also has a chest or a forge is not exempt.
  return !model.get<Creature>() && (model.get<UO_Chest>() || model.get<UO_CraftingForge>());
}

// Creatures, projectiles, drops, and everything that saved floors contain. Names of mere bases
// start with a small letter.
bool isMet(const SceneObject& model) {
  // This comes first, so a base or a player's own chest is left out even if saved floors contain
  // it.
  if (std::islower(model.name[0]) || isOwn(model)) return false;
  return model.get<Creature>() || model.get<ArrowController>() || model.get<ItemDrop>() ||
         model.get<SavingObject>() || contains(netPrefabs(), model.templateName());
}

template <class... States>
bool fits(const net::EntityListener& listener, const net::State& state) {
  // For each of the States, either the listener does not listen to it, or the state must be of
  // that class or derived from it. A listener for DropState thus does not fit a plain ArrowState,
  // while one for none of the States fits everything. A new state class therefore has to be added
  // to the list in hasForeignState, or its listeners pass unchecked.
  return ((!dynamic_cast<const EntityEventListener<States>*>(&listener) ||
           dynamic_cast<const States*>(&state)) &&
          ...);
}

// Whether components would write to a state of another class.
bool hasForeignState(const SceneObject& model, const net::State& state) {
  const auto entity = model.get<net::Entity>();
  return std::ranges::any_of(
      model.getAllInChildren<net::EntityListener>(SceneObject::Inactive::Include),
      [&](const auto& listener) {
        // Listeners of an entity further down write to that entity's state, so they are not
        // compared with this one.
        return listener->entity() == entity &&
               !fits<ArrowState, BloodState, BossState_Pumpkinhead, CharacterState, ContainerState,
                     CreatureState, DropState, DungeonState, PlayerInfo, UsableObjectState>(
                   *listener, state);
      });
}

std::string problemWith(const SceneObject& model) {
  const auto entity = model.get<net::Entity>();
  if (!entity)
    return isMet(model)
               ? "other players would not see it (content/README.md: What several players see)"
               : "";
  // The state is made only to learn its class. If the result is null or no net::State, the cast
  // gives null, and both cases end in the same message.
  const auto state = net::makeProperties(entity->stateClass);
  const auto* known = dynamic_cast<net::State*>(state.get());
  if (!known) return "no state is called \"" + entity->stateClass + "\"";
  if (hasForeignState(model, *known)) return "a component of it has another state";
  return model.get<net::EntityListener>() ? "" : "nothing on it keeps its state";
}

// Other players' games create each shared part from a template, which must be as usable as the
// part.
std::string problemWithParts(const SceneObject& model) {
  for (const auto& entity : model.getAllInChildren<net::Entity>(SceneObject::Inactive::Include)) {
    const SceneObject& part = entity->object();
    // The model itself is left to problemWith, and heroes are skipped.
    if (&part == &model || part.get<Character>()) continue;
    const auto saved = part.get<SavingObject>();
    // The template's name comes from sharedName if that is set, then from the path of the
    // SavingObject, and only then from the part's own template.
    const std::string name = !entity->sharedName.empty()     ? entity->sharedName
                             : saved && !saved->path.empty() ? saved->GetClearPath()
                                                             : part.templateName();
    const auto own = engine::resources::find<SceneObject>(name);
    const bool isLocal = part.get<StaticNetworkObject>() || part.get<ArrowNetController>();
    // Parts with a StaticNetworkObject or an ArrowNetController may lack a template.
    if ((!own || !own->get<net::Entity>()) && !isLocal)
      return "no other player can make its part \"" + part.name + "\"";
    // If there is a template, this applies to such local parts too: what can be used here must
    // also be usable in the copy made from the template.
    if (own && part.getInChildren<IUO>(SceneObject::Inactive::Include) &&
        !own->getInChildren<IUO>(SceneObject::Inactive::Include))
      return "no other player can use its part \"" + part.name + "\"";
  }
  return "";
}

}  // namespace

void checkShared() {
  for (const auto& model : engine::resources::all<SceneObject>())
    for (const std::string& problem : {problemWith(*model), problemWithParts(*model)})
      if (!problem.empty())
        engine::resources::report({"content/" + engine::resources::pathOf(*model) + ".json", 1,
                                   "engine::net::Entity", problem});
}
