#pragma once

#include "engine/core/component.h"

// The rectangle that the author draws to select things.
struct InEditor_SelectorZone {
  static bool HasMesh();
  static void CreateMesh(engine::Vec2 low, engine::Vec2 high,
                         const engine::Ref<engine::Material>& material);
  static void DestroyMesh();
};
