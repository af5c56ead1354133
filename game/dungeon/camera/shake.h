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

// Lets the mouse wheel and the stick zoom a panel.
class ZoomScale : public engine::Component {
 public:
  float scaleMin = 0.8f;
  float scaleMax = 1.2f;
  std::vector<engine::Ref<engine::SceneObject>> returnIfActive;  // one of them: it rests
  engine::Ref<engine::ScrollView> parentScrollRect;              // not read
  engine::Vec2 maxPointerPosition{1, 1};  // where it reacts, in parts of the screen

  void frame() override;
};
