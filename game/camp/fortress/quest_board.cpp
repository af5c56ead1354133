// BaseManager: daily visits and the quest board.
#include <algorithm>

#include "engine/core/time.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "engine/ui/control.h"
#include "engine/ui/text/label.h"
#include "game/camp/fortress/base_manager.h"
#include "game/camp/people/quest_base_menu_button.h"
#include "game/camp/people/quests.h"
#include "game/flow/trusted_time.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/keys/quests.h"
#include "game/foundation/prefs.h"
#include "game/foundation/show.h"
#include "game/ui/kit/display.h"

using engine::Ref;
using Prefs = FileBasedPrefs;

// --- Visits ---

void BaseManager::CheckEveryday() {
  constexpr const char *streakKey = "dailyXP", *dayKey = "dailyXP_day", *monthKey = "dailyXP_month",
                       *countedKey = "dailyXP_today";
  const engine::Date now = QuestManager::now();
  // The defaults are today's date, so a first visit counts as the same day, not as a gap.
  const int lastDay = Prefs::GetInt(dayKey, now.day());
  const int lastMonth = Prefs::GetInt(monthKey, now.month());
  const bool isSameDay = lastDay == now.day() && lastMonth == now.month();
  if (!isSameDay) Prefs::SetInt(countedKey, 0);

  const int gap = now.day() - lastDay;
  const bool isCounted = Prefs::GetInt(countedKey) == 1;
  bool raises = false, keeps = false;
  // On the 1st, the difference of day numbers says nothing about yesterday, so the last visit must
  // have been on the last day of its month: the 30th of month 4 raises the streak.
  if (now.day() == 1) {
    if (isSameDay && isCounted) return;
    raises = lastDay == maxInMonth(lastMonth);
  } else {
    raises = gap == 1;
    keeps = gap == 0 && !isCounted;
    // A second visit on the same day ends here, with a gap of 0 and the day already counted, so
    // the streak can't rise twice.
    if (!raises && !keeps && gap < 2) return;
  }
  Prefs::SetInt(dayKey, now.day());
  Prefs::SetInt(monthKey, now.month());
  Prefs::SetInt(countedKey, 1);
  // The streak stays within 1 to 5: 4 becomes 5, and 5 stays 5. If the day neither raises nor
  // keeps it, it starts again at 1.
  if (!keeps) Prefs::SetInt(streakKey, raises ? std::clamp(Prefs::GetInt(streakKey) + 1, 1, 5) : 1);
}

int BaseManager::maxInMonth(int month) {
  if (month == 2) return 28;
  return month == 4 || month == 6 || month == 9 || month == 11 || month < 1 || month > 12 ? 30 : 31;
}

// The table covers the streaks that CheckEveryday can store, plus 0 for none yet. A streak of 3
// gives 150 percent; values outside the table give 100.
int BaseManager::XP_Bonus(int streak) {
  constexpr int percent[] = {100, 100, 120, 150, 170, 200};
  return streak >= 0 && streak <= 5 ? percent[streak] : 100;
}

// --- The board ---

