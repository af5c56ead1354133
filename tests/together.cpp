#include "tests/together.h"

#include <fcntl.h>
#include <signal.h>
#include <sys/file.h>
#include <sys/time.h>
#include <sys/wait.h>
#include <unistd.h>

#include <chrono>
#include <filesystem>
#include <map>
#include <thread>

namespace {

const unsigned cores = std::max(1u, std::thread::hardware_concurrency());

// Several test programs may run at once, and each would use all cores and much memory. So each task
// first locks one of the machine's seats, and holds it until it ends.
void takeSeat() {
  const auto folder =
      std::filesystem::temp_directory_path() / ("quarrydeep-tests-" + std::to_string(getuid()));
  std::filesystem::create_directories(folder);
  for (unsigned seat = 0;; seat = (seat + 1) % cores) {
    const int file =
        open((folder / std::to_string(seat)).c_str(), O_CREAT | O_RDWR | O_CLOEXEC, 0600);
    if (file < 0 || flock(file, LOCK_EX | LOCK_NB) == 0) return;
    close(file);
    if (seat + 1 == cores) std::this_thread::sleep_for(std::chrono::milliseconds(20));
  }
}

// The result must fit into the pipe's buffer, as it is only read after the process has ended.
int begin(int index, int seconds, const std::function<std::string(int)>& work, int& result) {
  int ends[2];
  if (pipe(ends) != 0) std::abort();
  std::fflush(nullptr);
  const int child = fork();
  if (child == 0) {
    close(ends[0]);
    takeSeat();
    const itimerval limit{.it_value = {.tv_sec = seconds}};
    setitimer(ITIMER_PROF, &limit, nullptr);
    const std::string text = work(index);
    _exit(write(ends[1], text.data(), text.size()) == ssize_t(text.size()) ? 0 : 1);
  }
  close(ends[1]);
  result = ends[0];
  return child;
}

std::string read(int result, int status) {
  std::string text;
  char part[4096];
  for (ssize_t n; (n = ::read(result, part, sizeof part)) > 0;) text.append(part, std::size_t(n));
  close(result);
  if (WIFSIGNALED(status))
    return WTERMSIG(status) == SIGPROF ? "hangs"
                                       : std::string("crashed: ") + strsignal(WTERMSIG(status));
  return WEXITSTATUS(status) == 0 ? text : "failed";
}

}  // namespace

std::vector<std::string> doTogether(int count, int seconds,
                                    const std::function<std::string(int)>& work) {
  struct Running {
    int index, result;
  };
  std::vector<std::string> results(static_cast<std::size_t>(count));
  std::map<int, Running> running;
  for (int next = 0; next < count || !running.empty();) {
    if (next < count && running.size() < cores) {
      int result = 0;
      const int child = begin(next, seconds, work, result);
      running[child] = {next++, result};
      continue;
    }
    int status = 0;
    const int child = wait(&status);
    const auto [index, result] = running.at(child);
    running.erase(child);
    results[std::size_t(index)] = read(result, status);
  }
  return results;
}
