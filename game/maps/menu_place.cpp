// CustomMapManager: where menus appear on a map.
#include "engine/core/log.h"
#include "engine/scene/scene.h"
#include "engine/ui/canvas.h"
#include "engine/ui/rect_transform.h"
#include "game/maps/play.h"
#include "game/scenario/runtime/menus.h"

using engine::Ref;
using engine::SceneObject;
using Menus = QD_ScenarioCustomMenuController;

Ref<SceneObject> CustomMapManager::ResolveScenarioUiParent() {
  if (_scenarioUiCanvasRoot) return _scenarioUiCanvasRoot;
  // Only the current manager warns, and it does so on each call without a canvas root. The
  // manager's own object then serves as the parent.
  if (Current() == this)
    engine::log::warning(
        "[CustomMapManager] Assign _scenarioUiCanvasRoot (rect under the UI root) for "
        "ShowCustomButtons UI.");
  return &object();
}

Ref<SceneObject> CustomMapManager::ResolveScenarioUiParentStatic() {
  return Current() ? Current()->ResolveScenarioUiParent() : nullptr;
}

void CustomMapManager::AttachToScenarioUiParent(const Ref<SceneObject>& target,
                                                const Ref<SceneObject>& uiParent) {
  if (!target || !uiParent) return;
  // The parent is set before the check for a canvas, because only a target below one gets a
  // stretched rectangle and a scale of 1. Elsewhere it just keeps its local place.
  target->setParent(uiParent, SceneObject::Keep::LocalPlace);
  if (!uiParent->getInParents<engine::Canvas>()) return;
  const auto own = target->get<engine::RectTransform>();
  engine::RectTransform& rect = own ? *own : target->add<engine::RectTransform>();
  rect.stretch();
  target->localScale(1);
}

Ref<Menus> CustomMapManager::FindScenarioCustomMenuController(const Ref<SceneObject>& uiParent) {
  // Inactive children count too, since a hidden controller would otherwise be missed and a second
  // one created.
  return uiParent ? uiParent->getInChildren<Menus>(SceneObject::Inactive::Include) : nullptr;
}

void CustomMapManager::EnsureScenarioCustomMenuController(const Ref<QD_ScenarioRuntime>& runtime) {
  if (!runtime) return;
  const Ref<SceneObject> parent = ResolveScenarioUiParent();
  Ref<Menus> menus = FindScenarioCustomMenuController(parent);
  if (!menus) {
    const auto host = engine::createObject("QD_ScenarioCustomMenuController");
    AttachToScenarioUiParent(host, parent);
    menus = &host->add<Menus>();
  }
  // This also runs for a controller that already existed, so calling the method again moves it to
  // the new runtime. The prefabs are set before the runtime is bound.
  menus->ConfigurePrefabs(_scenarioCustomMenuPanelPrefab, _scenarioCustomMenuButtonPrefab);
  menus->BindRuntime(runtime);
}
