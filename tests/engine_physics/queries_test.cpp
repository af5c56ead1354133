#include "support.h"

using Names = std::vector<std::string>;
using physics::Triggers;

namespace {

const LayerMask all = LayerMask::all();

Ref<SceneObject> box(const char* name, Vec2 at, Vec2 size, float angle = 0) {
  Ref<SceneObject> o = createObject(name);
  o->add<BoxCollider>().size(size);
  o->position(at);
  o->angle(angle);
  return o;
}

}  // namespace

TEST_F(PhysicsTest, queriesSeeEveryChangeAtOnce) {
  auto mob = make({.name = "mob"});
  auto hand = make({.name = "hand", .at = {1, 0}, .radius = 0.2f, .moves = false}, mob);
  auto at = [](Vec2 p) { return names(physics::allAtPoint(p, all)); };
  const struct {
    const char* what;
    std::function<void()> act;
    Vec2 point;
    Names found;
  } cases[] = {
      {"made", [] {}, {0, 0}, {"mob"}},
      {"its child", [] {}, {1.1f, 0}, {"hand"}},
      {"moved",
       [&] {
         mob->position({10, 0});
       },
       {10, 0},
       {"mob"}},
      {"the child moved along", [] {}, {11.1f, 0}, {"hand"}},
      {"turned", [&] { mob->angle(90); }, {10, 1.1f}, {"hand"}},
      {"not where it was", [] {}, {11.1f, 0}, {}},
      {"the child moved",
       [&] {
         hand->localPosition({2, 0});
       },
       {10, 2.1f},
       {"hand"}},
      {"grown", [&] { mob->localScale(2); }, {10, 4.3f}, {"hand"}},
      {"resized", [&] { hand->get<CircleCollider>()->radius(1); }, {10, 5.9f}, {"hand"}},
      {"taken out of its parent", [&] { hand->setParent({}); }, {10, 5.9f}, {"hand"}},
      {"left behind",
       [&] {
         mob->position({0, 0});
       },
       {10, 5.9f},
       {"hand"}},
      {"without its body", [&] { destroy(Ref<Component>(&*mob->get<Body>())); }, {0, 0}, {"mob"}},
      {"collider off", [&] { mob->get<CircleCollider>()->setEnabled(false); }, {0, 0}, {}},
      {"object off", [&] { hand->setActive(false); }, {10, 5.9f}, {}},
      {"object on", [&] { hand->setActive(true); }, {10, 5.9f}, {"hand"}},
      {"isolated", [&] { hand->setIsolated(true); }, {10, 5.9f}, {}},
      {"shown again", [&] { hand->setIsolated(false); }, {10, 5.9f}, {"hand"}},
      {"collider destroyed",
       [&] { destroy(Ref<Component>(&*hand->get<CircleCollider>())); },
       {10, 5.9f},
       {}},
  };
  for (auto& [what, act, point, found] : cases) {
    act();
    EXPECT_EQ(at(point), found) << what;
  }
  auto other = make({.name = "other"});
  EXPECT_EQ(at({0, 0}), Names{"other"});
  destroy(other);
  EXPECT_EQ(at({0, 0}), Names{}) << "destroyed";
}

TEST_F(PhysicsTest, childrenSavedByADestroyedParentAreFoundAgain) {
  auto chest = make({.name = "chest"});
  chest->add<Saviour>();
  auto loot = make({.name = "loot", .at = {3, 0}, .moves = false}, chest);
  EXPECT_TRUE(physics::atPoint({3, 0}));
  destroy(chest);
  EXPECT_FALSE(physics::atPoint({3, 0}));
  steps(1);
  EXPECT_TRUE(physics::atPoint({3, 0}));
  EXPECT_FALSE(physics::atPoint({0, 0}));
}

TEST_F(PhysicsTest, overlapsAreExactAndInTheOrderOfCreation) {
  auto third = createObject("third"), first = make({.name = "first", .at = {1, 1}});
  auto second = make({.name = "second", .at = {-1, 0}, .solid = Solid::No, .layer = 4});
  third->add<PolygonCollider>().points({{0, 0}, {0, 4}, {1, 4}, {1, 1}, {4, 1}, {4, 0}});  // an L
  third->position({0, -1.5f});
  const struct {
    const char* what;
    std::vector<Ref<Collider>> found;
    Names expected;
  } cases[] = {
      {"corner between circle and box", physics::inCircle({1.9f, 1.9f}, 0.7f, all), {}},
      {"reaches it", physics::inCircle({1.9f, 1.9f}, 0.78f, all), {"first"}},
      {"all", physics::inCircle({0, 0}, 3, all), {"first", "second", "third"}},
      {"by layer", physics::inCircle({0, 0}, 3, LayerMask::of({4})), {"second"}},
      {"no triggers", physics::inCircle({0, 0}, 3, all, Triggers::Skip), {"first", "third"}},
      {"in the hollow of the L", physics::inBox({3.2f, 1.2f}, {2, 3}, 0, all), {}},
      {"turned box reaches it", physics::inBox({3.2f, 1.2f}, {2, 3}, 45, all), {"third"}},
      {"a point", physics::allAtPoint({0.5f, 2.4f}, all), {"third"}},
      {"nothing", physics::inCircle({NAN, 0}, 3, all), {}},
  };
  for (auto& [what, found, expected] : cases) EXPECT_EQ(names(found), expected) << what;

  Collider* buffer[2];
  std::size_t n = physics::inCircle({0, 0}, 3, all, Triggers::Include, buffer);
  ASSERT_EQ(n, 2u);
  EXPECT_EQ(buffer[0]->object().name, "first");
  EXPECT_EQ(buffer[1]->object().name, "second");
}

