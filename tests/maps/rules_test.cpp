/*
 * Plays small maps in a game without a window and checks what their rules do to a hero: his class,
 * his deaths and returns, the map's edge, what he earns or loses, and the ways out. A test gives
 * JSON settings and triggers to play(), which stores a complete map in a preference and loads the
 * scene that reads it. die() then reports a defeat to that map's scenario runtime, and the outcome
 * is read from the hero, the result screen and the preferences. Preferences outlast a map load, so
 * the values a test depends on must be set before play().
 */
#include <gtest/gtest.h>

#include <set>

#include "engine/assets/resources.h"
#include "engine/core/log.h"
#include "engine/core/time.h"
#include "engine/input/devices.h"
#include "engine/scene/game.h"
#include "engine/scene/scene.h"
#include "engine/ui/text/label.h"
#include "game/dungeon/run/floor_messages.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/run/purse.h"
#include "game/dungeon/usables/trader.h"
#include "game/dungeon/usables/usable_object.h"
#include "game/flow/fading.h"
#include "game/foundation/autosave.h"
#include "game/foundation/keys/buildings.h"
#include "game/foundation/keys/maps.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/keys/raid.h"
#include "game/foundation/keys/run.h"
#include "game/foundation/keys/saves.h"
#include "game/foundation/keys/settings.h"
#include "game/foundation/prefs.h"
#include "game/heroes/character.h"
#include "game/heroes/control/player_controller.h"
#include "game/heroes/statistics.h"
#include "game/items/equipment.h"
#include "game/items/items_data_base.h"
#include "game/maps/play.h"
#include "game/maps/play/death_rules.h"
#include "game/maps/play/respawn_place.h"
#include "game/scenario/runtime/runtime.h"
#include "game/scenario/runtime/zone.h"
#include "game/ui/inventory/inventory_manager.h"
#include "game/ui/result/death_screen.h"
#include "game/ui/sheet/attributes.h"
#include "game/ui/sheet/sheet.h"
#include "tests/maps/fixtures.h"
#include "tests/start.h"
#include "tests/visitor.h"

using engine::Ref;
using engine::Vec2;

namespace {

// gtest builds a new fixture for each test, so each starts its own game. Time passes only through
// frames() and game.run(), which lets a test decide how far things have got before it looks.
class MapRules : public testing::Test {
 protected:
  engine::Game game{{.content = "content", .baked = "baked", .headless = true}};

  void frames(int n) {
    for (int i = 0; i < n; ++i) game.frame();
  }
  // Turns the two JSON fragments into a whole map and stores it before loading the scene, because
  // the scene reads it from there. The 30 frames let the map start. With a class selection there
  // may still be no hero afterwards, so check hero() before using him.
  void play(const std::string& settings, const std::string& scenario = "") {
    if (hero()) engine::destroy(&hero()->object());  // he would be taken along
    FileBasedPrefs::SetString(keys::customMapDATA, roomMap(settings, scenario));
    engine::scenes::load("CUSTOM_MAP");
    frames(30);
  }
  // Null while a class is still being chosen. place() doesn't check for that, so it needs a hero
  // on the map.
  static Ref<Character> hero() { return GameManager::localHero(); }
  static Vec2 place() { return hero()->object().position(); }
  // Reports the defeat to the runtime instead of lowering the hero's health. The 90 frames leave
  // time for either outcome, a return or the result screen. A test that must look sooner calls
  // HandleDefeat() itself.
  void die() {
    CustomMapManager::Current()->scenarioRuntime->HandleDefeat();
    frames(90);
  }
};

}  // namespace

