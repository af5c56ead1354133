#pragma once

#include <string>
#include <vector>

#include "game/camp/forward.h"
#include "game/dungeon/usables/usable_object.h"
#include "game/foundation/constants.h"
#include "game/monsters/forward.h"

class TempSavingManager;

// Down to the next floor.
class UO_Stairs : public IUO {
 public:
  engine::Ref<TempSavingManager> TSM;
  engine::Ref<Mob> mustBeKilled;  // the captain who guards them

  void started() override;
  void Initialize() override;
  bool Condition(engine::Ref<Creature> hero) override;
  bool refuses() override;  // while somebody guards them, or a friend has fallen among monsters
  void OnUse() override;
  void goDown();  // although somebody may have fallen

  // Where a run goes on from a place.
  static void LoadLocation(Locations location, bool enableRandomEvents);
  static void NextTowerLocation();
  static void IncrementLocation();
  static bool CheckSpecialFloor();  // a place between two floors
  static void StairsUseFinish();
  static bool AutoFloorLoot();  // whether anybody gathers

 private:
  void leaveFloor();
  engine::Routine LoadAfterPause(std::string sceneName);
};

// From a floor to a place beside it, and back.
class UO_Move_to_Location : public IUO {
 public:
  std::string targetSceneID;
  std::string savingPath_afterUse;           // the template that stands here afterwards
  std::vector<std::string> altRandomScenes;  // one of them takes the target's place
  bool _returnToDungeon = false;
  engine::Ref<SerializedVariable> conditionPrefs;  // not fulfilled: no gate
  engine::Ref<SerializedVariable> afterFirstUsePrefs;
  bool removeAfterUse = false;

  void Initialize() override;
  void OnUse() override;

 private:
  void goBack();
  void rememberFloor();  // the heroes come back to it
};
