/*
 * Checks what surrounds a boss fight: entrances, phases, doors and stairs, the stored rewards and
 * the saving of a run. Tests in an arena start from a boss case and often set health directly to
 * reach a phase. Tests of saving end a run and resume it, which builds new objects, so they find
 * the bosses again by name or place and compare them with values noted before.
 */
#include <gtest/gtest.h>

#include <map>

#include "engine/assets/resources.h"
#include "engine/audio/sound.h"
#include "engine/physics/collider.h"
#include "engine/render/renderer.h"
#include "engine/ui/text/label.h"
#include "game/combat/effects/effect_asset.h"
#include "game/dungeon/camera/camera_controller.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/run/run_end.h"
#include "game/dungeon/usables/doors.h"
#include "game/foundation/keys/raid.h"
#include "game/monsters/bosses/boss_ghost.h"
#include "game/monsters/bosses/boss_paladin.h"
#include "game/monsters/champions/boss_worm.h"
#include "game/monsters/mob.h"
#include "game/ui/popups/event_popup.h"
#include "tests/play/player/witness.h"
#include "tests/play/runs/boss_cases.h"
#include "tests/play/runs/burrow.h"
#include "tests/play/runs/saved_run.h"

// Three bosses have arenas that open with their death. The monk's death unlocks nothing else.
TEST(Bosses, ofArenasAreBeatenAndLeaveTheWayOpen) {
  // The monk's null keys end his round before the stored rewards are checked. His case is written
  // out because his hero is stronger here, {360, 17} instead of the {345, 16} in the table.
  const struct {
    BossCase boss;
    const char *counter, *opens;
  } cases[] = {{bossCases[0], "GhostBoss", keys::waterDung},
               {bossCases[1], "PaladinBoss", keys::ruins},
               {{"_miniBoss_SUN_MONK", "MiniBoss_SUN_MONK", {360, 17}}, nullptr, nullptr}};
  for (const auto& c : cases) {
    SCOPED_TRACE(c.boss.boss);
    engine::Game game({.content = "content", .baked = "baked", .headless = true, .seed = 2});
    Arena arena = enter(game, c.boss, CharacterClasses::WARRIOR);
    // Shortens the fight.
    arena.player.hero()->attackDamage *= 2;
    // There must be no stairs yet, so that those found after the fight are known to come with the
    // victory.
    EXPECT_TRUE(engine::findByTag("Stairs").empty());
    EXPECT_FALSE(run_end::leadsHome(*GameManager::Instance));
    Witness witness;
    arena.fight([&] { witness.look(arena.player); });
    // A death that was handled twice would start the sound twice.
    EXPECT_EQ(std::ranges::count(engine::audio::startedSounds(), arena.boss->_creature->DeathSound),
              1);
    game.run(3);
    EXPECT_EQ(witness.faults, std::vector<std::string>{});
    ASSERT_FALSE(arena.boss->_creature->alive);
    EXPECT_EQ(engine::findByTag("Stairs").size(), 1);
    for (const auto& door : engine::findAll<UO_Door>()) EXPECT_TRUE(door->opened);
    if (!c.counter) continue;
    EXPECT_EQ(FileBasedPrefs::GetInt(c.counter), 2);
    // The new place is stored in two ways, as a flag under its own key and by name as the latest
    // one, and the popup must have a text for it.
    EXPECT_EQ(FileBasedPrefs::GetInt(c.opens), 1);
    EXPECT_EQ(FileBasedPrefs::GetString(keys::newPlace, ""), c.opens);
    EXPECT_NE(GameManager::Instance->popup_NewUnlocked->text_description->text(), "");
  }
}

TEST(Bosses, ghostDoublesItsRingWhenItWeakens) {
  engine::Game game({.content = "content", .baked = "baked", .headless = true, .seed = 2});
  Arena arena = enter(game, bossCases[0], CharacterClasses::WARRIOR);
  auto& ghost = *arena.boss->get<BossAI_Ghost>();
  EXPECT_EQ(ghost._creature->lvl, 0);
  EXPECT_EQ(ghost.textName->text(), "The Gaoler");
  game.run(2);
  // The hero only stands there while the ghost uses its skill.
  arena.player.hero()->Immortal = true;
  // The ring has 4 orbs at full health and 8 at 0.39 of it.
  for (const auto& [share, orbs] : {std::pair{1.f, 4}, {0.39f, 8}}) {
    ghost._creature->HP = share * ghost._creature->HP_max();
    ghost.UseSkill();
    game.run(0.2);
    EXPECT_EQ(ghost.circleParent->childCount(), orbs) << share;
  }
  // Once its active time has passed the ring must be empty, and the death below must also switch
  // off its parent.
  game.run(ghost.circleOrbsTimeActive);
  EXPECT_EQ(ghost.circleParent->childCount(), 0);
  ghost._creature->Death();
  EXPECT_FALSE(ghost.circleParent->isActive());
}

