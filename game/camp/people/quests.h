#pragma once

#include <string>
#include <vector>

#include "engine/core/asset.h"
#include "engine/core/component.h"
#include "engine/core/date.h"
#include "game/camp/kinds.h"
#include "game/foundation/constants.h"
#include "game/foundation/forward.h"
#include "game/monsters/forward.h"
#include "game/monsters/kinds.h"

// A task: to kill, find or reach something. Main quests are files, daily ones created at run time.
class Quest : public engine::Asset {
 public:
  std::string questID;  // first part of its keys
  engine::Ref<engine::Picture> icon;
  QuestTypes QType = QuestTypes::KILLING_MONSTERS;
  std::string conditionString;  // by type: a creature's id, a class, an item or a place
  int conditionValue = 0;
  bool daily = false;
  bool instantReward = false;
  std::string rewardStr;  // key of the currency
  int rewardValue = 0;
  engine::Ref<engine::SceneObject> followedListItem;  // row that UpdateFollowed updates
  std::string baseDescr;
  std::string clearDescr;  // without colours

  std::string DescriptionID(bool getClear) const;
  int CurrentValue() const;
  bool IsReady() const;
  bool hasBestiaryPage() const;  // that the player may open
  void InitBaseDescr();
  void SetValue(int value);
  void PlusOne();
  void UpdateFollowed();
  void CheckQuest();
  // Marks the quest as paid. Returns false if it already was, or is not one of today's.
  bool takeFromToday();
  std::string Reward() const { return {}; }
  void DeleteQuest() {}
  std::string ToString() const;
};

class QuestListItem : public engine::Component {};

class QuestList : public engine::Component {
 public:
  std::vector<engine::Ref<Quest>> questsMain;      // main quests that the player has received
  std::vector<engine::Ref<Quest>> questsRadiant;   // today's quests
  std::vector<engine::Ref<Quest>> questsMainList;  // all main quests
  engine::Ref<engine::Sound> GetMainQuest;
  engine::Ref<engine::Sound> GetRadiantQuest;

  void ClearQuests() { questsRadiant.clear(); }
  void AddQuest(engine::Ref<Quest> quest);
  void LoadRadiantQuests();
  void CheckQuests(std::vector<engine::Ref<Quest>>& main, std::vector<engine::Ref<Quest>>& radiant);
  std::vector<engine::Ref<Quest>> CheckQuestsList(const std::vector<engine::Ref<Quest>>& main,
                                                  const std::vector<engine::Ref<Quest>>& radiant);
};

class QuestManager : public engine::Component {
 public:
  static engine::Ref<QuestManager> Instance;
  static engine::Date now();  // local date and time, by the trusted clock if possible

  std::vector<engine::Ref<Mob>> mobsNames;
  std::vector<engine::Ref<Mob>> mobsNamesRare;
  std::vector<MobClassess> mobClasses;
  std::vector<Locations> locationsArray;
  float mobsName_mobClassesCHANCE = 0.5f;  // chance for a particular creature instead of a class

  // Possible targets. Repeated numbers are more likely.
  std::vector<int> countsEnumKills1{20, 20, 22, 22, 22, 25, 25, 25, 27, 27, 28, 28, 30, 32, 35, 38};
  std::vector<int> countsEnumKills2{18, 18, 20, 20, 20, 20, 22, 22, 24, 24, 25, 25, 26, 26, 28, 30};
  std::vector<int> countsEnumKills3{10, 10, 12, 12, 15, 15, 18, 18, 20, 24};
  std::vector<int> countsEnumFloor1{4, 4, 5, 5, 5, 6, 6, 6, 6, 7, 7, 7, 8, 8};
  std::vector<int> countsEnumFloor2{3, 3, 3, 4, 4, 5, 5, 5, 6, 6, 6};
  std::vector<int> countsEnumFloor3{2, 3, 3, 3, 3, 4, 4, 4, 4, 5};
  engine::Ref<engine::Sound> QuestDoneSound;
  engine::Ref<QuestList> QL;

  void created() override;
  engine::Ref<Quest> GenerateQuest(int day);
  std::vector<engine::Ref<Quest>> GetRadiantQuestsList();
  void SendCondition(QuestTypes type, const std::string& value, int valueINT);
  void SendMainQuest(int index);
  void ShowMobsOutsideList();
};
