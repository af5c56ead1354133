#pragma once

#include <string>

#include "engine/core/component.h"
#include "engine/ui/pointer.h"

namespace engine {
class TouchStick;
}

// A touch control that players can move. Positions are stored as shares of the screen's size.
class UI_move : public engine::Component, public engine::PointerListener {
 public:
  std::string id = "butt_";  // key of its stored position
  engine::Vec2 screenPointRelative;
  bool moveUI = false;                            // the player can currently move it
  engine::Ref<engine::Image> raycastTargetImage;  // receives touches meanwhile
  engine::Ref<engine::TouchStick> moveStick;      // disabled meanwhile
  bool onlySingleMod = false;                     // not moved on a split screen
  bool onlyTouchScreen = false;                   // not moved without touch controls

  void enabled() override;
  bool pointerPressed(const engine::PointerEvent&) override { return moveUI; }
  bool dragBegan(const engine::PointerEvent&) override { return moveUI; }
  void dragged(const engine::PointerEvent& event) override;

  void ChangeMoveState(bool activate);
  void Load();
  void ResetMethod();                // to the default position
  engine::Routine HardResetStick();  // to the default for new players, and fixes it there
  static engine::Int2 GetCurrentResolution();

 private:
  void Place(engine::Vec2 share);
  void Store(engine::Vec2 share) const;
};
