#pragma once

#include <string>

#include "engine/core/component.h"
#include "engine/ui/pointer.h"

namespace engine {
class TouchStick;
}

// A touch control that players can put elsewhere. Places are shares of the screen, so that they fit
// every screen.
class UI_move : public engine::Component, public engine::PointerListener {
 public:
  std::string id = "butt_";  // of its stored place
  engine::Vec2 screenPointRelative;
  bool moveUI = false;                            // it follows the finger
  engine::Ref<engine::Image> raycastTargetImage;  // catches the finger meanwhile
  engine::Ref<engine::TouchStick> moveStick;      // rests meanwhile
  bool onlySingleMod = false;                     // keeps its place while two share the screen
  bool onlyTouchScreen = false;                   // and while the player uses no touch layout

  void enabled() override;
  bool pointerPressed(const engine::PointerEvent&) override { return moveUI; }
  bool dragBegan(const engine::PointerEvent&) override { return moveUI; }
  void dragged(const engine::PointerEvent& event) override;

  void ChangeMoveState(bool activate);
  void Load();
  void ResetMethod();                // to its first place
  engine::Routine HardResetStick();  // as a new player has it; it cannot be moved afterwards
  static engine::Int2 GetCurrentResolution();

 private:
  void Place(engine::Vec2 share);
  void Store(engine::Vec2 share) const;
};
