#include "game/monsters/bosses/boss_ai.h"
#include "tests/fight.h"

using engine::Ref;
using engine::Vec2;

TEST_F(Fight, pushesFromAPointByStrengthUpToAWall) {
  const struct { float strength, distance; } cases[] = {{2, 0.3f}, {5, 0.75f}, {20, 0.75f}};
  for (auto [strength, distance] : cases) {
    Ref<Controller> one = enter({});
    one->PushMeFromPoint({-1, 0}, strength);
    EXPECT_FALSE(one->canMove);
    steps(20);
    EXPECT_NEAR(one->object().position().x, distance, 1e-4f) << strength;
    EXPECT_TRUE(one->canMove);
    destroy(Ref(&one->object()));
  }
  Ref<Controller> one = enter({});
  wall({1.2f, 0});
  one->PushMeFromPoint({-1, 0}, 20);
  steps(20);
  EXPECT_GT(one->object().position().x, 0.3f);
  EXPECT_LT(one->object().position().x, 0.7f);
  EXPECT_TRUE(one->canMove);
}

// The gaps between things in neighbouring cells are often narrower than a body, but there is room
// for it behind them.
TEST_F(Fight, pushesPressNobodyBetweenTwoThingsAtAWall) {
  constexpr float things[] = {0.2f, 0.27f, 0.33f, 0.36f}, bodies[] = {0.22f, 0.28f, 0.34f};
  const auto thing = [](Vec2 at, float radius) {
    const auto object = engine::createObject("thing");
    object->position(at);
    object->layer = 25;
    object->add<engine::CircleCollider>().radius(radius);
  };
  std::vector<Ref<Controller>> pushed;
  for (const float left : things)
    for (const float right : things)
      for (const float body : bodies)
        for (int kind = 0; kind < 2; ++kind) {
          const Vec2 gap{4 * float(pushed.size()), 0};
          wall(gap + Vec2{0, 1}, {3, 1});
          thing(gap - Vec2{0.5f, 0}, left);
          thing(gap + Vec2{0.5f, 0}, right);
          pushed.push_back(enter({.at = gap - Vec2{0, 0.7f}, .angle = 270}));
          pushed.back()->get<engine::CircleCollider>()->radius(body);
        }
  for (int blow = 0; blow < 3; ++blow) {
    for (std::size_t i = 0; i < pushed.size(); ++i)
      i % 2 ? pushed[i]->PushMe(1)
            : pushed[i]->PushMeFromPoint(pushed[i]->object().position() - engine::Vec3{0, 1, 0}, 5);
    steps(15);
  }
  for (int step = 0; step < 30; ++step) {
    for (const auto& one : pushed) one->rigid->velocity({0, -2.2f});
    steps(1);
  }
  for (std::size_t i = 0; i < pushed.size(); ++i)
    EXPECT_LT(pushed[i]->object().position().y, -0.7f) << "case " << i;
}

// Rounding and the seams between the parts of a wall must not end a push.
TEST_F(Fight, pushesSlideAlongWalls) {
  for (int x = -1; x < 82; ++x) wall({float(x), -0.5f});
  std::vector<Ref<Controller>> pushed;
  std::vector<float> starts;
  for (int i = 0; i < 40; ++i) {
    const float radius = 0.22f + 0.03f * float(i % 5);
    starts.push_back(2.013f * float(i));
    pushed.push_back(enter({.at = {starts.back(), radius + 0.001f * float(i)}, .angle = 135}));
    pushed.back()->get<engine::CircleCollider>()->radius(radius);
    const Vec2 here = pushed.back()->object().position();
    i % 2 ? pushed.back()->PushMe(1) : pushed.back()->PushMeFromPoint(here + Vec2{-1, 1}, 5);
  }
  steps(20);
  for (std::size_t i = 0; i < pushed.size(); ++i)
    EXPECT_GT(pushed[i]->object().position().x - starts[i], 0.45f) << "case " << i;
}

TEST_F(Fight, recoilPushesItBackwards) {
  Ref<Controller> one = enter({.angle = 90});
  one->PushMe(70);
  steps(20);
  EXPECT_NEAR(one->object().position().y, -0.7f, 0.15f);
  EXPECT_NEAR(one->object().position().x, 0, 1e-4f);
}

TEST_F(Fight, movementComesBackHoweverAPushEnds) {
  Ref<Controller> one = enter({});
  one->PushMeFromPoint({-1, 0}, 1);
  steps(3);
  one->PushMeFromPoint({1, 0}, 1);  // ends the first push
  EXPECT_FALSE(one->canMove);
  steps(20);
  EXPECT_TRUE(one->canMove);
  EXPECT_LT(one->object().position().x, -0.05f);

  one->PushMeFromPoint({1, 0}, 1);
  one->object().setActive(false);
  one->object().setActive(true);
  EXPECT_TRUE(one->canMove);
}

TEST_F(Fight, nobodyPushesTheDeadTheHeldAndBosses) {
  Ref<Controller> dead = enter({}), held = enter({.at = {0, 2}}),
                  boss = enter<BossAI>({.at = {0, 4}});
  dead->_creature->HP = 0;
  held->rigid->kind(engine::Body::Kind::Kinematic);
  for (const Ref<Controller>& one : {dead, held, boss}) one->PushMeFromPoint({-1, 0}, 5);
  steps(10);
  for (const Ref<Controller>& one : {dead, held, boss}) EXPECT_EQ(one->object().position().x, 0);
}

TEST_F(Fight, dashPushesEnemiesThatItTouches) {
  Ref<Controller> one = enter({.faction = c::Factions::Human}), enemy = enter({.at = {1, 0}}),
                  ally = enter({.at = {0, 1}, .faction = c::Factions::Human});
  one->contactBegan(*enemy->_creature->coll);
  EXPECT_TRUE(enemy->canMove);
  one->damageOnColliderEnter = true;
  one->contactBegan(*enemy->_creature->coll);
  one->contactBegan(*ally->_creature->coll);
  steps(10);
  EXPECT_NEAR(enemy->object().position().x, 1.075f, 1e-4f);
  EXPECT_EQ(ally->object().position().y, 1);
}
