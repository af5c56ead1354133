/*
 * Turns a click on the map into the id that scenarios store. The colliders at the point are
 * collected first, then a hit is traced to its root object, and the id is read from the identity
 * component found from there. Objects must already have an id, whereas a creature is given one on
 * the spot. Disabled roots are refused in both cases, and no state is kept between calls.
 */
#include "game/editor/actions/pick_targets.h"

#include "engine/physics/collider.h"
#include "engine/physics/query.h"
#include "engine/scene/scene_object.h"
#include "game/combat/creature/creature.h"
#include "game/dungeon/usables/usable_object.h"
#include "game/editor/core/editor_manager.h"
#include "game/editor/core/object_setup.h"
#include "game/maps/placed/object_id.h"
#include "game/monsters/saveable.h"

using engine::Ref;
using Inactive = engine::SceneObject::Inactive;
using Objects = QD_ScenarioObjectPickResolve;
using Creatures = QD_ScenarioCreaturePickResolve;
using Thing = Objects::Thing;

// --- Objects ---

std::vector<Thing> Objects::GetCollidersUnderCursor(engine::Vec2 worldPoint) {
  // Keeps the order of PickableAt, which decides what a pick tries first, and drops colliders on
  // objects without a box, circle or polygon shape.
  std::vector<Thing> hits;
  for (const auto& collider : InEditor_MapObjectEditorSetup::PickableAt(worldPoint))
    if (const Thing hit = &collider->object(); hit->get<engine::BoxCollider>() ||
                                               hit->get<engine::CircleCollider>() ||
                                               hit->get<engine::PolygonCollider>())
      hits.push_back(hit);
  return hits;
}

Thing Objects::ResolveSavedObjectRoot(const Thing& hit) {
  if (!hit) return {};
  // An explicit root set on the clicked part wins over the search through the parents.
  if (const auto part = hit->get<InEditor_SelectableObject>(); part && part->rootObject)
    return part->rootObject;
  if (const auto saved = hit->getInParents<SavingObject>()) return &saved->object();
  // Otherwise, returns the outermost object within one of the editor's containers.
  const auto editor = InEditor_Manager::Instance;
  const auto isContainer = [&](const Thing& object) {
    return editor && (object == editor->ObjectsParent || object == editor->PrefabsParent ||
                      object == editor->CreaturesParent || object == editor->ItemsParent);
  };
  // Climbs until the parent is a container: for a door in a house under ObjectsParent it returns
  // the house. Without an editor no container is known, so it climbs to the very top.
  Thing root = hit;
  while (root->parent() && !isContainer(root->parent())) root = root->parent();
  return root;
}

bool Objects::TryResolveUniqueId(const Thing& hit, QD_MapObjectDropdownMode mode,
                                 std::string& uniqueId, std::string& userMessage) {
  // Cleared first, so a failure never leaves an earlier id with the caller.
  uniqueId.clear();
  const auto fail = [&](const char* reason) {
    userMessage = std::string("Выбор объекта: ") + reason;
    return false;
  };
  const Thing root = ResolveSavedObjectRoot(hit);
  if (!root) return fail("не удалось определить корневой объект карты.");
  if (!root->isActiveInHierarchy())
    return fail("объект отключён (удалён через Undo) — выберите активный объект на карте.");
  const bool isInteractable = mode == QD_MapObjectDropdownMode::InteractableOnly;
  Ref<UniqueObjOnScene> identity;
  // For interactable objects the identity must belong to the usable part, which can be a child of
  // the root. In other modes any identity at or below the root will do, even an inactive one.
  if (isInteractable) {
    const auto usable = root->getInChildren<UsableObject>(Inactive::Include);
    if (!usable) return fail("нет UsableObject — объект не интерактивен (OnObjectInteracted).");
    identity = UniqueObjOnScene::ResolveForUsableHost(&usable->object());
  } else {
    identity = root->getInChildren<UniqueObjOnScene>(Inactive::Include);
  }
  if (identity && identity->TryGetPersistedId(uniqueId)) {
    userMessage.clear();
    return true;
  }
  // From here on there is no usable id, and the message depends on whether the component or just
  // its id is missing.
  if (isInteractable)
    return fail(
        "у интерактива нет UniqueObjOnScene или пустой uniqueID. В свойствах объекта (двойной "
        "клик) нажмите «Make Unique / Use in Events».");
  if (!identity)
    return fail(
        "на объекте нет компонента UniqueObjOnScene. В свойствах объекта (двойной клик) нажмите "
        "«Make Unique / Use in Events».");
  return fail(
      "UniqueObjOnScene с пустым uniqueID. В свойствах объекта (двойной клик) нажмите «Make Unique "
      "/ Use in Events».");
}

engine::Vec2 Objects::GetFocusWorldPosition(const Ref<UniqueObjOnScene>& uniq) {
  return uniq ? engine::Vec2(uniq->object().position()) : engine::Vec2();
}

// --- Creatures ---

Thing Creatures::ResolveMapCreatureRoot(const Thing& hit) {
  // Both components must be on the same object; one with only a Creature is passed over and the
  // climb goes on. An empty hit gives an empty result.
  for (Thing object = hit; object; object = object->parent())
    if (object->get<Creature>() && object->get<SavingObject>()) return object;
  return {};
}

bool Creatures::TryResolveMapCreatureId(const Thing& hit, std::string& mapCreatureId,
                                        std::string& userMessage) {
  mapCreatureId.clear();
  userMessage.clear();
  const Thing root = ResolveMapCreatureRoot(hit);
  if (!root) {
    userMessage = "Выбор существа: не удалось определить корень существа на карте.";
    return false;
  }
  // Tested before the identity is created, so a refused creature is not changed.
  if (!root->isActiveInHierarchy()) {
    userMessage =
        "Выбор существа: существо отключено (удалено через Undo) — выберите активное существо на "
        "карте.";
    return false;
  }
  const auto identity = QD_ScenarioMapCreatureIdentity::GetOrCreate(root);
  // A new identity may have no id yet, so this has to run before the id is read. It means that
  // picking can change the creature, not just read it.
  identity->EnsureScenarioMapCreatureId();
  return identity->TryGetScenarioMapCreatureId(mapCreatureId);
}

engine::Vec2 Creatures::GetFocusWorldPosition(const Ref<QD_ScenarioMapCreatureIdentity>& identity) {
  // An empty identity gives the default position instead of being dereferenced.
  return identity ? engine::Vec2(identity->object().position()) : engine::Vec2();
}
