#include "game/editor/view/editor_camera.h"

#include <algorithm>
#include <cmath>

#include "engine/core/maths.h"
#include "engine/core/time.h"
#include "engine/core/types/type.h"
#include "engine/input/devices.h"
#include "engine/render/camera.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/pointer.h"
#include "game/editor/actions/pick.h"
#include "game/editor/core/editor_manager.h"
#include "game/editor/core/editor_system.h"

COMPONENT(InEditor_CameraController, drag_speed, zoom_speed, zoomMin, zoomMax, _zoomSmoothTime,
          _touchPanMultiplier, _pinchSensitivity, _zoomSpeedFactorAtMin, _zoomSpeedFactorAtMax,
          _maxScrollWheelPerFrame, _ignoreWheelFramesAfterFocus, _arrowKeysPanWorldSpeed,
          _arrowKeysObjectNudgeWorldSpeed, _scaleWithZoom, _scaleWithZoomFactor, _scaleWithZoomMin,
          _scaleWithZoomMax, _scaleWithZoomLerpSpeed, _clampCameraToMapBounds,
          _mapBoundsOutwardSlack)

namespace input = engine::input;
using engine::Vec2;

InEditor_CameraController::View InEditor_CameraController::Instance;

void InEditor_CameraController::created() {
  Instance = this;
  _cam = get<engine::CameraView>();
  _targetPosition = object().position();
  _targetOrthoSize = _cam->size;
  moveToTarget();
}

void InEditor_CameraController::destroyed() {
  if (Instance == this) Instance = {};
}

void InEditor_CameraController::frame() {
  const auto system = InEditor_System::Instance;
  if (engine::pointer::isOverInterface() || (system && system->IsAnyWindowActive())) {
    if (InEditor_Manager::Instance)
      InEditor_Manager::Instance->FinishKeyboardArrowObjectNudgeIfActive();
    return;
  }
  Drag();
  zoom();
  readArrowKeys();
  _cam->size = engine::smoothDamp(_cam->size, _targetOrthoSize, _zoomVelocity, _zoomSmoothTime,
                                  engine::time::unscaledDelta());
  ClampTargetPosition();
  moveToTarget();
}

void InEditor_CameraController::focusChanged(bool hasFocus) {
  if (hasFocus) _ignoreWheelFramesRemaining = _ignoreWheelFramesAfterFocus;
}

void InEditor_CameraController::moveToTarget() {
  object().position({_targetPosition.x, _targetPosition.y, -10});
}

// --- Moving ---

Vec2 InEditor_CameraController::ScreenToWorldOnCameraPlane(Vec2 screenPosition) const {
  return _cam->toWorld(screenPosition);
}

void InEditor_CameraController::Drag() {
  dragByMouse();
  dragByFingers();
}

// Keeps the dragged point under the pointer.
void InEditor_CameraController::dragByMouse() {
  constexpr int middle = 2;
  if (input::mousePressed(middle)) {
    _mouseDragAnchorWorld = ScreenToWorldOnCameraPlane(input::mouse());
    _isMouseDragging = true;
  }
  if (input::mouseReleased(middle)) _isMouseDragging = false;
  if (!_isMouseDragging || !input::mouseHeld(middle)) return;
  _targetPosition +=
      (_mouseDragAnchorWorld - ScreenToWorldOnCameraPlane(input::mouse())) * drag_speed;
  ClampTargetPosition();
}

void InEditor_CameraController::dragByFingers() {
  const auto& touches = input::touches();
  if (touches.size() != 2) return;
  const Vec2 middle = (touches[0].position + touches[1].position) * 0.5f;
  const Vec2 before = middle - (touches[0].moved + touches[1].moved) * 0.5f;
  _targetPosition +=
      (_cam->toWorld(before) - _cam->toWorld(middle)) * drag_speed * _touchPanMultiplier;
  ClampTargetPosition();
}

void InEditor_CameraController::readArrowKeys() {
  const auto manager = InEditor_Manager::Instance;
  if (!manager) return;
  const auto axis = [](const char* up, const char* down) {
    return float(input::keyHeld(up)) - float(input::keyHeld(down));
  };
  const bool isHeld = input::keyHeld("Up") || input::keyHeld("Down") || input::keyHeld("Left") ||
                      input::keyHeld("Right");
  if (manager->AnyAxis() || !isHeld) return manager->FinishKeyboardArrowObjectNudgeIfActive();
  Vec2 way{axis("Right", "Left"), axis("Up", "Down")};
  if (const float length = way.length(); length > 1) way = way / length;
  const float seconds = engine::time::unscaledDelta();
  if (!manager->SelectedObjects.empty() && !InEditor_ScenarioObjectPickSession::IsActive())
    return manager->ApplyKeyboardArrowNudgeToSelectedObjects(way * seconds *
                                                             _arrowKeysObjectNudgeWorldSpeed);
  _targetPosition += way * seconds * _arrowKeysPanWorldSpeed;
  ClampTargetPosition();
}

