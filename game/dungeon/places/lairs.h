#pragma once

#include <vector>

#include "game/combat/forward.h"
#include "game/dungeon/places/location_script.h"

class UO_Altar;
class UO_Component_CursedAltar;
class UO_Door;

// Releases one wave of monsters, and shows its secret chest when all are dead.
class LocationManager_SpawnOnClear : public LocationManager {
 public:
  NESTED_ENUM(SpawnCreaturesEvent, _none = 0, OnFloorCleared = 1, OnEveryChestDestroy = 2)
  NESTED_ENUM(SpawnCreaturesPosition, _none = 0, Stairs = 1, Player = 2, PlayerIgnoreWalls = 3)

  // Set in the scene
  SpawnCreaturesEvent spawnCreaturesEvent = SpawnCreaturesEvent::_none;
  // `Player` is the hero who caused the wave; `_none`: where that hero stood.
  SpawnCreaturesPosition spawnCreaturesPosition = SpawnCreaturesPosition::_none;
  std::vector<engine::Ref<engine::SceneObject>> spawnCreatures;
  engine::Ref<engine::SceneObject> onSpawnCreature_Particles;
  engine::Ref<engine::SceneObject> onEvent_Player_Particles;
  int spawnCount_min = 2;
  int spawnCount_max = 4;
  float lvlModifier = 1;
  bool autoFindPlayer = false;
  engine::Vec2 spawnCreaturesDelay{0.5f, 1.5f};  // least and greatest time between two, in seconds
  int maxSpawnEvents = -1;                       // -1: no limit

  // State
  std::vector<engine::Ref<Creature>> spawnedMobs;
  bool inited = false;
  bool ambushSpawnStarted = false;
  engine::Event<> OnSpawnChestAction;

  void started() override;
  void physicsStep() override;
  void OnLocationCleared();

 private:
  engine::Routine prepare();
  engine::Routine sendWave();
  engine::Vec2 nextPoint(engine::Vec2 last, engine::Vec2 hero) const;
  void release(engine::Vec2 at, Creature& hero);

  engine::RoutineHandle wave_;  // runs until all of them have appeared
};

// An altar among graves. Heroes who use it and also rob the graves are cursed; others may leave.
class LocationManager_AltarLair : public LocationManager_SpawnOnClear {
 public:
  engine::Ref<UO_Altar> _altar;
  std::vector<engine::Ref<UO_Door>> _door;  // empty: all doors of the scene
  engine::Ref<UO_Component_CursedAltar> cursedAltar;
  engine::Ref<engine::Sound> sfx_onActivateGhosts, sfx_onFinishSafe;

  // State
  bool _altarWasUsed = false;
  bool _chestWasDestroyed = false;
  bool _wasActivated = false;  // the outcome is decided

  void started() override;
  void ChangeDoorState(bool open);
  void OnSpawnChest();
  void OnAltarUsed();
  void ActivateAltarCurse();
  void OnDestroyChest();
  void OnUseStairs();

 private:
  bool hasPrayedBefore_ = false;  // on an earlier visit, without robbing anybody since

  engine::Routine connect();
  engine::Routine followDoors();
  void gatherHeroes();
};

// Two vaults, whose doors the scene's levers and plates unlock.
class LM_TreasuryManager : public engine::Component {
 public:
  engine::Ref<UO_Door> doorLeft, doorRight;

  void started() override { start(showTitle()); }
  void OpenDoorLeft();
  void OpenDoorRight();
  void CheckOtherDoors();

 private:
  engine::Routine showTitle();
};
