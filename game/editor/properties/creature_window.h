#pragma once

#include <vector>

#include "engine/core/unbuilt.h"
#include "game/editor/forms/form_window.h"

class EditorProperties_Creature;

// What an author wants of one or several creatures.
class InEditor_UI_CreatureProperties : public InEditor_UI_DynamicEditorFormWindow {
 public:
  void Show(const std::vector<engine::Ref<EditorProperties_Creature>>& creatures) { UNBUILT(); }
};
