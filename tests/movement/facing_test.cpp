#include "engine/core/time.h"
#include "tests/fight.h"

using engine::Ref;
using engine::Vec2;

TEST_F(Fight, turnsSmoothlyUnlessSomethingHoldsIt) {
  Ref<Controller> one = enter({});
  auto turned = [&] {
    one->object().angle(0);
    one->Rotate({0, 1});
    return one->object().angle();
  };
  steps(1);
  float step = turned();  // one fifth of the turn
  EXPECT_GT(step, 12);
  EXPECT_LT(step, 18);
  for (int i = 0; i < 60; ++i) one->Rotate({0, 1});
  EXPECT_NEAR(one->object().angle(), 90, 0.1f);

  one->staing = 0;
  EXPECT_EQ(turned(), 0);
  one->staing = 1;
  one->canMove = false;
  EXPECT_EQ(turned(), 0);
  one->canMove = true;
  engine::time::scale(0);
  EXPECT_EQ(turned(), 0);
  one->RotateToForced({-1, 0, 0});
  EXPECT_NEAR(std::abs(one->object().angle()), 180, 1e-3f);
}

TEST_F(Fight, heroLocksTheNearestEnemyThatHeSees) {
  Ref<Controller> hero = enter({.faction = c::Factions::Human, .layer = 11});
  hero->object().tag = "Player";
  enter({.at = {0.8f, 0}, .faction = c::Factions::Human});
  Ref<Controller> behindWall = enter({.at = {0, 1.5f}}), near = enter({.at = {-1.8f, 0}}),
                  far = enter({.at = {0, -2.2f}});
  enter({.at = {2.8f, 0}});  // out of reach
  wall({0, 0.8f}, {1, 0.2f});

  hero->SetTarget({});
  EXPECT_EQ(hero->playerTarget, near->_creature);
  near->_creature->lockAsTarget = false;
  hero->UpdTarget();
  EXPECT_EQ(hero->playerTarget, far->_creature);
  hero->SetTarget({-1, 1});  // aims elsewhere
  EXPECT_FALSE(hero->playerTarget);

  hero->_creature->alive = false;
  hero->target = &far->object();
  hero->SetTarget({});
  EXPECT_FALSE(hero->target);
}

TEST_F(Fight, seesNothingFromInsideAWall) {
  Ref<Controller> one = enter({});
  EXPECT_FALSE(one->ObstacleToTarget({3, 0, 0}));
  wall({2, 0});
  EXPECT_TRUE(one->ObstacleToTarget({3, 0, 0}));
  EXPECT_FALSE(one->ObstacleToTarget({1, 0, 0}));
  one->object().position({2, 0, 0});
  EXPECT_TRUE(one->ObstacleToTarget({2, 0.2f, 0}));

  Ref<engine::SceneObject> crate = wall({0, 5});
  crate->layer = 25;
  one->object().position({0, 3, 0});
  steps(1);
  EXPECT_FALSE(one->ObstacleToTarget({0, 6, 0}));
  EXPECT_TRUE(one->ObstacleToTarget({0, 6, 0}, true));
}
