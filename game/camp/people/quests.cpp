#include "game/camp/people/quests.h"

#include <algorithm>
#include <array>

#include "engine/assets/resources.h"
#include "engine/core/log.h"
#include "engine/core/random.h"
#include "engine/core/types/type.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/split.h"
#include "engine/storage/texts.h"
#include "engine/storage/whole_number.h"
#include "engine/ui/text/label.h"
#include "game/camp/people/quest_manager_ui.h"
#include "game/camp/people/quest_rules.h"
#include "game/dungeon/run/floor_messages.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/run/local_hero.h"
#include "game/flow/places.h"
#include "game/flow/trusted_time.h"
#include "game/foundation/keys/buildings.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/keys/quests.h"
#include "game/foundation/prefs.h"
#include "game/heroes/character.h"
#include "game/heroes/statistics.h"
#include "game/monsters/mob.h"

ASSET(Quest, questID, icon, QType, conditionString, conditionValue, daily, instantReward, rewardStr,
      rewardValue, followedListItem, baseDescr, clearDescr)
COMPONENT(QuestListItem)
COMPONENT(QuestList, questsMain, questsRadiant, questsMainList, GetMainQuest, GetRadiantQuest)
COMPONENT(QuestManager, mobsNames, mobsNamesRare, mobClasses, locationsArray,
          mobsName_mobClassesCHANCE, countsEnumKills1, countsEnumKills2, countsEnumKills3,
          countsEnumFloor1, countsEnumFloor2, countsEnumFloor3, QuestDoneSound, QL)

using engine::Ref;
using engine::texts::translate;
using Prefs = FileBasedPrefs;
using Quests = std::vector<Ref<Quest>>;

Ref<QuestManager> QuestManager::Instance;

namespace {

constexpr float messageSeconds = 2.2f;

std::string inQuotes(const std::string& text) { return '"' + text + '"'; }

std::string valueKey(const std::string& id) { return id + "_value"; }
std::string rewardKey(const std::string& id) { return id + "_reward"; }

void announce(const std::string& text, const Ref<engine::Sound>& sound) {
  FloorMessages::ShowMessageNext(text, sound, messageSeconds);
}

}  // namespace

// --- One quest ---

std::string Quest::DescriptionID(bool getClear) const {
  const std::string& text = getClear ? clearDescr : baseDescr;
  if (QType == QuestTypes::MOVE_TO_FLOOR || QType == QuestTypes::TELL_WITH_NPC) return text;
  return text + " (" + std::to_string(CurrentValue()) + "/" + std::to_string(conditionValue) + ")";
}

int Quest::CurrentValue() const { return Prefs::GetInt(valueKey(questID)); }

bool Quest::IsReady() const { return CurrentValue() >= conditionValue; }

bool Quest::hasBestiaryPage() const {
  return QType == QuestTypes::KILLING_MONSTERS && Prefs::GetInt(keys::bld_bestiary) >= 2 &&
         Prefs::GetInt(keys::besty_count_ + conditionString) > 0;
}

void Quest::InitBaseDescr() {
  baseDescr = engine::texts::format(
                  translate("Quests/UI/Details/Type_" + engine::enumName(QType) + "_descr"),
                  {conditionValue}) +
              " ";
  if (QType == QuestTypes::TELL_WITH_NPC) return;
  constexpr std::array names{"Bestiary/Mobs/", "Bestiary/MobsClasses/", "Items/Titles/",
                             "Locations/Titles/"};
  const std::string name = translate(names.at(std::size_t(QType)) + conditionString);
  clearDescr = baseDescr + inQuotes(name);
  if (hasBestiaryPage())
    baseDescr += inQuotes("<color=orange>" + name + "</color>");
  else
    baseDescr = clearDescr;
}

void Quest::SetValue(int value) {
  Prefs::SetInt(valueKey(questID), value);
  UpdateFollowed();
}

void Quest::PlusOne() { SetValue(CurrentValue() + 1); }

