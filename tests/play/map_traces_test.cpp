// What a players' map changes in the store, compared key by key.
#include <gmock/gmock.h>

#include <regex>
#include <sstream>

#include "engine/storage/files.h"
#include "game/camp/people/dialogue_system.h"
#include "game/camp/people/npc.h"
#include "game/dungeon/usables/trader.h"
#include "game/editor/core/editor_system.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/keys/run.h"
#include "game/heroes/perks/perk_screen.h"
#include "game/items/drop.h"
#include "game/monsters/bosses/boss_ai.h"
#include "game/ui/companions/companion_choice.h"
#include "game/ui/forge/forge_work.h"
#include "game/ui/inventory/inventory_manager.h"
#include "game/ui/inventory/inventory_tabs.h"
#include "tests/play/runs/stored.h"
#include "tests/play/runs/whole_run.h"

using engine::store::Values;
using Lines = std::vector<std::string>;

namespace {

// A map for a warrior, with a rat, the slime king and two people from the camp.
std::string crowdedRoom() {
  // The text is one layer of 20 rows, each a bracketed list of 20 times -1. For a grid of two by
  // two it would be "[-1,-1],[-1,-1]". The outer brackets of the layers come from the literal
  // below.
  std::string row = "-1", rows;
  for (int x = 1; x < 20; ++x) row += ",-1";
  for (int y = 0; y < 20; ++y) rows += (y ? ",[" : "[") + row + "]";
  return R"({"magic": "QDM", "formatVersion": 2,
    "manifest": {"mapId": "0123456789abcdef0123456789abcdef", "title": "Crowd", "width": 20,
                 "height": 20, "createdAtUtc": "2026-05-01T09:30:15.1234567Z"}, "payload": {
    "grid": {"width": 20, "height": 20, "layers": [[)" +
         rows + R"(]]}, "spawnPoints": [{"x": 300, "y": 300}],
    "creatures": [{"x": 300, "y": 600, "path": "Mobs/Rat", "scenarioMapCreatureId": "rat"},
      {"x": 1600, "y": 1600, "path": "Bosses/Boss_Slime", "scenarioMapCreatureId": "king"},
      {"x": 1600, "y": 300, "path": "People/_Trader", "scenarioMapCreatureId": "trader"},
      {"x": 300, "y": 1600, "path": "People/NPC_Trapper", "scenarioMapCreatureId": "trapper"}],
    "scenario": {"mapSettings": {"startSettings":
      {"startCharacterMode": "FixedClass", "fixedClass": "WARRIOR"}}}}})";
}

// The keys whose values may change.
using Allowed = std::map<const char*, const char*>;
// The first string is a regular expression for whole keys, the second only explains it to the
// reader. The map sorts these pointers by address, which does no harm, since traces() tries the
// patterns until one fits.
const Allowed ofTheWay{
    {"loc|sceneName|Editor_FromGameBrowser", "where the player has gone"},
    {"(ed|inEd)itor_.*|mapAutosavingIndex", "what the editor remembers"},
};
// The editor's own keys are missing here on purpose of the comparison: a map started from the camp
// must not touch them.
const Allowed ofPlay{
    {"loc|sceneName|Editor_FromGameBrowser", "where the player has gone"},
    {"money|curGems|gems", "gold and gems"},
    {"bread|.*Potion", "what he brought from home and used up"},
    {"curPoints0|realLvl_0|LvlUp", "experience and skill points"},
    {"pet0|dog0.*|(all|cur)_0_dog", "the companion that he has paid for"},
    {"besty_.*", "the bestiary"},
    {"statsMain_.*|KilledMonsters|maxDeep|maxRaids", "the statistics"},
    {"currentFov|curUsableIndex_0|mapWasShown|RTB_state|NotesState|.*Time",
     "what the program notes of itself"},
};

// A missing key gives an empty text and so does 0, so a counter that is merely created with 0
// leaves no trace. Only the first 60 characters count, which also keeps failure messages short.
std::string textOf(const Values& values, const std::string& key) {
  const auto found = values.find(key);
  std::ostringstream text;
  if (found != values.end()) std::visit([&](const auto& value) { text << value; }, found->second);
  return text.str() == "0" ? "" : text.str().substr(0, 60);  // 0 is the same as a missing value
}

// Lists each key whose text differs between the two stores and that no pattern allows, for
// instance "dog0: -1 -> 2" under ofTheWay.
Lines traces(const Values& before, const Values& after, const Allowed& allowed) {
  Lines all;
  Values either = before;
  // Joining both stores also finds keys that were added or removed. Only the keys of the union are
  // used; insert() keeps the old value where both have one, and textOf() looks up the two values
  // separately.
  either.insert(after.begin(), after.end());
  for (const auto& [key, value] : either) {
    const std::string was = textOf(before, key), is = textOf(after, key);
    const auto names = [&](const auto& row) {
      // regex_match needs the whole key to fit, so "gems" doesn't allow "gemsOfTheDay".
      // Expressions are built only for keys that have changed, because the comparison comes first
      // in the condition below.
      return std::regex_match(key, std::regex(row.first));
    };
    if (was != is && std::ranges::none_of(allowed, names))
      all.push_back(key + ": " + was + " -> " + is);
  }
  return all;
}

enum class End { Leaves, Dies };

// The constructor fills the store and takes the first snapshot. A test then reaches the map in its
// own way, calls play() and leave(), and compares the snapshot with the store once the next scene
// has settled.
class MapTraces : public RunEnd, public testing::WithParamInterface<End> {
 protected:
  Visitor hands{Visitor::With::Mouse};
  Values before;

