#pragma once

#include <vector>

#include "engine/core/component.h"

// The door of a puzzle. It opens after enough successes, and locks forever after too many mistakes.
class DoorPuzzle : public engine::Component {
 public:
  engine::Ref<engine::SceneObject> go_closedCollider;
  engine::Ref<engine::SceneObject> go_activateOnOpen;  // may be empty
  engine::Ref<engine::SceneObject> go_lockForever;     // may be empty
  engine::Colour color_success;
  engine::Colour color_fail;
  engine::Colour color_doorOnFail;
  std::vector<engine::Ref<engine::Sprite>> sr_door;
  std::vector<engine::Ref<engine::Sprite>> sr_successIndicators;  // none for the last success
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

// A gate that opens when a hero comes close.
class CastleRain_OpenGateOnEnter : public engine::Component {
 public:
  engine::Ref<engine::Animator> gates_anim;

  void triggerEntered(engine::Collider& other) override;
};
