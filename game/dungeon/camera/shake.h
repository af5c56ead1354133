#pragma once

#include <vector>

#include "engine/core/component.h"

// Shakes a screen of the menu and flashes it white.
class ScreenShake : public engine::Component {
 public:
  engine::Ref<engine::SceneObject> ScreenUI;
  engine::Vec2 defPos;                        // of ScreenUI at rest
  engine::Ref<engine::Image> img_pushEffect;  // the flash
  std::vector<engine::Ref<engine::Sound>> punchSFX;
  engine::RoutineHandle temp_ShakeRoutine;
  engine::RoutineHandle temp_PunchEffectRoutine;

  void StartShake();
  void StartShake_2();  // harder
  void StartShakeFunction(float shakeTime, float shakePower, float timestep);
  void StartPunchFunction(float effectTime, float effectMax);
};

// Zooms a panel with the mouse wheel, the stick or two fingers.
class ZoomScale : public engine::Component {
 public:
  float scaleMin = 0.8f;
  float scaleMax = 1.2f;
  // No zoom while one of these is active.
  std::vector<engine::Ref<engine::SceneObject>> returnIfActive;
  engine::Ref<engine::ScrollView> parentScrollRect;  // not read
  engine::Vec2 maxPointerPosition{1, 1};             // where it reacts, as a share of the screen

  void frame() override;
};