void Quest::UpdateFollowed() {
  if (!followedListItem) return;
  followedListItem->getInChildren<engine::Label>(engine::SceneObject::Inactive::Include)
      ->text(DescriptionID(false));
  followedListItem->child(0)->child(0)->setActive(IsReady());
}

void Quest::CheckQuest() {
  if (IsReady() && instantReward) Prefs::SetInt(rewardStr, Prefs::GetInt(rewardStr) + rewardValue);
}

bool Quest::takeFromToday() {
  std::string left;
  bool found = false;
  for (const std::string& id :
       engine::texts::split(Prefs::GetString(keys::radiantToday, ""), '*')) {
    if (id == questID)
      found = true;
    else
      left += id + "*";
  }
  if (found) Prefs::SetString(keys::radiantToday, left);
  return found;
}

std::string Quest::ToString() const {
  return engine::texts::format("QUEST {0} (type: {1}, condString: {2}, condValue: {3})",
                               {questID, engine::enumName(QType), conditionString, conditionValue});
}

// --- The lists ---

void QuestList::AddQuest(Ref<Quest> quest) {
  engine::log::info("Try add quest: " + quest->questID);
  if (Prefs::GetInt(quest->questID) != 0) return;
  const std::string got = translate("questGet1") + " ";
  if (quest->daily) {
    questsRadiant.push_back(quest);
    Prefs::SetInt(quest->questID, quest->conditionValue);
    Prefs::SetInt(rewardKey(quest->questID), quest->rewardValue);
    announce(got + inQuotes(quest->DescriptionID(true)), GetRadiantQuest);
  } else {
    questsMain.push_back(quest);
    Prefs::SetInt(quest->questID, 1);
    announce(got + inQuotes(translate(quest->questID)), GetMainQuest);
  }
}

void QuestList::LoadRadiantQuests() {
  if (Prefs::GetString(keys::radiantToday, "").empty()) return;
  for (const auto& quest : QuestManager::Instance->GetRadiantQuestsList())
    if (std::ranges::none_of(questsRadiant,
                             [&](const auto& known) { return known->questID == quest->questID; }))
      questsRadiant.push_back(quest);
}

void QuestList::CheckQuests(Quests& main, Quests& /*radiant*/) {
  for (const auto& quest : questsMain)
    if (const int stored = Prefs::GetInt(quest->questID); stored >= 1) {
      quest->conditionValue = stored;
      main.push_back(quest);
    }
}

Quests QuestList::CheckQuestsList(const Quests& main, const Quests& radiant) {
  Quests followed(3);
  for (const Quests* list : {&main, &radiant})
    for (const auto& quest : *list)
      if (const int place = Prefs::GetInt(quest->questID + "_inList"); place >= 1 && place <= 3)
        followed[std::size_t(place - 1)] = quest;
  return followed;
}

// --- Daily quests ---

engine::Date QuestManager::now() {
  const engine::Date local = engine::Date::local();
  const auto clock = TimeService::Instance;
  if (!clock || !clock->IsTimeTrusted()) return local;
  return {clock->UtcNow() + local.ticks - engine::Date::utc().ticks};
}

void QuestManager::created() {
  if (Instance && Instance != this) return engine::destroy(&object());
  Instance = this;
  if (!QL) QL = get<QuestList>();
}

