#include "tests/together.h"

#include <signal.h>
#include <sys/time.h>
#include <sys/wait.h>
#include <unistd.h>

#include <map>
#include <thread>

namespace {

// Its output comes through the pipe, which holds more than any of our texts.
int begin(int index, int seconds, const std::function<std::string(int)>& work, int& result) {
  int ends[2];
  if (pipe(ends) != 0) std::abort();
  std::fflush(nullptr);
  const int child = fork();
  if (child == 0) {
    close(ends[0]);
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
  const auto cores = std::max(1u, std::thread::hardware_concurrency());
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
