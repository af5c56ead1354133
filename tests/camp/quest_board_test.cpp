// The fortress's quest board: which quests it draws, what it pays, and several days in a row.
#include <gtest/gtest.h>

#include <set>

#include "engine/core/log.h"
#include "engine/core/time.h"
#include "engine/scene/game.h"
#include "engine/scene/scene.h"
#include "engine/storage/store.h"
#include "engine/ui/text/label.h"
#include "game/camp/fortress/base_manager.h"
#include "game/camp/people/quest_base_menu_button.h"
#include "game/camp/people/quests.h"
#include "game/flow/trusted_time.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/keys/quests.h"
#include "game/foundation/prefs.h"
#include "game/ui/settings/settings_manager.h"
#include "tests/scratch.h"
#include "tests/start.h"
#include "tests/visitor.h"

using engine::Date;
using engine::Ref;
using Prefs = FileBasedPrefs;
using With = Visitor::With;

// Plays the fortress with a pretended date, so that days pass only when a test says so. It starts
// at noon on 11 May 2026, the 131st day of the year.
class QuestBoard : public testing::Test {
 protected:
  engine::Game game{{.content = "content", .baked = "baked", .headless = true, .seed = 3}};
  Ref<BaseManager> fortress;

  QuestBoard() {
    Date::pretend(Date::of(2026, 5, 11, 12));
    SettingsManager::StaticResetAllSettings();
    Prefs::SetInt(keys::maxRaids, 7);
    Prefs::SetInt("besty_count_rat", 3);
  }
  ~QuestBoard() override {
    EXPECT_EQ(engine::log::count(engine::log::Level::Error), 0);
    // The pretended date isn't part of the game object and would otherwise carry over into the
    // next test.
    Date::pretend({});
  }

  // Each return reloads the scene, so the reference to the fortress is renewed along with it.
  void comeHome() {
    skipLessons();
    engine::scenes::load("Base");
    game.run(4);
    fortress = BaseManager::Instance;
  }
  static void turnTo(Date date) {
    Date::pretend(date);
    TimeService::Instance->SetOfflineMode();  // or it would ignore the new date
  }
  static std::vector<Ref<Quest>> today() { return QuestManager::Instance->GetRadiantQuestsList(); }
  // The index refers to the quests still on the list. Paid ones leave it, so after two payments
  // the last quest is number 0.
  static void finish(int i) { today().at(std::size_t(i))->SetValue(1000); }
  static int gems() { return Prefs::GetInt(keys::gems); }
  bool isOpen() const { return fortress->QuestsListObject->isActive(); }
};

class QuestBoardWith : public QuestBoard, public testing::WithParamInterface<With> {};
INSTANTIATE_TEST_SUITE_P(EveryDevice, QuestBoardWith, testing::ValuesIn(Visitor::everyDevice));

TEST_P(QuestBoardWith, greetsWithThreeQuestsAndPaysEachOnce) {
  comeHome();
  EXPECT_TRUE(isOpen());
  // A set drops duplicates, so three entries mean three different quests.
  std::set<std::string> ids;
  for (const auto& quest : today()) ids.insert(quest->questID);
  EXPECT_EQ(ids.size(), 3u);
  Visitor visitor(GetParam());
  visitor.back();
  game.run(0.5);
  EXPECT_FALSE(isOpen());

  finish(0);
  finish(2);
  // Read before claiming, since a paid quest can't be asked any more.
  const int first = today()[0]->rewardValue, third = today()[2]->rewardValue;
  comeHome();
  EXPECT_TRUE(isOpen());
  // The gamepad takes both rewards with one press, the other devices one at a time, so the checks
  // differ until the second press below.
  if (GetParam() == With::Gamepad)
    visitor.press("y");  // takes all rewards
  else
    visitor.use("getRewardButton");
  game.run(6);
  EXPECT_EQ(gems(), GetParam() == With::Gamepad ? first + third : first);
  EXPECT_EQ(today().size(), GetParam() == With::Gamepad ? 1u : 2u);
  if (GetParam() != With::Gamepad) visitor.use("getRewardButton");
  game.run(6);
  EXPECT_EQ(gems(), first + third);
  ASSERT_EQ(today().size(), 1u);
  finish(0);
  const int last = today()[0]->rewardValue;
  fortress->claimFinishedQuests();
  game.run(6);
  // With all quests paid, the board must stay closed on the next return, and no reward may come
  // twice.
  comeHome();
  EXPECT_EQ(gems(), first + third + last);
  EXPECT_TRUE(today().empty());
  EXPECT_FALSE(isOpen());
}

