#pragma once

#include <vector>

#include "engine/core/component.h"

// Interface for components that CustomUpdateManager updates.
class ICustomUpdate {
 public:
  virtual ~ICustomUpdate() = default;

  virtual void Register() = 0;  // must register it with the manager
  virtual void UpdateFunction() {}
  virtual void FixedUpdateFunction() {}
  virtual void LateUpdateFunction() {}
};

struct CustomUpdateEntry {
  engine::Ref<engine::Component> behaviour;
  ICustomUpdate* updater = nullptr;  // the same component; only valid while `behaviour` exists
  float camMaxDistance = -1;         // squared; below 0: unlimited
};

// Updates many small components, but only those near a camera.
class CustomUpdateManager : public engine::Component {
 public:
  NESTED_ENUM(UpdateTypes, _none = 0, Normal = 1, Fixed = 2, Late = 3)

  static constexpr int createdOrder = 1;

  static engine::Ref<CustomUpdateManager> Instance;

  std::vector<engine::Ref<engine::SceneObject>> camerasList;
  std::vector<CustomUpdateEntry> entries_normal;
  std::vector<CustomUpdateEntry> entries_fixed;
  std::vector<CustomUpdateEntry> entries_late;

  // Each kind lists a component only once. camMaxDistance is in cells; below 0: unlimited.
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
