#pragma once

#include "engine/core/component.h"
#include "engine/core/unbuilt.h"

// The game's own mouse pointer: an arrow in menus, a sight in the dungeon.
class CustomCursorManager : public engine::Component {
 public:
  NESTED_ENUM(CursorTypes, MainArrow = 0, Aim = 1)
  static inline engine::Ref<CustomCursorManager> Instance;

  void UpdateType(CursorTypes type) { UNBUILT(); }
  void UpdateSettings(bool systemCursor, bool autoMode, CursorTypes type) { UNBUILT(); }
  void SetVisible(bool visible) { UNBUILT(); }
};
