#pragma once

#include <string>
#include <vector>

#include "engine/net/entity.h"
#include "game/foundation/constants.h"
#include "game/monsters/forward.h"
#include "game/monsters/kinds.h"
#include "game/net/protocol/events.h"

class ContainerTrap;

// A nest, den or ambush that spawns monsters from time to time. In a shared run, only its owner's
// game does so, and informs the others.
class Spawner : public net::EntityListener, public net::Hears<Event_NestOpened> {
 public:
  static constexpr float healthShare = 0.7f;  // health factor of its monsters

  // Pool and times, in seconds
  std::vector<engine::Ref<engine::SceneObject>> mobs;  // templates
  float timer = 1;
  float firstSpawnTimer = 1;
  float next = 10;        // game time
  float range = 0;        // half the side of the square where monsters appear
  float spawnChance = 0;  // 0 to 1, per physics step

  // Rules
  bool ignoreMobsCountOnFloor = false;
  bool addToGameManager = true;  // monsters count for clearing the floor
  bool autoFindPlayer = false;
  bool setAsShadow = false;
  int maxCreatures_OneTime = 0;  // 0: no limit
  int maxCreatures_All = 0;      // limit, after which it is finished; 0: none
  bool killAllOnDestroy = false;
  engine::LayerMask obstacles;
  float maxDistance = 50;  // to the hero, squared
  int targetLvl = 0;       // 0: the floor's level

  // State
  std::vector<engine::Ref<engine::SceneObject>> mobsList;
  std::vector<engine::Ref<AIController>> mobsFriendly;  // those on the heroes' side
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
  void Attached() override;
  void OnEvent(Event_NestOpened& event) override;
  bool IsFinished() const;
  bool IsFinishedAndCompleted() const;  // also checks that all its monsters are dead
  const std::vector<engine::Ref<AIController>>& GetMobsFriendly() const { return mobsFriendly; }
  void ClearList();

 private:
  engine::Ref<engine::SceneObject> spawnAt(engine::Vec2 at);
  void announce();
  void tell(const engine::SceneObject& brought) const;
};

// Spawns monsters of the current location while there are others on the floor.
class SpawnerByLocation : public engine::Component {
 public:
  using Templates = std::vector<engine::Ref<engine::SceneObject>>;

  // Pools and times, in seconds
  float chanceToGenerateFromOtherLocation = 0.2f;
  Templates mobsCatacombs, mobsCrypt, mobsPrison, mobsGarden, mobsHill, mobsBorderlands, mobsGrotto;
  MobUppers MobUpper = MobUppers::normal;  // for monsters without an affix
  float timer = 0;
  float next = 10;               // game time
  float incrementNextTimer = 0;  // seconds added per spawned monster
  float range = 0;
  float spawnChance = 0;

  // Rules
  bool ignoreForClear = false;  // does not add its monsters to mobsList
  int maxCreatures_OneTime = 0;
  int maxCreatures_All = 0;
  engine::Ref<engine::SceneObject> enableOnSpawn;
  bool addToGM = false;
  bool killAllOnDestroy = false;
  bool mobsAutoLvl = false;
  bool mobsAutoFindPlayer = false;
  float autoFindChance = 0.5f;
  engine::LayerMask obstacles;
  float maxSqrDistance = 320;
  engine::Ref<engine::SceneObject> activateOnFinish;
  std::vector<engine::Ref<engine::Sound>> sfx_onFinish;

  // State
  bool isFinished = false;
  Locations loc = Locations::CUSTOM_MAP;  // CUSTOM_MAP: the run's location
  std::vector<engine::Ref<engine::SceneObject>> mobsList;
  std::vector<engine::Ref<AIController>> mobsFriendly;
  int spawnedCount = 0;
  engine::Ref<engine::SceneObject> player;

  void enabled() override;
  void physicsStep() override;
  void destroyed() override;
  void ClearList();
  void SpawnerComplete();
  static Locations GetLocation(std::string sceneName);  // empty: the current one
  static Locations GetRandomLocation();

 private:
  const Templates& choosePool();
  void spawnAt(engine::Vec2 at);
};

// Places copies of a template on the floor around it.
class SpawnObjectsOnCreate : public engine::Component {
 public:
  int range = 5;
  engine::Curve chanceCurve;  // by distance, as a share of the range
  engine::Ref<engine::SceneObject> objPrefab;
  engine::LayerMask obstacles{256};

  void started() override;
  void SpawnObjects();
  void RemoveCreatedObjects() {}
};

// Hides monsters or things, which come out when its object is broken.
class SpawnOnDestroy : public engine::Component {
 public:
  std::vector<engine::Ref<engine::SceneObject>> obj;  // templates
  float chance = 100;                                 // percent
  int minMobsCount = 0;
  int maxMobsCount = 0;  // exclusive, unless both are equal
  float range = 0;
  engine::LayerMask obstacles;
  float spawnedSizeModifier = 1;
  bool spawnOnStart = true;  // false: created only when it breaks
  bool spawnOnlyIfNotClear = true;
  engine::Ref<ContainerTrap> autoSpawnZone;  // switched off if nothing is hidden

  // Caches
  std::vector<engine::Ref<engine::SceneObject>> objects;

  void started() override;
  void destroyed() override;
  void SpawnObjects();

 protected:
  virtual void setFree(engine::Ref<engine::SceneObject>& monster);

 private:
  void release();
};

// The same for monsters with their own behaviour, level and faction.
class SpawnOnDestroyExtended : public SpawnOnDestroy {
 public:
  int customLvl = -1;                               // -1: half the floor's level
  c::Factions spawnFaction = c::Factions::Monster;  // Human: follows the hero
  std::vector<BEHAVIORS> behs_add;
  std::vector<ADDITIONAL_BEHAVIORS> behsAdditional_add;
  std::vector<BEHAVIORS> behs_remove;
  bool removeTargets = false;
  PetBehaviours customBehaviour{};
  engine::LocalText OnDestroyMessage;  // with {NAME}
  float notificationDuration = 3.5f;
  engine::Ref<engine::Sound> sfx_message;
  bool notificationShowed = false;

  void UseExteded(engine::Ref<engine::SceneObject>& monster);

 protected:
  void setFree(engine::Ref<engine::SceneObject>& monster) override { UseExteded(monster); }

 private:
  void notify(const Mob& mob);
};
