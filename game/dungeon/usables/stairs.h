#pragma once

#include <string>
#include <vector>

#include "game/camp/forward.h"
#include "game/dungeon/usables/usable_object.h"
#include "game/foundation/constants.h"
#include "game/monsters/forward.h"

class TempSavingManager;

// The way down to the next floor.
class UO_Stairs : public IUO {
 public:
  engine::Ref<TempSavingManager> TSM;
  engine::Ref<Mob> mustBeKilled;  // a captain who guards the stairs

  void started() override;
  void Initialize() override;
  bool Condition(engine::Ref<Creature> hero) override;
  bool showRefusal() override;  // while a captain guards the stairs, or a dead friend needs help
  void OnUse() override;
  void goDown();  // even if a friend is dead

  // Where a run continues after a place.
  static void LoadLocation(Locations location, bool enableRandomEvents);
  static void NextTowerLocation();
  static void IncrementLocation();
  static bool CheckSpecialFloor();  // whether this place is between two floors
  static void StairsUseFinish();
  static bool AutoFloorLoot();  // returns whether loot is gathered at all

 private:
  void leaveFloor();
  engine::Routine LoadAfterPause(std::string sceneName);
};

// A way to a side location, or back.
class UO_Move_to_Location : public IUO {
 public:
  std::string targetSceneID;
  std::string savingPath_afterUse;           // template that is saved in its place after a use
  std::vector<std::string> altRandomScenes;  // one of them replaces the target
  bool _returnToDungeon = false;
  engine::Ref<SerializedVariable> conditionPrefs;  // if not fulfilled, the gate is removed
  engine::Ref<SerializedVariable> afterFirstUsePrefs;
  bool removeAfterUse = false;

  void Initialize() override;
  void OnUse() override;

 private:
  void goBack();
  void rememberFloor();  // saves the floor, for returning to it
};
