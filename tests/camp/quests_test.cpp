// Daily quests, from the draw to the journal.
#include <gtest/gtest.h>

#include <set>

#include "engine/assets/resources.h"
#include "engine/core/log.h"
#include "engine/core/time.h"
#include "engine/scene/game.h"
#include "engine/scene/scene.h"
#include "engine/ui/text/label.h"
#include "game/camp/people/quest_manager_ui.h"
#include "game/camp/people/quest_rules.h"
#include "game/camp/people/quests.h"
#include "game/dungeon/run/floor_messages.h"
#include "game/dungeon/run/game_manager.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/keys/quests.h"
#include "game/foundation/keys/run.h"
#include "game/foundation/prefs.h"
#include "game/heroes/character.h"
#include "game/heroes/statistics.h"
#include "game/monsters/mob.h"
#include "game/scenario/model/texts.h"
#include "game/ui/settings/settings_manager.h"
#include "tests/visitor.h"

using engine::Ref;
using Prefs = FileBasedPrefs;
using With = Visitor::With;
using Statistics = CharacterStatisticDatabase;

TEST(QuestRules, payByEffortWithinTheBoundsOfTheStreak) {
  const struct {
    int target, effort, day;
    bool isCommon, isRare;
    int gems;
  } cases[] = {
      {1, 2, 0, false, false, 6},    {100, 3, 0, false, false, 36}, {100, 3, 1, false, true, 44},
      {100, 3, 2, false, false, 48}, {100, 3, 5, false, true, 58},  {100, 3, 6, false, false, 61},
      {100, 3, 8, false, true, 74},  {100, 3, 9, false, false, 72}, {100, 3, -1, false, true, 87},
      {12, 3, 0, true, false, 20},   {5, 4, 0, false, false, 24},
  };
  for (const auto& c : cases)
    EXPECT_EQ(quest_rules::reward({c.target, c.isCommon, c.isRare}, c.effort,
                                  quest_rules::dayFactor(c.day)),
              c.gems)
        << c.target << " on day " << c.day;
  EXPECT_EQ(quest_rules::killTarget(25, 0.5f, true), 7);
  EXPECT_EQ(quest_rules::floorTarget(4, 0.5f, 0), 3);
  EXPECT_EQ(quest_rules::floorTarget(8, 0.5f, quest_rules::floorBonus(24)), 18);
}

class Quests : public testing::Test {
 protected:
  engine::Game game{{.content = "content", .baked = "baked", .headless = true, .seed = 3}};
  Ref<QuestManager> quests;

  Quests() { SettingsManager::StaticResetAllSettings(); }
  ~Quests() override { EXPECT_EQ(engine::log::count(engine::log::Level::Error), 0); }

  void ask(const std::string& id, int target, int gems = 30) {
    const std::string today = Prefs::GetString(keys::radiantToday, "");
    Prefs::SetString(keys::radiantToday, today + (today.empty() ? "" : "*") + id);
    Prefs::SetInt(id, target);
    Prefs::SetInt(id + "_reward", gems);
  }
  void enter() {
    engine::scenes::load("sandbox");
    game.run(0.5);
    quests = QuestManager::Instance;
  }
  static int progress(const std::string& id) { return Prefs::GetInt(id + "_value"); }
};