// A case holds the settings, the class the hero must have and the number left in curChar. Without
// settings the stored 3 decides and stays, which gives HUNTER. A fixed class overwrites it, so
// BERSERKER leaves 4. A selection with a single allowed class needs no menu: ARCHER stands there
// right after play() and leaves 1.
TEST_F(MapRules, aMapSetsItsHeroClass) {
  const struct {
    const char* start;
    CharacterClasses hero;
    int stored;
  } cases[] = {
      {"", CharacterClasses::HUNTER, 3},
      {R"("startCharacterMode": "FixedClass", "fixedClass": "BERSERKER")",
       CharacterClasses::BERSERKER, 4},
      {R"("startCharacterMode": "ClassSelection", "allowedClasses": ["ARCHER"])",
       CharacterClasses::ARCHER, 1},
  };
  for (const auto& one : cases) {
    // Set again in each round, because a map may store its own class: after BERSERKER a 4 would
    // stand here.
    FileBasedPrefs::SetInt(keys::curChar, 3);
    play(std::string(R"("startSettings": {)") + one.start + "}");
    ASSERT_TRUE(hero()) << one.start;
    EXPECT_EQ(hero()->charClass, one.hero) << one.start;
    EXPECT_EQ(FileBasedPrefs::GetInt(keys::curChar), one.stored) << one.start;
    EXPECT_EQ(place(), Vec2(3, 8));
  }
  // The hero is removed and another scene loaded before the preference changes, so that the 9
  // meets a newly made hero and not the one from the loop.
  engine::destroy(&hero()->object());
  engine::scenes::load("EDITOR_Scene_New");
  frames(2);
  FileBasedPrefs::SetInt(keys::curChar, 9);  // a class from another version
  play("");
  EXPECT_EQ(hero()->charClass, CharacterClasses::NECROM);
}

TEST_F(MapRules, aMapEndsAtItsEdgeAlsoWithoutWalls) {
  play("");
  for (const char* key : {"A", "S", "D", "W"}) {
    engine::input::fake::key(key, true);
    game.run(5);
    engine::input::fake::key(key, false);
    // For "D" both are true, so x is compared with 11. For "S" both are false, so y is compared
    // with 1.
    const bool isAcross = *key == 'A' || *key == 'D', isFar = *key == 'D' || *key == 'W';
    EXPECT_NEAR(isAcross ? place().x : place().y, isFar ? 11 : 1, 0.5f) << key;
  }
}

// The map starts only after the selection.
TEST_F(MapRules, thePlayerChoosesAmongTheClassesOfTheMap) {
  for (const auto device : Visitor::everyDevice) {
    engine::log::forget();
    // NECROM is listed twice and ARCHER not at all: the menu must cope with the duplicate and must
    // not offer a class the map leaves out.
    play(R"("startSettings": {"startCharacterMode": "ClassSelection",
             "allowedClasses": ["NECROM", "WARRIOR", "NECROM"]})");
    Visitor visitor(device);
    frames(60);
    EXPECT_FALSE(hero());
    EXPECT_EQ(engine::time::scale(), 0);
    // Going back must not close the menu, since the map can't start without a class.
    visitor.back();
    EXPECT_EQ(engine::time::scale(), 0);
    EXPECT_FALSE(Visitor::find("ARCHER"));
    visitor.use("NECROM");
    frames(90);
    ASSERT_TRUE(hero());
    EXPECT_EQ(hero()->charClass, CharacterClasses::NECROM);
    EXPECT_EQ(engine::time::scale(), 1);
    EXPECT_TRUE(GameManager::isInGame());
    EXPECT_TRUE(hero()->ctrl->canMove);
    EXPECT_FALSE(Visitor::find("title"));
    EXPECT_FALSE(engine::findByName("QD_CustomMapClassSelectionMenu"));
    EXPECT_EQ(engine::log::count(engine::log::Level::Error), 0);
  }
  // The scene may also end before a class was selected.
  storeOption(keys::lang, 4);  // German
  play(R"("startSettings": {"startCharacterMode": "ClassSelection"})");
  EXPECT_EQ(engine::time::scale(), 0);
  const auto isShown = [](const std::string& text) {
    return std::ranges::any_of(engine::findAll<engine::Label>(),
                               [&](const auto& label) { return label->text() == text; });
  };
  for (const char* text : {"Wähle eine Klasse", "Krieger"}) EXPECT_TRUE(isShown(text)) << text;
  // Loading a map over the open menu must set the time scale back to 1. Left at 0, the new map
  // would stand still.
  play("");
  EXPECT_EQ(engine::time::scale(), 1);
  EXPECT_TRUE(GameManager::isInGame());
}

