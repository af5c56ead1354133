#pragma once

#include <vector>

#include "engine/core/component.h"

// What CustomUpdateManager drives.
class ICustomUpdate {
 public:
  virtual ~ICustomUpdate() = default;

  virtual void Register() = 0;  // registers itself with its kind and distance
  virtual void UpdateFunction() {}
  virtual void FixedUpdateFunction() {}
  virtual void LateUpdateFunction() {}
};

struct CustomUpdateEntry {
  engine::Ref<engine::Component> behaviour;
  ICustomUpdate* updater = nullptr;  // the same component; lives as long as behaviour does
  float camMaxDistance = -1;         // squared; below 0: from anywhere
};

// Calls many small components from one place, and only those near a camera.
class CustomUpdateManager : public engine::Component {
 public:
  NESTED_ENUM(UpdateTypes, _none = 0, Normal = 1, Fixed = 2, Late = 3)

  static constexpr int createdOrder = 1;

  static engine::Ref<CustomUpdateManager> Instance;

  std::vector<engine::Ref<engine::SceneObject>> camerasList;
  std::vector<CustomUpdateEntry> entries_normal;
  std::vector<CustomUpdateEntry> entries_fixed;
  std::vector<CustomUpdateEntry> entries_late;

  // A component counts once for each kind. camMaxDistance in units; below 0: from anywhere.
  void Register(engine::Ref<engine::Component> behaviour, ICustomUpdate& updater,
                UpdateTypes updateType, float camMaxDistance);
  void RemoveRegistred(engine::Ref<engine::Component> behaviour, UpdateTypes updateType);
  bool CheckWasRegistered(engine::Ref<engine::Component> behaviour, UpdateTypes updateType) const;
  void RegisterCamera(engine::Ref<engine::SceneObject> camera);

  void created() override;
  void frame() override;
  void physicsStep() override;
  void lateFrame() override;
};
