#pragma once

#include "engine/core/component.h"

// Chooses how hard the next raids are, and tells in a tooltip what that means.
class DifficultyLevelsSelect : public engine::Component {
 public:
  engine::Ref<engine::Label> txt_title;  // the tooltip is its parent's
  engine::Ref<engine::Button> btn_prev, btn_next;
  engine::Colour titleColor_normal, titleColor_nightmare, titleColor_inferno;

  void SelectDifficulty(int difficulty);
  void Btn_Prev();
  void Btn_Next();
  void UpdateDesciprtion(int difficulty);

  void started() override;

 private:
  void choose(int difficulty);
};