TEST_F(MapRules, aHeroComesBackAsOftenAsTheMapAllows) {
  play(R"("rulesSettings": {"onPlayerDeath": "Respawn", "defeatAfterDeaths": 3})",
       R"("triggers": [{"id": "back", "eventData": {"type": 10}, "actionFlowRoots":
            [{"id": "n", "leafAction": {"id": "a", "type": 7, "stringParam": "Again!"}}]}])");
  // True only if the variable can be read and has the expected value. With a limit of 3 deaths,
  // one return remains after the first death and none after the second.
  const auto left = [](int expected) {  // what the scenario is told
    const auto runtime = CustomMapManager::Current()->scenarioRuntime;
    QD_ScenarioValue value;
    return runtime->TryGetVariableValue(runtime->FindTriggerById("back"), QD_VariableScopes::Local,
                                        "event_remainingRespawns", value) &&
           value == QD_ScenarioValue(expected);
  };
  for (int death = 1; death <= 2; ++death) {
    // He dies away from the start, so that finding him at (3, 8) proves he was moved there.
    hero()->object().position({9, 2});
    die();
    EXPECT_FALSE(DeathScreenNew::isOpen()) << death;
    EXPECT_TRUE(hero()->alive) << death;
    EXPECT_EQ(hero()->HP, hero()->HP_max());
    EXPECT_EQ(place(), Vec2(3, 8)) << death;
    EXPECT_EQ(engine::time::scale(), 1);
    EXPECT_EQ(QD_CustomMapRulesRuntimeState::GetOrCreate().RespawnCount, death);
    EXPECT_TRUE(left(2 - death)) << death;
  }
  die();
  EXPECT_TRUE(DeathScreenNew::isOpen());
  const auto showsWords = [] {
    return FloorMessages::Instance->rich_messageText->object().isActiveInHierarchy();
  };
  EXPECT_FALSE(showsWords()) << "the scenario's would be read behind the result";

  // Restarting the map resets the deaths.
  CustomMapManager::Current()->RestartMap();
  frames(120);
  ASSERT_TRUE(hero());
  EXPECT_TRUE(showsWords());
  EXPECT_EQ(QD_CustomMapRulesRuntimeState::GetOrCreate().DeathCount, 0);
  die();
  EXPECT_FALSE(DeathScreenNew::isOpen());

  // Waits 10 frames instead of the 90 of die(), to look at the hero while he is still protected
  // after his return.
  CustomMapManager::Current()->scenarioRuntime->HandleDefeat();
  frames(10);
  EXPECT_TRUE(hero()->Immortal);
  hero()->stopAllRoutines();  // as when the hero is removed
  EXPECT_FALSE(hero()->Immortal) << "his protection would write into him later";

  // If a scenario kills the hero whenever he is revived, that uses up his lives.
  play(R"("rulesSettings": {"onPlayerDeath": "Respawn", "defeatAfterDeaths": 3})",
       R"("triggers": [{"id": "back", "eventData": {"type": 10}, "actionFlowRoots":
            [{"id": "n", "leafAction": {"id": "a", "type": 9, "editCreatureSource": 0,
             "editCreatureOperation": 7}}]}])");
  // One reported death is enough. He returns and the trigger kills him, he returns a second time
  // and is killed again, and this third death reaches the limit. So the count of returns stops at
  // 2 and the chain ends by itself.
  die();
  EXPECT_TRUE(DeathScreenNew::isOpen());
  EXPECT_EQ(QD_CustomMapRulesRuntimeState::GetOrCreate().RespawnCount, 2);
}

// Shows one menu in three situations. After a return it must open and stop the time; after a
// defeat, or when the scenario ends the map right after asking, the result screen must be open and
// the menu gone.
TEST_F(MapRules, aMenuOfTheScenarioNeitherHidesTheResultNorMissesAReturn) {
  const std::string asks = R"([{"id": "n", "leafAction": {"id": "a", "type": 14,
      "showCustomButtonsPanelId": "p", "showCustomButtonsCallbackEventId": "go",
      "showCustomButtonsEntries": [{"buttonId": "on", "textRaw": "Go on"}]}}])";
  const std::string whoDies = R"("triggers": [
      {"id": "heard", "eventData": {"type": 9, "stringParam": "go"}},
      {"id": "death", "eventData": {"type": 2}, "actionFlowRoots": )" +
                              asks + "}]";
  play(R"("rulesSettings": {"onPlayerDeath": "Respawn"})", whoDies);
  die();
  EXPECT_TRUE(hero()->alive);
  EXPECT_TRUE(Visitor::find("on"));
  EXPECT_EQ(engine::time::scale(), 0) << "nobody fights while he reads";
  Visitor(Visitor::With::Mouse).use("on");
  frames(60);
  EXPECT_TRUE(GameManager::isInGame() && hero()->ctrl->canMove);

  play("", whoDies);
  die();
  EXPECT_TRUE(DeathScreenNew::isOpen());
  EXPECT_FALSE(Visitor::find("on"));

  // Cuts the closing bracket off the list and appends a second node, so the flow asks first and
  // then ends the map.
  const std::string wins =
      asks.substr(0, asks.size() - 1) + R"(, {"id": "m", "leafAction": {"id": "b", "type": 4}}])";
  play("", R"("triggers": [{"id": "heard", "eventData": {"type": 9, "stringParam": "go"}},
      {"id": "start", "eventData": {"type": 0}, "actionFlowRoots": )" +
               wins + "}]");
  frames(60);
  EXPECT_TRUE(DeathScreenNew::isOpen());
  EXPECT_FALSE(Visitor::find("on"));
  EXPECT_EQ(engine::log::count(engine::log::Level::Error), 0);
}

