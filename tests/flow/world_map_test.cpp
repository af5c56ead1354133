#include "game/flow/world_map.h"

#include <gtest/gtest.h>

#include "engine/core/log.h"
#include "engine/input/devices.h"
#include "engine/scene/game.h"
#include "engine/scene/scene.h"
#include "engine/ui/control.h"
#include "engine/ui/text/label.h"
#include "game/dungeon/run/game_manager.h"
#include "game/flow/places.h"
#include "game/foundation/prefs.h"
#include "game/heroes/statistics.h"
#include "game/input/key_binding.h"
#include "game/net/lobby/network_connect_manager.h"
#include "game/ui/kit/tooltip.h"
#include "game/ui/pages/fallen_heroes.h"
#include "game/ui/pages/world_map_tabs.h"
#include "game/ui/popups/warning_popup.h"
#include "game/ui/rows/location_row.h"
#include "tests/start.h"
#include "tests/visitor.h"

using Prefs = FileBasedPrefs;
using With = Visitor::With;
using Values = std::vector<std::pair<std::string, int>>;

namespace {

class WorldMap : public testing::Test {
 protected:
  engine::Game game{{.content = "content", .baked = "baked", .headless = true, .seed = 1}};

  ~WorldMap() override { EXPECT_EQ(engine::log::count(engine::log::Level::Error), 0); }

  void open(const Values& stored) {
    for (const auto& [key, value] : stored) Prefs::SetInt(key, value);
    engine::scenes::load("world");
    ASSERT_TRUE(arrivesAt("world"));
  }
  static void expect(const Values& values) {
    for (const auto& [key, value] : values) EXPECT_EQ(Prefs::GetInt(key, -77), value) << key;
  }
  static std::string text(const char* name) {
    return Visitor::find(name)->get<engine::Label>()->text();
  }
  static bool isUsable(const char* name) {
    return Visitor::find(name)->get<engine::Control>()->isUsable();
  }
  // Returns whether the game asked first, because a run on a deeper floor would be lost.
  bool startOnFloor10() {
    WorldManager::Instance->ButtonStartDeep(10);
    const auto question = engine::findFirst<WarningPopup>();
    if (!question) return false;
    game.run(0.7);
    question->Btn_Confirm();
    return true;
  }
};

const Values everywhere{{"bld_base", 1},      {"catacombs", 1},     {"catacombsEndless", 12},
                        {"cryptEndless", 1},  {"catacombsBoss", 1}, {"SlimeBoss", 3},
                        {"prison", 1},        {"prisonEndless", 1}, {"prisonBoss", 1},
                        {"tombEndless", 1},   {"waterDung", 1},     {"waterDungEndless", 1},
                        {"waterDungBoss", 1}, {"ruins", 1},         {"ruinsEndless", 1},
                        {"altarOfLight", 1}};

}  // namespace

TEST_F(WorldMap, aNewHeroGoesDownWithAnyDevice) {
  for (const With device : Visitor::everyDevice) {
    open({{"catacombs", 1},
          {"curDeep", 1},
          {"counter_coins", 9},
          {"0_raidBaselineActive", 1},  // a run that was ended on its result screen
          {"helloFromGates", 1},        // after leaving through a gate
          {"Endless", 1}});
    expect({{"0_raidBaselineActive", 0}, {"helloFromGates", 0}});
    EXPECT_EQ(text("locationsCounter"), "Locations found: 1 of 15");
    Visitor(device).use("Btn_Start");
    expect({{"CurLocation_0", 0}, {"Endless", 0}, {"counter_coins", 0}, {"ObsidianTowerMode", 0}});
    ASSERT_TRUE(arrivesAt("floor_catacombs"));
    EXPECT_EQ(GameManager::Instance->curDungLvl, 1);
  }
}

TEST_F(WorldMap, aHeroWhoWasDeepEnoughCanBeginDeeper) {
  for (const With device : Visitor::everyDevice) {
    open(everywhere);
    Visitor visitor(device);
    visitor.use("catacombsEndless");
    EXPECT_EQ(text("locationTitle"), "Catacomb Stairs");
    EXPECT_FALSE(Visitor::find("but_rating"));  // no platform would show the ranking
    device == With::Gamepad ? visitor.press("lefttrigger") : visitor.use("tabDepths");
    EXPECT_FALSE(isUsable("Btn_Start"));  // normal difficulty: only the list of floors leads down
    EXPECT_FALSE(isUsable("but25"));
    visitor.use("but10");
    ASSERT_TRUE(arrivesAt("floor_catacombs"));
    EXPECT_EQ(GameManager::Instance->curDungLvl, 10);
    expect({{"Endless", 1}, {"CurLocation_0", 1}, {"addClearedFloors_0_1", 10}});
  }
}

