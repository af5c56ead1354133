#include "tests/homes.h"

#include <sys/wait.h>
#include <unistd.h>

#include <cstdio>

#include "engine/core/log.h"
#include "engine/net/server.h"
#include "services/server.h"

namespace {

std::string readAll(int pipe) {
  std::string text;
  char part[1000];
  for (ssize_t n; (n = read(pipe, part, sizeof part)) > 0;) text.append(part, std::size_t(n));
  close(pipe);
  return text;
}

void writeAll(int pipe, const std::string& text) {
  if (write(pipe, text.data(), text.size()) != ssize_t(text.size())) std::abort();
  close(pipe);
}

std::string play(const engine::GameOptions& options, const std::string& invitation,
                 const std::function<void(engine::Game&)>& part) {
  engine::Game game(options);
  engine::net::server::use(invitation);
  std::string wrong;
  try {
    part(game);
  } catch (const std::exception& e) {
    wrong = std::string(e.what()) + "\n";
  }
  for (const engine::log::Line& line : engine::log::recent())
    if (line.level != engine::log::Level::Info) wrong += line.text + "\n";
  return wrong;
}

}  // namespace

std::string playAtHomes(const engine::GameOptions& options,
                        const std::vector<std::function<void(engine::Game&)>>& parts,
                        const std::function<void(std::unique_ptr<services::Server>&)>& meanwhile) {
  struct Process {
    int id, invitation[2], result[2];
  };
  std::vector<Process> processes(parts.size());
  std::fflush(nullptr);
  // The server's threads would not survive a fork: it starts last.
  for (std::size_t i = 0; i < parts.size(); ++i) {
    Process& p = processes[i];
    if (pipe(p.invitation) != 0 || pipe(p.result) != 0) std::abort();
    p.id = fork();
    if (p.id != 0) continue;
    for (std::size_t n = 0; n <= i; ++n) close(processes[n].invitation[1]);
    const std::string invitation = readAll(p.invitation[0]);
    writeAll(p.result[1], play(options, invitation, parts[i]));
    _exit(0);
  }
  auto server = std::make_unique<services::Server>(
      services::ServerOptions{.database = "", .port = 0, .onlyThisMachine = true});
  for (const Process& p : processes) {
    close(p.result[1]);
    writeAll(p.invitation[1], server->invitation());
  }
  if (meanwhile) meanwhile(server);
  std::string wrong;
  for (std::size_t i = 0; i < parts.size(); ++i) {
    std::string text = readAll(processes[i].result[0]);
    int status = 0;
    waitpid(processes[i].id, &status, 0);
    const bool isKilled = WIFSIGNALED(status) && WTERMSIG(status) == SIGKILL;
    if (status != 0 && !isKilled) text += "crashed\n";
    if (!text.empty()) wrong += "player " + std::to_string(i + 1) + ": " + text;
  }
  return wrong;
}
