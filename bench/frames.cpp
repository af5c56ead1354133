/*
 * Measures whole frames with the interface and pictures, for fixed scenes, for each floor scene
 * and for a crowd with two players. measureFrames() is the common loop: it prepares a frame
 * outside the clock, times it, and afterwards reports the slowest one and the drawing costs.
 */
#include <benchmark/benchmark.h>

#include "bench/clock.h"
#include "bench/crowd.h"
#include "bench/scenes.h"
#include "engine/core/profile_scope.h"
#include "engine/render/drawing.h"
#include "engine/scene/scene.h"
#include "game/ui/settings/settings_manager.h"

namespace {

// Whole frames of typical scenes, at 60 per second. OpenGL takes no time here, see no_gl.cpp.
template <class Prepare>
void measureFrames(benchmark::State& state, engine::Game& game, Prepare prepare) {
  double worst = 0, interface = 0;
  for (auto _ : state) {
    prepare();
    engine::ProfileScope::measure();
    const double start = processorSeconds();
    game.frame();
    const double took = processorSeconds() - start;
    // Adds up over all frames and is divided at the end: 0.6 s over 600 frames are 1 ms each.
    interface += engine::ProfileScope::measured()[engine::ProfileScope::Interface];
    state.SetIterationTime(took);
    worst = std::max(worst, took);
  }
  state.counters["worst_ms"] = worst * 1e3;
  state.counters["interface_ms"] = interface * 1e3 / double(state.iterations());
  // These three are read once after the loop, so they aren't averages like interface_ms.
  state.counters["calls"] = engine::drawingCost.calls;
  state.counters["fullScreen"] = engine::drawingCost.fullScreen;
  state.counters["quads"] = engine::drawingCost.quads;
}

// The goal is 4 ms, 60 draw calls and 4 passes over the whole screen.
void sceneFrame(benchmark::State& state, const char* scene) {
  engine::Game game(
      {.content = "content", .baked = "baked", .headless = true, .pictures = true, .seed = 1});
  SettingsManager::StaticResetAllSettings();  // with shadows, as in a new game
  engine::scenes::load(scene);
  // Lets the scene start up, so that loading and first frames don't count towards the worst time.
  game.run(3);
  measureFrames(state, game, [] {});
}
BENCHMARK_CAPTURE(sceneFrame, sandbox, "sandbox")
    ->UseManualTime()
    ->Iterations(600)
    ->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(sceneFrame, fortress, "Base")
    ->UseManualTime()
    ->Iterations(600)
    ->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(sceneFrame, heroScreen, "characters")
    ->UseManualTime()
    ->Iterations(600)
    ->Unit(benchmark::kMillisecond);
// Registers the floors before main() starts. Each lambda holds its own copy of the name, because
// the benchmarks run long after the loop.
const bool registered = [] {
  for (const std::string& scene : sceneNames())
    if (scene.starts_with("floor_"))
      benchmark::RegisterBenchmark(
          ("sceneFrame/" + scene).c_str(),
          [scene](benchmark::State& state) { sceneFrame(state, scene.c_str()); })
          ->UseManualTime()
          ->Iterations(600)
          ->Unit(benchmark::kMillisecond);
  return true;
}();

// A crowded floor with the cameras and displays of two players.
void crowdedFrame(benchmark::State& state) {
  // With pictures, a frame advances the game by 1/60 s instead of 0.02 s.
  CrowdedFloor floor(true);
  measureFrames(state, floor.game, [&] { floor.crowd->refill(); });
}
BENCHMARK(crowdedFrame)->UseManualTime()->Iterations(600)->Unit(benchmark::kMillisecond);

}  // namespace
