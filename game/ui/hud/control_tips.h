#pragma once

#include "engine/core/component.h"

// What the HUD says about the controls whose use no button on it explains. It switches itself off
// once he has run, but not when he has asked for it in the settings.
class ControlTips : public engine::Component {
 public:
  static inline engine::Ref<ControlTips> Instance;

  std::vector<engine::Ref<engine::SceneObject>> tipsPC, tipsGamepad;

  void UpdateWithSettings();
  static void OnChosen();  // from now on only the player switches it

  void created() override;
  void started() override;
  void frame() override;

 private:
  bool isShown_ = false;
};
