#pragma once

#include <string>
#include <vector>

#include "game/dungeon/forward.h"
#include "game/net/protocol/listeners.h"
#include "game/net/protocol/states.h"

class PoisonTrigger;
class RandomSprite;

class ContainerNetworkController : public EntityEventListener<ContainerState> {
 public:
  bool getContsFromChild = false;  // serves a group of containers
  bool instantiateOnAwake = false;
  bool disableAnimations = false;  // on the other players' side
  engine::Ref<Container> container;

  // Caches
  std::vector<engine::Ref<Container>> conts;

  void started() override;
  void Attached() override;
  void Detached() override;
  void SendEvent_Attack(float damage, engine::Ref<engine::SceneObject> arrowSource, int index);
  void UpdateStateHP();
};

class ArrowNetController : public EntityEventListener<ArrowState> {
 public:
  bool instantiateOnAwake = false;
  engine::Ref<engine::SceneObject> customObject;

  void started() override;
  void Attached() override;
  void ChangeEnableState(bool enabled);
  engine::Routine SetParentWithDelay(float delay, engine::Ref<engine::SceneObject> parent);
};

// A thing without a state, which peers only need to have.
class StaticNetworkObject : public net::EntityListener {
 public:
  bool instantiateOnAwake = false;

  void created() override;
};

class BloodNetController : public EntityEventListener<BloodState> {
 public:
  engine::Ref<engine::Sprite> SR();
  engine::Ref<PoisonTrigger> PT();
  engine::Ref<RandomSprite> RS();
  void Attached() override;
  void DisableAfter(float time);
  void SendRandomIndex(int index);
  void SendChangeBloodEvent(bool poison);

 private:
  // Caches
  engine::Ref<engine::Sprite> _sr;
  engine::Ref<PoisonTrigger> _pt;
  engine::Ref<RandomSprite> _rs;
  engine::RoutineHandle switchOff;
};

// Replaces a scene's object by the shared one once the scene is loaded.
class NetPrefabReplacer : public GlobalEventListener {
 public:
  void SceneLoadLocalDone(const std::string& scene) override;
};
