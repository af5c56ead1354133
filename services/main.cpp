#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <exception>
#include <string>

#include "services/database.h"
#include "services/program.h"
#include "services/server.h"

// ./play --serve [PORT] [--data DIR]
namespace {

constexpr int usualPort = 4950;

int portIn(const std::string& text) {
  const bool isNumber = text.size() <= 5 && text.find_first_not_of("0123456789") == text.npos;
  const int port = isNumber && !text.empty() ? std::stoi(text) : -1;
  if (port < 0 || port > 65535) refuse("A port is a number up to 65535, not \"" + text + "\"");
  return port;
}

}  // namespace

int main(int count, char** arguments) try {
  services::ServerOptions options{dataFolder() + "/server.db", usualPort};
  for (int i = 1; i < count; ++i) {
    if (std::strcmp(arguments[i], "--data") == 0 && i + 1 < count)
      options.database = std::string(arguments[++i]) + "/server.db";
    else
      options.port = portIn(arguments[i]);
  }

  sigset_t ends;
  sigemptyset(&ends);
  sigaddset(&ends, SIGINT);
  sigaddset(&ends, SIGTERM);
  pthread_sigmask(SIG_BLOCK, &ends, nullptr);  // also in the threads that the server starts

  services::Database(options.database).check();  // otherwise, players would find damage one by one
  const services::Server server(options);
  std::printf(
      "Quarrydeep's server runs. Each player starts once with\n\n  ./play --server '%s'\n\n"
      "From elsewhere, put the name or address by which the internet knows this machine "
      "in the place of its address here. Ctrl+C ends the server.\n",
      server.invitation().c_str());
  std::fflush(stdout);
  int signal = 0;
  sigwait(&ends, &signal);
} catch (const std::exception& e) {
  refuse(std::string("The server cannot run: ") + e.what());
}