TEST(Bosses, paladinWhoIsShotFromAfarCallsTheHeroIn) {
  engine::Game game({.content = "content", .baked = "baked", .headless = true, .seed = 2});
  // Stored before enter(), so that the boss finds it when his scene loads. His level is expected
  // to be 1 below.
  FileBasedPrefs::SetInt("PaladinBoss", -3);
  Arena arena = enter(game, bossCases[1], CharacterClasses::ARCHER);
  auto& paladin = *arena.boss->get<BossAI_Paladin>();
  game.run(1);
  EXPECT_EQ(paladin._creature->lvl, 1);
  EXPECT_TRUE(paladin.doorEnter->opened);
  EXPECT_FALSE(paladin.FightStarted || paladin._creature->lockAsTarget);

  // The shot names its shooter, who must be brought in before the door closes; otherwise he would
  // be left outside, unable to finish the fight.
  paladin._creature->SetDamage(5, {.source = arena.player.hero()->ctrl});
  game.run(0.2);
  EXPECT_TRUE(paladin.FightStarted && paladin._creature->lockAsTarget);
  EXPECT_FALSE(paladin.doorEnter->opened);
  EXPECT_NEAR(arena.player.hero()->object().position().y, 8, 0.3);

  arena.player.hero()->Immortal = true;
  game.run(3);
  EXPECT_GE(CameraController::Instance->minPosition.y, 8.8f);
  // Noted before the second phase, which must add exactly 60 to it.
  const int armour = paladin.mob->Armor;
  // The phase begins below 0.6 and not at 0.6 itself, so the two shares lie on either side of the
  // limit.
  for (const auto& [share, changes] : {std::pair{0.6f, false}, {0.59f, true}}) {
    paladin._creature->HP = share * paladin._creature->HP_max();
    game.run(0.1);
    EXPECT_EQ(paladin.secondPhase, changes) << share;
  }
  game.run(4);
  EXPECT_EQ(paladin.mob->Armor, armour + 60);
  EXPECT_EQ(paladin.SecondHandRight->colour.a, 1);

  // If he is stunned while turning to stone, he must still finish it, and then change back.
  paladin._creature->AddEffect(paladin._creature->stuning);
  // His own position is the goal, so he has no way to walk, and the flag starts the move without
  // waiting for him to choose it.
  paladin.rockPosition = paladin.object().position();
  paladin.rockPhaseStart = true;
  game.run(0.2);
  EXPECT_TRUE(paladin.rockPhase);
  // The 4 seconds beyond rockTime leave room for the stun and for changing back.
  game.run(paladin.rockTime + 4);
  EXPECT_FALSE(paladin.rockPhase);
}

// A strong party may kill a boss during its entrance, while the heroes cannot move.
TEST(Bosses, letTheHeroGoWhenTheyFallBeforeTheFight) {
  // The slime has no entry in the table, so its case is written out here.
  for (const BossCase& c : {bossCases[0], {"floor_catacombsBoss", "Boss_Slime", {90, 13}}}) {
    SCOPED_TRACE(c.boss);
    engine::Game game({.content = "content", .baked = "baked", .headless = true, .seed = 2});
    Arena arena = enter(game, c, CharacterClasses::WARRIOR);
    const Controller& hero = *arena.player.hero()->ctrl;
    // Here staing is 0 while the entrance holds the hero and 1 once he may move. This check proves
    // that the boss dies during the entrance.
    EXPECT_EQ(hero.staing, 0);
    arena.boss->_creature->SetDamage(1e6f);
    game.run(0.1);
    EXPECT_FALSE(arena.boss->_creature->alive);
    EXPECT_EQ(hero.staing, 1);
  }
}

TEST(Bosses, underControlSpareTheirMasterAndAreAVictoryAllTheSame) {
  engine::Game game({.content = "content", .baked = "baked", .headless = true, .seed = 2});
  Arena arena = enter(game, bossCases[0], CharacterClasses::WIZARD);
  game.run(2);
  engine::SceneObject& master = arena.player.hero()->object();
  // The boss must have chosen the hero first; otherwise the missing target after Control would
  // prove nothing.
  EXPECT_TRUE(arena.boss->_target == &master);
  arena.boss->Control({}, 10, &master);
  game.run(0.5);
  EXPECT_FALSE(arena.boss->_target);
  arena.boss->_creature->SetDamage(1e6f);
  // Checked without another frame, so the victory must be recorded by the deadly blow itself,
  // although the boss was on the hero's side.
  EXPECT_EQ(FileBasedPrefs::GetInt("godslayer"), 1);
}

