#pragma once

#include "engine/core/types/values.h"

// Set for exactly one frame, so that all readers see it once.
struct IDTrigger {
  bool _triggered = false;

  bool triggered() const { return _triggered; }
  void Active() { _triggered = true; }
  void Reset() { _triggered = false; }
};

// What a player has pressed in this frame.
struct InputDataTriggers {
  IDTrigger Btn_AttackMain, Btn_AttackPower, Btn_AttackSpecial;
  IDTrigger Btn_GamepadUseSlot, Btn_GamepadSlotPrev, Btn_GamepadSlotNext;
  IDTrigger Btn_A, Btn_B, Btn_X, Btn_Y;
  IDTrigger Btn_GoOn;  // in conversations: the "use" key, or Enter
  IDTrigger Btn_Up, Btn_Down, Btn_Right, Btn_Left;
  IDTrigger Btn_Start, Btn_Select;
  IDTrigger Btn_R1, Btn_L1, Btn_R2, Btn_L2, Btn_LS, Btn_RS;
  IDTrigger Btn_Key1, Btn_Key2, Btn_Key3, Btn_Key4, Btn_Key5;

  void Reset() { *this = {}; }
};

// The input of a local player. Directions are new in each frame; the rest is set until released.
struct InputData {
  engine::Vec2 movementDirection;  // -1 to 1 on each axis
  engine::Vec2 rotateDirection;
  bool attackMainPressed = false;
  bool attackStrPressed = false;
  bool attackSpecialPressed = false;
  bool runButtonPressed = false;
  bool interactPressed = false;
  bool A_pressed = false;
  bool B_pressed = false;
  bool X_pressed = false;
  bool Y_pressed = false;
  bool RS_pressed = false;
  bool RT_pressed = false;  // buttons are for the bar at the upper right, not for attacks
  bool L2_pressed = false;
  bool R2_pressed = false;
  bool dir_left_pressed = false;
  bool dir_right_pressed = false;
  bool LShift_pressed = false;
  bool RStickActive = false;
  bool needResetAfterRotation = false;  // the attack ends when the aiming stick is released
  float mouseScrollWheel = 0;
  InputDataTriggers WasPressed;

  // Releases all buttons except the "use" key, whose release KeyBinding must pass on. Directions,
  // wheel and triggers also stay.
  void Reset() {
    *this = {.movementDirection = movementDirection,
             .rotateDirection = rotateDirection,
             .interactPressed = interactPressed,
             .mouseScrollWheel = mouseScrollWheel,
             .WasPressed = WasPressed};
  }
};
