#pragma once

#include <string>

#include "engine/core/ref.h"

namespace engine {
class SceneObject;
class ScrollView;
}  // namespace engine

// Finds the parent for rows in editor windows, and controls whether lists block the pointer.
struct QD_ScenarioUiSpawnHierarchy {
  using Root = engine::Ref<engine::SceneObject>;
  using Scroll = engine::Ref<engine::ScrollView>;

  static bool IsTransformInLoadedScene(const Root& t);  // false for a template
  // Returns the first of these that is in a scene: `preferred`, the content of `scroll`,
  // `windowRoot`. If there is none, it logs an error with `roleLabel`.
  static Root ResolveListParent(const Root& preferred, const Scroll& scroll, const Root& windowRoot,
                                const std::string& roleLabel);
  static Scroll ResolveListScrollRect(const Root& listRoot, const Scroll& preferredScrollRect);

  static bool ContentNeedsVerticalScroll(const Scroll& scrollRect);
  static void ApplyScrollViewRaycastForOverflow(const Scroll& scrollRect, bool forcePassThrough);
  static void SetScrollViewBlocksRaycast(const Scroll& scrollRect, bool blocksRaycast);
};
