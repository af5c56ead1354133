#pragma once

#include "engine/core/types/enums.h"

namespace engine {
class Material;
}

// Which lines of the grid are drawn: every tenth, every fifth, every cell.
ENUM(EditorGridDisplayMode, Off = 0, CoarseOnly = 1, CoarseAndMedium = 2, AllDensities = 3)

// What the grid's shader, engine/render/shaders/grid.glsl, is told.
struct EditorGridShaderUtility {
  struct Layers {
    float coarse, medium, fine;
  };
  static Layers GetLayerMultipliers(EditorGridDisplayMode mode);
  static void ApplyShaderModeToPropertyBlock(engine::Material& block, EditorGridDisplayMode mode,
                                             float major5Mul, float major10Mul);
};
