#pragma once

#include <vector>

#include "game/net/protocol/listeners.h"
#include "game/net/protocol/states.h"

// A shared object without a state of its own.
class StaticNetworkObject : public EntityEventListener<StaticObject> {
 public:
  bool instantiateOnAwake = false;  // the host replaces the scene's object

  void started() override;
  void Attached() override;
};

// A shared object with moving parts. Copies follow the parts of the owner.
class StaticObjectCustomController : public EntityEventListener<StaticObjectCustomArray> {
 public:
  bool disableAnimations = true;    // turns off the copy's own animations
  bool disableEnabledTrap = false;  // turns off the copy's own trap
  std::vector<engine::Ref<engine::SceneObject>> customObjectsArray;  // at most 8
  bool instantiateOnAwake = false;

  void started() override;
  void Attached() override;
  void SimulateOwner() override;
  void OnObjectsUpdated();
};
