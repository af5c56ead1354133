/*
 * Runs bench_gl as a separate process for each floor and reads its results from the pipe. It has
 * to be in the current directory. The reported time is the slowest frame, while the counters hold
 * the ratios to a plain pass.
 */
#include <benchmark/benchmark.h>

#include <cstdio>

#include "bench/scenes.h"

namespace {

// The goal is at most 5 passes, in every land and on every date. See gl/main.cpp.
void frameInPasses(benchmark::State& state, const std::string& scene) {
  for (auto _ : state) {
    const std::string command = "LIBGL_ALWAYS_SOFTWARE=1 LP_NUM_THREADS=2 ./bench_gl " + scene;
    std::FILE* out = popen(command.c_str(), "r");
    char day[20];
    double frame = 0, pass = 0, ratio = 0, longest = 0;
    // Keeps the first word and skips the rest up to the colon, so "snow floor" and "snow crowd"
    // share the counter snow, which holds the higher ratio. Reading stops at the first line of
    // another form.
    while (out && std::fscanf(out, " %19[a-z]%*[^:]: frame %lf ms, pass %lf ms, ratio %lf", day,
                              &frame, &pass, &ratio) == 4) {
      longest = std::max(longest, frame);
      state.counters[day] = std::max<double>(state.counters[day], ratio);
    }
    if (out) pclose(out);
    if (longest == 0) return state.SkipWithError("bench_gl failed");
    state.SetIterationTime(longest / 1e3);
  }
}
const bool registered = [] {
  for (const std::string& scene : sceneNames())
    if (scene.starts_with("floor_"))
      benchmark::RegisterBenchmark(
          ("frameInPasses/" + scene).c_str(),
          [scene](benchmark::State& state) { frameInPasses(state, scene); })
          ->UseManualTime()
          ->Iterations(1)
          ->Unit(benchmark::kMillisecond);
  return true;
}();

}  // namespace
