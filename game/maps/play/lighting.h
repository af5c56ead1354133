#pragma once

#include "engine/core/types/values.h"

class QuarrydeepMap;
struct QD_MapEnvironmentSettings;

// The light that lies over a whole map.
struct QD_MapRuntimeEnvironmentLighting {
  // Without a map or its settings: the usual grey.
  static engine::Colour ResolveRuntimeAmbientColor(QuarrydeepMap* map);
  static engine::Colour ResolveRuntimeAmbientColor(QD_MapEnvironmentSettings* environment);
  // For the camera of the editor, else that of play, else any. False: there is none.
  static bool TryApplyRuntimeAmbient(engine::Colour colour);
};
