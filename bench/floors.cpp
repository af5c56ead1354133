#include <benchmark/benchmark.h>

#include "tools/floors/visit.h"

namespace {

// From the empty scene to a floor with its walls, lights, heroes, monsters and stairs.
void floor_(benchmark::State& state) {
  std::uint64_t seed = 0;
  for (auto _ : state) {
    const FloorVisit visit({.seed = ++seed, .size = c::MapSizes(state.range(0))});
    state.SetIterationTime(visit.buildSeconds);
  }
}
BENCHMARK(floor_)
    ->Name("floor")
    ->ArgName("cells")
    ->Arg(int(c::MapSizes::large))
    ->Arg(int(c::MapSizes::giant))
    ->UseManualTime()
    ->Iterations(1)
    ->Repetitions(40)
    ->ReportAggregatesOnly()
    ->Unit(benchmark::kMillisecond);

}  // namespace
