// What the player keeps after each way to end a run, and where the game continues.
#include <gtest/gtest.h>

#include "engine/storage/json.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/usables/stairs.h"
#include "game/flow/fading.h"
#include "game/flow/kept_raid.h"
#include "game/flow/places.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/keys/run.h"
#include "game/foundation/keys/saves.h"
#include "game/foundation/keys/settings.h"
#include "game/heroes/character.h"
#include "game/heroes/statistics.h"
#include "game/persistence/dungeon_saving.h"
#include "game/persistence/records.h"
#include "game/ui/result/death_screen.h"
#include "tests/play/runs/ledger.h"
#include "tests/play/runs/result.h"
#include "tests/play/runs/resumed.h"
#include "tests/play/runs/saved_run.h"
#include "tests/play/runs/whole_run.h"

using resumed::run;
using Statistics = CharacterStatisticDatabase;

namespace {

// --- Ways to end a run ---

void fall(SavedRun& saved) {
  // Strikes until the hero is dead, at most five times, since one blow need not be the last. The
  // game runs after each blow so that its result shows in alive.
  for (const auto& hero : run().Player_Local())
    for (int blow = 0; blow < 5 && hero->alive; ++blow) {
      hero->SetDamage(9999, {.ignoreShield = true, .ignoreDefencePersent = 100});
      saved.game->run(0.1);
    }
}

// Ends the run with the heroes still alive. The parameter is unused, but the table of cases needs
// this signature.
void giveUp(SavedRun&) { run().FinishGame(); }

// Waits for the leave button at most 200 times 0.25, that is 50, and then presses it. The result
// tells whether the fortress was reached.
bool readResult(SavedRun& saved) {
  for (int wait = 0; wait < 200 && !run().ButLeave->isUsable(); ++wait) saved.game->run(0.25);
  run().ButtonLeave();
  return arrivesAt("Base");
}

void saveAndLeave(SavedRun& saved) {
  saved.game->run(1);  // until the curtain is open
  run().ShowPauseMenu(true);
  run().ButtonSaveAndExit();
  // frame returns false once the game wants to close. The limit of 100 keeps a game that never
  // closes from hanging the test.
  for (int frames = 0; frames < 100 && saved.game->frame();) ++frames;
  saved.game.reset();
}

// A shared raid can still end while the screen gets dark.
void fallMeanwhile(SavedRun& saved) {
  run().ButtonSaveAndExit();
  // One frame lets the leaving begin without completing it, so the deaths fall in between.
  saved.game->frame();
  for (const auto& hero : run().Player_Local()) hero->Death();
}

// The same overlap, but with heroes who end the run alive.
void giveUpMeanwhile(SavedRun& saved) {
  run().ButtonSaveAndExit();
  saved.game->frame();
  giveUp(saved);
}

void closeWindow(SavedRun& saved) { saved.end(); }

void cutPower(SavedRun& saved) {
  DungeonSaving::noteExchange();  // called by every purchase or sale
  // Gives the game a single frame to react to the exchange before it is killed, so only what is
  // stored by then can survive.
  saved.game->frame();
  saved.kill();
}

// The next start of the game offers the saved place, and the player declines.
bool sayNo(SavedRun& saved) { return saved.giveUp(); }

// Nothing is offered, and the game opens the fortress at once.
bool startAgain(SavedRun& saved) {
  // The order matters: if resume finds something to offer, the result is false at once and the
  // fortress is not awaited.
  saved.end();
  return !saved.resume() && arrivesAt("Base");
}

// --- Results ---

// Dead heroes leave their equipment with their bodies, and lose their inventory. Those who come
// home keep what they wear for the next run, and sell the rest.
Ledger::Lines afterwards(const Ledger::Lines& before, bool comesHome) {
  // Turns the ledger before the end into the one expected after it. A line "WARRIOR wears X"
  // becomes "WARRIOR's raid has X" or "WARRIOR's body has X"; the 7 skips the length of " wears ".
  // Lines with " carries " are dropped, and the others, such as gold, stay as they are.
  Ledger::Lines after;
  for (const auto& [line, count] : before)
    if (const auto wears = line.find(" wears "); wears != line.npos)
      after[line.substr(0, wears) + (comesHome ? "'s raid has " : "'s body has ") +
            line.substr(wears + 7)] = count;
    else if (line.find(" carries ") == line.npos)
      after[line] = count;
  return after;
}

// Leaves out what the camp changes: position, health and quick slots.
std::string withoutHisPlace(const std::string& hero) {
  // Loads the text into a record, clears the fields that may differ and writes it again, so that
  // two heroes can be compared as plain text.
  Dung record;
  engine::json::load(record, hero);
  record.position = {};
  record.rotation = {};
  record.usableSlots = {};
  record.hp_cur = record.mp_cur = 0;
  return engine::json::save(record);
}

}  // namespace