TEST_F(PhysicsTest, raysIgnoreWhatHoldsTheirStart) {
  auto chest = box("chest", {0, 0}, {1, 1});
  auto l = createObject("hollow");
  l->add<PolygonCollider>().points({{-2, -2}, {-2, 2}, {-1, 2}, {-1, -1}, {2, -1}, {2, -2}});
  auto wall = box("wall", {5, 0}, {1, 4});
  auto mist = make({.name = "mist", .at = {3, 0}, .solid = Solid::No});

  physics::Hit hit = physics::ray({0, 0}, {2, 0}, 10, all);
  EXPECT_EQ(hit.collider->object().name, "mist");
  hit = physics::ray({0, 0}, {1, 0}, 10, all, Triggers::Skip);
  EXPECT_EQ(hit.collider->object().name, "wall");
  EXPECT_NEAR(hit.distance, 4.5f, 1e-4f);
  EXPECT_EQ(hit.point, (Vec2{4.5f, 0}));
  EXPECT_EQ(hit.normal, (Vec2{-1, 0}));
  EXPECT_FALSE(physics::ray({0, 0}, {1, 0}, 4.4f, all, Triggers::Skip));
  // From one arm of the L, through its corner, to the other arm.
  EXPECT_FALSE(physics::ray({-1.5f, 1.5f}, {0, -1}, 10, all));
  EXPECT_FALSE(physics::isBlocked({-1.5f, 1.5f}, {-1.5f, -9}, all, {}));
  EXPECT_TRUE(physics::isBlocked({0, 0}, {5, 0}, all, {}));
  EXPECT_FALSE(physics::isBlocked({0, 0}, {2, 0}, all, {}));
  for (const Vec2 end : {Vec2{2, 0}, Vec2{0, 0}})
    EXPECT_TRUE(physics::isBlocked({0, 0}, end, all, all)) << "begins in what is solid";

  const std::vector<Ref<SceneObject>> alone{chest, l, wall};
  for (int i = 0; i < 3; ++i) alone[std::size_t(i)]->layer = i + 1;
  for (int i = 0; i < 3; ++i) {
    hit = physics::ray({-9, 0}, {1, 0}, 20, LayerMask::of({i + 1}));
    EXPECT_TRUE(hit && &hit.collider->object() == &*alone[std::size_t(i)]) << "layer " << i + 1;
  }

  Names met;
  for (const physics::Hit& h : physics::rayAll({-9, 0}, {1, 0}, 20, all))
    met.push_back(h.collider->object().name);
  EXPECT_EQ(met, (Names{"hollow", "chest", "mist", "wall"}));

  for (Vec2 to : {Vec2{0, 0}, Vec2{NAN, 1}, Vec2{1e-30f, 0}})
    EXPECT_FALSE(physics::line({0, 0}, to, all)) << to.x;
  EXPECT_TRUE(physics::ray({0, 0}, {1, 0}, infinity, all));
}

TEST_F(PhysicsTest, circlesAreCastWithTheirWidth) {
  box("wall", {5, 0}, {1, 1});
  auto hero = make({.name = "hero", .at = {0, 0.9f}, .radius = 0.5f});
  make({.name = "sword", .at = {1, 0}, .radius = 0.3f, .moves = false}, hero);
  const CircleCollider& own = *hero->get<CircleCollider>();

  physics::Hit hit = physics::castSelf(own, {1, 0}, 10, all);  // hits the corner at (4.5, 0.5)
  EXPECT_EQ(hit.collider->object().name, "wall");
  EXPECT_NEAR(hit.distance, 4.2f, 1e-4f);
  EXPECT_EQ(hit.point, (Vec2{4.5f, 0.5f}));
  EXPECT_EQ(hit.normal, (Vec2{-0.6f, 0.8f}));
  hero->position({0, 1.1f});
  EXPECT_FALSE(physics::castSelf(own, {1, 0}, 10, all));

  hero->position({4.1f, 0});  // slightly inside
  EXPECT_EQ(physics::castSelf(own, {1, 0}, 1, all).distance, 0);
  EXPECT_FALSE(physics::castSelf(own, {0, 1}, 1, all)) << "along it";
  EXPECT_FALSE(physics::castSelf(own, {-1, 0}, 1, all)) << "away from it";
  EXPECT_NEAR(physics::castCircle({5, 9}, 0.5f, {0, -1}, 20, all).distance, 8, 1e-4f);
}

TEST_F(PhysicsTest, collidersAnswerEvenWhileTheyAreOff) {
  auto o = box("door", {10, 0}, {2, 4}, 90);
  o->setActive(false);
  const Collider& door = *o->get<BoxCollider>();
  Rect bounds = door.bounds();
  EXPECT_NEAR(bounds.x, 8, 1e-4f);
  EXPECT_NEAR(bounds.height, 2, 1e-4f);
  EXPECT_TRUE(door.contains({11.9f, 0.9f}));
  EXPECT_FALSE(door.contains({10, 1.1f}));
}
