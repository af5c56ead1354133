/*
 * Lets small scenes run for a few physics steps and compares what the objects' ears were told with
 * the expected lines. make builds the objects, steps advances the game, and the ears write into
 * one shared list that readReports returns and empties. So a check sees only what was reported
 * since the last reading, and a reading whose result is ignored just clears the list.
 */
#include <fstream>

#include "engine/core/log.h"
#include "engine/physics/layers.h"
#include "support.h"

namespace {

using Reports = std::vector<std::string>;

// A trap and a hero both have a radius of 0.5, so they overlap while their centres are less than 1
// apart: at 0.9 the hero is inside, at 1.1 he has left.
const Thing trap{.name = "trap", .solid = Solid::No, .moves = false};
const Thing hero{.name = "hero"};

Ref<CircleCollider> circleOf(const Ref<SceneObject>& o) { return o->get<CircleCollider>(); }

}  // namespace

TEST_F(PhysicsTest, triggersReportEnteringStayingAndLeaving) {
  auto t = make(trap), h = make({.name = "hero", .at = {5, 0}});
  // A second ear beside the one from make, so the hero writes entering and leaving twice, while
  // the trap with its one ear writes them once.
  h->add<PatientEar>();
  steps(3);
  EXPECT_EQ(readReports(), Reports{});
  h->position({0.9f, 0});
  EXPECT_EQ(readReports(), Reports{}) << "never inside the call";
  steps(1);
  EXPECT_EQ(readReports(),
            (Reports{"trap entered hero", "hero entered trap", "hero entered trap"}));
  steps(2);
  // Only the PatientEar notes a stay, so these two lines come from two steps, not from two ears.
  EXPECT_EQ(readReports(), (Reports{"hero felt trap", "hero felt trap"}));
  h->position({1.1f, 0});
  steps(1);
  EXPECT_EQ(readReports(), (Reports{"trap left hero", "hero left trap", "hero left trap"}));
}

// In each case, a hero starts inside a trap that doesn't notice him yet.
TEST_F(PhysicsTest, aNewTriggerReportsCollidersInsideItAtTheNextStep) {
  const struct {
    const char* what;
    std::function<void(SceneObject&trap)> before, then;
  } cases[] = {
      {"the collider is switched on", [](SceneObject& t) { circleOf(&t)->setEnabled(false); },
       [](SceneObject& t) { circleOf(&t)->setEnabled(true); }},
      {"the object is switched on", [](SceneObject& t) { t.setActive(false); },
       [](SceneObject& t) { t.setActive(true); }},
      {"it grows", [](SceneObject& t) { circleOf(&t)->radius(0.1f); },
       [](SceneObject& t) { circleOf(&t)->radius(3); }},
      {"it is scaled", [](SceneObject& t) { t.localScale(0.1f); },
       [](SceneObject& t) {
         // Mirrored and uneven, the circle must still reach him: along x the scale is 1, and 0.5 +
         // 0.5 is more than the distance of 0.8. At a scale of 0.1 it was only 0.05 + 0.5.
         t.localScale({1, -5});
       }},
      {"it moves there",
       [](SceneObject& t) {
         t.position({9, 9});
       },
       [](SceneObject& t) {
         t.position({0, 0});
       }},
      {"its offset changes",
       [](SceneObject& t) {
         circleOf(&t)->offset({9, 9});
       },
       [](SceneObject& t) { circleOf(&t)->offset({}); }},
      {"it changes its group", [](SceneObject& t) { circleOf(&t)->group(7); },
       [](SceneObject& t) { circleOf(&t)->group(8); }},
      {"it was solid", [](SceneObject& t) { circleOf(&t)->isTrigger(false); },
       [](SceneObject& t) { circleOf(&t)->isTrigger(true); }},
      {"off and on again in one line", [](SceneObject&) {},
       [](SceneObject& t) {
         // No step runs in between, yet the trap must count as new and report the hero again.
         circleOf(&t)->setEnabled(false);
         circleOf(&t)->setEnabled(true);
       }},
  };
  for (auto& [what, before, then] : cases) {
    auto t = make(trap);
    // Group 7 matters where the trap changes its group: sharing 7 it ignores him, with 8 it
    // reports him.
    auto h = make({.name = "hero", .at = {0.8f, 0}, .group = 7});
    h->get<Body>()->kind(Body::Kind::Kinematic);  // keeps its position
    before(*t);
    steps(2);
    // Drops what the start caused. In the last case the trap is on from the beginning, so it has
    // already reported the hero here.
    readReports();
    then(*t);
    steps(1);
    Reports now = readReports();
    // Keeps only the entering lines, since a case may also report that something left.
    std::erase_if(now, [](const std::string& line) { return line.find("entered") == line.npos; });
    EXPECT_EQ(now, (Reports{"trap entered hero", "hero entered trap"})) << what;
    destroy(t);
    destroy(h);
    steps(1);
    EXPECT_EQ(readReports(), Reports{}) << what << ": the dead report nothing";
  }
}

