#include <benchmark/benchmark.h>

#include <cstdio>

namespace {

// The goal is 8 passes, on every day of the year. See gl/main.cpp.
void frameInPasses(benchmark::State& state) {
  for (auto _ : state) {
    const std::string command =
        "LIBGL_ALWAYS_SOFTWARE=1 LP_NUM_THREADS=2 ./bench_gl " + std::to_string(state.range(0));
    std::FILE* out = popen(command.c_str(), "r");
    double frame = 0, pass = 0, ratio = 0, longest = 0, highest = 0;
    while (out && std::fscanf(out, "%*[^:]: frame %lf ms, pass %lf ms, ratio %lf", &frame, &pass,
                              &ratio) == 3)
      longest = std::max(longest, frame), highest = std::max(highest, ratio);
    if (out) pclose(out);
    if (highest == 0) return state.SkipWithError("bench_gl failed");
    state.SetIterationTime(longest / 1e3);
    state.counters["ratio"] = highest;
  }
}
BENCHMARK(frameInPasses)
    ->ArgName("seed")
    ->DenseRange(1, 4)
    ->UseManualTime()
    ->Iterations(1)
    ->Unit(benchmark::kMillisecond);

}  // namespace
