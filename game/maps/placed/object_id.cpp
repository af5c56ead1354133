#include "game/maps/placed/object_id.h"

#include "engine/core/random.h"
#include "engine/core/types/type.h"
#include "engine/scene/scene.h"
#include "game/combat/creature/creature.h"
#include "game/monsters/saveable.h"
#include "game/scenario/runtime/runtime.h"

COMPONENT(UniqueObjOnScene, persistedScenarioId)
COMPONENT(QD_ScenarioObjectiveObject, objectiveId)

using engine::Ref;
using engine::SceneObject;

bool UniqueObjOnScene::TryGetPersistedId(std::string& id) const {
  id = persistedScenarioId;
  return !id.empty();
}

// Leaving the map does not count as destroying its objects.
void UniqueObjOnScene::destroyed() {
  const auto scenario = QD_ScenarioRuntime::ActiveObjectiveSource;
  if (scenario && !engine::scenes::isUnloading(object().scene()))
    scenario->ReportObjectDestroyed(persistedScenarioId, nameOfKind());
}

void UniqueObjOnScene::GenerateID() { persistedScenarioId = engine::newLongGuid(); }

Ref<UniqueObjOnScene> UniqueObjOnScene::ResolveForUsableHost(Ref<SceneObject> host) {
  if (!host) return {};
  if (const auto above = host->getInParents<UniqueObjOnScene>()) return above;
  return host->getInChildren<UniqueObjOnScene>(SceneObject::Inactive::Include);
}

void UniqueObjOnScene::EnsureOnRootWithPersistedId(Ref<SceneObject> root,
                                                   const std::string& persistedId) {
  if (!root || persistedId.empty()) return;
  const auto own = root->get<UniqueObjOnScene>();
  (own ? *own : root->add<UniqueObjOnScene>()).SetID(persistedId);
}

bool UniqueObjOnScene::TryGetEditorPlacedSavingRoot(Ref<SceneObject> object,
                                                    Ref<SceneObject>& root) {
  root = {};
  const auto saving = object ? object->getInParents<SavingObject>() : nullptr;
  if (!saving) return false;
  root = &saving->object();
  return !root->get<Creature>();
}
