#pragma once

#include <vector>

#include "engine/core/component.h"
#include "game/monsters/forward.h"

// A nest, a den or an ambush: brings monsters into the floor from time to time.
class Spawner : public engine::Component {
 public:
  // Pool and times, in seconds
  std::vector<engine::Ref<engine::SceneObject>> mobs;  // templates
  float timer = 1;
  float firstSpawnTimer = 1;
  float next = 10;        // game time
  float range = 0;        // half the side of the square in which they appear
  float spawnChance = 0;  // 0 to 1, every physics step

  // Rules
  bool ignoreMobsCountOnFloor = false;
  bool addToGameManager = true;  // they count for clearing the floor
  bool autoFindPlayer = false;
  bool setAsShadow = false;
  int maxCreatures_OneTime = 0;  // 0: no limit
  int maxCreatures_All = 0;      // then it is finished; 0: never
  bool killAllOnDestroy = false;
  engine::LayerMask obstacles;
  float maxDistance = 50;  // squared, to the hero
  int targetLvl = 0;       // 0: the floor's

  // State
  std::vector<engine::Ref<engine::SceneObject>> mobsList;
  std::vector<engine::Ref<AIController>> mobsFriendly;  // on the heroes' side
  int spawnedCount = 0;
  engine::Ref<engine::SceneObject> player;

  // What is seen and heard
  engine::Ref<engine::SceneObject> particles_onSpawnActivate;
  std::vector<engine::Ref<engine::Sound>> sfx_onSpawn;
  engine::Ref<engine::SceneObject> activateOnFinish;
  std::vector<engine::Ref<engine::Sound>> sfx_onFinish;
  bool shakeOnFinish = false;

  void enabled() override;
  void physicsStep() override;
  void destroyed() override;
  bool IsFinished() const;
  bool IsFinishedAndCompleted() const;  // and all that it brought are dead
  const std::vector<engine::Ref<AIController>>& GetMobsFriendly() const { return mobsFriendly; }
  void ClearList();
};

// Brings monsters of the place that the heroes are in.
class SpawnerByLocation : public engine::Component {
 public:
  void enabled() override;
};
