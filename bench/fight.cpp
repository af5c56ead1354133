/*
 * Measures frames of a crowded floor and splits their time into the shares that ProfileScope
 * collects. For comparison, Bare copies the current bodies into a separate Box2D world from time
 * to time and steps it without any game code. The difference between that time and the physics
 * share shows what the engine adds to Box2D.
 */
#include <benchmark/benchmark.h>
#include <box2d/box2d.h>

#include "bench/clock.h"
#include "bench/crowd.h"
#include "engine/core/profile_scope.h"
#include "engine/physics/collider.h"
#include "engine/physics/layers.h"
#include "engine/physics/world.h"
#include "engine/scene/scene_object.h"

using engine::ProfileScope;

namespace {

// Relies on every fixture's user data pointing to its Collider. Copied fixtures keep that pointer,
// so this works in both worlds, as long as the colliders live.
engine::Collider& ownerOf(b2Fixture& shape) {
  return *reinterpret_cast<engine::Collider*>(shape.GetUserData().pointer);
}

// The same bodies in a physics world of their own, without the game.
struct Bare : b2ContactFilter {
  b2World world{{0, 0}};

  Bare() {
    // Without this filter, Box2D would apply its own rules, and the copy would have other contacts
    // than the engine's layers allow.
    world.SetContactFilter(this);
    world.SetAllowSleeping(false);
    world.SetContinuousPhysics(false);
    for (const b2Body* b = engine::Physics::world().GetBodyList(); b; b = b->GetNext()) copy(*b);
  }
  void copy(const b2Body& model) {
    b2BodyDef start;
    start.type = model.GetType();
    start.position = model.GetPosition();
    start.angle = model.GetAngle();
    start.linearVelocity = model.GetLinearVelocity();
    start.fixedRotation = model.IsFixedRotation();
    start.enabled = model.IsEnabled();
    b2Body& body = *world.CreateBody(&start);
    for (const b2Fixture* f = model.GetFixtureList(); f; f = f->GetNext()) {
      b2FixtureDef part;
      part.shape = f->GetShape();
      part.friction = 0;
      part.density = 1;
      part.isSensor = f->IsSensor();
      part.userData = const_cast<b2Fixture*>(f)->GetUserData();
      body.CreateFixture(&part);
    }
  }
  bool ShouldCollide(b2Fixture* first, b2Fixture* second) override {
    const engine::Collider &a = ownerOf(*first), &b = ownerOf(*second);
    // Group 0 means no group. Two shapes of the same group ignore each other if at least one is a
    // trigger; otherwise the layers decide.
    if (a.group() && a.group() == b.group() && (a.isTrigger() || b.isTrigger())) return false;
    return engine::layers::collide(a.object().layer, b.object().layer);
  }
};

// Copies the world anew, so each sample reflects the fight at that moment, and returns the average
// of ten steps.
double bareStep() {
  constexpr int steps = 10;
  Bare bare;
  bare.world.Step(0.02f, 6, 2);  // finds the contacts
  const double start = processorSeconds();
  for (int i = 0; i < steps; ++i) bare.world.Step(0.02f, 6, 2);
  return (processorSeconds() - start) / steps;
}

// Reorders the vector, which must not be empty. For an even count it takes the upper of the two
// middle values.
double median(std::vector<double>& all) {
  std::nth_element(all.begin(), all.begin() + std::ptrdiff_t(all.size() / 2), all.end());
  return all[all.size() / 2];
}

// All of the game's work in a physics step, without drawing. The goal is 3 ms.
void crowdedFloor(benchmark::State& state) {
  CrowdedFloor floor(false);
  std::array<std::vector<double>, ProfileScope::kinds> shares;
  std::vector<double> bare;
  double worst = 0;
  for (auto _ : state) {
    floor.crowd->refill();
    // Takes a sample in the second frame and then after every 50 more, which makes 20 in 1,000
    // frames. It runs before the clock starts, so it doesn't count as the game's time.
    if (bare.size() * 50 < shares[0].size()) bare.push_back(bareStep());
    const double start = processorSeconds();
    ProfileScope::measure();
    floor.game.frame();
    const ProfileScope::Seconds spent = ProfileScope::measured();
    const double took = processorSeconds() - start;
    state.SetIterationTime(took);
    worst = std::max(worst, took);
    for (std::size_t i = 0; i < spent.size(); ++i) shares[i].push_back(spent[i]);
  }
  // The order must match the kinds of ProfileScope, because the index alone links a name to its
  // share.
  constexpr const char* names[] = {"rest_us",    "physics_us",   "paths_us",
                                   "queries_us", "animation_us", "interface_us"};
  for (std::size_t i = 0; i < shares.size(); ++i)
    state.counters[names[i]] = median(shares[i]) * 1e6;
  state.counters["bareBox2D_us"] = median(bare) * 1e6;
  state.counters["worst_us"] = worst * 1e6;
  state.counters["hunting"] = floor.crowd->hunting();
}
BENCHMARK(crowdedFloor)->UseManualTime()->Iterations(1000)->Unit(benchmark::kMicrosecond);

}  // namespace
