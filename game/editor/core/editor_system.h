#pragma once

#include "engine/core/component.h"
#include "engine/core/unbuilt.h"

class EditorProperties_Creature;
class InEditor_UI_DynamicEditorFormWindow;

// The map editor, for as long as it is open.
class InEditor_System : public engine::Component {
 public:
  static bool exists() { return UNBUILT(); }
  static bool autoupdateShadows() { return UNBUILT(); }  // whether the map shows its shadows

  // The windows of placed things; none while the editor has none
  static engine::Ref<InEditor_UI_DynamicEditorFormWindow> CreaturePreferences;
  static engine::Ref<InEditor_UI_DynamicEditorFormWindow> Window_ObjectPreferences;

  // Opens the window of a creature, or of another object.
  static void ShowProperties(const engine::Ref<EditorProperties_Creature>& creature) { UNBUILT(); }
  static void ShowProperties(const engine::Ref<engine::SceneObject>& object) { UNBUILT(); }
};
