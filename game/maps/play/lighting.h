#pragma once

#include "engine/core/types/values.h"

class QuarrydeepMap;
struct QD_MapEnvironmentSettings;

// The ambient light of a map.
struct QD_MapRuntimeEnvironmentLighting {
  // Return the default grey without a map or settings.
  static engine::Colour ResolveRuntimeAmbientColor(QuarrydeepMap* map);
  static engine::Colour ResolveRuntimeAmbientColor(QD_MapEnvironmentSettings* environment);
  // Uses the camera of the editor, else of the game, else any. Returns false if there is none.
  static bool TryApplyRuntimeAmbient(engine::Colour colour);
};
