#pragma once

#include "engine/core/component.h"

// Selects the difficulty of the next raids. A tooltip explains it.
class DifficultyLevelsSelect : public engine::Component {
 public:
  engine::Ref<engine::Label> txt_title;  // the tooltip is on its parent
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
