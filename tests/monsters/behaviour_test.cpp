#include "engine/audio/sound.h"
#include "engine/render/camera.h"
#include "game/combat/effects/effect_asset.h"
#include "game/combat/projectiles/arrow_controller.h"
#include "game/foundation/sfx.h"
#include "game/monsters/ai/range_trigger.h"
#include "tests/monsters/den.h"

using engine::Vec2;

namespace {

float gap(const AIController& ai, const Creature& hero) {
  return distance(Vec2(ai.object().position()), Vec2(hero.object().position()));
}

}  // namespace

TEST_F(Den, monstersNoticeHeroesInSightAndHurtThem) {
  for (const char* name :
       {"Rat", "Slime", "Spider1", "Skeleton", "SkeletonArcher", "GoblinSwordsman"}) {
    Creature& prey = hero({10, 10});
    auto ai = monster(name, {6.5f, 10});
    pass(8);
    EXPECT_TRUE(ai->firstTarget) << name;
    EXPECT_LT(prey.HP, 1000) << name;
    destroy(engine::Ref(&ai->object()));
    destroy(engine::Ref(&prey.object()));
    pass(0.1);
  }
}

TEST_F(Den, monstersThatStandDoNotGlideOnWhenSomebodyRunsIntoThem) {
  const auto ai = monster("Rat", {10, 10});
  ai->_target = &hero({12, 10}).object();
  pass(0.1);
  ai->_creature->AddEffect(engine::resources::find<Debuff>("Effects/Shared/eff_d_stun"));
  pass(0.1);
  const float before = ai->object().position().x;
  ai->rigid->velocity({-2, 0});
  pass(1);
  EXPECT_GT(ai->object().position().x, before - 0.2f);
}

TEST_F(Den, monstersChooseTheNearestEnemyThatTheyMayAttack) {
  const auto ai = monster("Rat", {10, 10});
  ai->_enableAI = false;
  ai->agrRange = 4;
  Creature &near = hero({12, 10}), &middle = hero({10, 13}), &tooFar = hero({6, 10});
  const auto choice = [&](std::vector<engine::Ref<Creature>> seen) {
    ai->_target = nullptr;
    ai->trigger->targetsList = seen;
    ai->UpdateTarget();
    return ai->_target ? ai->_target->get<Creature>().get() : nullptr;
  };
  EXPECT_EQ(choice({&near, &middle, &tooFar}), &near);
  EXPECT_EQ(choice({&tooFar, &middle, &near}), &near);
  near.lockAsTarget = false;
  EXPECT_EQ(choice({&near, &middle, &tooFar}), &middle);
  EXPECT_EQ(choice({&near, &tooFar}), nullptr);
}

TEST_F(Den, aMonstersFirstCryIsHeardWhereItCanBeSeen) {
  engine::createObject("camera")->add<engine::CameraView>();
  engine::createObject("sounds")->add<SFXController>();
  const auto beyond = monster("Rat", {15, 15}), inView = monster("Rat", {8, 8});
  pass(0.1);
  for (const auto& [ai, isHeard] : {std::pair{beyond, false}, {inView, true}}) {
    ai->OnFirstTargetFounded();
    pass(0.06);
    EXPECT_EQ(engine::audio::loudness() > 0, isHeard);
  }
}

TEST_F(Den, aProjectileTakesItsShootersSideBeforeItMeetsAnybody) {
  ArrowController& arrow = engine::createTemplate("arrow")->add<ArrowController>();
  RangeTrigger& sight = engine::createObject("sight")->add<RangeTrigger>();
  sight.AC = &arrow;
  pass(0.1);
  arrow.parent = c::Factions::Demons;
  arrow.inited = true;
  pass(0.1);
  EXPECT_EQ(sight.faction, c::Factions::Demons);
}

TEST_F(Den, monstersGiveUpBeyondTheirPursuitDistance) {
  Creature& prey = hero({10, 10});
  const auto ai = monster("Rat", {7, 10});
  ai->pursuitDistance = 7;
  pass(0.3);
  for (auto [away, follows] : {std::pair{6.5f, true}, {7.5f, false}}) {
    prey.object().position(Vec2(ai->object().position()) + Vec2{away, 0});
    pass(0.08);
    EXPECT_EQ(ai->HasTarget(), follows) << away;
  }
}

