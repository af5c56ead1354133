#include "game/scenario/runtime/objective_object.h"

#include "engine/core/types/type.h"
#include "engine/scene/scene.h"
#include "game/maps/placed/object_id.h"
#include "game/scenario/runtime/runtime.h"

COMPONENT(QD_ScenarioObjectiveObject, objectiveId)

// The end of the scene destroys it too, but achieves nothing.
void QD_ScenarioObjectiveObject::destroyed() {
  if (!_runtime || engine::scenes::isUnloading(object().scene())) return;
  const auto identity = object().getInParents<UniqueObjOnScene>();
  _runtime->ReportObjectDestroyed(objectiveId, identity ? identity->GetID() : "");
}
