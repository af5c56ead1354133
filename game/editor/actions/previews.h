#pragma once

#include "engine/core/component.h"
#include "engine/core/unbuilt.h"

class EditorProperties_Creature;

// Previews of what an action changes in a creature or object. Only one preview is open at a time.
struct QD_ScenarioEditCreaturePropertiesPreviewSession {
  static void CloseAndSync() { UNBUILT(); }
  static void CloseAndSyncIfNotTarget(const engine::Ref<EditorProperties_Creature>& target) {
    UNBUILT();
  }
};
struct QD_ScenarioEditObjectPropertiesPreviewSession {
  static void CloseAndSync() { UNBUILT(); }
};
