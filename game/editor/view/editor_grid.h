#pragma once

#include "engine/core/types/enums.h"

namespace engine {
class Material;
}

// The visible lines of the grid: every tenth, every fifth, or all.
ENUM(EditorGridDisplayMode, Off = 0, CoarseOnly = 1, CoarseAndMedium = 2, AllDensities = 3)

// Values for the grid's shader, engine/render/shaders/grid.glsl.
struct EditorGridShaderUtility {
  struct Layers {
    float coarse, medium, fine;
  };
  static Layers GetLayerMultipliers(EditorGridDisplayMode mode);
  static void ApplyShaderModeToPropertyBlock(engine::Material& block, EditorGridDisplayMode mode,
                                             float major5Mul, float major10Mul);
};
