/*
 * Runs the benchmarks that the command line selects, or returns 1 if it contains unknown
 * arguments.
 */
#include <benchmark/benchmark.h>

#include "engine/core/log.h"

int main(int count, char** arguments) {
  engine::log::leastPrinted = engine::log::Level::Warning;
  benchmark::Initialize(&count, arguments);
  if (benchmark::ReportUnrecognizedArguments(count, arguments)) return 1;
  benchmark::RunSpecifiedBenchmarks();
}
