#pragma once

#include "engine/core/component.h"

// The first scene. It leads to the main menu; on a television, only once a controller is in use.
class OnGameLaunch : public engine::Component {
 public:
  engine::Ref<engine::SceneObject> go_tvWarning_root;
  engine::Ref<engine::Label> tmp_tvWarning;
  engine::Ref<engine::SceneObject> cameraTemplate;
  engine::Ref<engine::SceneObject> go_loadingIndicator;
  bool isTV = false;

  void created() override;
  void started() override;
  bool IsRequiredControllerOrKeyboard();
  engine::Routine WaitController();
};
