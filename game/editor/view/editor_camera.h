#pragma once

#include <vector>

#include "engine/core/component.h"

// The editor's camera, controlled by mouse, keyboard and two fingers.
class InEditor_CameraController : public engine::Component {
 public:
  using View = engine::Ref<InEditor_CameraController>;

  static View Instance;  // empty: the editor is closed

  // Controls
  float drag_speed = 1;
  float zoom_speed = 3;
  float zoomMin = 1, zoomMax = 20;  // half the view's height, in cells
  float _zoomSmoothTime = 0.08f;    // seconds
  float _touchPanMultiplier = 0.9f;
  float _pinchSensitivity = 0.015f;  // per pixel
  float _zoomSpeedFactorAtMin = 0.45f, _zoomSpeedFactorAtMax = 1.85f;
  float _maxScrollWheelPerFrame = 0.35f;
  int _ignoreWheelFramesAfterFocus = 2;
  float _arrowKeysPanWorldSpeed = 14, _arrowKeysObjectNudgeWorldSpeed = 14;  // cells per second

  // Things that keep their size on the screen, such as handles
  std::vector<engine::Ref<engine::SceneObject>> _scaleWithZoom;
  float _scaleWithZoomFactor = 0.18f, _scaleWithZoomMin = 0.45f, _scaleWithZoomMax = 1.9f;
  float _scaleWithZoomLerpSpeed = 16;

  // Limits that keep the map in view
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
  void Drag();  // only with mouse or fingers

 private:
  void dragByMouse();
  void dragByFingers();
  void readArrowKeys();
  void zoom();
  void zoomBy(float amount);  // positive: zooms out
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
  engine::Vec2 _mouseDragAnchorWorld;  // the point being dragged
};