// Each must keep its position and wounds, and continue to fight.
TEST(Bosses, ofHeroRankOutliveASave) {
  SavedRun run(4);
  run.begin("floor_catacombs", 5);
  const auto here = [] { return engine::Vec2(GameManager::localHero()->object().position()); };
  const auto names = {"Bosses/H_GoblinOfficer", "Bosses/H_DeadEater",     "Bosses/H_ChainedOne",
                      "Bosses/H_GiantRat",      "Bosses/H_SkeletonGiant", "Bosses/H_ZombieGuardian",
                      "Bosses/H_SunMonk",       "Bosses/Hero_Butcher",    "Bosses/Hero_JackKiller",
                      "Bosses/Hero_JackHunter"};
  for (const char* name : names)
    engine::spawn(engine::resources::find<engine::SceneObject>(name), {here()});
  run.game->run(0.5);
  std::map<std::string, float> health;
  // Halves the health and notes the result in one step. The template's name is the key, so the
  // size of the map also shows that each of the ten was found.
  for (const auto& boss : engine::findAll<BossAI>())
    health[boss->object().templateName()] = boss->_creature->HP /= 2;
  ASSERT_EQ(health.size(), names.size());
  run.end();

  ASSERT_TRUE(run.resume());
  // The resumed hero is a new object and stands among ten bosses, so he has to be protected before
  // time runs on.
  GameManager::localHero()->Immortal = true;
  run.game->run(0.5);
  const auto bosses = engine::findAll<BossAI>();
  EXPECT_EQ(bosses.size(), names.size());
  for (const auto& boss : bosses) {
    SCOPED_TRACE(boss->object().templateName());
    // The tolerance of 5 allows for small changes in the half second since the resume.
    EXPECT_NEAR(boss->_creature->HP, health[boss->object().templateName()], 5);
    EXPECT_TRUE(boss->FightStarted);
    // Bosses that update themselves must not be updated twice.
    EXPECT_EQ(std::ranges::count(GameManager::Instance->mobsAI, engine::Ref<AIController>(boss)),
              boss->autoAddToGM);
  }
}

// Tested both inside its wall and outside.
TEST(Bosses, wormOutlivesASaveWhereItWas) {
  SavedRun run(4);
  run.begin("floor_dirtDung", 5);
  const auto burrow = findBurrow(*Generation::Instance);
  ASSERT_TRUE(burrow);
  engine::spawn(engine::resources::find<engine::SceneObject>("Bosses/H_DirtDungWorm"),
                {burrow->mouth, burrow->angle});
  // Searches afresh at each call, since a resume replaces the worm. Only one at the mouth of the
  // burrow counts, as the floor may have others; without one the result is empty.
  const auto worm = [&] {
    for (const auto& one : engine::findAll<BossAI_H_DirtDungWorm>())
      if (distance(engine::Vec2(one->object().position()), burrow->mouth) < 0.1f) return one;
    return engine::Ref<BossAI_H_DirtDungWorm>();
  };
  run.game->run(0.5);
  ASSERT_TRUE(worm()->wormHoleGo);
  // Reduces the health to 70 % and notes it for the comparison after the resume.
  float health = worm()->_creature->HP *= 0.7f;
  run.end();

  ASSERT_TRUE(run.resume());
  run.game->run(0.2);
  ASSERT_TRUE(worm() && worm()->wormHoleGo);
  EXPECT_NEAR(worm()->_creature->HP, health, 5);
  // The wall lies one step from the mouth, against the burrow's angle. Rounding to the nearest
  // whole number matters, for 3.9999 must mean tile 4 and not 3.
  const engine::Vec2 wall = burrow->mouth - engine::Vec2::fromAngle(burrow->angle);
  Generation::Instance->DestroyTile(engine::toIntNearest(wall.x), engine::toIntNearest(wall.y));
  // The tile and the worm's own piece of wall both go, so the second save finds the worm in the
  // open.
  engine::destroy(worm()->destoryableWallGo);
  run.game->run(0.2);
  // Read again, because time has passed since the first comparison.
  health = worm()->_creature->HP;
  run.end();

  ASSERT_TRUE(run.resume());
  run.game->run(0.2);
  ASSERT_TRUE(worm());
  EXPECT_NEAR(worm()->_creature->HP, health, 5);
  // Outside its wall the worm has no armour and can be touched, and the resume mustn't put it back
  // inside.
  EXPECT_EQ(worm()->mob->Armor, 0);
  EXPECT_TRUE(worm()->get<engine::CircleCollider>()->isEnabled());
}
