/*
 * Turns copies of listed templates into small records of place, angle and list index, and spawns
 * copies again from such records. Saving runs from the editor's container through GetPrefabsData
 * and Add to indexOf, which prefers the PlacedPrefab mark to the name; LoadObjects sets that mark
 * on what it spawns. Both directions count on the same order of the template list. The database
 * sits in one shared reference, which is looked up on demand unless Use has filled it before.
 */
#include "game/maps/lists/prefabs.h"

#include <algorithm>

#include "engine/assets/resources.h"
#include "engine/core/log.h"
#include "engine/core/types/type.h"
#include "engine/scene/scene_object.h"
#include "game/dungeon/furnishing/sprite_variants.h"
#include "game/monsters/saveable.h"
#include "game/persistence/records.h"

ASSET(PrefabsDatabase, _objectsArray)
RECORD(ObjectData, x, y, rot, ID)
RECORD(PrefabsData, objects)
COMPONENT(PlacedPrefab, ID)
COMPONENT(EditorPrefabsLoadManager)

using engine::Ref;
using engine::SceneObject;

namespace {

Ref<PrefabsDatabase> shared;

// Returns the index in the list of templates, or -1.
int indexOf(const SceneObject& copy) {
  const auto database = PrefabsDatabase::Instance();
  if (!database) return -1;
  const auto& templates = database->GetPrefabs();
  // The mark comes first, because a renamed copy could no longer be found by name. An index
  // outside the list falls through to the name search.
  if (const auto placed = copy.get<PlacedPrefab>();
      placed && placed->ID >= 0 && placed->ID < int(templates.size()))
    return placed->ID;
  const std::string lookupName = EditorPrefabsLoadManager::PrefabLookupName(copy.name);
  const auto found = std::ranges::find_if(
      templates, [&](const auto& model) { return model && model->name == lookupName; });
  return found == templates.end() ? -1 : int(found - templates.begin());
}

}  // namespace

// --- Templates ---

void PrefabsDatabase::CheckInstance() {
  // As long as nothing was found, the reference stays empty and the next call searches again.
  if (!shared) shared = engine::resources::find<PrefabsDatabase>("PrefabsDatabase");
}

void PrefabsDatabase::Use(Ref<PrefabsDatabase> database) { shared = database; }

Ref<PrefabsDatabase> PrefabsDatabase::Instance() {
  CheckInstance();
  return shared;
}

// --- Placements ---

bool isResized(const SceneObject& placed) {
  const auto saving = placed.get<SavingObject>();
  const auto model = saving ? SavingObject::LoadPrefabFromStoredPath(saving->path) : nullptr;
  // Without a stored path or a loadable template there is nothing to compare, so the object counts
  // as not resized and stays with the placements.
  if (!model) return false;
  const engine::Vec2 own = placed.localScale(), usual = model->localScale();
  return hundredths(own.x) != hundredths(usual.x) || hundredths(own.y) != hundredths(usual.y);
}

ObjectData ObjectData::FromWorld(float worldX, float worldY, float angle, int templateIndex) {
  return {hundredths(worldX), hundredths(worldY), wholeDegrees(angle), templateIndex};
}

Ref<SceneObject> ObjectData::model() const {
  const auto database = PrefabsDatabase::Instance();
  const bool isListed = database && ID >= 0 && ID < std::ssize(database->GetPrefabs());
  return isListed ? database->GetPrefabs()[std::size_t(ID)] : Ref<SceneObject>();
}

bool PrefabsData::Add(const SceneObject& copy) {
  // Nothing is appended on failure, so the caller can still save the object in another way.
  const int index = indexOf(copy);
  if (index < 0) return false;
  const engine::Vec3 at = copy.position();
  objects.push_back(ObjectData::FromWorld(at.x, at.y, copy.angle(), index));
  return true;
}

std::vector<Ref<SceneObject>> PrefabsData::LoadObjects(const Ref<PrefabsDatabase>& database,
                                                       const Ref<SceneObject>& parent) const {
  std::vector<Ref<SceneObject>> made;
  if (!database) return made;
  const auto& templates = database->GetPrefabs();
  for (const ObjectData& placement : objects) {
    // An unusable index is logged and skipped, so the result can be shorter than `objects` and
    // positions in the two lists need not match.
    if (placement.ID < 0 || placement.ID >= int(templates.size()) ||
        !templates[std::size_t(placement.ID)]) {
      engine::log::info("<color=red>TRY ADD [" + std::to_string(placement.ID) + "] from " +
                        std::to_string(templates.size()) + " elements</color>");
      continue;
    }
    const auto& model = templates[std::size_t(placement.ID)];
    const auto object =
        engine::spawn(model, {engine::Vec3(placement.position()), placement.rotation()}, parent);
    if (!object) continue;  // the scene is closing
    object->name = model->name;
    // Otherwise the saved angle could be replaced by a random one.
    if (const auto chance = object->get<RandomRotationOnStart>()) chance->setEnabled(false);
    object->add<PlacedPrefab>().ID = placement.ID;
    made.push_back(object);
  }
  return made;
}

// --- The editor's container ---

std::string EditorPrefabsLoadManager::PrefabLookupName(const std::string& instanceName) {
  const std::string_view suffix = CloneNameSuffix;
  if (!instanceName.ends_with(suffix)) return instanceName;
  // "Barrel (Clone)" has 14 characters and the suffix 8, so the first 6 remain: "Barrel". Only one
  // suffix is removed.
  return instanceName.substr(0, instanceName.size() - suffix.size());
}

PrefabsData EditorPrefabsLoadManager::GetPrefabsData() {
  PrefabsData data;
  // The order of the conditions matters: Add only runs for active children of the usual size, so
  // the warning is about failed lookups and not about children left out on purpose.
  for (const SceneObject* child : object().children())
    if (child->isActiveInHierarchy() && !isResized(*child) && !data.Add(*child))
      engine::log::warning(
          "\"" + child->name + "\" (looked up as \"" + PrefabLookupName(child->name) +
              "\") is not in the template database and will not reach the saved map",
          child);
  return data;
}
