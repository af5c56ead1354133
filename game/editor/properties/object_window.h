#pragma once

#include "engine/core/unbuilt.h"
#include "game/editor/forms/form_window.h"

// What an author wants of an object.
class InEditor_UI_ObjectProperties : public InEditor_UI_DynamicEditorFormWindow {
 public:
  void ShowProperties(const engine::Ref<engine::SceneObject>& object) { UNBUILT(); }
};