// A case holds the rule, the place of death and the place where the hero must stand afterwards.
// Spaces around a zone id are ignored, so " bed " finds "bed", but upper and lower case count:
// "Bed" finds nothing and he returns to the start at (3, 8).
TEST_F(MapRules, aMapSaysWhereAHeroComesBack) {
  const struct {
    const char* rules;
    Vec2 death, back;
  } cases[] = {
      {R"("respawnLocation": "SamePosition")", {9, 2}, {9, 2}},
      {R"("respawnLocation": "SamePosition")", {-2, 2}, {3, 8}},  // outside the map
      {R"("respawnLocation": "CustomZone", "respawnCustomZoneId": " bed ")", {9, 2}, {6, 6}},
      {R"("respawnLocation": "CustomZone", "respawnCustomZoneId": "Bed")", {9, 2}, {3, 8}},
  };
  for (const auto& one : cases) {
    play(std::string(R"("rulesSettings": {"onPlayerDeath": "Respawn", )") + one.rules + "}");
    // The zone is made after the map has loaded, so the id from the rules has to be looked up when
    // the hero returns, not while the map is being loaded.
    const auto zone = engine::createObject("bed");
    zone->position({6, 6});
    zone->add<QD_ScenarioZone>().SetZoneId("bed");
    hero()->object().position(one.death);
    die();
    EXPECT_TRUE(hero()->alive) << one.rules;
    // He may stand a little beside the wanted spot. The closest wrong answer, (3, 8) instead of
    // (6, 6), would be about 3.6 away.
    EXPECT_LT((place() - one.back).length(), 1.5f) << one.rules;
  }
}

// Zones may include rock and the map's outside, where a hero would be stuck.
TEST_F(MapRules, creaturesSentToAZoneStandOnOpenGround) {
  play("");
  const auto zone = engine::createObject("anywhere");
  zone->position({20, 20});
  zone->localScale(50);
  zone->add<QD_ScenarioZone>().SetZoneId("anywhere");
  const auto tiles = smallPalette();
  const auto map = std::make_shared<QuarrydeepMap>(30, 30, tiles[0], tiles[1]);
  // The edges lie at halves so that no tile falls on them. Tiles 9 to 14 are inside in both
  // directions, which leaves 36 open tiles among 900.
  const engine::Rect room = engine::Rect::between({8.5f, 8.5f}, {14.5f, 14.5f});
  for (int x = 0; x < 30; ++x)
    for (int y = 0; y < 30; ++y)
      map->MapLayers[0](x, y) = room.contains(Vec2{float(x), float(y)}) ? nullptr : tiles[1];
  const auto runtime = CustomMapManager::Current()->scenarioRuntime;
  // Open ground must also be found on a map whose scenario is switched off. The flag is set before
  // Initialize(), which hands the built map to the runtime.
  for (const bool hasScenario : {true, false}) {
    map->scenarioData.enabled = hasScenario;
    runtime->Initialize(map);
    // Asks 50 times, because a single place out of so large a zone could lie in the room by luck.
    for (int i = 0; i < 50; ++i) {
      const Vec2 back = QD_CustomMapRespawnLocationResolver::Resolve(
                            QD_MapRespawnLocationMode::CustomZone, "anywhere", map.get(), {}, 0)
                            .Position;
      EXPECT_TRUE(room.contains(back)) << back.x << ", " << back.y;
    }
    // Puts him outside the room again, at x = 3. Otherwise the second round would pass even if the
    // teleport did nothing.
    hero()->object().position({3, 8});
    runtime->ExecuteEditCreatureAction(
        nullptr, std::make_shared<QD_ActionData>(QD_ActionData{
                     .type = QD_ActionData::ActionTypes::EditCreature,
                     .editCreatureSource = QD_CreatureSelectionSource::PlayerCharacter,
                     .editCreatureOperation = QD_EditCreatureOperations::TeleportToZone,
                     .editCreatureZoneId = "anywhere"}));
    EXPECT_TRUE(room.contains(place())) << place().x << ", " << place().y;
  }
}

