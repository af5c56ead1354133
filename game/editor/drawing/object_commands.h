#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/core/component.h"
#include "game/editor/drawing/command.h"

// Prepares a new object on the map: it can be selected, and a double click shows its properties.
enum class PlacedIds { KeepKnown, MakeNew };
void setUpPlaced(const engine::Ref<engine::SceneObject>& object, PlacedIds ids);
// Shows or hides a placed object, for undo and redo.
void switchPlaced(const engine::Ref<engine::SceneObject>& object, bool on);

// Deletes objects. They stay in the scene, inactive, as long as the map is open.
class Command_DeleteObjects : public ICommand {
 public:
  using Objects = std::vector<engine::Ref<engine::SceneObject>>;

  explicit Command_DeleteObjects(Objects objects) : objects(std::move(objects)) {}

  int objCount() const { return int(objects.size()); }
  // For the clipboard. Expires when the history removes the step.
  std::weak_ptr<const Command_DeleteObjects> handle() const {
    return std::shared_ptr<const Command_DeleteObjects>(lifetime_, this);
  }
  void Execute() override { switchAll(false); }
  void Redo() override { switchAll(false); }
  void Undo() override { switchAll(true); }
  std::string label() const override;

 private:
  void switchAll(bool on);
  Objects objects;
  const std::shared_ptr<const bool> lifetime_ = std::make_shared<bool>(true);
};

// Places the object that is on the brush.
class Command_PlaceObject : public ICommand {
 public:
  using Object = engine::Ref<engine::SceneObject>;

  Command_PlaceObject(Object object, engine::Vec2 position, float rotation_z, Object root,
                      std::vector<engine::Colour> defColors);

  const Object& Obj() const { return _tempGo; }
  void Execute() override;
  void Redo() override;
  void Undo() override;
  void OnRemove() override;
  std::string label() const override;

 private:
  Object _tempGo, _instanceRoot;
  engine::Vec2 _position;
  float _rotation;  // degrees
  std::vector<engine::Colour> _defColors;
};

// Moves, rotates and scales objects. Stays open while a handle is dragged.
class Command_UpdateTransform : public ICommand {
 public:
  NESTED_ENUM(OperationTypes, Move = 0, Rotate = 1, Scale = 2)
  using Objects = std::vector<engine::Ref<engine::SceneObject>>;

  bool isTurning = false;  // with the wheel; more turns are added until the key is released

  explicit Command_UpdateTransform(Objects objects);

  // Stores the new positions, rotations and sizes.
  void SetTransformsData(OperationTypes operation);
  void Execute() override;
  void Redo() override;
  void Undo() override;
  void OnRemove() override;
  std::string label() const override;

 private:
  struct Transform {
    engine::Vec2 position;
    float rotation;
    engine::Vec2 scale;
  };
  using Transforms = std::vector<Transform>;

  Transforms current() const;
  void apply(const Transforms& transforms, const char* task);

  Objects objectsArray;
  Transforms before, after;
  OperationTypes type = OperationTypes::Move;
};