namespace {

constexpr int questsADay = 3;

// Returns the number of consecutive days with two finished quests, including today.
int consecutiveDays(int today) {
  constexpr double day = 24 * 60 * 60;
  // Going back by a day's seconds instead of using today - 1 also works on January 1, where
  // yesterday is day 365 or 366.
  const int yesterday = QuestManager::now().plusSeconds(-day).dayOfYear();
  const int lastDone = Prefs::GetInt(keys::radiantQuest_DAY_COMPLETED);
  // Today is added to the result but not saved: a stored 3 gives 4 on each call until the saved
  // day changes.
  if (lastDone == yesterday) return Prefs::GetInt(keys::consecutive) + 1;
  if (lastDone == today) return Prefs::GetInt(keys::consecutive);
  // The chain is broken, so both values are cleared, and today counts as day 1.
  Prefs::SetInt(keys::consecutive, 0);
  Prefs::SetInt(keys::radiantQuest_DAY_COMPLETED, 0);
  return 1;
}

std::vector<std::string> randomQuests(int level) {
  constexpr int mostTries = 200;  // there may be fewer than three different quests
  std::vector<std::string> ids;
  // A repeated ID uses up a try without being added, so the result can hold fewer than three
  // quests.
  for (int i = 0; i < mostTries && std::ssize(ids) < questsADay; ++i)
    if (const std::string id = QuestManager::Instance->GenerateQuest(level)->questID;
        !std::ranges::count(ids, id))
      ids.push_back(id);
  return ids;
}

void makeQuestsOfToday(int today, int days) {
  // The level follows the day and stops at 9: day 1 gives level 0, and day 12 still gives level 9.
  const std::vector<std::string> ids = randomQuests(std::clamp(days - 1, 0, 9));
  std::string joined;
  for (std::size_t i = 0; i < ids.size(); ++i) {
    joined += (i > 0 ? "*" : "") + ids[i];
    Prefs::SetString(keys::questInList + std::to_string(i), ids[i]);
  }
  Prefs::SetInt(keys::radiantQuest_DAY, today);
  Prefs::SetString(keys::radiantToday, joined);
  Prefs::SetInt(keys::todayCompleted, 0);
}

// Rows already in the list are reused before new ones are spawned. Call it with rising indexes
// from 0, so that a spawned row lands at the index asked for.
Ref<QuestBaseMenuButton> rowAt(const BaseManager& fortress, int index) {
  const Ref<engine::SceneObject> list = fortress.QuestsContainer;
  const auto row = index < list->childCount() ? list->child(index)
                                              : engine::spawn(fortress.QuestGO_Template, list);
  return row->get<QuestBaseMenuButton>();
}

bool isReady(const Ref<Quest>& quest) { return quest->IsReady(); }

// The board is only updated once for all quests.
void payForFinished(BaseManager& fortress) {
  const auto gem = fortress.QuestGO_Template->get<QuestBaseMenuButton>()->FloatGemTEMPLATE;
  // Otherwise, GemsSpawn would call CheckTodayQuestsToList for each quest, and on a new day that
  // would lead back here before the new quests are stored. Both callers refresh the board
  // afterwards.
  fortress.CheckQuestsOnGemsSpawn = false;
  for (const auto& quest : QuestManager::Instance->GetRadiantQuestsList())
    if (quest->IsReady() && quest->takeFromToday())
      fortress.GemsSpawn(gem, fortress.QuestsListObject->position(), quest->rewardValue);
  fortress.CheckQuestsOnGemsSpawn = true;
}

// Waits for the trusted time: with a wrong local clock, the quests would be replaced at once.
engine::Routine greet(Ref<BaseManager> fortress) {
  const auto clock = TimeService::Instance;
  // Waits three seconds at most, in unscaled time, and then goes on with whatever time
  // QuestManager gives. Without a time service there is no wait.
  const double deadline = engine::time::unscaledNow() + 3;
  while (clock && !clock->IsInitialized && engine::time::unscaledNow() < deadline)
    co_await engine::nextFrame();

  // Must be read before CheckTodayQuestsToList, which stores today as the quests' day and would
  // make this false.
  const bool isNewDay = Prefs::GetInt(keys::radiantQuest_DAY) != QuestManager::now().dayOfYear();
  fortress->CheckTodayQuestsToList(-1);
  const auto quests = QuestManager::Instance->GetRadiantQuestsList();
  // The player may have opened another screen during the wait, so the state is checked only now.
  if ((isNewDay || std::ranges::any_of(quests, isReady)) &&
      fortress->StateObjects.GetCurrentState() == BaseManager::ScreenStates::_default)
    fortress->ShowDailyQuests(true);
}

}  // namespace

