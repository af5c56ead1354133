#pragma once

#include "engine/core/unbuilt.h"
#include "game/editor/forms/form_window.h"

class InEditor_UI_ScenarioActionWindow;

// The named lists of creatures that spawning actions can draw from.
class InEditor_UI_CreatureSpawnPoolsWindow : public InEditor_UI_DynamicEditorFormWindow {
 public:
  // Due before the first showing. What this window lacks it takes from the action window.
  void ValidateAndResolveBindings(
      const engine::Ref<InEditor_UI_ScenarioActionWindow>& actionWindow) {
    UNBUILT();
  }
  void ShowForCurrentMap() { UNBUILT(); }
  void RefreshUi() { UNBUILT(); }
};