// A death ends the map if there is no rule for it, or if the scenario should handle it.
TEST_F(MapRules, aDeathEndsTheMapElsewhere) {
  for (const char* mode : {"Defeat", "CustomHandledByEvents"}) {
    play(std::string(R"("rulesSettings": {"onPlayerDeath": ")") + mode + "\"}");
    die();
    EXPECT_TRUE(DeathScreenNew::isOpen()) << mode;
    EXPECT_EQ(QD_CustomMapRulesRuntimeState::GetOrCreate().DeathCount, 0) << mode;
  }
}

// A paused run must stay as it is when a map is played.
TEST_F(MapRules, aWaitingRaidWaitsOn) {
  const std::string raid = keys::NeedLoading_ReturnToTheFortress_ + std::string("0");
  const std::string state = R"({"xp_cur": 70})";
  FileBasedPrefs::SetInt(keys::Editor_FromGameBrowser, 1);
  FileBasedPrefs::SetString(raid, state);
  using Statistics = CharacterStatisticDatabase;
  constexpr auto kills = Statistics::StatisticTypes::killedCreatures;
  constexpr auto coins = Statistics::StatisticTypes::coins;
  // The waiting raid has 7 kills and 300 coins. The map adds 5 kills and 4 coins of its own, and
  // after leaving it the raid must have 7 kills again, not 12.
  Statistics::UpdateValue_CurrentRaid(kills, CharacterClasses::WARRIOR, 7, false);
  Statistics::UpdateValue_CurrentRaid(coins, CharacterClasses::WARRIOR, 300, false);
  for (const bool dies : {false, true}) {
    play("");
    GameManager::localHero()->AddXP(500, false, {}, true);
    frames(30);
    EXPECT_GT(GameManager::localHero()->lvl, 0) << "which this raid does not pay for";
    Statistics::AddValue_CurrentRaid(kills, 5, false);
    Statistics::AddValue_CurrentRaid(coins, 4, false);
    if (dies)
      die();
    else
      GameManager::Instance->ReturnToTheFortress();
    frames(600);
    using enum DeathResultLine::ResultType;
    // The result shows what was collected on this map: 4 coins, not 304.
    EXPECT_EQ(DeathScreenNew::Instance->GetResult(CollectedCoins)->text_result->text(), "4")
        << dies;
    GameManager::Instance->ButtonLeave();
    ASSERT_TRUE(arrivesAt("Base"));
    EXPECT_EQ(FileBasedPrefs::GetString(raid, ""), state) << dies;
    EXPECT_EQ(Statistics::GetValue_CurrentRaid(kills, CharacterClasses::WARRIOR), 7) << dies;
    EXPECT_FALSE(CustomMapManager::Current());
  }
}