TEST_F(Den, noHeavyBlowIsSpentWhileTheLastOneCoolsDown) {
  const auto ai = monster("Skeleton", {9.2f, 10});
  ai->AddBehavior(BEHAVIORS::STRENGTH_ATTACK);
  ai->nextAttack = 2;
  Creature& prey = hero({10, 10});
  pass(1.9);
  EXPECT_EQ(ai->curUseSkillTime, 0);
  EXPECT_EQ(prey.HP, 1000);
  pass(2);
  EXPECT_LT(prey.HP, 1000);
}

// Between blows, monsters only step forward until they are close enough.
TEST_F(Den, monstersDoNotShoveTheirPreyThroughTheRoom) {
  Creature& prey = hero({10, 10});
  prey.get<engine::Body>()->mass(1);
  monster("Skeleton", {8, 10});
  for (int i = 0; i < 300; ++i) {
    prey.get<engine::Body>()->velocity({});
    pass(0.02);
  }
  EXPECT_LT(prey.HP, 1000);
  EXPECT_LT(distance(Vec2(prey.object().position()), Vec2{10, 10}), 0.5f);
}

TEST_F(Den, neitherFrostNorARunChangesTheirPaceForGood) {
  Creature& prey = hero({16, 10});
  const auto wolf = monster("Wolf", {9, 10});
  const auto frost = engine::makeAsset<Debuff>();
  frost->debuffType = DebuffTypes::Frost;
  frost->value(30);
  frost->time(99);
  pass(0.02);
  const auto blows = [&] { return wolf->anim->speed * wolf->_creature->AttackSpeed(); };
  wolf->setAnimationSpeed(1.1f);
  wolf->AttackRPC(1);  // as in other players' games: without the steps of the attack
  EXPECT_NEAR(blows(), 1.1f, 1e-4);
  wolf->RA_mainCD = 0;
  wolf->_creature->AddEffect(frost);
  wolf->_target = &prey.object();
  for (int i = 0; i < 250 && !wolf->run; ++i) pass(0.02);
  ASSERT_TRUE(wolf->run);
  for (int i = 0; i < 250 && wolf->run; ++i) pass(0.02);
  pass(0.04);
  EXPECT_NEAR(blows(), 0.77f, 1e-4);
  wolf->_creature->RemoveEffect(frost);
  pass(0.04);
  EXPECT_NEAR(blows(), 1.1f, 1e-4);
}

TEST_F(Den, wallsHideHeroesUntilTheyHaveBeenSeen) {
  wall({8, 10}, {1, 6});
  Creature& prey = hero({10, 10});
  auto ai = monster("Skeleton", {6, 10});
  pass(3);
  EXPECT_FALSE(ai->firstTarget);

  ai->_target = &prey.object();  // it must find a way around the wall
  pass(8);
  EXPECT_LT(prey.HP, 1000);
}

TEST_F(Den, friendsNoticeEachOtherOnceOneChangesSides) {
  const auto loyal = monster("Rat", {8, 10}), traitor = monster("Rat", {11, 10});
  pass(0.2);
  EXPECT_TRUE(loyal->trigger->targetsList.empty() && traitor->trigger->targetsList.empty());
  traitor->_creature->faction = c::Factions::Demons;
  pass(0.2);
  EXPECT_EQ(loyal->trigger->targetsList, std::vector{traitor->_creature});
  EXPECT_EQ(traitor->trigger->targetsList, std::vector{loyal->_creature});
}

TEST_F(Den, archersKeepTheirDistance) {
  Creature& prey = hero({10, 10});
  auto ai = monster("SkeletonArcher", {8.5f, 10}, 0);
  pass(6);
  EXPECT_GT(gap(*ai, prey), 3);
  EXPECT_LT(prey.HP, 1000);
}

TEST_F(Den, carefulOnesLeaveReachBetweenBlows) {
  Creature& prey = hero({10, 10});
  auto ai = monster("GoblinSwordsman", {8.5f, 10}, 0);
  int blows = 0, retreats = 0;
  bool near = false;
  float nextBlow = ai->nextAttack;
  for (int i = 0; i < 200; ++i) {
    pass(0.08);
    if (ai->nextAttack != nextBlow) ++blows, nextBlow = ai->nextAttack, near = true;
    if (near && gap(*ai, prey) > 1.5f) ++retreats, near = false;
  }
  EXPECT_GT(blows, 3);
  EXPECT_GT(retreats, 2);
  EXPECT_LT(prey.HP, 1000);
}

