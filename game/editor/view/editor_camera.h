#pragma once

#include <vector>

#include "engine/core/component.h"

// The editor's view of the map: moved and zoomed by mouse, keys and two fingers.
class InEditor_CameraController : public engine::Component {
 public:
  using View = engine::Ref<InEditor_CameraController>;

  static View Instance;  // none: the editor is closed

  // Feel
  float drag_speed = 1;
  float zoom_speed = 3;
  float zoomMin = 1, zoomMax = 20;  // half the height of what is seen, cells
  float _zoomSmoothTime = 0.08f;    // seconds
  float _touchPanMultiplier = 0.9f;
  float _pinchSensitivity = 0.015f;  // for each pixel
  float _zoomSpeedFactorAtMin = 0.45f, _zoomSpeedFactorAtMax = 1.85f;
  float _maxScrollWheelPerFrame = 0.35f;
  int _ignoreWheelFramesAfterFocus = 2;
  float _arrowKeysPanWorldSpeed = 14, _arrowKeysObjectNudgeWorldSpeed = 14;  // cells per second

  // What keeps its size on the screen, such as handles
  std::vector<engine::Ref<engine::SceneObject>> _scaleWithZoom;
  float _scaleWithZoomFactor = 0.18f, _scaleWithZoomMin = 0.45f, _scaleWithZoomMax = 1.9f;
  float _scaleWithZoomLerpSpeed = 16;

  // The map stays in view
  bool _clampCameraToMapBounds = true;
  float _mapBoundsOutwardSlack = 1.25f;  // cells

  void created() override;
  void frame() override;
  void destroyed() override;
  void focusChanged(bool hasFocus) override;

  void SetViewInstant(engine::Vec2 worldPosition, float orthographicSize);
  void FocusEditorCameraOnMap(int sizeX, int sizeY);
  void SetEditorMapWorldBounds(float minX, float maxX, float minY, float maxY);
  void SetZoomMax(int newValue);
  void ClampTargetPosition();
  void UpdateLightingAmbient(engine::Colour color);
  engine::Vec2 ScreenToWorldOnCameraPlane(engine::Vec2 screenPosition) const;
  void Drag();  // by mouse and fingers alone

 private:
  void dragByMouse();
  void dragByFingers();
  void readArrowKeys();
  void zoom();
  void zoomBy(float amount);  // above 0: away
  void scaleFollowers();
  float GetSanitizedScrollWheel() const;
  float GetZoomSpeedMultiplier() const;
  void moveToTarget();

  engine::Ref<engine::CameraView> _cam;
  engine::Vec2 _targetPosition;
  float _targetOrthoSize = 0, _zoomVelocity = 0;
  int _ignoreWheelFramesRemaining = 0;
  bool _hasMapBounds = false;
  engine::Vec2 _mapMin, _mapMax;
  bool _isMouseDragging = false;
  engine::Vec2 _mouseDragAnchorWorld;  // what was grabbed
};