// --- Zooming ---

void InEditor_CameraController::zoom() {
  const auto& touches = input::touches();
  if (touches.size() == 2) {
    const Vec2 apart = touches[0].position - touches[1].position;
    const float before = (apart - touches[0].moved + touches[1].moved).length();
    zoomBy((before - apart.length()) * _pinchSensitivity);
  }
  if (_ignoreWheelFramesRemaining > 0) --_ignoreWheelFramesRemaining;
  const bool isForOthers =
      input::keyHeld("Left Shift") || input::keyHeld("Left Ctrl") || input::keyHeld("Left GUI");
  if (_ignoreWheelFramesRemaining == 0 && !isForOthers) zoomBy(-GetSanitizedScrollWheel());
  ClampTargetPosition();
  scaleFollowers();
}

void InEditor_CameraController::zoomBy(float amount) {
  _targetOrthoSize = std::clamp(_targetOrthoSize + GetZoomSpeedMultiplier() * amount * zoom_speed,
                                zoomMin, zoomMax);
}

void InEditor_CameraController::scaleFollowers() {
  const float scale =
      std::clamp(_targetOrthoSize * _scaleWithZoomFactor, _scaleWithZoomMin, _scaleWithZoomMax);
  const float share = std::clamp(engine::time::unscaledDelta() * _scaleWithZoomLerpSpeed, 0.f, 1.f);
  for (const auto& follower : _scaleWithZoom) {
    if (!follower) continue;
    const Vec2 now = follower->localScale();
    follower->localScale(now + (Vec2{scale, scale} - now) * share);
  }
}

float InEditor_CameraController::GetSanitizedScrollWheel() const {
  return std::clamp(input::wheel(), -_maxScrollWheelPerFrame, _maxScrollWheelPerFrame);
}

// Zooming is faster from further away.
float InEditor_CameraController::GetZoomSpeedMultiplier() const {
  const float share =
      zoomMin == zoomMax
          ? 0
          : (std::clamp(_targetOrthoSize, zoomMin, zoomMax) - zoomMin) / (zoomMax - zoomMin);
  return _zoomSpeedFactorAtMin + share * (_zoomSpeedFactorAtMax - _zoomSpeedFactorAtMin);
}

void InEditor_CameraController::SetZoomMax(int newValue) {
  zoomMax = float(newValue);
  _targetOrthoSize = std::clamp(_targetOrthoSize, zoomMin, zoomMax);
}

// --- View and limits ---

void InEditor_CameraController::SetViewInstant(Vec2 worldPosition, float orthographicSize) {
  _cam->size = _targetOrthoSize = std::clamp(orthographicSize, zoomMin, zoomMax);
  _targetPosition = worldPosition;
  _zoomVelocity = 0;
  ClampTargetPosition();
  moveToTarget();
}

void InEditor_CameraController::FocusEditorCameraOnMap(int sizeX, int sizeY) {
  if (sizeX <= 0 || sizeY <= 0) return;
  SetZoomMax(std::max(sizeX, sizeY));
  SetEditorMapWorldBounds(0, float(sizeX), 0, float(sizeY));
  SetViewInstant({float(sizeX - 1) / 2, float(sizeY - 1) / 2}, _cam->size);
}

void InEditor_CameraController::SetEditorMapWorldBounds(float minX, float maxX, float minY,
                                                        float maxY) {
  std::tie(_mapMin.x, _mapMax.x) = std::minmax({minX, maxX});
  std::tie(_mapMin.y, _mapMax.y) = std::minmax({minY, maxY});
  _hasMapBounds = _clampCameraToMapBounds && _mapMin.x < _mapMax.x && _mapMin.y < _mapMax.y;
  ClampTargetPosition();
}

void InEditor_CameraController::ClampTargetPosition() {
  if (!_hasMapBounds) return;
  const float height = std::clamp(_targetOrthoSize, zoomMin, zoomMax);
  const auto clamped = [&](float at, float min, float max, float half) {
    const float low = min + half - _mapBoundsOutwardSlack,
                high = max - half + _mapBoundsOutwardSlack;
    return low > high ? (min + max) / 2 : std::clamp(at, low, high);
  };
  _targetPosition = {clamped(_targetPosition.x, _mapMin.x, _mapMax.x, height * _cam->aspect()),
                     clamped(_targetPosition.y, _mapMin.y, _mapMax.y, height)};
}

void InEditor_CameraController::UpdateLightingAmbient(engine::Colour color) {
  _cam->ambient = color;
}
