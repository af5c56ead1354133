#include "tests/detour.h"

#include <arpa/inet.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <atomic>
#include <chrono>
#include <functional>
#include <map>
#include <random>
#include <stdexcept>
#include <string>
#include <thread>
#include <vector>

using Clock = std::chrono::steady_clock;

namespace {

// Closed automatically once no message in transit needs it.
using Socket = std::shared_ptr<const int>;

Socket own(int socket) {
  if (socket < 0) return {};
  return {new int(socket), [](const int* s) {
            close(*s);
            delete s;
          }};
}

sockaddr_in placeOf(const char* address, int port) {
  sockaddr_in place{};
  place.sin_family = AF_INET;
  place.sin_port = htons(std::uint16_t(port));
  inet_pton(AF_INET, address, &place.sin_addr);
  return place;
}

const sockaddr* plain(const sockaddr_in& place) {
  return reinterpret_cast<const sockaddr*>(&place);
}

Socket socketAt(const sockaddr_in& place, int type) {
  const Socket made = own(socket(AF_INET, type | SOCK_CLOEXEC, 0));
  const int yes = 1;
  if (type == SOCK_STREAM) setsockopt(*made, SOL_SOCKET, SO_REUSEADDR, &yes, sizeof yes);
  if (bind(*made, plain(place), sizeof place) != 0) throw std::runtime_error("no way is free");
  if (type == SOCK_STREAM) listen(*made, SOMAXCONN);
  return made;
}

// Returns null if nobody listens there.
Socket socketTo(const sockaddr_in& place, int type) {
  const Socket made = own(socket(AF_INET, type | SOCK_CLOEXEC, 0));
  return connect(*made, plain(place), sizeof place) == 0 ? made : nullptr;
}

// Returns an empty text if the other side has closed, or has sent nothing.
std::string read(const Socket& from, sockaddr_in* sender = nullptr) {
  std::string bytes(1 << 16, 0);
  socklen_t size = sizeof *sender;
  const ssize_t length = recvfrom(*from, bytes.data(), bytes.size(), MSG_DONTWAIT,
                                  reinterpret_cast<sockaddr*>(sender), sender ? &size : nullptr);
  bytes.resize(std::size_t(std::max<ssize_t>(length, 0)));
  return bytes;
}

void write(const Socket& to, const std::string& bytes) {
  send(*to, bytes.data(), bytes.size(), MSG_NOSIGNAL);
}

}  // namespace

struct Detour::Road {
  // One direction of a connection.
  struct Lane {
    Socket from;
    std::function<void(const std::string&)> deliver;
    bool isWeb;
    std::mt19937 dice{1};
  };

  Distance distance;
  sockaddr_in web, relay;   // the real addresses
  Socket callers, players;  // where players connect
  std::map<int, Lane> lanes;
  std::map<std::pair<in_addr_t, in_port_t>, Lane> toRelay;  // by the players' addresses
  std::multimap<Clock::time_point, std::function<void()>> underway;
  std::atomic<bool> ends = false;
  std::thread thread;

  void run();
  void move(Lane& lane, std::string bytes);
  void hearPlayer();
  void hearCaller();
};

void Detour::Road::move(Lane& lane, std::string bytes) {
  if (!lane.isWeb && int(lane.dice() % 100) < distance.lost) return;
  underway.emplace(Clock::now() + std::chrono::milliseconds(distance.delay),
                   [deliver = lane.deliver, bytes = std::move(bytes)] { deliver(bytes); });
}

void Detour::Road::hearPlayer() {
  sockaddr_in player{};
  std::string message = read(players, &player);
  if (message.empty()) return;
  Lane& lane = toRelay[{player.sin_addr.s_addr, player.sin_port}];
  if (!lane.deliver) {
    const Socket way = socketTo(relay, SOCK_DGRAM);
    lane = {players, [way](const std::string& said) { write(way, said); }, false};
    lanes[*way] = {way,
                   [here = players, player](const std::string& said) {
                     sendto(*here, said.data(), said.size(), 0, plain(player), sizeof player);
                   },
                   false};
  }
  move(lane, std::move(message));
}

void Detour::Road::hearCaller() {
  const Socket caller = own(accept4(*callers, nullptr, nullptr, SOCK_CLOEXEC));
  const Socket server = socketTo(web, SOCK_STREAM);
  if (!caller || !server) return;
  const auto join = [&](const Socket& from, const Socket& to) {
    lanes[*from] = {from,
                    [to](const std::string& said) {
                      said.empty() ? void(shutdown(*to, SHUT_WR)) : write(to, said);
                    },
                    true};
  };
  join(caller, server);
  join(server, caller);
}

void Detour::Road::run() {
  while (!ends) {
    std::vector<pollfd> sockets{{*players, POLLIN, 0}, {*callers, POLLIN, 0}};
    for (const auto& [socket, lane] : lanes) sockets.push_back({socket, POLLIN, 0});
    poll(sockets.data(), sockets.size(), underway.empty() ? 20 : 1);
    if (sockets[0].revents) hearPlayer();
    if (sockets[1].revents) hearCaller();
    for (std::size_t i = 2; i < sockets.size(); ++i) {
      if (!sockets[i].revents) continue;
      Lane& lane = lanes.at(sockets[i].fd);
      std::string bytes = read(lane.from);
      const bool isOver = lane.isWeb && bytes.empty();
      if (lane.isWeb || !bytes.empty()) move(lane, std::move(bytes));
      if (isOver) lanes.erase(sockets[i].fd);
    }
    while (!underway.empty() && underway.begin()->first <= Clock::now())
      underway.extract(underway.begin()).mapped()();
  }
}

Detour::Detour(Distance distance, int webPort, int relayPort) : road_(std::make_unique<Road>()) {
  Road& road = *road_;
  constexpr const char* server = "127.0.0.1";
  road.distance = distance;
  road.web = placeOf(server, webPort);
  road.relay = placeOf(server, relayPort);
  road.callers = socketAt(placeOf(address, webPort), SOCK_STREAM);
  road.players = socketAt(placeOf(address, relayPort), SOCK_DGRAM);
  road.thread = std::thread([&road] { road.run(); });
}

Detour::~Detour() {
  road_->ends = true;
  road_->thread.join();
}