// A map must not use up the hero's own items, or he would lack them when it is restarted, or in the
// next run.
TEST_F(MapRules, aHeroTakesHisThingsAlongAndLosesNone) {
  const auto items = engine::resources::find<ItemsDataBase>("ItemsDB");
  const std::string passive = items->passiveItems.at(1)->Name,
                    artifact = items->artifactItems.at(0)->Name,
                    weapon = items->equipmentWeapon_WARRIOR.at(1)->Name;
  const std::pair<std::string, int> stored[] = {{passive, 2}, {artifact, 3}, {weapon, 102}};
  for (const auto& [name, count] : stored) FileBasedPrefs::SetInt(name, count);
  FileBasedPrefs::SetInt(keys::Editor_FromGameBrowser, 1);
  play("");
  // The second round looks at the hero after a restart. He must carry the same things again, and
  // the stored counts must still be 2, 3 and 102.
  for (int round = 1; round <= 2; ++round) {
    EXPECT_EQ(hero()->Weapon->Name, weapon) << round;
    EXPECT_EQ(
        std::ranges::count(hero()->inventory, artifact, [](const auto& i) { return i->Name; }), 2)
        << round;
    for (const auto& [name, count] : stored)
      EXPECT_EQ(FileBasedPrefs::GetInt(name, 0), count) << round << name;
    if (round == 1) CustomMapManager::Current()->RestartMap();
    frames(120);
  }
  // The hero's own items cannot be sold, but items found on the map can, even if he wears them.
  const auto purse = [run = GameManager::Instance] { return run->curMoney + run->moneyMod; };
  const int money = purse();
  const auto own = hero()->inventory;
  for (const auto& item : own) {
    EXPECT_EQ(item->PriceSell(), 0) << item->Name;
    // Comparing the sizes limits this to the first matching artifact: once it is gone, the
    // inventory is shorter than the copy the loop runs over. Destroying the hero's own item must
    // bring no money.
    if (item->Name == artifact && hero()->inventory.size() == own.size())
      GameManager::Instance->Inventory->DestroyThis(item, 0);
  }
  EXPECT_EQ(purse(), money);
  const auto find = [](const char* name) {
    return Character::ItemCopy(engine::resources::find<SO_Item>(name));
  };
  hero()->EquipItem(hero()->Head = engine::as<SO_ItemHead>(find("barbute")));
  hero()->EquipArtifact(hero()->Ring1 = engine::as<SO_ItemRing>(find("fireRing")));
  // Read before leaving, because leaving turns the worn finds into money.
  const int finds = hero()->Head->PriceSell() + hero()->Ring1->PriceSell();
  GameManager::Instance->ReturnToTheFortress();
  EXPECT_EQ(purse(), money + finds);
}

TEST_F(MapRules, aMapPaysAndCosts_ButNotInTestPlay) {
  // The test play has to come first. The real play stores 1 for the attribute and nothing here
  // resets it, so a test play after it would not find the expected 0.
  for (const bool isTest : {true, false}) {
    SCOPED_TRACE(isTest);
    FileBasedPrefs::SetInt(keys::Editor_FromGameBrowser, !isTest);
    FileBasedPrefs::SetInt(keys::money, 100);
    FileBasedPrefs::SetInt(keys::gems, 20);
    const std::string points = keys::curPoints + std::string("0"),
                      endurance = attributeKinds[0].key(CharacterClasses::WARRIOR);
    FileBasedPrefs::SetInt(points, 4);
    play("");
    hero()->AddXP(10000, false, {}, false);
    game.run(1);
    const auto sheet = GameManager::Instance->CSM;
    sheet->SetCharacter(hero());
    sheet->UpgradeAttribute(0);
    sheet->ApplyUpgrades();
    // The hood is there to be sold on leaving. In real play the gain must therefore exceed the 30
    // earned by itself, while a test play sells nothing and gains 0.
    hero()->inventory.push_back(engine::resources::find<SO_Item>("hood"));
    purse::earn(30);
    GameManager::Instance->AddCrystall(-5, false, false);
    Fading::Instance->start(Fading::Instance->FadeToBlack_Simple());  // as when using a ladder
    game.run(1);
    // The 5 gems are taken from the stored 20 at once, in test play as well. There the 20 must be
    // back after leaving.
    EXPECT_EQ(FileBasedPrefs::GetInt(keys::gems), 15);
    GameManager::Instance->ReturnToTheFortress();
    EXPECT_EQ(DeathScreenNew::Instance->soldItems.empty(), isTest);
    game.run(12);
    const auto leave = Visitor::find("ButLeave");
    ASSERT_TRUE(leave);
    EXPECT_EQ(leave->getInChildren<engine::Label>()->text(),
              isTest ? "Map editor" : "To the fortress");
    GameManager::Instance->ButtonLeave();
    ASSERT_TRUE(arrivesAt(isTest ? "EDITOR_Scene_New" : "Base"));
    EXPECT_EQ(FileBasedPrefs::GetInt(keys::gems), isTest ? 20 : 15);
    const int won = FileBasedPrefs::GetInt(keys::money) - 100;
    EXPECT_TRUE(isTest ? won == 0 : won > 30) << won;
    EXPECT_EQ(FileBasedPrefs::GetInt(points) == 4, isTest);
    EXPECT_EQ(FileBasedPrefs::GetInt(endurance), isTest ? 0 : 1);
  }
  EXPECT_EQ(engine::log::count(engine::log::Level::Error), 0);
}