TEST_F(WorldMap, aPlaceWithoutARoadCannotBeEntered) {
  open(everywhere);
  Visitor visitor(With::Gamepad);  // scrolls the map when needed
  for (const auto& entry : WorldManager::Instance->locationsList) {
    if (!entry->object().isActive()) continue;
    visitor.use(entry->object().name);
    const bool isOpen = entry->location == Locations::obsidianTower ||
                        engine::scenes::exists("floor_" + engine::enumName(entry->location));
    EXPECT_EQ(isUsable("Btn_Start"), isOpen) << entry->object().name;
    EXPECT_EQ(!Visitor::find("closedNotice"), isOpen) << entry->object().name;
  }
  visitor.use("obsidianTowerEndless");
  EXPECT_EQ(text("Btn_Start/text"), "TOWER");
  visitor.use("catacombsBoss");
  EXPECT_EQ(text("locationTitle"), "Slime's Lair III");
  EXPECT_TRUE(text("locationDesc").ends_with("come back stronger: level 3."));
}

TEST_F(WorldMap, hallsOfBossesAreEnteredAgain) {
  for (const char* hall : {"catacombsBoss", "prisonBoss", "waterDungBoss"}) {
    open(everywhere);
    Visitor visitor(With::Mouse);
    visitor.use(hall);
    visitor.use("Btn_Start");
    EXPECT_TRUE(arrivesAt("floor_" + std::string(hall)));
  }
}

TEST_F(WorldMap, victoriesOpenPlaces) {
  const struct {
    Values before, after;
  } cases[] = {
      {{{"ruinsEndless", 1}, {"altarOfLight", 1}},
       {{"dirtDungEndless", 1}, {"obsidianTowerEndless", 1}, {"tombEndless", 1}}},
      {{{"GhostBoss", 2}}, {{"tombEndless", 1}, {"waterDung", 1}}},
      {{{"GhostBoss", 1}}, {{"tombEndless", 0}, {"waterDung", 0}}},
      {{{"GhostBoss", 2}, {"1.35checkTombAndGarden", 1}}, {{"tombEndless", 0}}},
      {{{"ruinsEndless", 1}, {"altarOfLight", 1}, {"dirtDungEndless", 7}},
       {{"dirtDungEndless", 7}}},
      {{{"ruinsEndless", 1}}, {{"dirtDungEndless", 0}, {"obsidianTowerEndless", 0}}},
  };
  for (const auto& [before, after] : cases) {
    Prefs::DeleteAll();
    open(before);
    for (const auto& [key, value] : after) EXPECT_EQ(Prefs::GetInt(key), value) << key;
  }
}

