#pragma once

#include "engine/core/unbuilt.h"
#include "game/editor/forms/form_window.h"

// The properties of the open map.
class InEditor_UI_MapPropertiesWindow : public InEditor_UI_DynamicEditorFormWindow {
 public:
  void ShowForCurrentMap() { UNBUILT(); }
};
