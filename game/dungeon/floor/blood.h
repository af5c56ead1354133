#pragma once

#include <map>
#include <vector>

#include "engine/core/component.h"
#include "game/combat/kinds.h"

// Puddles on the floor. There are so many; a new one takes the place of the oldest.
class BloodManager : public engine::Component {
 public:
  using BloodType = ::BloodType;
  static engine::Ref<BloodManager> Instance;

  engine::Ref<engine::SceneObject> bloodTemplate;
  std::vector<engine::Ref<engine::SceneObject>> bloodsPool;
  std::map<engine::Ref<engine::SceneObject>, int> activeBloodList;  // what can still be soaked up
  int bloodsIndex = 0;                                              // the next one to use
  engine::Ref<engine::SceneObject> bloodRootGo;
  int bloodSize = 35;

  void created() override;
  void destroyed() override;
  void CreateBloodPool(int size);
  // It dries after so many seconds. 0: some time.
  void SpawnBlood(BloodType type, engine::Vec2 position, float randomRange, float seconds = 0);
  int CheckStaingOnBlood(engine::Vec2 position, float range);  // soaks up to five puddles
  void RefreshActiveBloodList();
  void UpdateBloodList();
  void BloodListClear();

  // For the network: each game spills poison when it sees the blow, and who arrives later saw none.
  static void tell(int newcomer);
  static void hear(class Event_PoisonPuddle& event);
};
