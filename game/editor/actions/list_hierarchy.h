#pragma once

#include <string>

#include "engine/core/ref.h"

namespace engine {
class SceneObject;
class ScrollView;
}  // namespace engine

// Where the lists of editor windows put their rows, and whether such a list catches the pointer.
struct QD_ScenarioUiSpawnHierarchy {
  using Root = engine::Ref<engine::SceneObject>;
  using Scroll = engine::Ref<engine::ScrollView>;

  static bool IsTransformInLoadedScene(const Root& t);  // false for a template
  // The first that stands in a scene: preferred, the content of scroll, windowRoot. None, with an
  // error that names the role: there is no place.
  static Root ResolveListParent(const Root& preferred, const Scroll& scroll, const Root& windowRoot,
                                const std::string& roleLabel);
  static Scroll ResolveListScrollRect(const Root& listRoot, const Scroll& preferredScrollRect);

  static bool ContentNeedsVerticalScroll(const Scroll& scrollRect);
  static void ApplyScrollViewRaycastForOverflow(const Scroll& scrollRect, bool forcePassThrough);
  static void SetScrollViewBlocksRaycast(const Scroll& scrollRect, bool blocksRaycast);
};
