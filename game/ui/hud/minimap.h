#pragma once

#include <vector>

#include "engine/core/component.h"

// Puts a marker for its object on the minimap.
class MinimapTarget : public engine::Component {
 public:
  NESTED_ENUM(MinimapTypes, floor = 0, environment = 1, enemy = 2, character = 3, friendly = 4)

  engine::Ref<engine::SceneObject> MinimapIcon;  // template
  engine::Colour customColor{1, 1, 1, 1};        // white: the colour of the type
  MinimapTypes minimapType = MinimapTypes::floor;
  float rotateOffset = 0;

  // Caches
  engine::Ref<engine::Sprite> _minimapIcon;

  void started() override;
  void UpdateIcon();
  void Replace(MinimapTypes newType);
  void CreateIcon();
};

// The fog that hides what no hero has seen.
class MinimapFowController : public engine::Component {
 public:
  static engine::Ref<MinimapFowController> Instance;

  engine::Ref<engine::SceneObject> _fowMaskTemplate;
  engine::Ref<engine::SceneObject> _minimapFowLayer;
  engine::Ref<engine::SceneObject> _autoClear;  // carries the camera that draws the fog

  // Caches
  std::vector<engine::Ref<engine::SceneObject>> fowMasks;  // one for each hero

  void created() override;
  void started() override;
  void UpdateTargets();
  void ShowFow(bool show);
  void SaveMinimap();
  void LoadMinimap();
  static void ClearSavedMinimap();
};

class FogOfWarMode : public engine::Component {
 public:
  bool isDynamic = false;
  engine::Ref<engine::CameraView> _camera;
};

// Keeps its object above a hero.
class FollowForCharacter : public engine::Component {
 public:
  engine::Ref<engine::SceneObject> target;

  void SetTarget(engine::Ref<engine::SceneObject> hero, int playerID);
};

// The camera that draws the minimap.
class MinimapController : public engine::Component {
 public:
  static engine::Ref<MinimapController> Instance;

  engine::Ref<FollowForCharacter> _ffc;
};

// Grows and shrinks the minimap within its limits.
class ResizeUI : public engine::Component {
 public:
  void Resize(float value);  // by how many units it shrinks
};
