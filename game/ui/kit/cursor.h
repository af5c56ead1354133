#pragma once

#include "engine/core/component.h"
#include "game/foundation/dictionary.h"

// The game's own mouse pointer: an arrow in menus, a sight in the dungeon. The game draws it, or
// hands its picture to the system. It goes along into every scene.
class CustomCursorManager : public engine::Component {
 public:
  NESTED_ENUM(CursorTypes, MainArrow = 0, Aim = 1)
  using CustomCursorsDB = SerializedDictionary<CursorTypes, engine::Ref<engine::SceneObject>>;
  static inline engine::Ref<CustomCursorManager> Instance;

  bool isEnabled = true;
  engine::Vec2 defaultSize{75, 75};
  engine::Ref<engine::Picture> defCursor, altCursor;  // for the system: arrow and sight
  engine::Vec2 altHotSpot{64, 64};                    // pixels of the sight
  bool isVisible = false;
  bool autoMod = true;  // screens choose the type
  bool systemCursor = false;
  float _gamepadHideDelay = 2;      // real seconds
  float _gamepadMoveThreshold = 1;  // pixels a frame
  CustomCursorsDB cursorsArray;
  engine::Ref<engine::RectTransform> rect;

  static engine::Ref<CustomCursorManager> ensureInstance();  // none without its template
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
