#include "bench/scenes.h"

#include <benchmark/benchmark.h>

#include <algorithm>
#include <filesystem>

#include "bench/clock.h"
#include "engine/scene/game.h"
#include "engine/scene/scene.h"

std::vector<std::string> sceneNames() {
  std::vector<std::string> names;
  std::error_code missing;
  for (const auto& file : std::filesystem::recursive_directory_iterator("content/scenes", missing))
    if (file.is_regular_file()) names.push_back(file.path().stem());
  std::ranges::sort(names);
  return names;
}

namespace {

// From requesting a scene to its second frame, without the curtain. The goal is 500 ms. The first
// scene also loads what all scenes share.
void sceneLoaded(benchmark::State& state, const std::string& scene) {
  for (auto _ : state) {
    engine::Game game(
        {.content = "content", .baked = "baked", .headless = true, .pictures = true, .seed = 1});
    game.frame();
    const double start = processorSeconds();
    engine::scenes::load(scene);
    for (int frame = 0; frame < 3; ++frame) game.frame();
    state.SetIterationTime(processorSeconds() - start);
  }
}

const bool registered = [] {
  for (const std::string& scene : sceneNames())
    benchmark::RegisterBenchmark(("sceneLoaded/" + scene).c_str(), sceneLoaded, scene)
        ->UseManualTime()
        ->Iterations(1)
        ->Unit(benchmark::kMillisecond);
  return true;
}();

}  // namespace
