#include "engine/core/time.h"
#include "engine/render/renderer.h"
#include "game/dungeon/generation/generation.h"
#include "game/dungeon/objects/breakable.h"
#include "game/dungeon/objects/spawners.h"
#include "game/dungeon/traps/trap_arrows.h"
#include "game/monsters/bosses/boss_monk.h"
#include "game/monsters/bosses/boss_paladin.h"
#include "game/monsters/champions/boss_giant_rat.h"
#include "game/monsters/champions/boss_guardian.h"
#include "game/monsters/champions/boss_skeleton_giant.h"
#include "game/monsters/champions/boss_worm.h"
#include "game/monsters/masters/boss_wizard.h"
#include "game/monsters/saveable.h"
#include "tests/monsters/den.h"

using engine::Ref;
using engine::Vec2;
using engine::time::nowSeconds;

namespace {

const std::string& move(const BossAI& boss) { return boss.get<engine::Animator>()->state(); }

// Gives the bosses' enemy a controller, as bosses expect it.
Creature& led(Creature& creature) {
  creature.ctrl = &creature.object().add<Controller>();
  creature.ctrl->_creature = &creature;
  return creature;
}

}  // namespace

TEST_F(Den, giantRatStrikesHeroesBehindIt) {
  for (const bool tailIsReady : {true, false}) {
    auto& rat = *as<BossAI_H_GiantRat>(monster("Bosses/H_GiantRat", {10, 10}));
    pass(1.2);
    Creature& prey = led(hero({8.4f, 10}));
    rat.nextTailAttack = nowSeconds() + (tailIsReady ? -1 : 9);
    rat.nextJump180 = 0;
    pass(0.3);
    EXPECT_EQ(move(rat), tailIsReady ? "Tail" : "TurnsAbout");
    pass(1);
    if (tailIsReady) {
      EXPECT_LT(prey.HP, 1000);
    } else {
      EXPECT_GT(rat.object().position().x, 11);
      EXPECT_NEAR(std::abs(rat.object().angle()), 180, 30);
    }
    destroy(Ref(&rat.object()));
    destroy(Ref(&prey.object()));
    game.frame();
  }
}

TEST_F(Den, giantRatCallsRatsOrWakesItsLair) {
  auto& rat = *as<BossAI_H_GiantRat>(monster("Bosses/H_GiantRat", {10, 10}));
  pass(0.1);
  rat.callRatsMaxSummoned = 2;
  rat.CallRats();
  EXPECT_EQ(rat.callRatsPendingCleanup.size(), 2);
  pass(4.2);
  EXPECT_TRUE(rat.callRatsPendingCleanup.empty());
  EXPECT_EQ(rat.spawned.size(), 2);
  for (const auto& called : rat.spawned) {
    const Mob& mob = *called->get<Mob>();
    EXPECT_EQ(mob.mobPrice + mob.XP_price + float(mob.maxLoot), 0);
    EXPECT_TRUE(mob.uncheckInGM);
    EXPECT_FALSE(mob.get<SavingObject>()->active);  // it would come back as an ordinary rat
  }
  rat.CallRats();
  EXPECT_TRUE(rat.callRatsPendingCleanup.empty());
  rat.spawned[0]->get<Mob>()->SetDamage(9999);
  rat.CallRats();  // replaces the dead ones
  EXPECT_EQ(rat.callRatsPendingCleanup.size(), 1);
  pass(4.2);

  Spawner& den = engine::createObject("den")->add<Spawner>();
  den.setEnabled(false);
  rat.roomSpawners = {&den};
  run.location = Locations::subLocMini_ratLair;
  rat.callRatsMaxSummoned = 9;
  rat.CallRats();
  EXPECT_TRUE(den.isEnabled() && run.ratLairEntranceAmbushFired);
  EXPECT_EQ(rat.spawned.size(), 2);

  den.setEnabled(false);  // as if it had not been used yet
  rat._creature->SetDamage(1e6f);
  pass(0.1);
  EXPECT_TRUE(den.isEnabled());
}