void BaseManager::CheckTodayQuestsToList(int forced) {
  const int today = QuestManager::now().dayOfYear();
  // -1 means that the days are counted from the saves. Any other value is used as the day itself,
  // and the saved streak isn't touched.
  const int days = forced == -1 ? consecutiveDays(today) : forced;
  EverydayQuestDayText->text(engine::texts::upper(engine::texts::translate("UI/Words/Day")) + " " +
                             std::to_string(days));
  // The bar is full on day 10; day 4 fills 0.4 of it.
  QuestDailyProgress->fillAmount(float(days) / 10);
  if (Prefs::GetInt(keys::radiantQuest_DAY) != today) {
    // The old quests have to be paid first, because makeQuestsOfToday overwrites the saved list.
    payForFinished(*this);
    makeQuestsOfToday(today, days);
  }
  const auto quests = QuestManager::Instance->GetRadiantQuestsList();
  const int count = int(quests.size());
  for (int i = 0; i < count; ++i) rowAt(*this, i)->Initialize(quests[std::size_t(i)]);
  // Surplus rows are hidden, not removed, so rowAt can use them again when there are more quests.
  for (int i = QuestsContainer->childCount() - 1; i >= count; --i)
    QuestsContainer->child(i)->setActive(false);
  display::show(NewQuestGo, count > 0);
  display::show(CompleteGo, count == 0);
  if (count > 0)
    NewQuestGo->getInChildren<engine::Label>(engine::SceneObject::Inactive::Include)
        ->text(std::to_string(count));
}

void BaseManager::greetWithQuests() {
  constexpr int raidsBeforeQuests = 6;
  const bool hasBoard = Prefs::GetInt(keys::maxRaids) > raidsBeforeQuests;
  // The list starts closed, and greet opens it later if there is something to show.
  QuestsListObject->setActive(false);
  display::show(NewQuestGo->parent(), hasBoard);
  if (hasBoard) start(greet(this));
}

void BaseManager::ShowDailyQuests(bool show) {
  if (show) {
    CheckTodayQuestsToList(-1);
    display::open(QuestsListObject);
  } else if (initialized) {
    display::close(QuestsListObject);
  } else {
    QuestsListObject->setActive(false);
  }
  UpdateDefGamepad();
  if (initialized) show::menuSound(UI_effect);
}

void BaseManager::ShowDailyQuestsWithoutChangeState(bool show) {
  if (show) CheckTodayQuestsToList(-1);
  QuestsListObject->setActive(show);
}

void BaseManager::claimFinishedQuests() {
  payForFinished(*this);
  CheckTodayQuestsToList(-1);
}

// --- For trying things out ---

void BaseManager::CompleteQuests(bool all) {
  for (const auto& quest : QuestManager::Instance->GetRadiantQuestsList()) {
    if (quest->IsReady()) continue;
    // Without `all`, only the first unfinished quest is completed, and the board isn't refreshed.
    quest->SetValue(quest->conditionValue);
    if (!all) return;
  }
  if (all) CheckTodayQuestsToList(-1);
}

void BaseManager::GenerateNewQuests(int day) {
  today = day;
  // Changes only the saved day; the quests are replaced when CheckTodayQuestsToList next finds
  // that it differs from today.
  Prefs::SetInt(keys::radiantQuest_DAY, day == -1 ? 0 : Prefs::GetInt(keys::radiantQuest_DAY) - 1);
}

void BaseManager::Debug_RemoveAllQuests() {
  // No date has day number 0, so the call below pays for finished quests and draws new ones
  // instead of leaving the board empty.
  Prefs::SetInt(keys::radiantQuest_DAY, 0);
  CheckTodayQuestsToList(-1);
}

void BaseManager::Debug_GenerateQuestsForNextDay() {
  Prefs::Increment(keys::radiantQuest_DAY);
  Prefs::Increment(keys::consecutive);
  // Passing the day skips consecutiveDays, which could clear the raised count. If the count is now
  // 4, the board shows day 5 and draws quests of level 4.
  CheckTodayQuestsToList(Prefs::GetInt(keys::consecutive) + 1);
}
