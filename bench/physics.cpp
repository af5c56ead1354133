/*
 * Measures the engine's physics step against plain Box2D, the switching of bodies, and the
 * movement of path agents. Engine and Bare build their bodies from the same list of movers and ask
 * velocity() with the same step numbers, so that both worlds get a similar load. The benchmarks
 * read the processor time themselves and report only the part in question, without the
 * preparations of each pass.
 */
#include <benchmark/benchmark.h>
#include <box2d/box2d.h>

#include "bench/clock.h"
#include "engine/core/clock.h"
#include "engine/core/types/type.h"
#include "engine/physics/body.h"
#include "engine/physics/collider.h"
#include "engine/physics/layers.h"
#include "engine/physics/path.h"
#include "engine/physics/query.h"
#include "engine/scene/frame_steps.h"
#include "engine/scene/game.h"
#include "engine/scene/scene.h"

using namespace engine;

// Gets the same physics reports as a creature's body and sight.
class Senses : public Component {
 public:
  // The number of things inside the trigger right now, as each one that leaves takes back its own
  // count.
  int seen = 0;
  void triggerEntered(Collider&) override { ++seen; }
  void triggerLeft(Collider&) override { --seen; }
  void contactBegan(Collider&) override {}
};
COMPONENT(Senses)

namespace {

// A crowded room: 100 creatures of two factions, each with a circle of sight, and 100 projectiles.
constexpr int creatures = 100, projectiles = 100;
constexpr float room = 40, sight = 5;

struct Mover {
  Vec2 at;
  float radius;
  int faction;  // 0: a projectile
};

// The fixed seed gives the same plan in each run. Creatures come first and projectiles after them;
// velocity() tells them apart by their index alone.
std::vector<Mover> movers(int factions) {
  std::mt19937 random(7);
  std::uniform_real_distribution<float> place(1, room - 1);
  std::vector<Mover> all;
  for (int i = 0; i < creatures + projectiles; ++i) {
    Vec2 at{place(random), place(random)};
    bool flies = i >= creatures;
    // Factions count from 1, because 0 marks a projectile. With two factions, creatures 0, 1 and 2
    // get 1, 2 and 1.
    all.push_back({at, flies ? 0.1f : 0.3f, flies ? 0 : 1 + i % factions});
  }
  return all;
}

// All movers turn now and then, and turn back when they leave the room.
Vec2 velocity(std::size_t mover, int step, Vec2 at) {
  float speed = mover < creatures ? 2.5f : 8;
  // Outside of the room, the way to the middle can't have the length zero, so unit() always has a
  // direction to work with.
  if (at.x < 0 || at.y < 0 || at.x > room || at.y > room)
    return (Vec2{room / 2, room / 2} - at).unit() * speed;
  // Integer division keeps a direction for 50 steps. The index shifts the moment, so that not all
  // turn at once: mover 0 turns at step 50, mover 10 at step 40.
  int turn = (step + int(mover)) / 50;
  // The factors spread the directions. Mover 1 goes at 97 degrees first and at 228 degrees after
  // its first turn.
  return Vec2::fromAngle(float((mover * 97 + std::size_t(turn) * 131) % 360)) * speed;
}

struct Engine {
  Game game{{.headless = true, .frameSeconds = 0.02}};
  std::vector<Body*> bodies;

