#pragma once

#include <string>
#include <vector>

#include "engine/core/component.h"
#include "game/dungeon/forward.h"

class PoisonTrigger;
class RandomSprite;

class ContainerNetworkController : public engine::Component {
 public:
  bool getContsFromChild = false;  // serves a group of containers
  bool instantiateOnAwake = false;
  bool disableAnimations = false;  // on the other players' side
  engine::Ref<Container> container;

  // Caches
  std::vector<engine::Ref<Container>> conts;

  void started() override;
  void Attached();
  void Detached();
  void SendEvent_Attack(float damage, engine::Ref<engine::SceneObject> arrowSource, int index);
  void UpdateStateHP();
};

class ArrowNetController : public engine::Component {
 public:
  bool instantiateOnAwake = false;
  engine::Ref<engine::SceneObject> customObject;

  void started() override;
  void Attached();
  void ChangeEnableState(bool enabled);
  engine::Routine SetParentWithDelay(float delay, engine::Ref<engine::SceneObject> parent);
};

// A thing without a state, which peers only need to have.
class StaticNetworkObject : public engine::Component {
 public:
  bool instantiateOnAwake = false;

  void created() override;
};

class BloodNetController : public engine::Component {
 public:
  engine::Ref<engine::Sprite> SR();
  engine::Ref<PoisonTrigger> PT();
  engine::Ref<RandomSprite> RS();
  void Attached();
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
class NetPrefabReplacer : public engine::Component {
 public:
  void SceneLoadLocalDone(const std::string& scene);
};