  // As if the last run had been in the tower, with its modifiers and at the highest difficulty.
  MapTraces() {
    // These values contradict what play() expects of the map, such as difficulty 0, no tower and a
    // smith above level 0. A leftover of the last run would therefore show.
    for (const auto& [key, value] : std::map<std::string, int>{{keys::ObsidianTowerMode, 1},
                                                               {keys::Endless, 1},
                                                               {keys::oldCurDeep, 7},
                                                               {keys::difficulty, 2},
                                                               {keys::tragerAngry, 3},
                                                               {"towerMods_MobsLvlsUp", 3},
                                                               {"bld_petTrapper", 1},
                                                               {"bld_animals", 4},
                                                               {"bld_campForge", 0},
                                                               {"metTrader", 1},
                                                               {"dog0", -1},
                                                               {"curPoints0", 40},
                                                               {keys::curChar, 1},
                                                               {keys::money, 5000}})
      Prefs::SetInt(key, value);
    engine::files::write(std::string(InEditor_System::Path_MapsFolder) + "/Crowd.qdm",
                         crowdedRoom());
    engine::scenes::load("Base");
    game.run(1);
    // The snapshot comes after the camp has loaded, so what loading itself stores isn't counted as
    // a trace of the map.
    before = storedValues();
    hands.use("openMaps");
  }

  Character& hero() { return *run().Player_Mine(); }
  void standAt(const char* name) {
    hero().object().position(engine::findByName(name)->position() + engine::Vec3{0, -0.6f, 0});
    game.run(0.5);
  }

