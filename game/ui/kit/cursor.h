#pragma once

#include "engine/core/component.h"
#include "game/foundation/dictionary.h"

// The game's mouse pointer: an arrow in menus, a crosshair in the dungeon. Either the game draws
// it, or the system does. It is kept across scenes.
class CustomCursorManager : public engine::Component {
 public:
  NESTED_ENUM(CursorTypes, MainArrow = 0, Aim = 1)
  using CustomCursorsDB = SerializedDictionary<CursorTypes, engine::Ref<engine::SceneObject>>;
  static inline engine::Ref<CustomCursorManager> Instance;

  bool isEnabled = true;
  engine::Vec2 defaultSize{75, 75};
  engine::Ref<engine::Picture> defCursor, altCursor;  // for the system: arrow and crosshair
  engine::Vec2 altHotSpot{64, 64};                    // pixels; the centre of the crosshair
  bool isVisible = false;
  bool autoMod = true;  // the type changes with the screen
  bool systemCursor = false;
  float _gamepadHideDelay = 2;      // real seconds
  float _gamepadMoveThreshold = 1;  // pixels per frame
  CustomCursorsDB cursorsArray;
  engine::Ref<engine::RectTransform> rect;

  static engine::Ref<CustomCursorManager> ensureInstance();  // empty if its template is missing
  void followOptions();
  void UpdateSettings(bool system, bool automatic, CursorTypes type);
  void UpdateType(CursorTypes type);
  void UpdateTypeForced(CursorTypes type);
  void UpdateSize();
  void SetVisible(bool visible);
  void WakeFromMouse();

  void created() override;
  void lateFrame() override;

 private:
  double _gamepadVisibleUntil = -1;
  engine::Vec2 _lastMousePosition;
};
