#pragma once

#include "engine/core/component.h"

// What the HUD says about the controls whose use no button on it explains.
class ControlTips : public engine::Component {
 public:
  static inline engine::Ref<ControlTips> Instance;

  std::vector<engine::Ref<engine::SceneObject>> tipsPC, tipsGamepad;

  void UpdateWithSettings();

  void created() override;
  void started() override;
};
