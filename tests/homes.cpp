#include "tests/homes.h"

#include <signal.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cstdio>

#include "engine/core/log.h"
#include "engine/net/server.h"
#include "services/server.h"
#include "tests/networks.h"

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

std::string play(engine::GameOptions options, std::size_t number, const std::string& invitation,
                 const std::function<void(engine::Game&)>& part) {
  if (!options.data.empty()) options.data += "/" + std::to_string(number + 1);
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

struct ServerProcess {
  int id, end;  // end: a pipe; closing it ends the server
  std::string invitation;
  int relayPort;
};

ServerProcess startServer(bool onlyThisMachine) {
  int news[2], end[2];
  if (pipe(news) != 0 || pipe(end) != 0) std::abort();
  const int id = fork();
  if (id == 0) {
    // Closes inherited pipes, or nobody would notice when a player's process ends.
    constexpr int first = 3, last = 1000;
    for (int file = first; file < last; ++file)
      if (file != news[1] && file != end[0]) close(file);
    auto server = std::make_unique<services::Server>(
        services::ServerOptions{.database = "", .port = 0, .onlyThisMachine = onlyThisMachine});
    writeAll(news[1], std::to_string(server->relayPort()) + " " + server->invitation());
    readAll(end[0]);
    server.reset();
    _exit(0);
  }
  close(news[1]);
  close(end[0]);
  const std::string text = readAll(news[0]);
  const std::size_t space = text.find(' ');
  return {id, end[1], text.substr(space + 1), std::stoi(text)};
}

}  // namespace

std::string playAtHomes(
    const engine::GameOptions& options,
    const std::vector<std::function<void(engine::Game&)>>& parts, const Distance& distance,
    const std::function<void(const std::function<void()>& killServer)>& meanwhile) {
  struct Process {
    int id, invitation[2], result[2];
  };
  std::vector<Process> processes(parts.size());
  std::optional<Networks> networks;
  if (distance.isElsewhere) networks.emplace();
  std::fflush(nullptr);
  for (std::size_t i = 0; i < parts.size(); ++i) {
    Process& p = processes[i];
    if (pipe(p.invitation) != 0 || pipe(p.result) != 0) std::abort();
    if (networks) networks->enterPlayers(int(i) + 1);
    p.id = fork();
    if (p.id != 0) continue;
    for (std::size_t n = 0; n <= i; ++n) close(processes[n].invitation[1]);
    const std::string invitation = readAll(p.invitation[0]);
    writeAll(p.result[1], play(options, i, invitation, parts[i]));
    _exit(0);
  }
  for (const Process& p : processes) close(p.result[1]);
  if (networks) networks->enterServers();
  const ServerProcess server = startServer(!networks);
  std::string invitation = server.invitation;
  std::unique_ptr<Detour> detour;
  if (distance.delay > 0) {
    const services::Invitation real(invitation);
    detour = std::make_unique<Detour>(distance, real.port, server.relayPort);
    invitation.replace(0, invitation.find(':'), Detour::address);
  }
  for (std::size_t i = 0; i < parts.size(); ++i) {
    if (networks) invitation.replace(0, invitation.find(':'), Networks::serverFor(int(i) + 1));
    writeAll(processes[i].invitation[1], invitation);
  }
  if (meanwhile) meanwhile([&] { kill(server.id, SIGKILL); });
  std::string wrong;
  const auto bury = [&](int id, const std::string& who, std::string text) {
    int status = 0;
    waitpid(id, &status, 0);
    const bool isKilled = WIFSIGNALED(status) && WTERMSIG(status) == SIGKILL;
    if (status != 0 && !isKilled) text += "crashed\n";
    if (!text.empty()) wrong += who + ": " + text;
  };
  for (std::size_t i = 0; i < parts.size(); ++i)
    bury(processes[i].id, "player " + std::to_string(i + 1), readAll(processes[i].result[0]));
  close(server.end);
  bury(server.id, "server", "");
  return wrong;
}