TEST_F(WorldMap, theFallenAreRememberedWhereTheyFell) {
  Prefs::SetString("DeadCharacterData_0",
                   R"({"location":0,"endlessDung":true,"floor":7,"equipment":["{}"]})");
  Prefs::SetString("DeadCharacterData_2",
                   R"({"location":0,"endlessDung":true,"floor":0,"equipment":["{}"]})");
  Prefs::SetString("DeadCharacterData_1",
                   R"({"location":0,"endlessDung":true,"floor":3,"equipment":[]})");
  Prefs::SetString("DeadCharacterData_3",  // the fortress still has what it had lent him
                   R"({"location":0,"endlessDung":true,"floor":4,)"
                   R"("equipment":["{\"wasCreatedInFortress\":true}"]})");
  open(everywhere);
  const auto groups = engine::findAll<WorldMap_DeadCharPreview>();
  ASSERT_EQ(groups.size(), 1);
  EXPECT_TRUE(groups[0]->object().isBelow(*engine::findByName("catacombsEndless")));
  const bool shown[] = {true, false, true, true, false, false};
  for (std::size_t i = 0; i < 6; ++i) EXPECT_EQ(groups[0]->charPreview[i]->isActive(), shown[i]);
  EXPECT_EQ(groups[0]->floorNumbers[0]->text(), "7");
  EXPECT_EQ(groups[0]->floorNumbers[2]->text(), "");
  EXPECT_FALSE(Prefs::HasKey("DeadCharacterData_1"));
  WorldManager::Instance->ButtonLocation(1);
  const auto tells = [](const char* words) {
    return WorldManager::Instance->locationDesc->text().find(words) != std::string::npos;
  };
  EXPECT_TRUE(tells("here: Warrior (floor 7), Wizard. Only a raid without friends"));
  for (int i = 0; i < 2; ++i) WorldManager::Instance->ToggleHideLocations();
  EXPECT_TRUE(groups[0]->charPreview[0]->isActive());
  EXPECT_EQ(groups[0]->floorNumbers[0]->text(), "7");
  // The hero screen uses the same name for the place.
  for (const auto& entry : WorldManager::Instance->locationsList)
    if (entry->Endless)
      EXPECT_EQ(WorldPlace::endlessTitle(engine::enumName(entry->location)), entry->Name());
  // Two players on one screen can find the body, and no friends can join them.
  engine::input::fake::connectPad();
  KeyBinding::Instance->AutoAddSecondPlayer();
  WorldManager::Instance->ButtonLocation(1);
  EXPECT_TRUE(tells("Wizard."));
  EXPECT_FALSE(tells("without friends"));
}

TEST_F(WorldMap, anImpatientPlayerSetsOutOnce) {
  using Statistics = CharacterStatisticDatabase;
  open(everywhere);
  Visitor visitor(With::Gamepad);
  visitor.use("catacombsEndless");
  visitor.press("lefttrigger");
  visitor.use("but10");
  visitor.press("a");
  visitor.press("start");
  ASSERT_TRUE(arrivesAt("floor_catacombs"));
  EXPECT_EQ(GameManager::Instance->curDungLvl, 10);
  EXPECT_EQ(Statistics::GetValue_Main(Statistics::StatisticTypes::allRaids), 1);
}

TEST_F(WorldMap, choosesThePlaceOfARaidUnderWay) {
  const struct {
    const char *raid, *chosen;
  } cases[] = {{"", "ruins"},
               {R"({"locationName":"floor_prison"})", "prison"},
               {R"({"locationName":"floor_prison","endlessDung":true})", "catacombsEndless"},
               {R"({"locationName":"floor_nowhere"})", "ruins"},
               {R"({"locationName":"nowhere"})", "ruins"}};
  for (const auto& c : cases) {
    SCOPED_TRACE(c.raid);
    Prefs::SetString("NeedLoading_ReturnToTheFortress_0", c.raid);
    Prefs::SetInt("CurLocation_0", 11);
    Prefs::SetInt("CurDeepChar_0_location_1", 6);
    Prefs::SetInt("addClearedFloors_0_1", 5);
    Prefs::SetInt("addClearedFloors_0_2", 5);
    open(everywhere);
    EXPECT_EQ(WorldManager::Instance->selected().object().name, c.chosen);
    // Without a run in progress, no floors have been skipped.
    expect({{"addClearedFloors_0_1", *c.raid ? 5 : 0}, {"addClearedFloors_0_2", 0}});
  }
}

TEST_F(WorldMap, leadsOnceToThePlaceThatAVictoryOpened) {
  open({{"catacombs", 1}, {"prison", 1}});
  EXPECT_EQ(WorldManager::Instance->selected().object().name, "catacombs");
  Prefs::SetString("newPlace", "prison");
  const struct {
    const char *raid, *chosen;
  } visits[] = {
      {R"({"locationName":"floor_catacombs"})", "catacombs"}, {"", "prison"}, {"", "catacombs"}};
  for (const auto& [raid, chosen] : visits) {
    Prefs::SetString("NeedLoading_ReturnToTheFortress_0", raid);
    engine::scenes::load("world");
    ASSERT_TRUE(arrivesAt("world"));
    EXPECT_EQ(WorldManager::Instance->selected().object().name, chosen);
    Visitor visitor(With::Mouse);
    visitor.use("catacombs");
    visitor.back();
    ASSERT_TRUE(arrivesAt("characters"));
  }

  Prefs::SetString("newPlace", "prison");
  Prefs::SetInt("curCharAlt", 2);
  engine::input::fake::connectPad();
  KeyBinding::Instance->AutoAddSecondPlayer();
  for (const auto& [raid, chosen] : {visits[0], visits[1]}) {
    Prefs::SetString("NeedLoading_ReturnToTheFortress_2", raid);
    open({});
    ASSERT_TRUE(KeyBinding::isSplitScreen());
    EXPECT_EQ(WorldManager::Instance->selected().object().name, chosen);
  }

  // Both players continue where the first hero was.
  Prefs::SetString("NeedLoading_ReturnToTheFortress_0", R"({"locationName":"floor_prison"})");
  Prefs::SetString("NeedLoading_ReturnToTheFortress_2", R"({"locationName":"floor_catacombs"})");
  open({});
  EXPECT_EQ(WorldManager::Instance->selected().object().name, "prison");
}