TEST_F(Quests, askOnlyForWhatThePlayerCanFind) {
  quests = engine::spawn(engine::resources::find<engine::SceneObject>("Run/Quests"))
               ->get<QuestManager>();
  std::set<QuestTypes> kinds;
  std::set<std::string> places;
  for (int round = 0; round < 400; ++round) {
    if (round == 200)
      for (const char* key : {"besty_count_rat", "prison", "catacombsEndless", "bld_bestiary"})
        Prefs::SetInt(key, 2);
    const auto quest = quests->GenerateQuest(round % 12);
    kinds.insert(quest->QType);
    EXPECT_EQ(quest->CurrentValue(), 0) << quest->questID;
    quest->SetValue(1);  // must not affect the next quest of this kind
    if (quest->QType == QuestTypes::KILLING_MONSTERS) {
      EXPECT_GE(round, 200);
      EXPECT_EQ(quest->questID, "0~rat");
    }
    EXPECT_TRUE(round >= 200 || quest->conditionString != "demon");
    if (quest->QType == QuestTypes::MOVE_TO_FLOOR) {
      EXPECT_TRUE(engine::scenes::exists("floor_" + quest->conditionString));
      places.insert(quest->conditionString);
      EXPECT_TRUE(round >= 200 || quest->conditionString == "catacombs");
      const bool continues = round >= 200 && quest->conditionString == "catacombs";
      EXPECT_TRUE(continues || quest->conditionValue <= 5) << quest->ToString();
    }
    EXPECT_GT(quest->conditionValue, 0) << quest->ToString();
    EXPECT_GE(quest->rewardValue, 6);
    EXPECT_EQ(quest->DescriptionID(true).find("\"\""), std::string::npos) << quest->questID;
    EXPECT_EQ(QD_ScenarioLogicFormatting::withoutTags(quest->DescriptionID(false)),
              quest->DescriptionID(true));
    Prefs::SetString(keys::radiantToday, "**" + quest->questID + "*broken*x~y*");
    const auto stored = quests->GetRadiantQuestsList();
    ASSERT_EQ(stored.size(), 1u);
    EXPECT_EQ(stored[0]->ToString(), quest->ToString());
    EXPECT_EQ(stored[0]->rewardValue, quest->rewardValue);
  }
  EXPECT_EQ(kinds.size(), 3u);
  EXPECT_EQ(places, (std::set<std::string>{"catacombs", "prison"}));
}

// A single kill in a lair reveals a creature that otherwise lives far deeper.
TEST_F(Quests, sendNobodyToCreaturesThatLiveDeeperThanHeCanGo) {
  quests = engine::spawn(engine::resources::find<engine::SceneObject>("Run/Quests"))
               ->get<QuestManager>();
  std::set<std::string> nearby;
  for (const auto* list : {&quests->mobsNames, &quests->mobsNamesRare})
    for (const auto& mob : *list) {
      Prefs::SetInt("besty_count_" + mob->creatureID, 1);
      for (const LocationData& home : mob->locations)
        if (home.location == Locations::catacombs && home.minFloor <= 5)
          nearby.insert(mob->creatureID);
    }
  std::set<std::string> hunted;
  for (int round = 0; round < 900; ++round)
    if (const auto quest = quests->GenerateQuest(0); quest->QType == QuestTypes::KILLING_MONSTERS)
      hunted.insert(quest->conditionString);
  EXPECT_EQ(hunted, nearby);
}

TEST_F(Quests, leadIntoAllLandsThatThePlayerKnows) {
  quests = engine::spawn(engine::resources::find<engine::SceneObject>("Run/Quests"))
               ->get<QuestManager>();
  std::map<std::string, Locations> homes;
  for (const auto* list : {&quests->mobsNames, &quests->mobsNamesRare})
    for (const auto& mob : *list) {
      Prefs::SetInt("besty_count_" + mob->creatureID, 1);
      homes[mob->creatureID] = mob->locations.front().location;
    }
  std::set<Locations> lands;
  std::set<std::string> goals, all;
  for (const Locations place : quests->locationsArray) {
    all.insert(engine::enumName(place));
    Prefs::SetInt(std::string(engine::enumName(place)) + "Endless", 1);
  }
  for (int round = 0; round < 900; ++round) {
    const auto quest = quests->GenerateQuest(0);
    if (quest->QType == QuestTypes::MOVE_TO_FLOOR) goals.insert(quest->conditionString);
    if (quest->QType == QuestTypes::KILLING_MONSTERS) lands.insert(homes[quest->conditionString]);
  }
  EXPECT_EQ(goals, all);
  EXPECT_EQ(lands.size(), 7u);
}