namespace {

// A new quest, before it is stored.
struct Draft {
  QuestTypes type{};
  std::string condition;
  quest_rules::Work work;
  int mostEffort = 3;
};

// In the story, a place has five floors. More are only available after its boss, and in the ruins.
int deepestFloor(Locations place) {
  constexpr int ofStory = 5;
  const bool continues = place == Locations::ruins ||
                         Prefs::GetInt(std::string(engine::enumName(place)) + "Endless") > 0;
  return continues ? std::numeric_limits<int>::max() : ofStory;
}

bool livesWithinReach(const Mob& mob) {
  return std::ranges::any_of(mob.locations, [](const LocationData& home) {
    return WorldPlace::isOpen(home.location) && home.minFloor <= deepestFloor(home.location);
  });
}

// Only picks creatures that the player has killed and that are not limited to places few can reach.
Ref<Mob> randomKnownCreature(const std::vector<Ref<Mob>>& creatures) {
  constexpr int tries = 19;
  for (int i = 0; i < tries && !creatures.empty(); ++i)
    if (const auto mob = engine::random().pick(creatures);
        Prefs::GetInt(keys::besty_count_ + mob->creatureID) != 0 && livesWithinReach(*mob))
      return mob;
  return {};
}

Draft huntFor(const QuestManager& quests, const Mob& mob, float dayFactor, bool isRare) {
  const auto& counts = mob.mobPriority == MobPriority::elite ? quests.countsEnumKills3
                       : mob.normalLvl >= 15                 ? quests.countsEnumKills2
                                                             : quests.countsEnumKills1;
  const int target = quest_rules::killTarget(engine::random().pick(counts), dayFactor, isRare);
  const bool isCommon = mob.normalLvl < 15 || mob.mobPriority != MobPriority::normal;
  return {QuestTypes::KILLING_MONSTERS, mob.creatureID, {target, isCommon, isRare}};
}

// Any creature of the class counts, so the target is always common.
Draft purgeOf(const QuestManager& quests, float dayFactor) {
  // Demons are the last class. They only live beyond the first place of the story.
  const bool meetsDemons = Prefs::GetInt(keys::catacombsEndless) > 0;
  const int place = engine::random().range(0, int(quests.mobClasses.size()) - !meetsDemons);
  const int drawn = engine::random().pick(quests.countsEnumKills1);
  const bool isSeldom = place == 3 || place == 4;
  const int target =
      quest_rules::killTarget(isSeldom ? std::clamp(drawn, 8, 20) : drawn * 2, dayFactor, false);
  return {QuestTypes::KILLING_MONSTERS_CLASS,
          engine::enumName(quests.mobClasses.at(std::size_t(place))),
          {target, true, false}};
}

// Only picks places that are already open.
Draft descentInto(const QuestManager& quests, float dayFactor) {
  std::vector<Locations> places = quests.locationsArray;
  std::erase_if(places, [](Locations place) { return !WorldPlace::isOpen(place); });
  const Locations place = engine::random().pick(places);
  const auto& counts = int(place) <= 4   ? quests.countsEnumFloor1
                       : int(place) <= 6 ? quests.countsEnumFloor2
                                         : quests.countsEnumFloor3;
  const int drawn = engine::random().pick(counts);
  const std::string name = engine::enumName(place);
  const int bonus = quest_rules::floorBonus(Prefs::GetInt(name + "Endless"));
  const int target = quest_rules::floorTarget(drawn, dayFactor, bonus);
  return {QuestTypes::MOVE_TO_FLOOR, name, {std::min(target, deepestFloor(place))}, 4};
}

Draft draw(const QuestManager& quests, float dayFactor) {
  engine::Random& dice = engine::random();
  const bool isRare = dice.unit() < 0.22f;
  if (dice.unit() >= 0.9f) return descentInto(quests, dayFactor);
  if (dice.unit() < quests.mobsName_mobClassesCHANCE)
    if (const auto mob = randomKnownCreature(isRare ? quests.mobsNamesRare : quests.mobsNames))
      return huntFor(quests, *mob, dayFactor, isRare);
  return purgeOf(quests, dayFactor);
}

}  // namespace

Ref<Quest> QuestManager::GenerateQuest(int day) {
  const float dayFactor = quest_rules::dayFactor(day);
  const Draft draft = draw(*this, dayFactor);
  const auto quest = engine::makeAsset<Quest>();
  quest->rewardStr = keys::gems;
  quest->QType = draft.type;
  quest->conditionString = draft.condition;
  quest->conditionValue = draft.work.target;
  quest->daily = true;
  quest->questID = std::to_string(int(draft.type)) + "~" + draft.condition;
  quest->rewardValue = quest_rules::reward(
      draft.work, engine::random().rangeInclusive(2, draft.mostEffort), dayFactor);
  quest->InitBaseDescr();
  Prefs::SetInt(quest->questID, quest->conditionValue);
  Prefs::SetInt(valueKey(quest->questID), 0);
  Prefs::SetInt(rewardKey(quest->questID), quest->rewardValue);
  return quest;
}

