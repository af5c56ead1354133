#pragma once

#include <vector>

#include "engine/core/component.h"

// The door of a puzzle: it opens after enough successes, and locks for ever after too many
// mistakes.
class DoorPuzzle : public engine::Component {
 public:
  engine::Ref<engine::SceneObject> go_closedCollider;
  engine::Ref<engine::SceneObject> go_activateOnOpen;  // may be none
  engine::Ref<engine::SceneObject> go_lockForever;     // may be none
  engine::Colour color_success;
  engine::Colour color_fail;
  engine::Colour color_doorOnFail;
  std::vector<engine::Ref<engine::Sprite>> sr_door;
  std::vector<engine::Ref<engine::Sprite>> sr_successIndicators;  // the last success needs none
  std::vector<engine::Ref<engine::Sprite>> sr_failIndicators;
  engine::Ref<engine::Sound> sfx_onFail_stage;
  engine::Ref<engine::Sound> sfx_onFail_full;
  engine::Ref<engine::Sound> sfx_onOpened_stage;
  engine::Ref<engine::Sound> sfx_onOpened_full;
  int successCounter = 0;
  int failCounter = 0;
  int maxSuccess = 5;
  int maxFails = 3;

  void created() override;
  bool IsLockedForever() const { return failCounter >= maxFails; }
  void AddIndicator(bool success);
  void Open();
  void LockForever();
};
