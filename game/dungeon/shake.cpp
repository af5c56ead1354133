#include "game/dungeon/shake.h"

#include "engine/core/type.h"
#include "engine/core/unbuilt.h"
#include "game/dungeon/camera.h"

COMPONENT(ScreenShake, ScreenUI, defPos, img_pushEffect, punchSFX)
COMPONENT(ZoomScale, scaleMin, scaleMax, returnIfActive, parentScrollRect, maxPointerPosition)

void ScreenShake::StartShake() { UNBUILT(); }

void ScreenShake::StartShake_2() { UNBUILT(); }

void ScreenShake::StartShakeFunction(float shakeTime, float shakePower, float timestep) {
  UNBUILT();
}

void ScreenShake::StartPunchFunction(float effectTime, float effectMax) { UNBUILT(); }

void ZoomScale::frame() { UNBUILT(); }

void CameraController::Shake(int playerID, float time, float str, bool ignoreControlled) {
  UNBUILT();
}

void CameraController::ShakeAll(float time, float str, bool ignoreController) { UNBUILT(); }

void CameraController::ShakeAll(float time, float str, engine::Ref<engine::SceneObject> source,
                                float maxDistanceSqr, bool ignoreController) {
  UNBUILT();
}