TEST_F(PhysicsTest, reportsDependOnWhichPartsMoveAndAreSolid) {
  const Thing still{.name = "b", .solid = Solid::No, .moves = false};
  const struct {
    const char* what;
    Thing a, b;
    // One line from each of the two ears, so a pair that is noticed gives 2 and one that is
    // ignored gives 0.
    std::size_t reports;
  } cases[] = {
      {"moving trigger, standing trigger", {.name = "a", .solid = Solid::No}, still, 2},
      {"two moving triggers",
       {.name = "a", .solid = Solid::No},
       {.name = "b", .solid = Solid::No},
       2},
      {"two that stand still", {.name = "a", .moves = false}, still, 0},
      {"one group", {.name = "a", .group = 3}, {.name = "b", .solid = Solid::No, .group = 3}, 0},
      {"two groups", {.name = "a", .group = 3}, {.name = "b", .solid = Solid::No, .group = 4}, 2},
      {"solid ones bump", {.name = "a"}, {.name = "b"}, 2},
      {"solid ones of one group", {.name = "a", .group = 3}, {.name = "b", .group = 3}, 0},
  };
  for (auto& [what, a, b, reports] : cases) {
    auto first = make(a), second = make(b);
    second->position({0.5f, 0});
    steps(1);
    EXPECT_EQ(readReports().size(), reports) << what;
    destroy(first);
    destroy(second);
    steps(1);
    readReports();
  }
}

TEST_F(PhysicsTest, sightThatHangsBelowAMonsterReportsToItselfOnly) {
  auto monster = make({.name = "monster"});
  auto sight = make({.name = "sight", .radius = 5, .solid = Solid::No, .moves = false}, monster);
  auto h = make({.name = "hero", .at = {6, 0}});
  // The sight reaches 5 + 0.5 = 5.5, short of the hero at 6. Later, five steps of 0.02 s at speed
  // 10 shorten the distance to 5.
  steps(2);
  EXPECT_EQ(readReports(), Reports{});
  monster->get<Body>()->velocity({10, 0});
  steps(5);  // moves by 1 cell
  EXPECT_EQ(readReports(), (Reports{"sight entered hero", "hero entered sight"}));
}

TEST_F(PhysicsTest, nobodyHearsOfTheDeadAndSleepingObjectsHearNothing) {
  auto t = make(trap), first = make({.name = "first", .group = 1});
  first->get<Ear>()->setEnabled(false);  // still gets reports, unlike inactive objects
  auto second = make({.name = "second", .at = {0.2f, 0}, .group = 1});
  // The ear writes its line before it calls this. Second is destroyed while the trap hears of
  // first, so its own overlap with the trap must no longer be reported. The two heroes share a
  // group and ignore each other.
  t->get<Ear>()->onEntered = [&](Collider&) { destroy(second); };
  steps(1);
  EXPECT_EQ(readReports(), (Reports{"trap entered first", "first entered trap"}));
  first->setActive(false);
  steps(1);
  EXPECT_EQ(readReports(), (Reports{"trap left first"}));
}

// Creatures far from all heroes are switched off and on all the time.
TEST_F(PhysicsTest, aBodyThatIsNotSimulatedIsNowhereAndComesBackWhole) {
  auto monster = make({.name = "monster"});
  auto sight = make({.name = "sight", .radius = 5, .solid = Solid::No, .moves = false}, monster);
  auto h = make({.name = "hero", .at = {3, 0}});
  steps(1);
  EXPECT_EQ(readReports(), (Reports{"sight entered hero", "hero entered sight"}));
  auto set = [&](bool on) {
    // The sight's own collider stays on, but it hangs on the monster's body and must vanish and
    // return with it.
    monster->get<Body>()->simulated(on);
    monster->get<CircleCollider>()->setEnabled(on);
  };
  set(false);
  monster->get<Body>()->velocity({5, 0});
  // Queries notice the change at once, while the reports wait for the next step.
  EXPECT_FALSE(physics::atPoint({0, 0}));
  steps(1);
  EXPECT_EQ(readReports(), (Reports{"sight left hero", "hero left sight"}));
  EXPECT_EQ(monster->position().x, 0);
  set(true);
  EXPECT_EQ(names(physics::allAtPoint({0, 0}, LayerMask::all())), (Reports{"monster", "sight"}));
  steps(1);
  EXPECT_EQ(readReports(), (Reports{"sight entered hero", "hero entered sight"}));
}

TEST_F(PhysicsTest, layersDecideWhatCollidesEvenAfterAChange) {
  std::string folder = testing::TempDir() + "layers";
  std::filesystem::create_directory(folder);
  std::ofstream(folder + "/physics.json")
      << R"({"Walls": {"number": 8}, "Mobs": {"number": 10, "meets": ["Walls", "Mobs"]},
             "Ghost": {"number": 31}})";
  layers::open(folder);
  EXPECT_EQ(layers::number("Mobs"), 10);
  EXPECT_EQ(layers::number("Moobs"), -1);
  // Walls name no partners in the file, but Mobs name them, and that is enough for both sides.
  EXPECT_EQ(layers::collisionMask(8), LayerMask::of({10}));
  EXPECT_EQ(layers::collisionMask(10), LayerMask::of({8, 10}));

  auto wall = make({.name = "wall", .moves = false, .layer = 8});
  // Layer 31 meets nothing, so the two overlap in silence until the layer changes.
  auto mob = make({.name = "mob", .at = {0.9f, 0}, .layer = 31});
  steps(2);
  EXPECT_EQ(readReports(), Reports{});
  mob->layer = 10;
  EXPECT_EQ(physics::atPoint({0.9f, 0}, LayerMask::of({10}))->object().name, "mob");
  steps(1);
  EXPECT_EQ(readReports(), (Reports{"wall bumped mob", "mob bumped wall"}));

  std::ofstream(folder + "/physics.json").flush();  // empty
  layers::open(folder);
  EXPECT_EQ(log::count(log::Level::Error), 1);
  layers::open("");
}
