/*
 * Times the animators apart from the rest of a frame: one benchmark repeats rebind() on a single
 * creature, the other advances a whole group by a sixtieth of a second. Both create their objects
 * and find the graph before the loop, so neither loading nor spawning is counted.
 */
#include <benchmark/benchmark.h>

#include "engine/animation/animator.h"
#include "engine/assets/resources.h"
#include "engine/render/figure.h"
#include "engine/scene/frame_steps.h"
#include "engine/scene/game.h"
#include "engine/scene/scene.h"

using namespace engine;

// The time that an animator adds to the creation of a creature.
static void animatorAppears(benchmark::State& state) {
  Game game({.content = "content", .headless = true});
  Ref<SceneObject> o = createObject("creature");
  for (int i = 0; i < 10; ++i) createObject("part", o);
  o->add<Figure>();
  Animator& a = o->add<Animator>();
  a.graph = resources::find<AnimatorGraph>("animation/creatures/creature");
  for (auto _ : state) a.rebind();
}
BENCHMARK(animatorAppears)->Unit(benchmark::kMicrosecond);

// One frame of this many creatures that walk and strike.
static void animators(benchmark::State& state) {
  Game game({.content = "content", .headless = true});
  Ref<AnimatorGraph> graph = resources::find<AnimatorGraph>("animation/creatures/creature");
  std::vector<Animator*> all;
  for (int i = 0; i < state.range(0); ++i) {
    Ref<SceneObject> o = createObject("creature");
    o->add<Figure>().lively = false;
    Animator& a = o->add<Animator>();
    a.graph = graph;
    a.rebind();
    all.push_back(&a);
  }
  int frame = 0;
  for (auto _ : state) {
    for (std::size_t i = 0; i < all.size(); ++i) {
      all[i]->set("Move", true);
      all[i]->set("speed", 1.f);
      // The factor 7 spreads the strikes over time: creature 0 strikes in frames 0 and 40,
      // creature 1 in frames 33 and 73. With 100 creatures, two or three strike in each frame.
      if ((frame + int(i) * 7) % 40 == 0) all[i]->trigger("Attack");
    }
    steps::animate(1 / 60.f, 1 / 60.f);
    ++frame;
  }
}
BENCHMARK(animators)->Arg(100)->Unit(benchmark::kMicrosecond);