// Plays every case as a fresh run of two heroes on floor 4. The expected ledger is worked out
// while they still have their things, then the run is ended and left by the two functions of the
// case. A new way to end a run needs only another row, unless it changes the counts at the end.
TEST(Ends, leaveWhatTheGameSays) {
  const struct {
    const char *name, *scene;
    void (*end)(SavedRun&);
    bool (*goHome)(SavedRun&);
  } cases[] = {{"they fall", "floor_catacombs", fall, readResult},
               {"they fall, and do not read the result", "floor_catacombs", fall, startAgain},
               {"they give up", "floor_catacombs", giveUp, readResult},
               {"they fall while leaving", "floor_catacombs", fallMeanwhile, readResult},
               {"no to a closed window", "floor_catacombs", closeWindow, sayNo},
               {"no to a saved floor", "floor_catacombs", saveAndLeave, sayNo},
               {"no after a power cut", "floor_catacombs", cutPower, sayNo},
               {"they leave the camp", "_shop", giveUp, readResult},
               {"they go home while leaving", "_shop", giveUpMeanwhile, readResult},
               {"no to a camp whose window was closed", "_shop", closeWindow, sayNo},
               {"no to a saved camp", "_shop", saveAndLeave, sayNo},
               {"no to the camp after a power cut", "_shop", cutPower, sayNo}};
  std::string homecomers[2];  // must be the same for every way home
  for (const auto& c : cases) {
    SCOPED_TRACE(c.name);
    // The comparison needs a std::string, since two C strings would be compared by address.
    const bool comesHome = c.scene == std::string("_shop");
    SavedRun saved(3);
    saved.begin(c.scene, 4, 2);
    // The camp is no floor itself, so the test names the one before it. The score is checked under
    // catacombs in both kinds of cases.
    if (comesHome) Prefs::SetString(keys::prevLocation, "floor_catacombs");
    for (const auto& hero : run().Player_Local()) resumed::equip(hero);
    // A tenth of these points is expected later: 500 gives 50 and 300 gives 30. The record is 50,
    // the better of the two and not their sum.
    run().Player_Mine(0)->get<PlayerController>()->AddScore(500);
    run().Player_Mine(1)->get<PlayerController>()->AddScore(300);
    saved.game->run(0.3);
    // Must be read before the run ends, because the end moves or removes what the heroes own.
    Ledger::Lines expected = afterwards(Ledger::now()->owned, comesHome);
    // Proves that there is equipment to follow. With no such lines, the comparison below could
    // succeed without testing it.
    EXPECT_EQ(
        std::ranges::count_if(
            expected, [](const auto& line) { return line.first.find(" has ") != line.first.npos; }),
        8);
    if (comesHome) {
      // The bags are valued now, while they are still full; the end of the run turns them into
      // gold.
      expected["gold"] += DeathScreenNew::worthOfBag();
      for (const std::string hero : {"WARRIOR", "ARCHER"})
        expected[hero + "'s raid waits on floor"] = 4;
    }

    c.end(saved);
    // Stops the whole test on failure, because the checks below read what is stored after coming
    // home.
    ASSERT_TRUE(c.goHome(saved));
    EXPECT_EQ(difference(expected, Ledger::now()->owned), "");
    EXPECT_EQ(Prefs::GetInt(keys::maxRaids), 1);
    EXPECT_EQ(Prefs::GetInt("catacombs_score"), 50);
    for (const int player : {0, 1}) {
      const KeptRaid raid = KeptRaid::of(player);
      // Only those who come home keep a score for the next run, each his own: 50 for the first
      // player and 30 for the second. The dead keep 0, and no raid waits for them.
      EXPECT_EQ(raid.score, !comesHome ? 0 : player ? 30 : 50);
      EXPECT_EQ(raid.isWaiting(), comesHome);
      if (!comesHome) continue;
      const std::string hero = withoutHisPlace(raid.hero);
      // The first way home sets the pattern for each player, and the later ones are compared with
      // it.
      if (homecomers[player].empty()) homecomers[player] = hero;
      EXPECT_EQ(resumed::differences({homecomers[player]}, {hero}), "");
    }
    EXPECT_EQ(Statistics::GetValue_Main(Statistics::StatisticTypes::maxFloor), 4);
    using Kind = Statistics::StatisticTypesChilds;
    // The bool counts as 1 or 0, so a return from the camp adds one raid without death, and a lost
    // raid adds none.
    EXPECT_EQ(Statistics::GetValue_Main(Kind::allRaids_withoutDeath), comesHome);
    // Counts as left only where living heroes were abandoned: by giving up, or by declining to
    // resume a floor. Deaths in battle, even while leaving, are not counted here.
    EXPECT_EQ(Statistics::GetValue_Main(Kind::heroesDied_leaved),
              !comesHome && c.end != fall && c.end != fallMeanwhile);
    EXPECT_EQ(resumed::errors(), 0);
  }
}