TEST_F(Den, giantRatOpensItsLairAlsoWhenItsLeapIsCutShort) {
  run.location = Locations::subLocMini_ratLair;
  auto& rat = *as<BossAI_H_GiantRat>(monster("Bosses/H_GiantRat", {10, 10}));
  pass(0.1);
  rat.speed_rotate = 0;
  led(hero({8.4f, 10})).Immortal = true;
  for (int i = 0; i < 40 && move(rat) != "TurnsAbout"; ++i) pass(0.1);
  ASSERT_TRUE(rat.ratLairOpeningWaitingForJump);
  rat.anim->trigger("BossGetDamage");
  pass(2);
  EXPECT_FALSE(rat.ratLairOpeningDone);
  pass(5);
  EXPECT_TRUE(rat.ratLairOpeningDone);
}

TEST_F(Den, skeletonGiantBurnsOnceAndGetsItsSwordBack) {
  auto& giant = *as<BossAI_H_SkeletonGiant>(monster("Bosses/H_SkeletonGiant", {10, 10}));
  pass(0.1);
  led(hero({14, 10})).Immortal = true;
  const auto hurt = [&](float share) { giant._creature->HP = share * giant._creature->HP_max(); };
  hurt(0.5f);
  pass(2);
  EXPECT_TRUE(giant.fireSwords);
  EXPECT_EQ(giant.attackDamageMod, 1.5f);
  giant.fireSwordsTimer = 0;
  for (int i = 0; i < 100 && giant.fireSwords; ++i) pass(0.1);
  EXPECT_FALSE(giant.fireSwords);
  hurt(0.9f);
  pass(2);
  hurt(0.5f);
  pass(4);
  EXPECT_FALSE(giant.fireSwords);

  giant.ThrowSword();
  EXPECT_FALSE(giant.realSwordTransform->isActive());
  giant.swordChaseStart = nowSeconds() - 13;
  for (int i = 0; i < 50 && giant.throwedSwordTemp; ++i) pass(0.1);
  EXPECT_TRUE(giant.realSwordTransform->isActive());
  giant.ThrowSword();
  destroy(giant.throwedSwordTemp);  // as if removed together with its victim
  pass(0.1);
  EXPECT_TRUE(giant.realSwordTransform->isActive());
}

TEST_F(Den, wormLivesInAWallAndFallsOutOfIt) {
  for (const bool hasWall : {true, false}) {
    const auto wallObject = engine::createObject("wall");
    wallObject->position({9, 10});
    const auto& face = wallObject->add<engine::BoxCollider>();
    const auto& rock = wallObject->add<DestroyableWall>();
    Generation& floor = services->add<Generation>();
    floor.storeDestrData = true;
    Generation::Instance = &floor;
    if (hasWall) floor.AddShadowsData(9, 10, wallObject);
    auto& worm = *as<BossAI_H_DirtDungWorm>(monster("Bosses/H_DirtDungWorm", {10, 10}));
    Creature& prey = led(hero({12.5f, 10}));
    pass(1);
    EXPECT_EQ(worm.FightStarted, hasWall);
    EXPECT_TRUE(worm.get<engine::CircleCollider>()->isEnabled());
    EXPECT_EQ(worm.mob->Armor > 0, hasWall);
    EXPECT_EQ(move(worm), "Idle");
    if (hasWall) {
      EXPECT_TRUE(face.isEnabled());  // so that it can be hit
      EXPECT_EQ(rock.HP, 12);
      worm.staing = worm.nextAttack = 0;
      pass(0.3);
      EXPECT_EQ(worm.nextAttack, 0);  // while stunned, it doesn't plan attacks either
      worm.staing = 1;
      prey.object().position({19, 19});
      pass(3);
      EXPECT_TRUE(worm.FightStarted);
      pass(3);
      EXPECT_FALSE(worm.FightStarted);
      EXPECT_EQ(move(worm), "Hidden");
      const float health = worm._creature->HP;
      destroy(wallObject);
      pass(0.1);
      EXPECT_EQ(worm.mob->Armor, 0);
      EXPECT_NEAR(worm._creature->HP, health / 2, 1);
      pass(1);
      EXPECT_EQ(move(worm), "Idle");
    }
    destroy(Ref(&worm.object()));
    destroy(Ref(&prey.object()));
    destroy(Ref<engine::Component>(&floor));
    game.frame();
  }
}