TEST_F(Quests, countEveryKillItemAndFloorAndFinishOnce) {
  ask("0~rat", 2);
  ask("1~animal", 3);
  ask("3~catacombs", 4);
  enter();
  const auto kill = [&](const char* name) {
    const auto mob = engine::spawn(engine::resources::find<engine::SceneObject>(name),
                                   {GameManager::localHero()->object().position()})
                         ->get<Mob>();
    game.run(0.1);
    mob->SetDamage(DamageStruct(100000), {.source = &GameManager::localHero()->object()});
    game.run(0.1);
  };
  kill("Mobs/Rat");
  EXPECT_EQ(progress("0~rat"), 1);
  EXPECT_EQ(progress("1~animal"), 1);
  kill("Mobs/Wolf");
  EXPECT_EQ(progress("0~rat"), 1);
  EXPECT_EQ(Prefs::GetInt(keys::todayCompleted), 0);
  kill("Mobs/Rat");
  kill("Mobs/Rat");
  EXPECT_EQ(progress("0~rat"), 2);
  EXPECT_EQ(progress("1~animal"), 3);
  EXPECT_EQ(Prefs::GetInt(keys::consecutive), 1);
  EXPECT_EQ(Prefs::GetInt(keys::radiantQuest_DAY_COMPLETED), engine::Date::local().dayOfYear());

  Prefs::SetInt(keys::ObsidianTowerMode, 1);
  GameManager::Instance->curDungLvl = 6;
  GameManager::Instance->StartInv2();
  EXPECT_EQ(progress("3~catacombs"), 0) << "it only looks like the catacombs";
  for (const int floor : {3, 1, 5, 2})
    quests->SendCondition(QuestTypes::MOVE_TO_FLOOR, "catacombs", floor);
  EXPECT_EQ(progress("3~catacombs"), 5);
  EXPECT_EQ(Prefs::GetInt(keys::todayCompleted), 3);
  EXPECT_EQ(Prefs::GetInt(keys::consecutive), 1);
  EXPECT_EQ(Statistics::GetValue_Main(Statistics::StatisticTypes::quests), 3);
}

TEST_F(Quests, areToldAfterTheFloorAndOneByOne) {
  ask("0~troll", 1);
  ask("1~demon", 1);
  enter();
  game.run(5);  // until the floor's title is gone
  quests->SendCondition(QuestTypes::KILLING_MONSTERS, "troll", 0);
  quests->SendCondition(QuestTypes::KILLING_MONSTERS_CLASS, "demon", 0);
  FloorMessages::ShowMessage("FLOOR CLEARED", {}, 2.2f);
  std::vector<std::string> told;
  for (int i = 0; i < 60; ++i) {
    game.run(0.2);
    const auto line = FloorMessages::Instance->rich_messageText;
    if (line->colour.a > 0.5f && (told.empty() || told.back() != line->text()))
      told.push_back(line->text());
  }
  ASSERT_EQ(told.size(), 3u) << testing::PrintToString(told);
  EXPECT_EQ(told[0], "FLOOR CLEARED");
  EXPECT_NE(told[1], told[2]);
}

class QuestsWith : public Quests, public testing::WithParamInterface<With> {};
INSTANTIATE_TEST_SUITE_P(EveryDevice, QuestsWith, testing::ValuesIn(Visitor::everyDevice));

TEST_P(QuestsWith, areFollowedFromTheJournalOnTheScreen) {
  const bool pad = GetParam() == With::Gamepad;
  Prefs::SetInt(keys::maxRaids, 7);
  ask("1~undead", 9);
  ask("3~prison", 5);
  Prefs::SetString("questInList0", "1~undead");
  enter();
  Visitor visitor(GetParam());
  const auto journal = QuestManagerUI::Instance;
  const auto line = [&](int i) {
    const auto label = journal->questTexts[std::size_t(i)];
    return label->object().parent()->isActive() ? label->text() : "";
  };
  EXPECT_NE(line(0).find("(0/9)"), std::string::npos);
  quests->SendCondition(QuestTypes::KILLING_MONSTERS_CLASS, "undead", 0);
  EXPECT_NE(line(0).find("(1/9)"), std::string::npos);

  pad ? visitor.press("back") : visitor.use("openBag");
  visitor.use("journalTab");
  journal->RadiantQuestsContainer->child(1)->name = "second";
  visitor.use("second");
  EXPECT_EQ(journal->selected->questID, "3~prison");
  EXPECT_FALSE(journal->offersBestiary());
  pad ? visitor.press("x") : visitor.use("FollowButton");
  EXPECT_NE(line(1), "");
  EXPECT_EQ(Prefs::GetString("questInList1", ""), "3~prison");
  pad ? visitor.press("x") : visitor.use("FollowButton");
  EXPECT_EQ(line(1), "");
  visitor.back();
}
