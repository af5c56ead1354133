#include "tests/networks.h"

#include <fcntl.h>
#include <sched.h>
#include <unistd.h>

#include <cstdlib>
#include <stdexcept>

namespace {

constexpr const char* present = "/proc/self/ns/net";

void run(const std::string& command) {
  if (std::system(command.c_str()) != 0) throw std::runtime_error("failed: " + command);
}

void enter(int network) {
  if (setns(network, CLONE_NEWNET) != 0) throw std::runtime_error("no way into a network");
}

int enterNewNetwork() {
  if (unshare(CLONE_NEWNET) != 0) throw std::runtime_error("no new network is allowed");
  run("ip link set lo up");
  return open(present, O_RDONLY | O_CLOEXEC);
}

std::string addressIn(int player, int who) {
  return "10.77." + std::to_string(player) + "." + std::to_string(who);
}

}  // namespace

bool Networks::areAllowed() {
  return std::system("unshare --net ip link set lo up >/dev/null 2>&1") == 0;
}

Networks::Networks() : own_(open(present, O_RDONLY | O_CLOEXEC)), servers_(enterNewNetwork()) {}

Networks::~Networks() {
  setns(own_, CLONE_NEWNET);
  for (const int network : {own_, servers_}) close(network);
}

void Networks::enterPlayers(int number) {
  const std::string end = "player" + std::to_string(number);
  const int players = enterNewNetwork();
  run("ip link add server type veth peer name " + end + " netns /proc/" + std::to_string(getpid()) +
      "/fd/" + std::to_string(servers_));
  run("ip addr add " + addressIn(number, 2) + "/24 dev server && ip link set server up");
  enterServers();
  run("ip addr add " + serverFor(number) + "/24 dev " + end + " && ip link set " + end + " up");
  enter(players);
  close(players);
}

void Networks::enterServers() { enter(servers_); }

std::string Networks::serverFor(int player) { return addressIn(player, 1); }
