#include "engine/physics/path.h"
#include "support.h"

namespace {

// Creates a map from rows, top row first. '#' is a wall, and the last row is at y = 1.
PathGrid& grid(const std::vector<std::string>& rows) {
  PathGrid& grid = createObject("grid")->add<PathGrid>();
  grid.obstacles = LayerMask::all();
  Int2 size{int(rows[0].size()), int(rows.size())};
  for (int y = 0; y < size.y; ++y)
    for (int x = 0; x < size.x; ++x)
      if (rows[std::size_t(size.y - 1 - y)][std::size_t(x)] == '#') {
        Ref<SceneObject> wall = createObject("wall");
        wall->add<BoxCollider>();
        wall->position({float(x + 1), float(y + 1)});
      }
  grid.resize((Vec2(size) + Vec2{1, 1}) / 2, size);
  grid.scan();
  return grid;
}

float length(Vec2 from, const std::vector<Vec2>& way) {
  float sum = 0;
  for (Vec2 p : way) sum += distance(from, p), from = p;
  return sum;
}

struct Walker {
  Ref<SceneObject> object;
  PathAgent& agent;
};
Walker walker(Vec2 at) {
  Ref<SceneObject> o = make({.name = "walker", .at = at, .radius = 0.3f, .layer = 1});
  return {o, o->add<PathAgent>()};
}

}  // namespace

TEST_F(PhysicsTest, pathsLeadRoundCornersAndAreShort) {
  PathGrid& g = grid({"........",  //
                      ".####...",  //
                      "....#...",  //
                      "....#...",  //
                      "#.......",  //
                      "........"});
  EXPECT_TRUE(g.isWalkable({1, 1}));
  EXPECT_FALSE(g.isWalkable({5, 4}));
  EXPECT_FALSE(g.isWalkable({0, 1}));
  EXPECT_FALSE(g.isWalkable({9, 1}));
  EXPECT_EQ(g.find({2, 1}, {8, 2.3f}), (std::vector<Vec2>{{8, 2.3f}})) << "straight on";

  std::vector<Vec2> way = g.find({4, 4}, {6, 4});
  ASSERT_EQ(way.back(), (Vec2{6, 4}));
  EXPECT_NEAR(length({4, 4}, way), 6, 1e-4f);
  EXPECT_LE(way.size(), 3u);
  for (std::size_t i = 0; i < way.size(); ++i)
    EXPECT_TRUE(g.isClear(i ? way[i - 1] : Vec2{4, 4}, way[i])) << i;
}

TEST_F(PhysicsTest, theGridFollowsWalls) {
  PathGrid& g = grid({"..#..",  //
                      "..#..",  //
                      "..#.."});
  EXPECT_FALSE(g.connected({1, 1}, {5, 1}));
  EXPECT_EQ(g.find({1, 1}, {5, 1}), std::vector<Vec2>{});
  EXPECT_EQ(g.reachable({1, 1}, {5, 3}), (Vec2{2, 3}));
  EXPECT_EQ(g.nearestWalkable({3.1f, 2}), (Int2{4, 2}));

  destroy(Ref<SceneObject>(&physics::atPoint({3, 2})->object()));
  EXPECT_FALSE(g.connected({1, 1}, {5, 1})) << "not scanned yet";
  g.scanLater({2.5f, 1.5f, 1, 1});
  steps(1);
  EXPECT_TRUE(g.connected({1, 1}, {5, 1}));
  g.setWalkable({3, 2}, false);
  EXPECT_FALSE(g.connected({1, 1}, {5, 1}));
  auto mist = make({.name = "mist", .at = {3, 2}, .solid = Solid::No, .moves = false});
  g.scan({2.5f, 1.5f, 1, 1});
  EXPECT_TRUE(g.connected({1, 1}, {5, 1})) << "triggers do not stand in the way";
}

TEST_F(PhysicsTest, agentsWalkRoundACornerTurnAndStop) {
  PathGrid& g = grid({".......",  //
                      ".####..",  //
                      "....#..",  //
                      "....#..",  //
                      "......."});
  g.obstacles = LayerMask::of({0});  // agents are on layer 1
  auto [o, agent] = walker({4, 3});
  agent.maxSpeed = 2;
  agent.destination({7, 3});
  EXPECT_FALSE(agent.reachedEnd());
  steps(30);
  EXPECT_TRUE(agent.hasPath());
  EXPECT_NEAR(agent.velocity().length(), 2, 0.01f);
  EXPECT_NEAR(turnBetween(o->angle(), agent.velocity().angle()), 0, 15);
  steps(150);
  EXPECT_TRUE(agent.reachedEnd());
  EXPECT_LT(distance(o->position(), Vec3{7, 3}), 0.25f);
  EXPECT_EQ(agent.velocity(), Vec2{});

  // The goal moves, and the agent follows it, but not while it is held.
  agent.destination({7, 1});
  agent.canMove = false;
  steps(20);
  EXPECT_LT(distance(o->position(), Vec3{7, 3}), 0.25f);
  agent.canMove = true;
  steps(100);
  EXPECT_TRUE(agent.reachedEnd());
  agent.destination({infinity, infinity});
  EXPECT_FALSE(agent.hasPath());
  o->get<Body>()->velocity({1, 0});
  steps(1);
  EXPECT_EQ(o->get<Body>()->velocity(), (Vec2{1, 0})) << "an agent without a goal leaves it alone";
}

TEST_F(PhysicsTest, agentsForgetThePathThatTheyWereTakenFrom) {
  PathGrid& g = grid({".......",  //
                      ".####..",  //
                      "....#..",  //
                      "....#..",  //
                      "......."});
  g.obstacles = LayerMask::of({0});
  auto [o, agent] = walker({4, 3});
  agent.maxSpeed = 2;
  agent.destination({7, 3});
  steps(5);
  o->position(Vec2{4, 5});
  steps(12);
  EXPECT_GT(o->position().x, 4.3f);
}

TEST_F(PhysicsTest, agentsGoAsNearAsTheyCanAndOnWhenAWallBreaks) {
  PathGrid& g = grid({"...#...",  //
                      "...#...",  //
                      "...#..."});
  g.obstacles = LayerMask::of({0});
  auto [o, agent] = walker({1, 1});
  agent.maxSpeed = 3;
  agent.destination({6, 3});
  steps(100);
  EXPECT_LT(distance(o->position(), Vec3{3, 3}), 0.3f);
  destroy(Ref<SceneObject>(&physics::atPoint({4, 1})->object()));
  g.scan({3.5f, 0.5f, 1, 1});
  steps(250);
  EXPECT_LT(distance(o->position(), Vec3{6, 3}), 0.3f);
}