  explicit Engine(const std::vector<Mover>& plan) {
    // Finds the content beside the executable, whatever the current directory is. This comes
    // before the lookups of layers by name below.
    layers::open(std::filesystem::read_symlink("/proc/self/exe").parent_path() / "content");
    for (const Mover& m : plan) {
      Ref<SceneObject> o = createObject("mover");
      o->position(m.at);
      o->layer = layers::number(m.faction ? "Mobs" : "Projectile");
      bodies.push_back(&o->add<Body>());
      addCircle(o, m.radius, m.faction, !m.faction);
      if (!m.faction) continue;
      // The sight is a child with a collider but no body of its own. It isn't added to bodies, so
      // the index there stays that of the mover.
      Ref<SceneObject> eyes = createObject("sight", o);
      eyes->layer = layers::number("Sight");
      addCircle(eyes, sight, m.faction, true);
    }
  }
  static void addCircle(const Ref<SceneObject>& o, float radius, int group, bool trigger) {
    auto& circle = o->add<CircleCollider>();
    circle.radius(radius);
    circle.group(group);
    circle.isTrigger(trigger);
    o->add<Senses>();
  }
  // Sets all velocities from the current positions, then simulates, and only then delivers the
  // reports to Senses, as these come from the simulation.
  void step(int n) {
    for (std::size_t i = 0; i < bodies.size(); ++i)
      bodies[i]->velocity(velocity(i, n, bodies[i]->object().position()));
    steps::simulate(0.02f);
    steps::reportContacts();
  }
};

struct Bare {
  b2World world{{0, 0}};
  std::vector<b2Body*> bodies;

