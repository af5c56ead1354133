#pragma once

#include <vector>

#include "game/net/protocol/listeners.h"
#include "game/net/protocol/states.h"

// A thing without a state, which peers only need to have.
class StaticNetworkObject : public EntityEventListener<StaticObject> {
 public:
  bool instantiateOnAwake = false;  // the host replaces the scene's object

  void started() override;
  void Attached() override;
};

// The same with parts that move, which peers see where they are at its owner.
class StaticObjectCustomController : public EntityEventListener<StaticObjectCustomArray> {
 public:
  bool disableAnimations = true;    // the others' clips stand still: they follow the owner's
  bool disableEnabledTrap = false;  // the same of its switch
  std::vector<engine::Ref<engine::SceneObject>> customObjectsArray;  // at most 8 count
  bool instantiateOnAwake = false;

  void started() override;
  void Attached() override;
  void SimulateOwner() override;
  void OnObjectsUpdated();
};
