/*
 * Answers questions about the players' cameras and keeps the player's zoom within bounds. The
 * lookups read cameraFollows, whose first entry serves as the main camera; an empty list gives a
 * count of 0, a null camera and a distance of 999. Scrolling changes zoomMod, which TargetZoom
 * adds to the size a caller asks for, together with the parts for the split screen and for a
 * distant target. The scroll methods do not touch a camera's size, so a scroll shows once a caller
 * applies the result of TargetZoom.
 */
#include "game/dungeon/camera.h"

#include <algorithm>

#include "engine/core/type.h"
#include "engine/core/unbuilt.h"
#include "engine/render/camera.h"
#include "engine/scene/scene_object.h"

RECORD(CameraCustomSettings, location, minPosition, maxPosition)
COMPONENT(CameraController, customTarget, controled, zoomMod, camOffset_Z, smooth, smartCamera,
          clampCamera, shake, dialogueOffset, inventoryOffset, useBossArenaOffset, shakePower,
          minPosition, maxPosition, targetPosition, clampFounded, CameraTemplate, overrideTarget,
          cameraDefaults, cursorTemplate, cursor, defaultCursorPosition, audioListener, invOffset,
          splitScreenZoom, targetZoomModifier, newTargetZoom, currentVelocity, assetsPPU,
          lastPosition, stickOffset, lastSplitScreenState, nextSplitScreenUpdate)

engine::Ref<CameraController> CameraController::Instance;

float CameraFollowClass::GetSprintOffset(bool run) { return UNBUILT(); }

void CameraController::created() { UNBUILT(); }

void CameraController::started() { UNBUILT(); }

void CameraController::frame() { UNBUILT(); }

void CameraController::physicsStep() { UNBUILT(); }

void CameraController::destroyed() { UNBUILT(); }

void CameraController::focusChanged(bool hasFocus) { UNBUILT(); }

int CameraController::CamerasCount() const { return static_cast<int>(cameraFollows.size()); }

// Callers must test the result: it is null while the list is empty, and also while the first entry
// has no camera.
engine::Ref<engine::CameraView> CameraController::cam() const {
  return cameraFollows.empty() ? engine::Ref<engine::CameraView>() : cameraFollows[0].camera;
}

// This hands out the list itself, so a caller's changes reach the controller. References to its
// entries can become invalid when the vector grows.
std::vector<CameraFollowClass>& CameraController::GetAllCameras() { return cameraFollows; }

void CameraController::InitializeInGame() { UNBUILT(); }

void CameraController::LevelWasLoaded(engine::Ref<engine::Scene> scene) { UNBUILT(); }

void CameraController::Stop() { UNBUILT(); }

void CameraController::SetSecondTarget(engine::Ref<engine::SceneObject> t) { overrideTarget = t; }

void CameraController::SetSecondTarget(engine::Ref<engine::SceneObject> t, float timer) {
  UNBUILT();
}

void CameraController::ShowPoint(engine::Vec2 point, float timeToMove, float timeToShow) {
  UNBUILT();
}

void CameraController::HardUpdatePosition(engine::Vec2 position) { UNBUILT(); }

void CameraController::HardUpdatePosition() { UNBUILT(); }

void CameraController::HardUpdatePositionAfterFocus() { UNBUILT(); }

engine::Vec2 CameraController::GetMidPosition() const { return UNBUILT(); }

void CameraController::UpdateSplitScreen(bool showTwoCameras) { UNBUILT(); }

void CameraController::ForcedShowTwoCamera() { UNBUILT(); }

bool CameraController::IsShowingTwoCameras() const { return lastSplitScreenState; }

// The parts simply add up: a value of 5 with zoomMod -1, splitScreenZoom 1 and targetZoomModifier
// 0.5 gives 5.5.
float CameraController::TargetZoom(float value) const {
  return zoomMod + value + splitScreenZoom + targetZoomModifier;
}

void CameraController::SetOrthographicSize(int index, float value) { UNBUILT(); }

void CameraController::LerpOrthographicSize(int playerID, float value, float time) { UNBUILT(); }

void CameraController::ScrollAdd(float value) {
  // An input of 0.02 is worth a whole unit of zoomMod, so 0.04 covers the full range from -1 to 1,
  // and the clamp drops any excess.
  zoomMod = std::clamp(zoomMod + 50 * value, -1.f, 1.f);
}

// Replaces the zoom without the factor of ScrollAdd: 0.5 is stored as 0.5, and 3 as 1.
void CameraController::ScrollSet(float value) { zoomMod = std::clamp(value, -1.f, 1.f); }

float CameraController::ScrollGet() const { return zoomMod; }

float CameraController::NearestCamDistanceSqr(engine::Vec2 position) const {
  // The start value is also a ceiling. A camera more than about 31.6 units away has a squared
  // distance above 999, so the result is then the same as without a camera.
  float nearest = 999;
  for (const CameraFollowClass& follow : cameraFollows)
    if (follow.camera && follow.camera->object().isActiveInHierarchy())
      nearest = std::min(
          nearest, (engine::Vec2(follow.camera->object().position()) - position).squaredLength());
  return nearest;
}

engine::Vec2 CameraController::GetScreenPoint(engine::Vec3 worldPosition) const {
  return UNBUILT();
}

engine::Vec2 CameraController::MouseOffset(int playerID, float maxOffset) const {
  return UNBUILT();
}

std::optional<engine::Vec3> CameraController::TryScreenMouseToWorld(int playerID) const {
  return UNBUILT();
}

engine::Vec3 CameraController::ScreenMouseToWorld() const { return UNBUILT(); }

engine::Ref<engine::CameraView> CameraController::GetCameraForMouse(int preferredPlayerID) const {
  return UNBUILT();
}

bool CameraController::IsScreenPointInsideCamera(engine::Vec2 screenPos,
                                                 engine::Ref<engine::CameraView> camera) {
  return UNBUILT();
}

void CameraController::UpdateLightingAmbient(engine::Colour colour) { UNBUILT(); }

void CameraController::UpdateGlobalLight(bool active) { UNBUILT(); }

void CameraController::SetHDR(bool hdr) { UNBUILT(); }

engine::Ref<engine::CameraEffects> CameraController::GetBlur(int playerID) const {
  return UNBUILT();
}

engine::Ref<engine::CameraEffects> CameraController::GetBrigtness(int playerID) const {
  return UNBUILT();
}

engine::Ref<engine::CameraEffects> CameraController::GetContrastStretch(int playerID) const {
  return UNBUILT();
}

void CameraController::FX_VignetteAndChromaticAberration(int playerID, float value) { UNBUILT(); }