// If the game ends in a hall, it offers the floor before it, whose stairs lead to the hall again.
TEST(Ends, quittingInABossHallEndsNoRaid) {
  // Plays the hall twice, before and after the victory. Quitting leads back to floor 5 both times,
  // but the gains of the hall are kept only after a victory.
  for (const bool isWon : {false, true}) {
    SCOPED_TRACE(isWon);
    SavedRun saved(3);
    saved.begin("floor_prison", 5);
    Prefs::SetInt(keys::Endless, 0);
    Prefs::SetInt(keys::realDeep, 6);
    engine::findFirst<UO_Stairs>()->OnUse();
    ASSERT_TRUE(saved.arrive());
    ASSERT_EQ(engine::scenes::active()->name(), "floor_prisonBoss");
    // Read inside the hall, so that entering it is already included and quitting must change
    // neither number.
    const int depth = Prefs::GetInt(keys::realDeep), raids = Prefs::GetInt(keys::maxRaids);
    // The presence of stairs is the only difference between the two rounds, so it makes the hall
    // count as won. No boss has to be fought.
    if (isWon) engine::createObject("stairs")->add<UO_Stairs>();
    run().Player_Mine()->AddItem(resumed::make("lantern"), {}, false, false);
    run().Player_Mine()->xp_cur = 70;
    saved.game->run(0.3);
    saved.end();
    ASSERT_TRUE(saved.resume());
    EXPECT_EQ(engine::scenes::active()->name(), "floor_prison");
    EXPECT_EQ(run().curDungLvl, 5);
    EXPECT_EQ(Prefs::GetInt(keys::realDeep), depth);
    EXPECT_EQ(Prefs::GetInt(keys::maxRaids), raids);
    EXPECT_EQ(Ledger::ofHeroes("carries").contains("WARRIOR Items/Passives/lantern"), isWon);
    EXPECT_EQ(run().Player_Mine()->xp_cur, isWon ? 70 : 0);
  }
}

// Such a hall has no save of its own. So the heroes are as they set out, except for their points.
TEST(Ends, quittingInABossHallEnteredFromHomeGivesNoFreePoint) {
  SavedRun saved(3);
  // Has to be set before begin, which starts the game that reads it.
  saved.prepare = [] { Prefs::SetInt(keys::curPoints + std::string("0"), 5); };
  saved.begin("_shop", 4, 2);
  Prefs::SetString(keys::prevLocation, "floor_catacombs");
  run().Player_Mine(0)->xp_cur = 380;
  run().Player_Mine(1)->xp_cur = 70;
  giveUp(saved);
  ASSERT_TRUE(readResult(saved));
  // Enters the hall straight from the fortress, without a floor before it that could have been
  // saved.
  Fading::LoadScene("floor_catacombsBoss", false, true, false);
  ASSERT_TRUE(saved.arrive());
  EXPECT_EQ(run().Player_Mine(0)->xp_cur, 380);
  // 380 and 30 make 410, enough for level 6. The other hero gains nothing and serves as the
  // comparison.
  run().Player_Mine(0)->AddXP(30, false, {}, true);
  saved.game->run(0.5);
  EXPECT_EQ(run().Player_Mine(0)->lvl, 6);
  ASSERT_TRUE(startAgain(saved));
  for (const int player : {0, 1}) {
    Dung hero;
    ASSERT_TRUE(engine::json::load(hero, KeptRaid::of(player).hero));
    // The first hero restarts at 0, since with his old 380 he could earn the same level again. The
    // second did not rise and keeps his 70.
    EXPECT_EQ(hero.xp_cur, player ? 70 : 0);
  }
}

