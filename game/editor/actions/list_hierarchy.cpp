#include "game/editor/actions/list_hierarchy.h"

#include "engine/core/log.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/graphic.h"
#include "engine/ui/layout.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/scroll_view.h"

using Hierarchy = QD_ScenarioUiSpawnHierarchy;
using engine::Ref;

namespace {

void setCatching(const Ref<engine::SceneObject>& object, bool on) {
  const auto image = object->get<engine::Image>();
  if (image) image->catchesPointer = on;
}

}  // namespace

bool Hierarchy::IsTransformInLoadedScene(const Root& t) { return t && t->scene(); }

Hierarchy::Root Hierarchy::ResolveListParent(const Root& preferred, const Scroll& scroll,
                                             const Root& windowRoot, const std::string& roleLabel) {
  if (IsTransformInLoadedScene(preferred)) return preferred;
  const Root content = scroll && scroll->content ? Root(&scroll->content->object()) : Root();
  if (IsTransformInLoadedScene(content)) {
    engine::log::warning("[ScenarioUI] «" + roleLabel +
                         "» не из сцены: строки создаются в content у ScrollView.");
    return content;
  }
  if (IsTransformInLoadedScene(windowRoot)) {
    engine::log::warning("[ScenarioUI] «" + roleLabel +
                         "»: строки создаются под корнем окна или панели. Назначь List Root из "
                         "экземпляра сцены.");
    return windowRoot;
  }
  engine::log::error("[ScenarioUI] Нет допустимого родителя для UI: " + roleLabel);
  return {};
}

Hierarchy::Scroll Hierarchy::ResolveListScrollRect(const Root& listRoot,
                                                   const Scroll& preferredScrollRect) {
  if (preferredScrollRect) return preferredScrollRect;
  return listRoot ? listRoot->getInParents<engine::ScrollView>() : Scroll();
}

bool Hierarchy::ContentNeedsVerticalScroll(const Scroll& scrollRect) {
  if (!scrollRect || !scrollRect->vertical) return false;
  const auto content = scrollRect->content;
  const auto viewport =
      scrollRect->viewport ? scrollRect->viewport : scrollRect->get<engine::RectTransform>();
  if (!content || !viewport || !content->object().childCount()) return false;
  engine::layout::rebuild(content);
  engine::layout::rebuild(viewport);
  const float room = viewport->realSize().y;
  constexpr float tolerance = 0.001f;
  const float height = content->realSize().y * content->object().worldScale().y /
                       std::max(tolerance, viewport->object().worldScale().y);
  return room > tolerance && height > room + tolerance;
}

void Hierarchy::ApplyScrollViewRaycastForOverflow(const Scroll& scrollRect, bool forcePassThrough) {
  if (scrollRect)
    SetScrollViewBlocksRaycast(scrollRect,
                               !forcePassThrough && ContentNeedsVerticalScroll(scrollRect));
}

void Hierarchy::SetScrollViewBlocksRaycast(const Scroll& scrollRect, bool blocksRaycast) {
  if (!scrollRect) return;
  scrollRect->setEnabled(true);
  setCatching(&scrollRect->object(), blocksRaycast);
  if (scrollRect->viewport) setCatching(&scrollRect->viewport->object(), blocksRaycast);
}
