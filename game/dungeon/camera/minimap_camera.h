#pragma once

#include "engine/core/component.h"
#include "engine/core/event.h"
#include "engine/ui/pointer.h"

// Keeps its object above a hero.
class FollowForCharacter : public engine::Component {
 public:
  int playerID = 0;
  bool useBorder = false;
  engine::Vec3 offset;
  engine::Vec2 minBorder, maxBorder;
  engine::Ref<engine::SceneObject> target;  // empty: the player's hero
  engine::Vec2 targetPos;
  bool stop = false;

  void frame() override;
  void SetTarget(engine::Ref<engine::SceneObject> characterTarget, int newPlayerID);
  engine::Ref<engine::SceneObject> GetTarget() const { return target; }
};

// The camera that draws the minimap. Its zoom ("fov") is half the visible height, in cells.
class MinimapController : public engine::Component {
 public:
  static engine::Ref<MinimapController> Instance;

  engine::Ref<FollowForCharacter> _ffc;
  float minFov = 8, maxFov = 17;
  float currentFov = 11;
  bool fullscreen = false;
  engine::Ref<engine::CameraView> cam;
  bool updated = false;  // the borders match the floor
  bool defaultFovLoaded = false;

  void started() override;
  void LoadDefaultFov();
  void UpdateMapBorder(bool useClamp);
  void ButtonZoomIn();
  void ButtonZoomOut();
  void SetFov(int i);
  void SetFov();  // shows the whole floor
  float GetFOV() const { return currentFov; }
  void EnableFollow(bool b);
  static engine::Int2 FloorSize();  // 0: no floor yet

  // Returns the map. The camera only draws when this is called, and less often while it is still.
  engine::Ref<engine::Picture> Picture(engine::Int2 pixels);

 private:
  engine::Routine WaitForFloor();

  engine::Vec3 drawnView_;  // position and zoom of the last picture
  double drawnAt_ = -1;
};

// Shows the minimap in its object's image, pixel for pixel.
class MinimapImage : public engine::Component {
 public:
  bool fullscreen = false;  // whether this is the full-screen map

  void lateFrame() override;
};

// Pans and zooms the full-screen map.
class MinimapMove : public engine::Component, public engine::PointerListener {
 public:
  engine::Vec2 minPosition, maxPosition;
  engine::Ref<engine::SceneObject> targetTransform;
  float translateSpeed = 1;  // 1: the map stays under the finger

  void enabled() override;
  void disabled() override;
  void frame() override;
  bool dragBegan(const engine::PointerEvent&) override { return true; }
  void dragged(const engine::PointerEvent& event) override;
  void Move(engine::Vec2 direction);
};

// A handle that grows and shrinks the minimap within its limits.
class ResizeUI : public engine::Component, public engine::PointerListener {
 public:
  engine::Ref<engine::RectTransform> targetUI;
  float minSizeMod = 0.5f, maxSizeMod = 2;
  engine::Event<> OnResizeDrag;
  engine::Vec2 defaultScale;  // the panel's initial size
  engine::Vec2 resultScale;   // 0 until resized

  void created() override;
  bool dragBegan(const engine::PointerEvent&) override { return true; }
  void dragged(const engine::PointerEvent& event) override;
  void dragEnded(const engine::PointerEvent&) override { SaveScale(); }
  void Resize(float value);  // makes the panel smaller by this length
  void SaveScale();
};

// Keeps its object at the position of another one. By default, it is removed together with that.
class FollowForObject : public engine::Component {
 public:
  engine::Ref<engine::SceneObject> target;
  engine::Vec3 offset;
  bool localSpaceOffset = false;  // the offset turns with the target
  bool destroyWithoutTarget = true;
  bool destroyRoot = true;

  void frame() override;
};

// Pulls its parent towards a hero who comes close.
class MoveToPlayer : public engine::Component {
 public:
  float distance = 0;  // squared
  engine::Ref<engine::SceneObject> target;

  void physicsStep() override;
};

// Passes a player's position to the material of the fog.
class FogOfWarPlayer : public engine::Component {
 public:
  engine::Ref<engine::Renderer> FogOfWarRenderer;
  int number = 0;
  engine::Vec3 pos;

  void lateFrame() override;
};

// Tells whether any camera draws its object.
class ObjectIsVisible : public engine::Component {
 public:
  bool visible = false;

  void frame() override;
};