TEST_F(WorldMap, countsTheFloorsThatAHeroSkipped) {
  const struct {
    int deep, cleared, skipped, record;
    float ring;
    int skippedAfter;  // after starting on floor 10
  } cases[] = {{-1, 0, 0, 25, 0.5f, 10}, {46, 20, 25, 30, 0.4f, 10}, {6, 1, 5, 12, 0, 5}};
  Prefs::SetString("NeedLoading_ReturnToTheFortress_0",
                   R"({"locationName":"floor_catacombs","endlessDung":true})");
  for (const auto& c : cases) {
    SCOPED_TRACE(c.deep);
    open({{"catacombsBoss", 1},
          {"CurLocation_0", 1},
          {"CurDeepChar_0_location_1", c.deep},
          {"CurClearedChar_0_location_1", c.cleared},
          {"addClearedFloors_0_1", c.skipped},
          {"catacombsEndless", c.record}});
    const WorldManager& map = *WorldManager::Instance;
    if (c.ring > 0) {
      EXPECT_FLOAT_EQ(map.worldMap_Tabs->deepProgressResult->fillAmount(), c.ring);
    }
    EXPECT_EQ(startOnFloor10(), c.deep > 10);
    expect({{"addClearedFloors_0_1", c.skippedAfter}, {"curDeep", 10}});
  }
}

TEST_F(WorldMap, bothPlayersSkipTheFloorsAboveADeeperStart) {
  open({});
  engine::input::fake::connectPad();
  KeyBinding::Instance->AutoAddSecondPlayer();
  Prefs::SetString("NeedLoading_ReturnToTheFortress_0",
                   R"({"locationName":"floor_catacombs","endlessDung":true})");
  const struct {
    int own, chosen;  // own: the first hero's floor, or -1; chosen: the start; 0: that floor
    int skipped;
  } cases[] = {{-1, 10, 10}, {46, 10, 10}, {46, 0, 25}};
  for (const auto& c : cases) {
    SCOPED_TRACE(std::to_string(c.own) + ", " + std::to_string(c.chosen));
    open({{"catacombsBoss", 1},
          {"catacombsEndless", 25},
          {"curCharAlt", 2},
          {"CurLocation_0", 1},
          {"CurDeepChar_0_location_1", c.own},
          {"addClearedFloors_0_1", 25}});
    ASSERT_TRUE(KeyBinding::isSplitScreen());
    if (c.chosen)
      startOnFloor10();
    else
      WorldManager::Instance->ButContinue();
    expect({{"addClearedFloors_0_1", c.skipped}, {"addClearedFloors_2_1", c.skipped}});
  }
}

TEST_F(WorldMap, twoGoOnFromTheDeeperOfTheirRaids) {
  open({});
  engine::input::fake::connectPad();
  KeyBinding::Instance->AutoAddSecondPlayer();
  for (const auto& [first, second] : {std::pair(12, 3), {3, 12}, {-1, 12}}) {
    SCOPED_TRACE(first);
    for (const char* hero : {"0", "2"})
      Prefs::SetString(std::string("NeedLoading_ReturnToTheFortress_") + hero,
                       R"({"locationName":"floor_catacombs","endlessDung":true})");
    open({{"catacombsEndless", 25},
          {"curCharAlt", 2},
          {"CurLocation_0", 1},
          {"CurDeepChar_0_location_1", first},
          {"CurDeepChar_2_location_1", second}});
    WorldManager::Instance->ButContinue();
    expect({{"curDeep", 12}});
  }
}