  void slayAll() {
    // The king doesn't count as fighting at first, so small blows wake him, for at most 60 * 0.5 =
    // 30 seconds. Only then do the deadly blows follow.
    const auto king = engine::findFirst<BossAI>();
    for (int i = 0; i < 60 && !king->FightStarted; ++i, game.run(0.5))
      king->_creature->SetDamage(1, {.ignoreDefencePersent = 100});
    EXPECT_TRUE(king->FightStarted);
    // The monsters are searched for again in each of the 20 rounds, so those that appear after the
    // first blows are struck too.
    for (int i = 0; i < 20; ++i, game.run(0.3))
      for (const auto& mob : engine::findAll<Mob>())
        if (mob->alive && mob->faction == c::Factions::Monster)
          mob->SetDamage(100'000, {.ignoreDefencePersent = 100});
    for (int i = 0; i < 10; ++i, game.run(0.5))
      if (PassiveSkillsUI::isActive()) PassiveSkillsUI::Instance->SelectRandomSkill();
  }
  void lootAll() {
    for (const auto& drop : engine::findAll<ItemDrop>()) {
      // The list was made before the walk, and a drop may have gone by the time its turn comes.
      if (drop) hero().object().position(drop->object().position());
      game.run(0.2);
    }
  }
  void raiseCompanion() {
    standAt("NPC_Trapper");
    press("E");
    hands.use("words");
    game.run(1.2);
    // Visitor looks things up by name, so the first answer of the dialogue gets one that the next
    // line can use. The first companion in the list below is named in the same way.
    DialogueSystem::Instance->currentButtons.at(0)->object().name = "train";
    hands.use("train");
    game.run(0.5);
    hands.use("btn_showPetsList");
    game.run(0.5);
    engine::findFirst<SelectCompanionUI>()->root_petsList->child(0)->name = "dog";
    hands.use("dog");
    hands.use("raiseDamage/raise");
    press("Escape");
  }
  void buy() {
    const auto shop = engine::findFirst<UO_Shop>();
    // Both parts are added up before and after the purchase, so gold that merely moves from one to
    // the other doesn't pass for gold spent.
    const int gold = run().curMoney + run().moneyMod;
    run().DisplaySell(shop, shop->_onlyTradeItems);
    run().InvTabs->ChangeTab(int(InventoryTabs::Tabs::TRADE));
    for (int ware = 0; ware < 3; ++ware) {
      run().Inventory->OnSlotDown(ware);
      run().Inventory->butSell->click();
    }
    EXPECT_LT(run().curMoney + run().moneyMod, gold);
    press("Escape");
  }
  // A failed ASSERT leaves only this function. The tests wrap the call in ASSERT_NO_FATAL_FAILURE
  // so that they stop as well.
  void play() {
    ASSERT_TRUE(arrives("CUSTOM_MAP"));
    game.run(2);
    EXPECT_EQ(int(run().ActualDifficulty()), 0);
    EXPECT_FALSE(GameManager::isTower());
    EXPECT_GT(forge::smithLevel(), 0) << "a map is the same for everybody";
    hero().Immortal = true;
    slayAll();
    lootAll();
    for (const char* slot : {"1", "2", "3"}) press(slot);  // eats and drinks
    raiseCompanion();
    buy();
    // The people die last, as training and buying need them alive. The check below proves that the
    // killing reaches the store during the run, which gives the later comparison something to
    // find.
    for (const auto& person : engine::findAll<NPC>()) person->Death();
    EXPECT_EQ(Prefs::GetInt(keys::trapperAngry), NPC::killed);
  }
  void leave() {
    if (GetParam() == End::Dies) {
      // play() has left the hero immortal, which has to end before he can die.
      hero().Immortal = false;
      kill(0);
    } else {
      run().ButtonLeaveWarning();
      game.run(0.3);
      if (!Visitor::find("WarningPopup/btn_confirm")) return;  // authors are not asked
      hands.use("WarningPopup/btn_confirm");
    }
    ASSERT_TRUE(skipsResult());
    click("ButLeave");
  }
};
// Both tests run once for each way to end, which makes four runs.
INSTANTIATE_TEST_SUITE_P(Ends, MapTraces, testing::Values(End::Leaves, End::Dies));

}  // namespace

// A test play from the editor may change where the player is and what the editor remembers, but
// not his gold, experience or statistics.
TEST_P(MapTraces, areNoneOfATestPlay) {
  hands.use("Btn_Editor");
  ASSERT_TRUE(arrives("EDITOR_Scene_New"));
  game.run(0.5);
  hands.use("openMap");
  hands.use("loadWindow/Crowd.qdm");
  game.run(0.5);
  hands.use("test");
  ASSERT_NO_FATAL_FAILURE(play());
  ASSERT_NO_FATAL_FAILURE(leave());
  ASSERT_TRUE(arrives("EDITOR_Scene_New"));
  game.run(0.5);
  EXPECT_THAT(traces(before, storedValues(), ofTheWay), testing::IsEmpty());
}

// The same play, started from the camp, may also keep what ofPlay lists. The difference between
// the two tests lies in the way in, the scene they return to and the allowed keys.
TEST_P(MapTraces, areWhatThePlayerHasWonAndSpent) {
  hands.use("Btn_MapPreview_Crowd");
  hands.use("Btn_Start");
  ASSERT_NO_FATAL_FAILURE(play());
  ASSERT_NO_FATAL_FAILURE(leave());
  ASSERT_TRUE(arrives("Base"));
  game.run(1);
  EXPECT_THAT(traces(before, storedValues(), ofPlay), testing::IsEmpty());
}
