#include "engine/render/camera.h"
#include "game/combat/effects/effect_asset.h"
#include "tests/input/duel.h"

using engine::Ref;
using engine::Vec2;

TEST_F(Duel, aRollCostsStaminaProtectsAndStopsAtWalls) {
  const auto hero = enter("CharacterWarrior");
  const auto rolls = [&] {
    fake::key("D", true);
    fake::key("Space", true);
    frames();
    const float began = hero->_creature->ST;
    EXPECT_TRUE(hero->_creature->Immortal);
    EXPECT_FALSE(hero->canMove);
    fake::key("Space", false);
    fake::key("D", false);
    frames(12);
    EXPECT_TRUE(hero->_creature->Immortal) << "until the blow that he saw coming has fallen";
    frames(15);
    EXPECT_FALSE(hero->_creature->Immortal);
    EXPECT_TRUE(hero->canMove);
    return began;
  };
  EXPECT_LT(rolls(), 27);
  EXPECT_NEAR(place(hero).x, 2.2f, 0.15f);

  wall({4.2f, 0}, {1, 4});
  rolls();
  const float reach = hero->get<engine::CircleCollider>()->bounds().width / 2;
  EXPECT_NEAR(place(hero).x, 3.7f - reach, 0.03f);

  fake::key("Space", true);
  frames();
  EXPECT_TRUE(hero->canMove) << "where to?";
  run.veterans = 0;
  fake::key("Space", false);
  fake::key("A", true);
  frames();
  fake::key("Space", true);
  frames();
  EXPECT_TRUE(hero->canMove) << "he has not learned it yet";
}

// All walls of a floor belong to one object.
TEST_F(Duel, theWallThatARollMeetsEndsIt) {
  const auto hero = enter("CharacterWarrior");
  const float body = hero->get<engine::CircleCollider>()->bounds().width / 2;
  const auto walls = wall({-body - 0.505f, 0}, {1, 4});  // directly behind the hero
  walls->tag = "Wall";
  engine::BoxCollider& ahead = walls->add<engine::BoxCollider>();
  ahead.size({1, 4});
  ahead.offset({body + 2.505f, 0});
  fake::key("D", true);
  fake::key("Space", true);
  frames();
  fake::key("Space", false);
  int tumbling = 0;
  for (int frame = 0; frame < 40 && !hero->canMove; ++frame) {
    const float before = place(hero).x;
    frames(1);
    tumbling += place(hero).x == before;
  }
  EXPECT_NEAR(place(hero).x, 1.5f - body, 0.03f);
  EXPECT_LE(tumbling, 2);

  frames(60);
  fake::key("Space", true);
  frames();
  fake::key("Space", false);
  frames(8);
  EXPECT_FALSE(hero->canMove) << "who stands at it already can dodge a blow there";
}

TEST_F(Duel, aTrainedRollHurtsEachEnemyThatItTouchesOnce) {
  const auto hero = enter("CharacterWarrior");
  hero->get<Character>()->PassiveSkills().AddParams(PerkEffectTypes::special_dashDmg, 100);
  struct {
    Vec2 at;
    int blows;
    Ref<Mob> who = {};
    float health = 10000;
  } others[] = {{{-0.7f, 0}, 1}, {{1.8f, 0.33f}, 1}, {{1.8f, -0.33f}, 1}, {{1.8f, 3}, 0}};
  for (auto& other : others) other.who = dummy(other.at);
  fake::key("D", true);
  fake::key("Space", true);
  for (int frame = 0; frame < 30; ++frame) {
    frames(1);
    for (auto& other : others)
      if (const float left = other.who->HP; left < std::exchange(other.health, left)) --other.blows;
  }
  for (const auto& other : others) EXPECT_EQ(other.blows, 0) << other.at.x << " " << other.at.y;

  hero->_creature->alive = false;
  hero->get<Character>()->SetGhostState();
  hero->object().position({});
  fake::key("Space", false);
  frames();
  fake::key("Space", true);
  frames(30);
  EXPECT_GT(place(hero).x, 2) << "a ghost passes through them";
  for (const auto& other : others) EXPECT_GE(other.who->HP, other.health);
}