TEST_F(Den, guardianPullsInHeroesHitByHisSpear) {
  auto& guardian = *as<BossAI_H_ZombieGuardian>(monster("Bosses/H_ZombieGuardian", {5, 10}));
  Creature& prey = led(hero({12, 10}));
  pass(0.5);
  ASSERT_TRUE(guardian._target);
  guardian.anim->trigger("AttackThrowSpear");
  float nearest = 99;
  for (int i = 0; i < 60; ++i) {
    pass(0.1);
    nearest = std::min(nearest, distance(prey.object().position(), guardian.object().position()));
  }
  EXPECT_LT(nearest, 3);
  EXPECT_LT(prey.HP, 1000);
  EXPECT_TRUE(guardian.realSpearTransform->isActive());
  EXPECT_FALSE(guardian.chained || guardian.throwedSpear);

  guardian.nextAttack = nowSeconds() + 9;
  guardian.ThrowSpear();  // a stun keeps him from pulling it back
  pass(2.5);
  EXPECT_TRUE(guardian.realSpearTransform->isActive());
  EXPECT_FALSE(guardian.chained || guardian.throwedSpear);
}

TEST_F(Den, monkHealsUnlessHeIsHitHard) {
  for (const bool isHit : {true, false}) {
    auto& monk = *as<BossAI_M_SunMonk>(monster("Bosses/H_SunMonk", {10, 10}));
    monk.healThresholds = {0.8f};  // as in the arena
    Creature& prey = led(hero({14, 10}));
    prey.Immortal = true;
    pass(0.1);
    const float health = monk._creature->HP = 0.75f * monk._creature->HP_max();
    for (int i = 0; i < 30 && move(monk) != "Prays"; ++i) pass(0.1);
    ASSERT_TRUE(monk.isHealing);
    pass(0.2);
    EXPECT_EQ(monk.AddDamageLimitValue(isHit ? 8 : 1), isHit);
    pass(2.4);
    EXPECT_FALSE(monk.isHealing);
    EXPECT_EQ(monk._creature->HP > 1.1f * health, !isHit);
    destroy(Ref(&monk.object()));
    destroy(Ref(&prey.object()));
    game.frame();
  }
}

// Bosses change sides after a hero's spell, or as allies on a map.
TEST_F(Den, bossesWhoHaveChangedSidesThrowAtTheirFoes) {
  const std::pair<const char*, void (*)(const Ref<BossAI>&)> throws[] = {
      {"Bosses/H_SkeletonGiant",
       [](const Ref<BossAI>& it) { as<BossAI_H_SkeletonGiant>(it)->ThrowSword(); }},
      {"Bosses/H_ZombieGuardian",
       [](const Ref<BossAI>& it) { as<BossAI_H_ZombieGuardian>(it)->ThrowAxe(); }},
      {"Bosses/H_ZombieGuardian",
       [](const Ref<BossAI>& it) { as<BossAI_H_ZombieGuardian>(it)->ThrowSpear(); }},
      {"Bosses/MiniBoss_DARK_WIZARD",
       [](const Ref<BossAI>& it) { as<BossAI_M_DarkWizard>(it)->BeamSetActive_True(); }},
      {"Bosses/MiniBoss_DARK_WIZARD",
       [](const Ref<BossAI>& it) {
         as<BossAI_M_DarkWizard>(it)->Event_SpawnFireTemplateForward();
       }},
      {"Bosses/Boss_Paladin",
       [](const Ref<BossAI>& it) { as<BossAI_Paladin>(it)->HummerSkillEvent(); }}};
  for (const auto& [name, act] : throws) {
    const auto boss = as<BossAI>(monster(name, {5, 10}));
    pass(0.1);
    boss->_creature->faction = c::Factions::Human;
    boss->setEnabled(false);
    Creature &ally = led(hero({8, 10})), &foe = led(hero({12, 10}));
    foe.faction = c::Factions::Monster;
    boss->_target = &foe.object();
    act(boss);
    pass(4);
    EXPECT_EQ(ally.HP, 1000) << name;
    EXPECT_LT(foe.HP, 1000) << name;
    sweep();
  }
}
