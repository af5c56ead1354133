#include "engine/core/time.h"
#include "engine/render/tilemap.h"
#include "support.h"

namespace {

Tilemap& walls(std::initializer_list<Rect> filled) {
  Ref<SceneObject> o = createObject("walls");
  Tilemap& map = o->add<Tilemap>();
  static Ref<Tile> stone;
  stone = Ref<Tile>(new Tile);
  for (const Rect& r : filled)
    for (int x = 0; x < int(r.width); ++x)
      for (int y = 0; y < int(r.height); ++y) map.set({int(r.x) + x, int(r.y) + y}, stone);
  o->add<CompositeCollider>();
  return map;
}

}  // namespace

TEST_F(PhysicsTest, bodiesKeepTheirVelocityAndWhatCodeWrites) {
  auto o = make({.name = "mob"});
  Body& body = *o->get<Body>();
  o->angle(33);
  body.velocity({2, 0});
  steps(50);
  EXPECT_NEAR(o->position().x, 2, 1e-4f);
  EXPECT_EQ(body.velocity(), (Vec2{2, 0}));
  EXPECT_EQ(o->angle(), 33);
  o->position({5, 5, 3});
  steps(1);
  EXPECT_EQ(o->position(), (Vec3{5.04f, 5, 3})) << "the step adds to what was written";
  body.velocity({NAN, 0});
  o->position({NAN, 0});
  steps(1);
  o->position({1, 1});
  steps(1);
  EXPECT_EQ(o->position(), (Vec3{1.04f, 1})) << "survives nonsense";
  body.freezePosition(true);
  body.velocity({2, 0});
  steps(5);
  EXPECT_EQ(o->position(), (Vec3{1.04f, 1}));
  EXPECT_EQ(body.velocity(), Vec2{});
  body.freezePosition(false);
  body.freezeRotation(false);
  body.spin(90);
  steps(50);
  EXPECT_NEAR(o->angle(), 123, 0.1f);
}

TEST_F(PhysicsTest, onlyDynamicBodiesArePushed) {
  const struct {
    Body::Kind kind;
    bool frozen, pushed;
  } cases[] = {{Body::Kind::Dynamic, false, true},
               {Body::Kind::Dynamic, true, false},
               {Body::Kind::Kinematic, false, false},
               {Body::Kind::Static, false, false}};
  for (auto [kind, frozen, pushed] : cases) {
    auto hero = make({.name = "hero"}), mob = make({.name = "mob", .at = {1.2f, 0}});
    mob->get<Body>()->kind(kind);
    mob->get<Body>()->freezePosition(frozen);
    for (int i = 0; i < 50; ++i) {
      hero->get<Body>()->velocity({2, 0});
      steps(1);
    }
    EXPECT_EQ(mob->position().x > 1.3f, pushed) << int(kind) << frozen;
    EXPECT_EQ(hero->position().x > 0.3f, pushed) << int(kind) << frozen;
    destroy(hero);
    destroy(mob);
  }
}

// A body below another one in the hierarchy moves with it, unless it moves itself.
TEST_F(PhysicsTest, nestedBodiesFollow) {
  auto ship = make({.name = "ship", .solid = Solid::No});
  auto shield = make({.name = "shield", .at = {3, 0}, .solid = Solid::No}, ship);
  ship->get<Body>()->velocity({1, 0});
  steps(50);
  EXPECT_NEAR(shield->position().x, 4, 1e-3f);
  EXPECT_EQ(physics::atPoint({4.4f, 0})->object().name, "shield");
}

TEST_F(PhysicsTest, creaturesSlideAlongTilesWithoutLosingSpeed) {
  walls({{0, 0, 60, 1}, {60, 0, 1, 5}});
  auto mob = make({.name = "mob", .at = {2, 1.1f}, .radius = 0.3f});
  for (int i = 0; i < 500; ++i) {
    mob->get<Body>()->velocity({3, -3});
    steps(1);
    ASSERT_NEAR(mob->position().x, 2 + 0.06f * float(i + 1), 0.01f);
  }
  EXPECT_NEAR(mob->position().y, 0.8f, 0.02f) << "on the wall, whose edge is at 0.5";
}

TEST_F(PhysicsTest, bevelledCornersLeadIntoACorridorButNotBetweenTouchingWalls) {
  // A corridor leads north at x = 5. Two pillars touch at (20.5, 0.5).
  Tilemap& map = walls({{0, 0, 5, 5}, {6, 0, 5, 5}, {20, 0, 1, 1}});
  map.object().get<CompositeCollider>()->bevel = 0.3f;
  map.set({21, 1}, map.get({20, 0}));
  const struct {
    Vec2 from, way;
    bool passes;
  } cases[] = {{{5.5f, -1.5f}, {0, 1}, true},
               {{4.25f, -1.5f}, {0, 1}, true},
               {{5.75f, -1.5f}, {0, 1}, true},
               {{6, -1.5f}, {0, 1}, false},
               {{21.3f, -0.3f}, {-0.7f, 0.7f}, false}};
  for (auto [from, way, passes] : cases) {
    auto hero = make({.name = "hero", .at = from, .radius = 0.28f});
    for (int i = 0; i < 50; ++i) {
      hero->get<Body>()->velocity(way * 3);
      steps(1);
    }
    const float gone = dot(Vec2(hero->position()) - from, way);  // out of 3
    EXPECT_TRUE(passes ? gone > 2.2f : gone < 0.8f) << from.x << ": " << gone;
    destroy(hero);
    steps(1);
  }
  EXPECT_TRUE(physics::atPoint({20.48f, 0.48f})) << "no gap for arrows either";
}

TEST_F(PhysicsTest, tileWallsFollowTheirMap) {
  Tilemap& map = walls({{0, 0, 10, 10}});
  auto composite = map.object().get<CompositeCollider>();
  EXPECT_EQ(composite->bounds(), (Rect{-0.5f, -0.5f, 10, 10}));
  EXPECT_TRUE(physics::atPoint({9.4f, 5}));
  EXPECT_FALSE(physics::ray({5, 5}, {1, 0.1f}, 20, LayerMask::all())) << "starts inside";
  map.set({5, 5}, {});
  steps(1);
  EXPECT_FALSE(physics::atPoint({5.4f, 5.4f}));
  EXPECT_NEAR(physics::ray({5, 5}, {0, 1}, 20, LayerMask::all()).distance, 0.5f, 1e-4f);
  map.set({6, 5}, {});
  composite->rebuild();
  EXPECT_FALSE(physics::atPoint({6.4f, 5.4f}));

  auto paths = composite->paths();
  ASSERT_EQ(paths.size(), 2u);
  EXPECT_EQ(paths[0],
            (std::vector<Vec2>{{-0.5f, -0.5f}, {9.5f, -0.5f}, {9.5f, 9.5f}, {-0.5f, 9.5f}}));
  EXPECT_EQ(paths[1].size(), 4u);
}