// The trader's building in the fortress must not matter.
TEST_F(MapRules, aTraderSellsToEverybody) {
  std::set<int> budgets;
  // Opens the shop with the building at 0 and at 5. Equal budgets collapse into one entry of the
  // set, so a size of 1 means that the building made no difference.
  for (const int building : {0, 5}) {
    FileBasedPrefs::SetInt(keys::bld_trader, building);
    play("");
    const auto trader =
        engine::spawn(engine::resources::find<engine::SceneObject>("People/_Trader"), {place()});
    frames(5);
    const auto shop = trader->getInChildren<UO_Shop>(engine::SceneObject::Inactive::Include);
    budgets.insert(shop->defaultItemsPrice);
    shop->OnUse();
    frames(5);
    EXPECT_TRUE(Visitor::find("tradeTab"));
  }
  EXPECT_EQ(budgets.size(), 1u);
}

// Stairs and gates on a map must not lead into a run. Giving up there must not replace the body
// that a hero left in a real run.
TEST_F(MapRules, aWayOutEndsTheMap) {
  const std::string body = keys::DeadCharacterData_ + std::string("0");
  // The empty entry stands for giving up: stairs are still placed, so their title can be checked,
  // but FinishGame() is called instead of using them.
  for (const char* way : {"Objects/Stairs", "Objects/Portal_Yellow", ""}) {
    play("");
    FileBasedPrefs::SetString(body, "his sword");
    const auto stairs =
        engine::spawn(engine::resources::find<engine::SceneObject>(*way ? way : "Objects/Stairs"));
    frames(2);
    EXPECT_EQ(stairs->get<IUO>()->titleLocalized.text(), "To the fortress");
    if (*way)
      stairs->get<IUO>()->OnUse();
    else
      GameManager::Instance->FinishGame();
    frames(60);
    EXPECT_TRUE(DeathScreenNew::isOpen()) << way;
    EXPECT_EQ(engine::scenes::active()->name(), "CUSTOM_MAP") << way;
    EXPECT_EQ(FileBasedPrefs::GetString(body, ""), "his sword") << way;
  }
}

// One question is enough, because nothing gets lost and no trader waits outside.
TEST_F(MapRules, aMapIsLeftAfterOneQuestion) {
  for (const bool byStairs : {false, true}) {
    FileBasedPrefs::SetInt(keys::Editor_FromGameBrowser, 1);
    play("");
    frames(60);
    Visitor visitor(Visitor::With::Mouse);
    if (byStairs) {
      // The stairs are placed where the hero stands, so that he can use them with E without
      // walking there.
      engine::spawn(engine::resources::find<engine::SceneObject>("Objects/Stairs"),
                    {GameManager::localHero()->object().position()});
      frames(10);
      visitor.press("E");
    } else {
      visitor.press("Escape");
      visitor.use("BtnLeave");
    }
    EXPECT_EQ(engine::time::scale(), 0) << "no monster strikes whoever reads";
    const auto question = Visitor::find("WarningPopup/txt_message")->get<engine::Label>();
    EXPECT_TRUE(question->text().starts_with("Leave this map?")) << question->text();
    visitor.use("WarningPopup/btn_confirm");
    EXPECT_TRUE(DeathScreenNew::isOpen()) << byStairs;
  }
}

TEST_F(MapRules, thePlayerReadsWhyAMapCannotBeOpened) {
  FileBasedPrefs::SetInt(keys::Editor_FromGameBrowser, 1);
  // Stored by hand, because play() would build a map that can be opened. Here the version is the
  // reason for the refusal: 9 is found where 2 is expected, and the message must name both
  // numbers.
  FileBasedPrefs::SetString(keys::customMapDATA, R"({"magic": "QDM", "formatVersion": 9})");
  engine::scenes::load("CUSTOM_MAP");
  frames(60);
  Visitor visitor(Visitor::With::Mouse);
  const auto message = Visitor::find("eventText");
  ASSERT_TRUE(message);
  EXPECT_EQ(message->get<engine::Label>()->text(), "Wrong formatVersion: expected 2, found 9.");
  visitor.use("confirmButton");
  EXPECT_TRUE(arrivesAt("Base"));
}
