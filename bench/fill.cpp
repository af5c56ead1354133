#include <benchmark/benchmark.h>

#include <cstdio>

namespace {

// The goal is 8 passes. See gl/main.cpp.
void frameInPasses(benchmark::State& state) {
  for (auto _ : state) {
    const std::string command =
        "LIBGL_ALWAYS_SOFTWARE=1 LP_NUM_THREADS=2 ./bench_gl " + std::to_string(state.range(0));
    std::FILE* out = popen(command.c_str(), "r");
    double frame = 0, pass = 0, crowded = 0;
    const bool answered =
        out &&
        std::fscanf(out,
                    "%*[^:]: frame %lf ms, pass %lf ms%*[^:]: frame %*f ms, pass %*f ms, ratio %lf",
                    &frame, &pass, &crowded) == 3;
    if (out) pclose(out);
    if (!answered) return state.SkipWithError("bench_gl failed");
    state.SetIterationTime(frame / 1e3);
    state.counters["pass_ms"] = pass;
    state.counters["ratio"] = frame / pass;
    state.counters["ratioCrowded"] = crowded;
  }
}
BENCHMARK(frameInPasses)
    ->ArgName("seed")
    ->DenseRange(1, 4)
    ->UseManualTime()
    ->Iterations(1)
    ->Unit(benchmark::kMillisecond);

}  // namespace
