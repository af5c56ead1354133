#pragma once

#include <vector>

#include "game/dungeon/forward.h"
#include "game/net/protocol/listeners.h"
#include "game/net/protocol/states.h"

// Shares a container, or a group of them, between all players. The owner sends its health.
class ContainerNetworkController : public EntityEventListener<ContainerState> {
 public:
  bool getContsFromChild = false;   // for a group of containers below this object
  bool instantiateOnAwake = false;  // the host replaces the scene's object
  bool disableAnimations = false;   // in the other games
  engine::Ref<Container> container;

  // Caches
  std::vector<engine::Ref<Container>> conts;

  void started() override;
  void Attached() override;
  void Detached() override;
  void SendEvent_Attack(float damage, engine::Ref<engine::SceneObject> arrowSource, int index);
  using AnyEvent::OnEvent;
  void OnEvent(Event_ContainerDamage& event) override;
  void UpdateStateHP();

 private:
  void findContainers();
  std::vector<engine::Ref<Container>> all() const;
  engine::Routine waitForHP();
  void publishHP(const Container& served);
};