TEST_F(Den, carefulOnesFightOnWhenAWallEndsTheirDance) {
  wall({8, 10}, {1, 4});
  const auto ai = monster("GoblinSwordsman", {6, 10});
  ai->_target = &hero({10, 10}).object();
  ai->battleTacticsActive = true;
  pass(0.1);
  EXPECT_FALSE(ai->battleTacticsActive);
}

TEST_F(Den, guardsGoBackToTheirPost) {
  Creature& prey = hero({9, 10});
  auto ai = monster("Skeleton", {5, 10}, 90);
  pass(2);
  EXPECT_GT(distance(Vec2(ai->object().position()), Vec2{5, 10}), 1);

  prey.object().setActive(false);
  ai->walkAnyway = true;  // as if a hero were near
  ai->nextWalk = 99;
  pass(6);
  EXPECT_LT(distance(Vec2(ai->object().position()), Vec2{5, 10}), 0.6f);
  EXPECT_NEAR(ai->object().angle(), 90, 5);
}

TEST_F(Den, cowardsRunToTheStairsAndLeave) {
  const auto stairs = engine::createObject("stairs");
  stairs->tag = "Stairs";
  stairs->position(Vec2{15, 10});
  auto ai = monster("Rat", {10, 10});
  ai->AddBehavior(BEHAVIORS::ESCAPE_HEALTH);
  pass(1);
  EXPECT_FALSE(ai->escapeFromFloor);
  ai->_creature->HP = ai->_creature->HP_max() * 0.2f;
  pass(4);
  EXPECT_FALSE(ai);
}

TEST_F(Den, stuckOnesStepAside) {
  paths.setEnabled(false);  // so it walks straight into the wall
  wall({8, 10}, {1, 4});
  Creature& prey = hero({11, 10});
  auto ai = monster("Skeleton", {7, 10});
  ai->_target = &prey.object();
  pass(1.5);
  EXPECT_FALSE(ai->IsStuckRelocating());
  bool steppedAside = false;
  float farthest = 0;
  for (int i = 0; i < 30; ++i) {
    pass(0.1);
    steppedAside |= ai->IsStuckRelocating();
    farthest = std::max(farthest, distance(Vec2(ai->object().position()), Vec2{7.2f, 10}));
  }
  EXPECT_TRUE(steppedAside);
  EXPECT_GT(farthest, 0.8f);
}

TEST_F(Den, thingsInACornerHoldNoMonsterForLong) {
  wall({10, 10}, {5, 5});
  const struct {
    const char* thing;
    Vec2 at, prey;
  } cases[] = {{"Coffin", {13.3f, 12.7f}, {13, 10}}, {"CryptBowl", {13, 13}, {13, 11}}};
  for (const auto& [thing, at, prey] : cases) {
    const Creature& victim = hero(prey);
    engine::spawn(engine::resources::find<engine::SceneObject>(thing), {at});
    monster("Skeleton", {9, 13})->_target = &victim.object();
    pass(25);
    EXPECT_LT(victim.HP, 1000) << thing;
    sweep();
    wall({10, 10}, {5, 5});
  }
}

TEST_F(Den, behavioursAreCountedInListsAndTestedInMasks) {
  auto ai = monster("Rat", {10, 10});
  ai->behaviorsList = {BEHAVIORS::VAMPIRE, BEHAVIORS::VAMPIRE};
  ai->RebuildBehaviorMasks();
  EXPECT_FALSE(ai->AddBehavior(BEHAVIORS::VAMPIRE));
  EXPECT_TRUE(ai->RemoveBehavior(BEHAVIORS::VAMPIRE));
  EXPECT_TRUE(ai->HasBehavior(BEHAVIORS::VAMPIRE));
  EXPECT_TRUE(ai->RemoveBehavior(BEHAVIORS::VAMPIRE));
  EXPECT_FALSE(ai->HasBehavior(BEHAVIORS::VAMPIRE));
  EXPECT_FALSE(ai->RemoveBehavior(BEHAVIORS::VAMPIRE));
}
