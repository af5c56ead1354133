// If leaving leads back to an earlier place, the run must not count what happened since then.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/assets/resources.h"
#include "engine/scene/scene.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/usables/stairs.h"
#include "game/flow/fading.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/keys/run.h"
#include "game/foundation/keys/saves.h"
#include "game/foundation/keys/tower.h"
#include "game/foundation/prefs.h"
#include "game/heroes/character.h"
#include "game/items/item.h"
#include "game/ui/sheet/sheet.h"
#include "tests/play/runs/resumed.h"
#include "tests/play/runs/saved_run.h"
#include "tests/play/runs/stored.h"

using resumed::run;
using Prefs = FileBasedPrefs;

namespace {

// --- Ways to leave a floor ---

void takeStairs() { engine::findFirst<UO_Stairs>()->OnUse(); }

// Adding 1000 to the chance before the stairs are used takes the luck out of where they lead.
void takeStairsTo(PerkEffectTypes chance) {
  run().Player_Mine()->PassiveSkills().AddParams(chance, 1000);
  takeStairs();
}

void goToCamp() { takeStairsTo(PerkEffectTypes::special_location_campChance); }
void goToTreasury() { takeStairsTo(PerkEffectTypes::special_location_treasureChance); }

void passGate() {
  auto& gate = engine::createObject("gate")->add<UO_Move_to_Location>();
  gate.targetSceneID = "subLocMini_ratLair";
  gate.OnUse();
}

void saveAndLeave() { run().ButtonSaveAndExit(); }

// --- Ways to end the program ---

void cutPowerOnTheWay(SavedRun& saved) {
  // The kill comes 0.1 seconds after leaving, without waiting for the arrival as closeWindowThere
  // does, so it can strike between the two places.
  saved.game->run(0.1);
  saved.kill();
}

void closeWindowThere(SavedRun& saved) {
  EXPECT_TRUE(saved.arrive());
  saved.end();
}

void waitForEnd(SavedRun& saved) {
  // Leaving by the pause ends the game by itself, and frame() then returns false. Otherwise, the
  // loop gives up after 100 frames.
  for (int frames = 0; frames < 100 && saved.game->frame();) ++frames;
  saved.game.reset();
}

// Stores a list with one chest and a value under its name. The -1 differs from the 0 that the test
// expects once the entry is gone.
void plunderLair() {
  Prefs::SetString(keys::tso__LIST, "chest:");
  Prefs::SetInt("tso_chest", -1);
}

}  // namespace

TEST(Leaving, countsForNothingOnceThePlaceIsBack) {
  const std::map<std::string, int> tower{{"ObsidianTowerMode", 1}}, story{{keys::Endless, 0}},
      behindGate{{keys::helloFromGates, 1}};
  const struct {
    const char *name, *scene;
    int depth, heroes;
    std::map<std::string, int> stored;
    void (*leave)();
    void (*end)(SavedRun&);
  } cases[] = {
      {"to the tower's boss", "floor_catacombs", 3, 1, tower, takeStairs, closeWindowThere},
      {"to the tower's next land", "floor_crypt", 3, 2, tower, takeStairs, cutPowerOnTheWay},
      {"to the story's boss", "floor_prison", 5, 1, story, takeStairs, closeWindowThere},
      {"to the story's end", "floor_ruins", 5, 1, story, takeStairs, cutPowerOnTheWay},
      {"to the next floor", "floor_tomb", 4, 2, {}, takeStairs, cutPowerOnTheWay},
      {"to a camp", "floor_tomb", 4, 1, {}, goToCamp, cutPowerOnTheWay},
      {"to a treasury", "floor_tomb", 4, 1, {}, goToTreasury, closeWindowThere},
      {"to a lair", "floor_tomb", 4, 1, {}, passGate, closeWindowThere},
      {"out of a camp", "_shop", 4, 2, behindGate, takeStairs, cutPowerOnTheWay},
      {"by the pause", "floor_tomb", 4, 1, {}, saveAndLeave, waitForEnd}};
  for (const auto& c : cases) {
    SavedRun saved(3);
    saved.prepare = [&] {
      for (const auto& [key, value] : c.stored) Prefs::SetInt(key, value);
      Prefs::SetInt(keys::ObsidianTowerMode_NextDeep, c.depth);
      // The way of ending doubles as a flag: rows that close the window store 1, the others 0. A
      // tower row with another ending gets another setting, too.
      Prefs::SetInt(keys::ObisidianTower_BossMod, c.end == closeWindowThere);
      Prefs::SetInt("bld_autoLoot", 2);
      plunderLair();
    };
    saved.begin(c.scene, c.depth, c.heroes);
    const bool isCamp = run().location == Locations::_shop;
    // Set by hand, because the test starts in the camp and has not come there from a floor.
    if (isCamp) Prefs::SetString(keys::prevLocation, "floor_catacombs");
    // The second pass leaves from the resumed state, to show that a resumed run can be left and
    // brought back just as well.
    for (const bool isResumed : {false, true}) {
      SCOPED_TRACE(std::string(c.name) + (isResumed ? ", once more" : ""));
      saved.game->run(0.5);
      // Only the first pass can expect 0. On the second one, the -1 written below belongs to the
      // state that was brought back.
      if (!isResumed && !isCamp)
        EXPECT_EQ(Prefs::GetInt("tso_chest"), 0) << "it was beside the floor above";
      plunderLair();
      run().floorWasCleared = true;  // a machine collects what is on the floor
      // Taken after the last change by hand and just before leaving, so each difference found
      // later comes from leaving, ending or resuming.
      const auto before = storedValues();
      c.leave();
      c.end(saved);
      ASSERT_TRUE(saved.resume());
      EXPECT_EQ(engine::scenes::active()->name(), c.scene);
      EXPECT_THAT(changes(before, storedValues()), testing::IsEmpty());
      if (c.heroes == 1) break;  // the others leave it once more
    }
  }
}

