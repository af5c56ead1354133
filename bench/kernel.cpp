/*
 * Measures what the scene engine spends on whole frames, on spawning and destroying, and on
 * component searches. Each benchmark first makes a World, which holds a headless Game with steps
 * of 0.02 s, and only then its objects, because createObject() is not told which game they belong
 * to. The small component classes each stand for one kind of load: none, callbacks, routines or
 * errors.
 */
#include <benchmark/benchmark.h>

#include "engine/core/log.h"
#include "engine/core/types/type.h"
#include "engine/scene/game.h"
#include "engine/scene/scene.h"

using namespace engine;

// A component without callbacks, like those of most objects on a floor.
class IdlePart : public Component {
 public:
  float width = 1, height = 2;
  Ref<SceneObject> neighbour;
};

class Limb : public Component {
 public:
  std::string title = "a limb with a rather long name";
  std::vector<float> lengths{1, 2, 3};
  Ref<IdlePart> part;
};

class BusyPart : public Component {
 public:
  int turns = 0;

  void frame() override { ++turns; }
  void physicsStep() override { ++turns; }
};

// Only runs routines.
class Waiter : public Component {
 public:
  int turns = 0;

  Routine everyFrame() {
    for (;;) {
      co_await nextFrame();
      ++turns;
    }
  }
  Routine everySecond() {
    for (;;) {
      co_await seconds(1);
      ++turns;
    }
  }
  Routine untilNever() {
    // The routine stays here for good: turns starts at 0 and is only ever raised, so the condition
    // is checked but never true.
    co_await until([this] { return turns < 0; });
  }
};

// Causes the same error again and again.
class BrokenPart : public Component {
 public:
  Ref<IdlePart> missing;
  void frame() override { missing->width = 1; }
};

COMPONENT(IdlePart, width, height, neighbour)
COMPONENT(Limb, title, lengths, part)
COMPONENT(BusyPart, turns)
COMPONENT(Waiter)
COMPONENT(BrokenPart)

namespace {

struct World {
  Game game{{.headless = true, .frameSeconds = 0.02}};

  template <class T>
  std::vector<T*> fill(std::int64_t count) {
    std::vector<T*> all;
    for (std::int64_t i = 0; i < count; ++i) all.push_back(&createObject("thing")->add<T>());
    // Runs one frame with the new components before the measurement, so that the cost of their
    // first frame isn't counted.
    game.frame();
    return all;
  }
  void measureFrames(benchmark::State& state) {
    for (auto _ : state) game.frame();
  }
};

// Ten objects with two components each.
Ref<SceneObject> creature() {
  auto body = createTemplate("creature");
  body->add<BusyPart>();
  body->add<IdlePart>().neighbour = body;
  for (int i = 0; i < 9; ++i) {
    // Limbs 0 to 2 hang on the body, and the others on one of these: limbs 3 and 6 on child 0, 4
    // and 7 on child 1, 5 and 8 on child 2. With the body, that makes ten objects on three levels.
    auto parent = i < 3 ? body : body->child(i % 3);
    auto limb = createObject("limb " + std::to_string(i), parent);
    limb->add<Limb>().part = Ref<IdlePart>(&limb->add<IdlePart>());
  }
  return body;
}

// The time is per object. It includes freeing the memory at the end of the frame.
void spawnAndDestroyTenObjects(benchmark::State& state) {
  World world;
  auto model = creature();
  // Each pass counts as 100 iterations, so this number must equal that of the inner loop.
  // Otherwise, the time per copy would be wrong.
  while (state.KeepRunningBatch(100)) {
    for (int i = 0; i < 100; ++i) destroy(spawn(model, {{float(i), 0}}));
    world.game.frame();
  }
}
BENCHMARK(spawnAndDestroyTenObjects)->Unit(benchmark::kMicrosecond);

void frameWithIdleObjects(benchmark::State& state) {
  World world;
  world.fill<IdlePart>(state.range(0));
  world.measureFrames(state);
}
// The run with 0 objects gives the cost of an empty frame, to compare the others with.
BENCHMARK(frameWithIdleObjects)->Arg(0)->Arg(1000)->Arg(10000)->Unit(benchmark::kMicrosecond);

void frameWithBusyObjects(benchmark::State& state) {
  World world;
  world.fill<BusyPart>(state.range(0));
  world.measureFrames(state);
}
BENCHMARK(frameWithBusyObjects)->Arg(3000)->Unit(benchmark::kMicrosecond);

void frameWithRoutines(benchmark::State& state, Routine (Waiter::*routine)()) {
  World world;
  // Calls the chosen coroutine on each component and lets the same component run it. With frames
  // of 0.02 s, everySecond wakes about once in 50 frames, everyFrame in each.
  for (Waiter* w : world.fill<Waiter>(3000)) w->start((w->*routine)());
  world.measureFrames(state);
}
BENCHMARK_CAPTURE(frameWithRoutines, everyFrame, &Waiter::everyFrame)
    ->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(frameWithRoutines, everySecond, &Waiter::everySecond)
    ->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(frameWithRoutines, untilNever, &Waiter::untilNever)
    ->Unit(benchmark::kMicrosecond);

void frameWithMistakes(benchmark::State& state) {
  constexpr auto nothing = log::Level(3);
  // Keeps the old level to restore it at the end, since the setting is global and later benchmarks
  // run in the same process.
  const auto usual = std::exchange(log::leastPrinted, nothing);
  World world;
  world.fill<BrokenPart>(state.range(0));
  world.measureFrames(state);
  log::leastPrinted = usual;
}
BENCHMARK(frameWithMistakes)->Arg(3000)->Unit(benchmark::kMicrosecond);

void searchAmongManyByClass(benchmark::State& state) {
  World world;
  world.fill<IdlePart>(10000);
  world.fill<Waiter>(100);
  for (auto _ : state) benchmark::DoNotOptimize(findAll<Waiter>());
}
BENCHMARK(searchAmongManyByClass)->Unit(benchmark::kMicrosecond);

// Most searches find nothing, or the last of several components.
void searchOnAnObject(benchmark::State& state) {
  World world;
  auto thing = createObject("thing");
  thing->add<IdlePart>();
  thing->add<Limb>();
  thing->add<BusyPart>();
  thing->add<Waiter>();
  for (auto _ : state) {
    // Nothing added a BrokenPart, so this search fails, while Waiter was added last. The reported
    // time covers both searches.
    benchmark::DoNotOptimize(thing->get<BrokenPart>());
    benchmark::DoNotOptimize(thing->get<Waiter>());
  }
}
BENCHMARK(searchOnAnObject)->Unit(benchmark::kNanosecond);

}  // namespace
