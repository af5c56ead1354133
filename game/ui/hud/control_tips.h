#pragma once

#include "engine/core/component.h"

// Tips in the HUD for controls that have no button there. They disappear for good once the hero has
// run, unless the player has switched them on in the settings.
class ControlTips : public engine::Component {
 public:
  static inline engine::Ref<ControlTips> Instance;

  std::vector<engine::Ref<engine::SceneObject>> tipsPC, tipsGamepad;

  void UpdateWithSettings();
  static void OnChosen();  // from now on, only the settings switch the tips

  void created() override;
  void started() override;
  void frame() override;

 private:
  bool isShown_ = false;
};
