#pragma once

#include "engine/ui/control.h"

// Shows a skill of a local hero, with its price and cooldown. Touch screens use it as a button;
// otherwise, clicks pass through.
class SkillButton : public engine::Button {
 public:
  NESTED_ENUM(Slots, Attack, Power, Special, Dash)

  int player = 0;
  Slots slot = Slots::Attack;
  engine::Ref<engine::Image> icon;
  engine::Ref<engine::Image> cooldown;
  engine::Ref<engine::Label> seconds;
  engine::Ref<engine::Label> price;  // in mana

  void lateFrame() override;
  bool pointerPressed(const engine::PointerEvent& event) override;
  void pointerReleased(const engine::PointerEvent& event) override;

 private:
  void press(bool down);
  void showPrice(float mana, float available);
  void showWait(float left);

  float wait_ = 0;  // seconds of the whole cooldown
};
