#pragma once

#include <optional>
#include <vector>

#include "engine/core/component.h"
#include "game/foundation/constants.h"
#include "game/input/forward.h"

// A player's camera and the hero that it follows.
struct CameraFollowClass {
  engine::Ref<engine::CameraView> camera;
  engine::Ref<engine::SceneObject> targetTransform;
  engine::Ref<PlayerController> targetPlayerController;
  float _sprintOffset = 0;  // 0 to 1

  float GetSprintOffset(bool run);  // once per physics step; 1 after a second of running
  bool IsSprintOffsetActive() const { return _sprintOffset > 0; }
};

// Keeps the cameras of a boss arena inside a box.
struct CameraCustomSettings {
  Locations location = Locations::catacombs;
  engine::Vec2 minPosition;
  engine::Vec2 maxPosition;
};

// The cameras of all local players. They follow their heroes, look ahead, zoom and shake. Heroes
// who are close to each other share one view.
class CameraController : public engine::Component {
 public:
  static constexpr int createdOrder = 2;
  static engine::Ref<CameraController> Instance;
  static constexpr float MAX_ONESCREEN_DISTANCE = 64;  // squared; beyond it, the screen is split
  static constexpr float vignetteScale = 1.8f;         // the usual 0.4 darkens the corners by 72 %

  // Cameras
  std::vector<CameraFollowClass> cameraFollows;  // one for each local player; never empty
  engine::Ref<engine::SceneObject> CameraTemplate;
  engine::Ref<engine::Listener> audioListener;  // not read
  bool inited = false;
  bool isFocused = true;  // whether the application has the focus

  // Following
  bool controled = true;  // false while something else moves the cameras
  float camOffset_Z = -10;
  float smooth = 0.25f;
  bool smartCamera = true;  // looks towards the mouse or the target
  bool dialogueOffset = false;
  bool inventoryOffset = false;
  float invOffset = 3;
  engine::Ref<engine::SceneObject> customTarget;    // if set, all cameras look at it
  engine::Ref<engine::SceneObject> overrideTarget;  // a boss to keep in view as well
  bool useBossArenaOffset = true;
  bool clampCamera = false;   // not read
  bool clampFounded = false;  // not read
  engine::Vec2 minPosition;
  engine::Vec2 maxPosition;
  std::vector<CameraCustomSettings> cameraDefaults;
  engine::Vec2 targetPosition;
  engine::Vec2 lastPosition;  // not read
  engine::Vec2 stickOffset;
  int assetsPPU = 24;  // pixels per unit
  engine::RoutineHandle tempRoutinePoint;

  // Split screen
  bool lastSplitScreenState = true;  // the view is split
  float nextSplitScreenUpdate = 0;   // earliest game time for merging the views
  float splitScreenZoom = 0;
  engine::RoutineHandle splitting;

  // Zoom
  float zoomMod = 0;             // -1 to 1, set by the player
  float targetZoomModifier = 0;  // 0 to 2, grows with the distance of an enemy
  float newTargetZoom = 0;
  float currentVelocity = 0;

  // Mark on the enemy
  engine::Ref<engine::SceneObject> cursorTemplate;
  engine::Ref<engine::SceneObject> cursor;
  engine::Vec3 defaultCursorPosition{-999, -999, 1};  // out of sight

  // Shake
  bool shake = false;  // the player's setting
  engine::Curve shakePower;
  engine::RoutineHandle tempRoutineShake;

  void created() override;
  void started() override;
  void frame() override;
  void physicsStep() override;
  void destroyed() override;
  void focusChanged(bool hasFocus) override;

  // Cameras
  int CamerasCount() const;
  engine::Ref<engine::CameraView> cam() const;  // the first player's
  std::vector<CameraFollowClass>& GetAllCameras();
  void InitializeInGame();  // assigns the cameras to the heroes of the floor
  void LevelWasLoaded(engine::Ref<engine::Scene> scene);

  // Following
  void Stop();  // ends other camera movements
  void SetSecondTarget(engine::Ref<engine::SceneObject> t);
  void SetSecondTarget(engine::Ref<engine::SceneObject> t, float timer);
  void ShowPoint(engine::Vec2 point, float timeToMove, float timeToShow);
  void HardUpdatePosition(engine::Vec2 position);
  void HardUpdatePosition();
  void HardUpdatePositionAfterFocus();
  engine::Vec2 GetMidPosition() const;

  // Split screen
  void UpdateSplitScreen(bool showTwoCameras);
  void ForcedShowTwoCamera();
  bool IsShowingTwoCameras() const;

  // Zoom
  float TargetZoom(float value) const;
  void SetOrthographicSize(int index, float value);
  void LerpOrthographicSize(int playerID, float value, float time);
  void ScrollAdd(float value);
  void ScrollSet(float value);
  float ScrollGet() const;

  // World and screen
  float NearestCamDistanceSqr(engine::Vec2 position) const;  // 999: no camera
  // Returns the squared distance to the nearest player's view, or in menus to the only view.
  static float distanceToView(engine::Vec2 at);
  engine::Vec2 GetScreenPoint(engine::Vec3 worldPosition) const;
  engine::Vec2 MouseOffset(int playerID, float maxOffset) const;  // the mouse, kept near the hero
  std::optional<engine::Vec3> TryScreenMouseToWorld(int playerID = 0) const;
  engine::Vec3 ScreenMouseToWorld() const;
  engine::Ref<engine::CameraView> GetCameraForMouse(int preferredPlayerID) const;
  static bool IsScreenPointInsideCamera(engine::Vec2 screenPos,
                                        engine::Ref<engine::CameraView> camera);

  // Light and picture
  void UpdateLightingAmbient(engine::Colour colour);
  void ApplySettings();  // brightness, shadows and the like
  void UpdateGlobalLight(bool active);
  void SetHDR(bool hdr);
  engine::Ref<engine::CameraEffects> GetBlur(int playerID) const;
  engine::Ref<engine::CameraEffects> GetBrigtness(int playerID) const;
  engine::Ref<engine::CameraEffects> GetContrastStretch(int playerID) const;
  void FX_VignetteAndChromaticAberration(int playerID, float value);

  // Shake. Only one view shakes at a time: until it ends, further calls are ignored.
  void Shake(int playerID, float time, float str, bool ignoreControlled = false);
  // Shakes the view that all players share, or the first player's half of a split screen.
  void ShakeAll(float time, float str, bool ignoreController = false);
  // Shakes the first view whose centre is near the source.
  void ShakeAll(float time, float str, engine::Ref<engine::SceneObject> source,
                float maxDistanceSqr, bool ignoreController = false);
};