  explicit Bare(const std::vector<Mover>& plan) {
    // A sleeping body would cost Box2D next to nothing, so all must stay awake.
    world.SetAllowSleeping(false);
    world.SetContinuousPhysics(false);
    // Shifting by the faction gives each one its own bits: creatures of factions 1 to 3 have 4, 8
    // and 16, their eyes 64, 128 and 256. A fourth faction would get 32 for its creatures, which
    // the mask of 30 doesn't contain.
    constexpr int projectile = 1, creature = 2, eyes = 32,
                  creatures = 30;  // one bit for each faction
    for (const Mover& m : plan) {
      b2BodyDef start;
      start.type = b2_dynamicBody;
      start.position = {m.at.x, m.at.y};
      start.fixedRotation = true;
      b2Body* body = world.CreateBody(&start);
      bodies.push_back(body);
      if (!m.faction) {
        addCircle(*body, m.radius, true, projectile, creatures);
        continue;
      }
      // For faction 2, own is 8 and ownEyes is 128. Its eyes meet 30 without 8, which is 22:
      // creatures of other factions, but no projectiles or eyes. Box2D wants both sides to agree,
      // so the body also leaves out the eyes of its own faction.
      int own = creature << m.faction, ownEyes = eyes << m.faction;
      addCircle(*body, m.radius, false, own, 0xFFFF & ~ownEyes);
      addCircle(*body, sight, true, ownEyes, creatures & ~own);
    }
  }
  // CreateFixture() copies the shape, so the local circle may end with this function.
  static void addCircle(b2Body& body, float radius, bool trigger, int is, int meets) {
    b2CircleShape circle;
    circle.m_radius = radius;
    b2FixtureDef start;
    start.shape = &circle;
    start.density = 1;
    start.friction = 0;
    start.isSensor = trigger;
    start.filter.categoryBits = std::uint16_t(is);
    start.filter.maskBits = std::uint16_t(meets);
    body.CreateFixture(&start);
  }
  void step(int n) {
    for (std::size_t i = 0; i < bodies.size(); ++i) {
      b2Vec2 at = bodies[i]->GetPosition();
      Vec2 v = velocity(i, n, {at.x, at.y});
      bodies[i]->SetLinearVelocity({v.x, v.y});
    }
    world.Step(0.02f, 6, 2);
  }
};

// The engine's physics step, compared with the solver alone and the same bodies.
void physicsStep(benchmark::State& state) {
  std::vector<Mover> plan = movers(int(state.range(0)));
  Engine engine(plan);
  Bare bare(plan);
  double ours = 0, theirs = 0;
  int n = 0;
  // Both worlds take 100 steps first, so that the measurement starts among movers that have
  // already met.
  for (; n < 100; ++n) engine.step(n), bare.step(n);
  for (auto _ : state) {
    // Both take the same step right after each other, so that disturbances of the machine hit them
    // alike. Only the engine's time counts as the result; n must not grow before the second step.
    double start = processorSeconds();
    engine.step(n);
    double between = processorSeconds();
    bare.step(n++);
    theirs += processorSeconds() - between;
    ours += between - start;
    state.SetIterationTime(between - start);
  }
  double steps = double(state.iterations());
  state.counters["step_us"] = ours / steps * 1e6;
  state.counters["bare_us"] = theirs / steps * 1e6;
  state.counters["ratio"] = ours / theirs;
  state.counters["contacts"] = bare.world.GetContactCount();
}
BENCHMARK(physicsStep)
    ->ArgName("factions")
    ->Arg(1)
    ->Arg(2)
    ->UseManualTime()
    ->Unit(benchmark::kMicrosecond);

// Distant creatures are disabled and enabled in groups, and the next query must already be right.
void switchBodies(benchmark::State& state) {
  Engine engine(movers(2));
  // Bodies start switched on, so the first pass turns them off and the next one on again. The
  // result is the average of both directions.
  bool on = false;
  int n = 0;
  for (auto _ : state) {
    double start = processorSeconds();
    for (std::size_t i = 0; i < 48; ++i) {
      engine.bodies[i]->simulated(on);
      engine.bodies[i]->get<CircleCollider>()->setEnabled(on);
    }
    // The query belongs to the measured time, so that work which the engine puts off until then is
    // counted too.
    benchmark::DoNotOptimize(physics::atPoint({1, 1}));
    state.SetIterationTime(processorSeconds() - start);
    on = !on;
    engine.step(n++);
  }
}
BENCHMARK(switchBodies)->UseManualTime()->Unit(benchmark::kMicrosecond);

// 100 agents chase a moving target on a floor of 200 x 200 nodes with many walls.
void pathAgents(benchmark::State& state) {
  Game game{{.headless = true, .frameSeconds = 0.02}};
  std::mt19937 random(3);
  std::uniform_int_distribution<int> node(1, 200);
  PathGrid& grid = createObject("grid")->add<PathGrid>();
  // The nodes are numbered from 1 to 200, and 100.5 is the middle between these.
  grid.resize({100.5f, 100.5f}, {200, 200});
  for (int wall = 0; wall < 500; ++wall) {
    Int2 at{node(random), node(random)}, along = wall % 2 ? Int2{1, 0} : Int2{0, 1};
    // Walls are 14 nodes long. One that starts at 200 goes on to 213, so setWalkable() also gets
    // nodes beyond the grid.
    for (int i = 0; i < 14; ++i) grid.setWalkable(at + along * i, false);
  }
  std::vector<PathAgent*> agents;
  for (int i = 0; i < 100; ++i) {
    Ref<SceneObject> o = createObject("agent");
    // The drawn node may lie in a wall, so the agent starts at the nearest free one. This requires
    // that the walls are already there.
    o->position(Vec2(grid.nearestWalkable({float(node(random)), float(node(random))})));
    o->add<Body>();
    agents.push_back(&o->add<PathAgent>());
  }
  double worst = 0;
  int n = 0;
  for (auto _ : state) {
    // The goal runs around (100, 100) at a distance of 60, by half a degree or about 0.52 units
    // per pass.
    Vec2 goal = Vec2{100, 100} + Vec2::fromAngle(float(++n) * 0.5f) * 60;
    for (PathAgent* a : agents) a->destination(goal);
    double start = processorSeconds();
    steps::movePathAgents(0.02f);
    double took = processorSeconds() - start;
    state.SetIterationTime(took);
    worst = std::max(worst, took);
    // No Game::frame() runs here, so the clock is moved by hand, by the same 0.02 s as the
    // physics.
    clockState.now += 0.02;
    steps::simulate(0.02f);
  }
  state.counters["worst_us"] = worst * 1e6;
  state.counters["walking"] =
      double(std::count_if(agents.begin(), agents.end(), [](auto* a) { return a->hasPath(); }));
}
BENCHMARK(pathAgents)->Iterations(3000)->UseManualTime()->Unit(benchmark::kMicrosecond);

}  // namespace
