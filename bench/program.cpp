#include <benchmark/benchmark.h>
#include <fcntl.h>
#include <spawn.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

#include <fstream>

#include "engine/core/time.h"

namespace {

// The highest memory use of a running process, in MB. getrusage() would count this program too.
double memoryOf(pid_t process) {
  std::ifstream status("/proc/" + std::to_string(process) + "/status");
  for (std::string line; std::getline(status, line);)
    if (line.starts_with("VmHWM:")) return std::stod(line.substr(6)) / 1000;
  return 0;
}

// Runs the game itself from start to end. Returns its memory use.
double play(std::vector<const char*> arguments) {
  arguments.insert(arguments.begin(), "./quarrydeep");
  arguments.push_back(nullptr);
  const char* surroundings[] = {"SDL_VIDEODRIVER=offscreen",
                                "SDL_AUDIODRIVER=dummy",
                                "ALSOFT_DRIVERS=null",
                                "XDG_DATA_HOME=bench-data",
                                "GLIBC_TUNABLES=glibc.malloc.hugetlb=1",  // as in ./play
                                nullptr};
  posix_spawn_file_actions_t silence;
  posix_spawn_file_actions_init(&silence);
  posix_spawn_file_actions_addopen(&silence, 1, "/dev/null", O_WRONLY, 0);
  pid_t game = 0;
  if (posix_spawn(&game, arguments[0], &silence, nullptr, const_cast<char**>(arguments.data()),
                  const_cast<char**>(surroundings)))
    throw std::runtime_error("the game does not start");
  int status = 0;
  double memory = 0;
  for (; waitpid(game, &status, WNOHANG) == 0; usleep(1000))
    memory = std::max(memory, memoryOf(game));
  if (status) throw std::runtime_error("the game failed");
  return memory;
}

// The CPU time of all child processes that have ended.
double secondsOfChildren() {
  rusage used{};
  getrusage(RUSAGE_CHILDREN, &used);
  const auto seconds = [](const timeval& t) { return double(t.tv_sec) + double(t.tv_usec) * 1e-6; };
  return seconds(used.ru_utime) + seconds(used.ru_stime);
}

// The goal is 1 s. Other programs can only make it slower, so the fastest run counts. On a busy
// machine, the CPU time says more.
void firstPicture(benchmark::State& state) {
  constexpr const char* curtainOpens = "5";  // frames
  for (auto _ : state) {
    double least = 1e9, leastWork = 1e9;
    for (int i = 0; i < 10; ++i) {
      const double start = engine::time::sinceStart(), work = secondsOfChildren();
      play({"--frames", curtainOpens});
      least = std::min(least, engine::time::sinceStart() - start);
      leastWork = std::min(leastWork, secondsOfChildren() - work);
    }
    state.SetIterationTime(least);
    state.counters["processor_ms"] = leastWork * 1e3;
  }
}
BENCHMARK(firstPicture)->UseManualTime()->Iterations(1)->Unit(benchmark::kMillisecond);

// The goal is 250 MB.
void memoryInADungeon(benchmark::State& state) {
  for (auto _ : state)
    state.counters["MB"] =
        play({"--scene", "floor_catacombs", "--seed", "1", "--headless", "--frames", "3600"});
}
BENCHMARK(memoryInADungeon)->Iterations(1)->Unit(benchmark::kMillisecond);

}  // namespace