TEST_F(QuestBoard, paysYesterdaysQuestsAndCountsDaysInARow) {
  comeHome();
  finish(1);
  const int reward = today()[1]->rewardValue;
  Prefs::SetInt(keys::consecutive, 3);
  // The 131st day is 11 May (31 + 28 + 31 + 30 + 11), so one minute past the next midnight already
  // counts as the following day: three days in a row and now "DAY 4".
  Prefs::SetInt(keys::radiantQuest_DAY_COMPLETED, 131);
  turnTo(Date::of(2026, 5, 12, 0, 1));
  comeHome();
  EXPECT_EQ(fortress->EverydayQuestDayText->text(), "DAY 4");
  game.run(6);
  // Yesterday's reward arrives without being claimed, and three quests without progress take the
  // place of the old ones.
  EXPECT_EQ(gems(), reward);
  EXPECT_EQ(today().size(), 3u);
  for (const auto& quest : today()) EXPECT_EQ(quest->CurrentValue(), 0);
  // The 13th is left out, which breaks the row.
  turnTo(Date::of(2026, 5, 14, 8));
  comeHome();
  EXPECT_EQ(fortress->EverydayQuestDayText->text(), "DAY 1");
  EXPECT_EQ(Prefs::GetInt(keys::consecutive), 0);

  Prefs::SetInt(keys::consecutive, 6);
  // Day 365 is followed by day 1, so the turn of the year must not look like a gap.
  Prefs::SetInt(keys::radiantQuest_DAY_COMPLETED, Date::of(2026, 12, 31).dayOfYear());
  turnTo(Date::of(2027, 1, 1, 9));
  comeHome();
  EXPECT_EQ(fortress->EverydayQuestDayText->text(), "DAY 7");
}

TEST_F(QuestBoard, countsVisitsOnDaysInARow) {
  comeHome();
  const struct {
    // The streak is the value expected after each visit. A second visit on one day changes
    // nothing, the value stops at 5, and a gap sets it to 1. The last rows cross ends of months:
    // 28 February to 1 March is one day in 2026, but 30 May to 1 June leaves out the 31st.
    int month, day, streak;
  } visits[] = {{1, 29, 0}, {1, 30, 1}, {1, 30, 1}, {1, 31, 2}, {2, 1, 3},  {2, 1, 3},
                {2, 2, 4},  {2, 3, 5},  {2, 4, 5},  {2, 6, 1},  {2, 28, 1}, {3, 1, 2},
                {4, 30, 1}, {5, 1, 2},  {5, 30, 1}, {6, 1, 1}};
  for (const auto& [month, day, streak] : visits) {
    turnTo(Date::of(2026, month, day, 9));
    fortress->CheckEveryday();
    EXPECT_EQ(Prefs::GetInt("dailyXP"), streak) << month << "-" << day;
  }
  EXPECT_EQ(BaseManager::XP_Bonus(5), 200);
  EXPECT_EQ(BaseManager::XP_Bonus(1), 100);
}

// A killed game leaves only what is on the disk at that moment.
TEST(QuestPay, comesOnceHoweverOftenTheGameIsKilled) {
  const std::string folder = newScratchFolder();
  // Each game has a numbered folder: game 0 writes to "0", and its copy in "1" is where game 1
  // begins.
  const auto data = [&](int game) { return folder + "/" + std::to_string(game); };
  const auto killedAfter = [&](int number, auto&& deed) {
    engine::Game game{{.content = "content",
                       .baked = "baked",
                       .data = data(number),
                       .headless = true,
                       .seed = std::uint64_t(number + 1)}};
    deed(game);
    engine::store::flushNow();
    // Copied while the game is still running, so anything it writes on closing stays in its own
    // folder and the next game never sees it.
    copyStore(data(number), data(number + 1));
  };
  int reward = 0;
  killedAfter(0, [&](engine::Game& game) {
    SettingsManager::StaticResetAllSettings();
    Prefs::SetInt(keys::maxRaids, 7);
    skipLessons();
    engine::scenes::load("Base");
    game.run(4);
    const auto quest = QuestManager::Instance->GetRadiantQuestsList().at(0);
    reward = quest->rewardValue;
    quest->SetValue(quest->conditionValue);
  });
  killedAfter(1, [&](engine::Game& game) {
    skipLessons();
    engine::scenes::load("Base");
    game.run(4);
    BaseManager::Instance->claimFinishedQuests();
    game.run(0.5);  // some gems are still flying, others have not started
  });
  // The amount must be exact, neither lost nor doubled. The claim in game 2 is there to tempt a
  // second payment, which game 3 would find.
  for (int number : {2, 3})
    killedAfter(number, [&](engine::Game& game) {
      skipLessons();
      engine::scenes::load("Base");
      game.run(4);
      EXPECT_EQ(Prefs::GetInt(keys::gems), reward);
      BaseManager::Instance->claimFinishedQuests();
    });
  removeScratchFolder(folder);
}
