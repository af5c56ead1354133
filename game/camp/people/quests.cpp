#include "game/camp/people/quests.h"

#include "engine/core/type.h"
#include "engine/core/unbuilt.h"

ASSET(Quest, questID, icon, QType, conditionString, conditionValue, daily, instantReward, rewardStr,
      rewardValue, followedListItem, baseDescr, clearDescr)
COMPONENT(QuestList, questsMain, questsRadiant, questsMainList, GetMainQuest, GetRadiantQuest)
COMPONENT(QuestManager, mobsNames, mobsNamesRare, mobClasses, locationsArray,
          mobsName_mobClassesCHANCE, countsEnumKills1, countsEnumKills2, countsEnumKills3,
          countsEnumFloor1, countsEnumFloor2, countsEnumFloor3, QuestDoneSound, QL)

engine::Ref<QuestManager> QuestManager::Instance;

std::string Quest::DescriptionID(bool getClear) const { return UNBUILT(); }

int Quest::CurrentValue() const { return UNBUILT(); }

bool Quest::IsReady() const { return UNBUILT(); }

void Quest::InitBaseDescr() { UNBUILT(); }

void Quest::SetValue(int value) { UNBUILT(); }

void Quest::PlusOne() { UNBUILT(); }

void Quest::UpdateFollowed() { UNBUILT(); }

void Quest::CheckQuest() { UNBUILT(); }

std::string Quest::ToString() const { return UNBUILT(); }

void QuestList::AddQuest(engine::Ref<Quest> quest) { UNBUILT(); }

void QuestList::LoadRadiantQuests() { UNBUILT(); }

void QuestList::CheckQuests(std::vector<engine::Ref<Quest>>& main,
                            std::vector<engine::Ref<Quest>>& radiant) {
  UNBUILT();
}

std::vector<engine::Ref<Quest>> QuestList::CheckQuestsList(
    const std::vector<engine::Ref<Quest>>& main, const std::vector<engine::Ref<Quest>>& radiant) {
  return UNBUILT();
}

void QuestManager::created() {
  Instance = this;
  UNBUILT();
}

engine::Ref<Quest> QuestManager::GenerateQuest(int day) { return UNBUILT(); }

std::vector<engine::Ref<Quest>> QuestManager::GetRadiantQuestsList() { return UNBUILT(); }

void QuestManager::SendCondition(QuestTypes type, const std::string& value, int valueINT) {
  UNBUILT();
}

void QuestManager::SendMainQuest(int index) { UNBUILT(); }

void QuestManager::ShowMobsOutsideList() { UNBUILT(); }