using Ways = RunEnd;

// For every place with a boss: leaves its hall by new stairs to the camp, goes home from there,
// and expects the next raid to begin in the place behind the boss.
TEST_F(Ways, goingHomeFromBehindABossLeadsBackThere) {
  for (const WorldPlace& place : WorldPlace::all()) {
    if (!place.boss) continue;
    SCOPED_TRACE(place.name());
    const std::string next = WorldPlace::find(place.boss->next)->scene();
    // Marks the next place as open before the raid, as the fortress must be able to send the hero
    // there.
    Prefs::SetInt(engine::enumName(place.boss->next), 1);
    goDown({.place = "catacombs"});
    Fading::LoadScene(place.boss->scene(), false, true, false);
    ASSERT_TRUE(arrives(place.boss->scene()));
    engine::createObject("stairs")->add<UO_Stairs>().goDown();
    ASSERT_TRUE(arrives("_shop"));
    Prefs::SetInt(keys::curDeep, 3);
    run().FinishGame();
    ASSERT_TRUE(goesHome());
    beginRaid();
    ASSERT_TRUE(arrives(next));
    EXPECT_EQ(run().curDungLvl, 3);
    // The hero dies so that no raid is waiting when the loop goes on with the next boss.
    kill(0);
    ASSERT_TRUE(goesHome());
  }
}

TEST_F(Ways, stairsWorkOnceHoweverLateTheScreenDarkens) {
  goDown();
  // Keeps hold of this floor's manager. Instance itself may point to another one after the change
  // of scene, but this reference becomes empty when the old floor is gone.
  const auto place = GameManager::Instance;
  const auto stairs = engine::findFirst<UO_Stairs>();
  Fading::Instance->loadDelay = 2;  // as after a prayer
  stairs->OnUse();
  // Read after the first use, so the second must leave it as it is.
  const int depth = Prefs::GetInt(keys::curDeep);
  press("Escape");  // it must not be possible to give up from the pause menu
  EXPECT_EQ(run().screenState, GameManager::ScreenStates::GAME);
  stairs->OnUse();
  EXPECT_EQ(Prefs::GetInt(keys::curDeep), depth);
  // Allows up to 40 times 0.25, that is 10, for a load that was delayed by 2.
  for (int wait = 0; wait < 40 && place; ++wait) game.run(0.25);
  EXPECT_FALSE(place);
}

// Trying again counts as another run. The record must be saved even if the window is closed then.
TEST_F(Ways, everyWayOutOfARaidCountsItsGains) {
  using Type = Statistics::StatisticTypes;
  Prefs::SetInt(keys::catacombsEndless, 1);
  goDown({.place = keys::catacombsEndless});
  const int raids = Statistics::GetValue_Main(Type::allRaids);
  // Makes the run look as if it had reached floor 9, without playing the floors.
  for (const char* key : {keys::curDeep, keys::realDeep}) Prefs::SetInt(key, 9);
  Prefs::SetInt(keys::autoLootCoins, 50);
  kill(0);
  ASSERT_TRUE(skipsResult());
  EXPECT_EQ(resultLines().at(DeathResultLine::ResultType::CollectedCoins), "50");
  EXPECT_EQ(Statistics::GetValue_Main(Type::coins), 50);
  run().ButtonRestartDungeon();
  ASSERT_TRUE(arrives("floor_catacombs"));
  EXPECT_EQ(run().curDungLvl, 1);
  EXPECT_EQ(Statistics::GetValue_Main(Type::maxFloor), 9);
  EXPECT_EQ(Prefs::GetInt(keys::maxDeep), 10);
  // The first raid was already counted when raids was read, so the retry adds exactly one.
  EXPECT_EQ(Statistics::GetValue_Main(Type::allRaids), raids + 1);

  run().Player_Mine()->get<PlayerController>()->AddScore(5000);
  kill(0);
  // Closes the game right after the death, before any result is read. The 5000 points must already
  // be stored as a record of 500.
  run().quitting();
  EXPECT_EQ(Prefs::GetInt("catacombs_score"), 500);
}