TEST_F(Duel, aClickOfTheStickMakesHimRunUntilItRests) {
  FileBasedPrefs::SetInt("input", int(InputTypes::GAMEPAD));
  FileBasedPrefs::SetInt("inp_gamepadManualSprint", 0);
  const int pad = fake::connectPad();
  const auto hero = enter("CharacterWarrior");
  fake::padAxis(pad, "leftx", 1);
  for (const bool down : {true, false}) {
    fake::padButton(pad, "leftstick", down);
    frames(3);
  }
  EXPECT_TRUE(hero->run);
  for (const float tilt : {0.f, 1.f}) {
    fake::padAxis(pad, "leftx", tilt);
    frames(3);
  }
  EXPECT_FALSE(hero->run);
}

TEST_F(Duel, anExhaustedRunnerMustReleaseTheButtonFirst) {
  const auto hero = enter("CharacterWarrior");
  fake::key("D", true);
  fake::key("Left Shift", true);
  frames(3);
  EXPECT_TRUE(hero->run);
  hero->_creature->ST_cur(0.5f);
  frames();
  EXPECT_FALSE(hero->run);
  hero->_creature->ST_cur(20);
  frames(2);
  EXPECT_FALSE(hero->run);
  fake::key("Left Shift", false);
  frames();
  fake::key("Left Shift", true);
  frames();
  EXPECT_TRUE(hero->run);
}

TEST_F(Duel, heTurnsToThePointerUnlessHeRuns) {
  const auto hero = enter("CharacterArcher");
  engine::createObject("camera")->add<engine::CameraView>();
  fake::mouseMove({640, 700});
  fake::key("Left Shift", true);
  frames(60);
  EXPECT_NEAR(hero->object().angle(), 0, 1);
  fake::key("Left Shift", false);
  frames(60);
  EXPECT_NEAR(hero->object().angle(), 90, 5);
}

TEST_F(Duel, heFacesHisTargetUntilThePlayerWantsOtherwise) {
  const auto hero = enter("CharacterWarrior");
  dummy({0, 1.5f});
  fake::key("D", true);
  frames(60);
  fake::key("D", false);
  fake::key("A", true);
  frames(60);
  EXPECT_TRUE(hero->playerTarget);
  EXPECT_NEAR(hero->object().angle(), 90, 30) << "he walks sideways";
  fake::key("A", false);
  FileBasedPrefs::SetInt("autoTarget", 0);
  hero->playerTarget = nullptr;
  fake::key("D", true);
  frames(60);
  EXPECT_FALSE(hero->playerTarget);
}

TEST_F(Duel, theStuckReturnToFreeGround) {
  const auto hero = enter("CharacterWarrior", {5, 0});
  frames(55);
  wall({60, 0}, {60, 60});
  hero->rigid->kind(engine::Body::Kind::Kinematic);  // or physics would push him out at once
  hero->object().position({60, 0});
  frames(55);
  EXPECT_GT(place(hero).x, 50) << "it may be nothing";
  frames(55);
  EXPECT_NEAR(place(hero).x, 5, 0.1f);

  hero->ResetLastStablePosition();
  hero->object().position({60, 29.5f});
  hero->CheckStablePosition();
  EXPECT_EQ(place(hero), Vec2(60, 29.5f)) << "the way back is forgotten";
  hero->needResetPos = false;
  for (int second = 0; second < 19; ++second) hero->CheckStablePosition();
  EXPECT_FALSE(hero->needResetPos);
  for (int second = 0; second < 40 && !hero->needResetPos; ++second) hero->CheckStablePosition();
  EXPECT_TRUE(hero->needResetPos) << "there is room not far away";
}
