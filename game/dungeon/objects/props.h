#pragma once

#include <vector>

#include "engine/core/component.h"
#include "game/dungeon/floor/tile_layers.h"
#include "game/foundation/constants.h"

// For things that cover cells outside their picture. The map editor outlines these cells.
class IInEditorSelectionGizmo {
 public:
  virtual ~IInEditorSelectionGizmo() = default;
  virtual void CollectSelectionGizmos(std::vector<engine::Rect>& shapes) const = 0;
};

// Lays tiles over water or obstacles that creatures can walk on.
class ObjectBridge : public engine::Component, public IInEditorSelectionGizmo {
 public:
  engine::Int2 leftBottom;  // first cell, relative to the bridge
  engine::Int2 rightTop;    // exclusive
  engine::Ref<engine::Tile> replaceTile;
  engine::Ref<engine::Tile> replaceTile_minimap;
  QD_Tile::QD_TileType targetLayer = QD_Tile::QD_TileType::movementObstacle;
  QD_Tile::TileEffect targetLayerEffect = QD_Tile::TileEffect::_none;  // not read

  void started() override;
  std::vector<engine::Int2> GetBridgeTiles(bool& isRotated) const;
  static bool IsRotated90DegreesZ(float angleZ);
  void CollectSelectionGizmos(std::vector<engine::Rect>& shapes) const override;
};

// Spins flying objects.
class AutoRotateObject : public engine::Component {
 public:
  float speed = 45;  // degrees per physics step

  void physicsStep() override;
};

// Spins standing objects, such as blades and runes.
class AutoRotator : public engine::Component {
 public:
  float speed = 1;  // degrees per physics step
  engine::Ref<engine::SceneObject> myTransform;

  void created() override { myTransform = &object(); }
  void physicsStep() override;
};

// Pulls the coins in its area towards itself.
class CoinsMagnet : public engine::Component {
 public:
  float smoothTime = 0.3f;  // not read
  engine::Vec3 velocity;    // not read

  void triggerStayed(engine::Collider& other) override;
};

// Slows down or speeds up the projectiles that enter it.
class ArrowChangeZone : public engine::Component {
 public:
  float changeSpeed = 1;  // factor

  void triggerEntered(engine::Collider& other) override;
};

// Lets a clip switch on an object.
class AnimatorEvent_EnableObject : public engine::Component {
 public:
  engine::Ref<engine::SceneObject> targetObject;  // empty: its own

  void ActivateEvent();
};

// Sets the level of a scene's own monsters and registers them with the run.
class AutoAddInGM : public engine::Component {
 public:
  bool autoSetLvls = true;  // not read
  float modifier = 1;       // factor of their levels

  void created() override;
};
