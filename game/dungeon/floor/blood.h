#pragma once

#include <map>
#include <vector>

#include "engine/core/component.h"
#include "game/combat/kinds.h"

// Puddles on the floor. Their number is fixed, so a new one replaces the oldest.
class BloodManager : public engine::Component {
 public:
  using BloodType = ::BloodType;
  static engine::Ref<BloodManager> Instance;

  engine::Ref<engine::SceneObject> bloodTemplate;
  std::vector<engine::Ref<engine::SceneObject>> bloodsPool;
  // How often each puddle can still be soaked up.
  std::map<engine::Ref<engine::SceneObject>, int> activeBloodList;
  int bloodsIndex = 0;  // next puddle to use
  engine::Ref<engine::SceneObject> bloodRootGo;
  int bloodSize = 35;

  void created() override;
  void destroyed() override;
  void CreateBloodPool(int size);
  // The puddle dries after this time. 0: a random time.
  void SpawnBlood(BloodType type, engine::Vec2 position, float randomRange, float seconds = 0);
  // Soaks up blood of at most five puddles, and returns their number.
  int CheckStaingOnBlood(engine::Vec2 position, float range);
  void RefreshActiveBloodList();
  void UpdateBloodList();
  void BloodListClear();

  // For the network. Each game creates poison puddles itself, so newcomers are sent the old ones.
  static void sendTo(int newcomer);
  static void hear(class Event_PoisonPuddle& event);
};
