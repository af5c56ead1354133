#pragma once

#include "engine/ui/control.h"

// A blow or skill of a local hero: what it is, what it costs, and how long it still takes. On a
// touch screen it is pressed; else clicks go through it.
class SkillButton : public engine::Button {
 public:
  NESTED_ENUM(Slots, Attack, Power, Special, Dash)

  int player = 0;
  Slots slot = Slots::Attack;
  engine::Ref<engine::Image> icon;
  engine::Ref<engine::Image> cooldown;
  engine::Ref<engine::Label> seconds;
  engine::Ref<engine::Label> price;  // of mana, on a plate of its own

  void physicsStep() override;
  bool pointerPressed(const engine::PointerEvent& event) override;
  void pointerReleased(const engine::PointerEvent& event) override;

 private:
  void press(bool down);
  void showPrice(float mana, float available);
  void showWait(float left);

  float wait_ = 0;  // of which `left` is over, seconds
};