TEST_F(WorldMap, aRestartedRunBeginsWhereItBegan) {
  for (const int floor : {0, 10}) {
    for (const auto& [key, value] : everywhere) Prefs::SetInt(key, value);
    Prefs::SetInt("CurLocation_0", 1);
    Prefs::SetInt("oldCurDeep", floor);
    Prefs::SetInt("reloadDung", 1);
    engine::scenes::load("world");
    ASSERT_TRUE(arrivesAt("floor_catacombs"));
    EXPECT_EQ(GameManager::Instance->curDungLvl, std::max(floor, 1));
    expect({{"Endless", 1}, {"reloadDung", 0}});
  }

  // With friends, the hero was in a place that he cannot enter alone.
  Prefs::DeleteAll();
  open({{"catacombs", 1}, {"CurLocation_0", 12}, {"reloadDung", 1}});
  EXPECT_EQ(WorldManager::Instance->selected().object().name, "catacombs");
  // After preparing for another raid, the player can choose a place.
  WorldManager::Instance->ButBack();
  ASSERT_TRUE(arrivesAt("characters"));
  engine::scenes::load("world");
  game.run(3);
  EXPECT_EQ(engine::scenes::active()->name(), "world");
}

TEST_F(WorldMap, aRaidAloneIsNotThatOfARoomThatWasLeft) {
  open({{"catacombs", 1}});
  Prefs::SetInt("Endless", 1);  // left over from the room
  NetworkConnectManager::Instance->Btn_CloseNetwork();
  WorldManager::Instance->ButContinue();
  expect({{"Endless", 0}});
}

TEST_F(WorldMap, difficultyStopsAtBothEndsAndOpensTheDepths) {
  open(everywhere);
  Visitor visitor(With::Mouse);
  visitor.use("catacombsEndless");
  visitor.use("tabDepths");
  for (const char* level : {"NIGHTMARE", "INFERNO", "INFERNO"}) {
    visitor.use("difficulty/btn_next");
    EXPECT_EQ(text("txt_title"), level);
    EXPECT_TRUE(isUsable("Btn_Start"));
    const auto tip = TipsManager::Instance->tip;
    EXPECT_TRUE(tip->object().isActiveInHierarchy()) << "what it means stays unsaid";
    EXPECT_NE(tip->text().find(level), std::string::npos);
  }
  for (const char* level : {"NIGHTMARE", "NORMAL", "NORMAL"}) {
    visitor.use("difficulty/btn_prev");
    EXPECT_EQ(text("txt_title"), level);
  }
  EXPECT_FALSE(isUsable("Btn_Start"));
}

TEST_F(WorldMap, theExchangeTakesWhatItGives) {
  for (const With device : Visitor::everyDevice) {
    open({{"catacombs", 1}, {"gems", 150}, {"money", 400}});
    Visitor visitor(device);
    visitor.use("gold/more");
    game.run(0.4);
    EXPECT_FALSE(isUsable("BuyGold2"));
    EXPECT_FALSE(isUsable("BuyGems1"));
    visitor.use("BuyGold1");
    EXPECT_EQ(text("question/title"), "Buy 2,500 gold for 100 gems?");
    visitor.back();
    expect({{"gems", 150}, {"money", 400}});
    game.run(0.3);
    visitor.use("BuyGold1");
    game.run(0.3);
    device == With::Gamepad ? visitor.press("a") : visitor.use("btn_confirm");
    expect({{"gems", 50}, {"money", 2900}});
    EXPECT_EQ(text("gold/text"), "2,900");
    game.run(0.4);
    EXPECT_FALSE(isUsable("BuyGold1"));
    visitor.back();
    game.run(0.5);
    EXPECT_FALSE(Visitor::find("BuyGold1"));
    EXPECT_EQ(engine::scenes::active()->name(), "world");
  }
}

TEST_F(WorldMap, anotherPlaceIsChosenWhileThePanelShowsDepths) {
  open(everywhere);
  Visitor visitor(With::Mouse);
  for (const char* name : {"catacombsEndless", "tabDepths", "cryptEndless", "tabPlace"})
    visitor.use(name);
  EXPECT_TRUE(Visitor::find("cryptEndless/chosenMark"));
}

TEST_F(WorldMap, randomInputBreaksNothing) {
  open(everywhere);
  WorldManager::Instance->btn_Next->setEnabled(false);
  Visitor(With::Mouse).mash(300, 5);
}
