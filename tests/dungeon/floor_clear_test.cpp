/*
 * Counted monsters are removed from a run by death or escape, and the tests check what follows:
 * whether the floor counts as cleared, which kills are stored, which message appears and whether
 * an ambush springs. The fixture links the run to a message label. Best scores of endless runs are
 * saved directly through the run.
 */
#include "engine/ui/text/label.h"
#include "game/dungeon/run/floor_messages.h"
#include "game/foundation/prefs.h"
#include "game/monsters/bosses/boss_ai.h"
#include "game/monsters/champions/boss_giant_rat.h"
#include "tests/combat/arena.h"

using Prefs = FileBasedPrefs;

class FloorClear : public Arena {
 protected:
  // The monster must be registered with the run, or its death would not be that of the last one on
  // the floor.
  Mob& counted() {
    Mob& mob = monster();
    run.AddMob(mob.get<AIController>(), true);
    return mob;
  }
  // The last flag tells an escape from a death; a death passes false.
  void slay(Mob& mob) { run.CheckMobsOnFloor(&mob.object(), true, false); }
  engine::Label& message = engine::createObject("message")->add<engine::Label>();
  FloorClear() { run.object().add<FloorMessages>().rich_messageText = &message; }
};

TEST_F(FloorClear, dependsOnThePlace) {
  const struct {
    Locations place;
    LocationTypes kind;
    bool arena, cleared;
  } cases[] = {{Locations::catacombs, LocationTypes::generatedDungeon, false, true},
               {Locations::catacombs, LocationTypes::staticDungeon, false, false},
               {Locations::catacombsBoss, LocationTypes::bossArena, true, false},
               {Locations::_ambush, LocationTypes::bossArena, true, true}};
  for (const auto& [place, kind, arena, cleared] : cases) {
    run.location = place;
    run.locationType = kind;
    run.BossArena = arena;
    // All rows share one run, so the result of the row before must be wiped.
    run.floorWasCleared = false;
    slay(counted());
    EXPECT_EQ(run.floorWasCleared, cleared) << engine::enumName(kind);
  }
  // All four deaths count as kills, also where the floor was not cleared.
  EXPECT_EQ(Prefs::GetInt("KilledMonsters"), 4);
}

TEST_F(FloorClear, comesWithTheLastEscapeButCountsNoKill) {
  run.CheckMobsOnFloor(&counted().object(), true, true);
  EXPECT_TRUE(run.floorWasCleared);
  EXPECT_EQ(Prefs::GetInt("KilledMonsters"), 0);
}

TEST_F(FloorClear, namesAFallenMinibossInItsGender) {
  counted();  // keeps the floor uncleared
  Mob& mob = counted();
  BossAI& boss = engine::createTemplate("boss")->add<BossAI>();
  // "They" selects the plural wording, hence ARE in the message.
  boss.gender = SO_ItemEquip::Genders::They;
  mob.ctrl = &boss;
  mob.mobPriority = MobPriority::miniBoss;
  mob.creatureLocalizedName = {"Locations/Titles/catacombs"};
  slay(mob);
  EXPECT_EQ(message.text(), "CATACOMBS ARE SLAIN");
  EXPECT_EQ(Prefs::GetInt("monsterHunter"), 1);
}

TEST_F(FloorClear, springsTheAmbushOfARatLairOnlyWhereNoGiantRatLives) {
  run.location = Locations::subLocMini_ratLair;
  const auto rat = engine::createObject("rat");
  // Even an inactive giant rat counts as living here and holds the ambush back.
  rat->setActive(false);
  rat->add<BossAI_H_GiantRat>();
  slay(counted());
  EXPECT_FALSE(run.ratLairEntranceAmbushFired);

  engine::destroy(rat);
  run.floorWasCleared = false;
  slay(counted());
  EXPECT_TRUE(run.ratLairEntranceAmbushFired);
}

TEST_F(FloorClear, keepsTheBestScoreOfAnEndlessRunForThePlaceThatLedThere) {
  run.BossArena = true;
  Prefs::SetString("prevLocation", "floor_crypt");
  // Outside an endless run nothing is saved; had 900 been kept, the 500 below would not be a new
  // best.
  EXPECT_FALSE(run.SaveLeaderboards(900));
  Prefs::SetInt("Endless", 1);
  EXPECT_TRUE(run.SaveLeaderboards(500));
  EXPECT_FALSE(run.SaveLeaderboards(400));
  EXPECT_EQ(Prefs::GetInt("crypt_score"), 500);

  // The score still goes to the crypt, taken from prevLocation, and not to the tomb where the run
  // now is.
  run.BossArena = false;
  run.location = Locations::subloc_undeadTomb;
  EXPECT_TRUE(run.SaveLeaderboards(600));
  EXPECT_EQ(Prefs::GetInt("crypt_score"), 600);
}