namespace {

// Returns empty for an invalid id.
Ref<Quest> readQuest(const std::string& id) {
  const std::size_t mark = id.find('~');
  const auto type = engine::texts::wholeNumber(std::string_view(id).substr(0, mark));
  if (mark == id.npos || !type || *type < 0 || *type > int(QuestTypes::TELL_WITH_NPC)) return {};
  const auto quest = engine::makeAsset<Quest>();
  quest->questID = id;
  quest->QType = QuestTypes(*type);
  quest->conditionString = id.substr(mark + 1, id.find('~', mark + 1) - mark - 1);
  quest->conditionValue = Prefs::GetInt(id);
  quest->rewardStr = keys::gems;
  quest->rewardValue = Prefs::GetInt(rewardKey(id));
  quest->daily = true;
  quest->InitBaseDescr();
  return quest;
}

}  // namespace

Quests QuestManager::GetRadiantQuestsList() {
  Quests quests;
  for (const std::string& id : engine::texts::split(Prefs::GetString(keys::radiantToday, ""), '*'))
    if (!id.empty())
      if (const auto quest = readQuest(id)) quests.push_back(quest);
  return quests;
}

// --- Progress ---

namespace {

void countStatistics(QuestTypes type) {
  using Statistics = CharacterStatisticDatabase;
  Statistics::AddValue_All_Simple(Statistics::StatisticTypes::quests, false);
  using Parts = Statistics::StatisticTypesChilds;
  const auto count = [](Parts part) { Statistics::AddValue_All_Simple(part, false); };
  if (type == QuestTypes::KILLING_MONSTERS) count(Parts::quests_killMonsters);
  if (type == QuestTypes::KILLING_MONSTERS_CLASS) count(Parts::quests_killMonsterType);
  if (type == QuestTypes::MOVE_TO_FLOOR) count(Parts::quests_goToFloor);
}

void countDay() {
  Prefs::Increment(keys::todayCompleted);
  if (Prefs::GetInt(keys::todayCompleted) != 2) return;
  Prefs::SetInt(keys::radiantQuest_DAY_COMPLETED, QuestManager::now().dayOfYear());
  Prefs::Increment(keys::consecutive);
}

}  // namespace

void QuestManager::SendCondition(QuestTypes type, const std::string& value, int valueINT) {
  if (!heroOfLeader()) return;

  const auto hasFinished = [&](Quest& quest) {
    if (quest.QType != type || quest.conditionString != value || quest.IsReady()) return false;
    valueINT != 0 ? quest.SetValue(valueINT) : quest.PlusOne();
    if (!quest.IsReady()) return false;
    announce(translate("Quests/UI/Quest") + " " +
                 inQuotes(translate("Quests/UI/Details/Type_" + engine::enumName(type))) + " " +
                 translate("Quests/UI/Details/questReady"),
             QuestDoneSound);
    return true;
  };
  for (const auto& quest : QL->questsMain) hasFinished(*quest);
  for (const auto& quest : QL->questsRadiant) {
    if (!hasFinished(*quest)) continue;
    for (const auto& each : GameManager::Instance->Player_Local())  // they share the quest
      each->AddXP(quest->rewardValue * 10, true, {}, false);
    if (quest->daily) countDay();
    countStatistics(type);
  }
  if (QuestManagerUI::Instance) QuestManagerUI::Instance->UpdateFollowedQuests();
}

void QuestManager::SendMainQuest(int index) {
  if (Prefs::GetInt("questMainIndex") < index)
    QL->AddQuest(QL->questsMainList.at(std::size_t(index)));
}

void QuestManager::ShowMobsOutsideList() {
  const auto has = [](const auto& list, const Ref<Mob>& mob) {
    return std::ranges::find(list, mob) != list.end();
  };
  for (const auto& mob : engine::resources::all<Mob>())
    if (mob->faction != c::Factions::Human && !has(mobsNames, mob) && !has(mobsNamesRare, mob))
      engine::log::info("Outside the list: " + mob->object().name + " (Mob)");
}
