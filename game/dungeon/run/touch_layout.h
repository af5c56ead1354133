#pragma once

#include <vector>

#include "engine/core/component.h"

// The touch controls of a run, and the page where players move and resize them.
class TouchLayout : public engine::Component {
 public:
  static constexpr int createdOrder = 2;
  static engine::Ref<TouchLayout> Instance;  // empty outside a run

  // Controls
  std::vector<engine::Ref<engine::SceneObject>> inputGO;  // one panel for each kind of input
  std::vector<engine::Ref<engine::Image>> skillsButtons;
  std::vector<engine::Ref<engine::Image>> skillsButtonsIcons;
  engine::Ref<engine::SceneObject> useButton;
  engine::Ref<engine::SceneObject> sensChangeTargetButton;

  // The page
  engine::Ref<engine::SceneObject> stickSetComplete;
  engine::Ref<engine::Slider> skillsButtonsSize;
  engine::Ref<engine::Slider> skillsButtonsAlpha;
  engine::Ref<engine::Label> skillsButtonsSizeText;
  engine::Ref<engine::Label> skillsButtonsAlphaText;
  float defaultSkillScale = 0;
  float defaultSkillAlpha = 0;
  bool skillButtonsLoaded = false;  // before that, the sliders store nothing

  void created() override;
  void StickSettings(bool active);  // opens or closes the page
  void StickSettingsReset();
  void ButtonsSkillsChange();
  void LoadStickSettings();
};