TEST(Leaving, savesTheFloorIfTheWindowIsClosedMeanwhile) {
  SavedRun saved(3);
  saved.begin("floor_tomb", 4);
  saved.game->run(0.5);
  // Changed only in memory, so 90 can come back only if the floor is saved after this line.
  run().Player_Mine()->xp_cur = 90;
  saveAndLeave();
  saved.game->run(0.1);
  saved.end();
  ASSERT_TRUE(saved.resume());
  EXPECT_EQ(run().Player_Mine()->xp_cur, 90);
}

TEST(Leaving, isOffOnceTheNextFloorIsChosen) {
  SavedRun saved(3);
  saved.begin("floor_tomb", 4);
  saved.game->run(0.7);
  saveAndLeave();
  // One frame lets the leaving begin before the stairs overrule it. The second after the arrival
  // gives a leftover exit time to strike, and 4 + 1 = 5 shows that the run went on.
  saved.game->frame();
  takeStairs();  // in a shared raid, after a vote
  ASSERT_TRUE(saved.arrive());
  saved.game->run(1);
  EXPECT_EQ(run().curDungLvl, 5);
}

TEST(Leaving, savesAHeroWhomACrossOfLifeIsRaising) {
  SavedRun saved(3);
  saved.begin("floor_tomb", 4);
  saved.game->run(0.5);
  Character& hero = *run().Player_Mine();
  hero.AddItem(Character::ItemCopy(engine::resources::find<SO_Item>("lifeCross")), {}, false,
               false);
  hero.xp_cur = 90;
  for (int blow = 0; blow < 5 && hero.alive; ++blow)  // a perk may prevent the first death
    hero.SetDamage(9999, {.ignoreShield = true, .ignoreDefencePersent = 100});
  saved.game->run(0.5);
  // Makes sure that the window closes in the middle of the revival. Without this, the test could
  // pass with a hero who never died.
  ASSERT_TRUE(run().isCrossReviving);
  saved.end();
  ASSERT_TRUE(saved.resume());
  EXPECT_TRUE(run().Player_Mine()->alive);
  EXPECT_EQ(run().Player_Mine()->xp_cur, 90);
}

// Points are saved at once, so an older save must not return the experience that they have cost.
TEST(Leaving, keepsPointsButNotWhatTheyCost) {
  for (const char* place : {"subLocMini_ratLair", "floor_catacombsBoss"}) {
    SCOPED_TRACE(place);
    SavedRun saved(3);
    // The key ends in the number of the hero class. With 5 points at the start, spending one
    // leaves the 4 expected below.
    saved.prepare = [] { Prefs::SetInt(keys::curPoints + std::string("0"), 5); };
    saved.begin("floor_catacombs", 3, 2);
    saved.game->run(0.5);
    run().Player_Mine(0)->xp_cur = 380;
    run().Player_Mine(1)->xp_cur = 140;
    Fading::LoadScene(place, false, true, false);
    ASSERT_TRUE(saved.arrive());
    saved.game->run(0.5);
    CharacterStatsManager& sheet = *run().CSM;  // one point is spent, and another one gained
    sheet.SetCharacter(run().Player_Mine(0));
    sheet.UpgradeAttribute(0);
    sheet.ApplyUpgrades();
    run().Player_Mine(1)->AddXP(30, false, {}, true);
    saved.game->run(0.1);
    saved.end();
    ASSERT_TRUE(saved.resume());
    EXPECT_EQ(engine::scenes::active()->name(), "floor_catacombs");
    EXPECT_EQ(run().Player_Mine(0)->lvl, 4);
    // Of his 380, he keeps 175. As that is half, the next point takes 350, so giving back all 380
    // would hand him another point for free.
    EXPECT_EQ(run().Player_Mine(0)->xp_cur, 175) << "half of what the next one takes";
    EXPECT_EQ(run().Player_Mine(1)->lvl, 1);
    // At 140 he was still short of a point, and 30 more brought it. What exceeds its cost must be
    // less than those 30.
    EXPECT_LT(run().Player_Mine(1)->xp_cur, 30);
  }
}

TEST(Leaving, bringsBackWhatNoPointHasCost) {
  SavedRun saved(3);
  saved.prepare = [] { Prefs::SetInt(keys::curPoints + std::string("0"), 5); };
  saved.begin("floor_catacombs", 3);
  saved.game->run(0.5);
  run().Player_Mine()->xp_cur = 300;
  Fading::LoadScene("floor_catacombsBoss", false, true, false);
  ASSERT_TRUE(saved.arrive());
  saved.game->run(0.5);
  run().Player_Mine()->xp_cur = 0;  // as if he had died and been revived
  CharacterStatsManager& sheet = *run().CSM;
  sheet.SetCharacter(run().Player_Mine());
  sheet.UpgradeAttribute(0);
  sheet.ApplyUpgrades();
  saved.end();
  ASSERT_TRUE(saved.resume());
  EXPECT_EQ(run().Player_Mine()->lvl, 4);
  // 300 is below the 350 that the next point takes, so it comes back whole: the point spent was
  // one of the 5 stored at the start.
  EXPECT_EQ(run().Player_Mine()->xp_cur, 300);
}
