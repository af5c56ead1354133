#include <benchmark/benchmark.h>

#include "game/persistence/dungeon_saving.h"
#include "game/persistence/records.h"
#include "tools/floors/visit.h"

namespace {

// From the empty scene to a floor with walls, lights, heroes, monsters and stairs.
void floor_(benchmark::State& state) {
  std::uint64_t seed = 0;
  for (auto _ : state) {
    FloorVisit visit({.seed = ++seed, .size = c::MapSizes(state.range(0))});
    state.SetIterationTime(visit.buildSeconds);
    // Paths and shadows follow half a second later, when players would notice a long frame.
    double worst = 0;
    for (int frame = 0; frame < 50; ++frame) {
      const auto began = std::chrono::steady_clock::now();
      visit.game.frame();
      const std::chrono::duration<double, std::milli> passed =
          std::chrono::steady_clock::now() - began;
      worst = std::max(worst, passed.count());
    }
    state.counters["worstFrameMs"] = worst;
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

// The goal is 20 ms, without writing to the disk, which another thread does.
void floorSaved(benchmark::State& state) {
  FloorVisit visit({.size = c::MapSizes(state.range(0)), .depth = 12});
  visit.game.run(1);
  const auto saving = engine::findFirst<DungeonSaving>();
  for (auto _ : state) saving->SaveFloor(true, -1, "");
  state.counters["records"] = double(saving->DO.size() + saving->DO_mob.size());
}
BENCHMARK(floorSaved)
    ->ArgName("cells")
    ->Arg(int(c::MapSizes::large))
    ->Arg(int(c::MapSizes::giant))
    ->Unit(benchmark::kMillisecond);

}  // namespace
