/*
 * Compares the processor time of the relay with that of a minimal forwarder, both serving 200
 * rooms of four players. Crowds starts eight processes that play, and directs each through a pipe:
 * first comes the port, then the tickets, then the sign to begin, and closing the pipe ends the
 * game. The servers run in the measuring process, so its own processor time is their cost. At the
 * end, each process of players reports how many messages it has heard.
 */
#include "services/relay.h"

#include <benchmark/benchmark.h>
#include <enet/enet.h>
#include <sys/wait.h>
#include <unistd.h>

#include <thread>

#include "bench/network.h"
#include "engine/net/link.h"

using engine::net::Link;
using services::Frame;

namespace {

// The rooms must divide evenly among the processes, here 25 for each, because hand() finds the
// process by division.
constexpr int rooms = 200, members = playersInARoom, processes = 8, roomsOfOne = rooms / processes;
constexpr double seconds = 5, frame = 1 / 60.;

double secondsNow() {
  return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count();
}

// --- Players, each in a process ---

struct Player {
  std::unique_ptr<Link> link;
  Traffic traffic;
  long heard = 0;  // messages

  void receive() {
    for (const Link::Message& message : link->receive()) {
      if (message.kind == Frame::Kind::Request)
        link->send({Frame::Kind::Accept, std::uint16_t(message.number)});
      heard += message.kind == Frame::Kind::Data;
    }
  }
  // Sends every other frame, like the game. Half of the data may get lost.
  void send() const {
    // Each message holds the bytes of one frame, and two of them go out in every second frame. At
    // 60000 bytes per second, that makes two messages of 1000 bytes, 30 times per second.
    const std::string half(std::size_t(traffic.sent * frame), 'x');
    link->post(0, half, true);
    link->post(0, half);
  }
};

// Reads the orders of the measuring process from a pipe.
class Orders {
 public:
  // Reading blocks, so a thread does it and the players can keep their pace. Each order has the
  // length of a ticket, which is how the stream is cut into orders. A closed pipe gives a shorter
  // read, which becomes the order to end and stops the thread.
  explicit Orders(int pipe)
      : reader_([this, pipe] {
          std::string order(services::ticketLength, 0);
          bool isThere = true;
          while (isThere) {
            isThere = read(pipe, order.data(), order.size()) == ssize_t(order.size());
            std::lock_guard lock(mutex_);
            all_.push_back(isThere ? order : end);
          }
        }) {}
  ~Orders() { reader_.join(); }

  std::optional<std::string> next() {
    std::lock_guard lock(mutex_);
    if (all_.empty()) return {};
    const std::string first = all_.front();
    all_.pop_front();
    return first;
  }

  // The end is only queued within the process and may have any length. The beginning travels
  // through the pipe and must be as long as a ticket.
  static inline const std::string end = "end", begin = std::string(services::ticketLength, '!');

 private:
  std::mutex mutex_;
  std::deque<std::string> all_;
  // Declared last, so that the mutex and the queue exist before the thread uses them.
  std::thread reader_;
};

// Gets a ticket for each player, hosts first. At the end, reports what the players have received.
void play(int orders, int results) {
  int port = 0;
  if (read(orders, &port, sizeof port) != sizeof port) return;
  Orders all(orders);
  std::vector<Player> players;
  const auto& traffic = trafficOfACrowd();
  bool talk = false, isOver = false;
  const double begun = secondsNow();
  for (long turn = 0; !isOver; ++turn) {
    // Each room sends at a different moment within a frame.
    const double due = begun + double(turn) * frame / roomsOfOne;
    if (const double early = due - secondsNow(); early > 0)
      std::this_thread::sleep_for(std::chrono::duration<double>(early));
    // The position in the list decides the role: the first 25 tickets become hosts, the next 25
    // the first guests, and so on. Therefore all hosts must be ordered before any guest.
    while (const std::optional<std::string> order = all.next()) {
      if (*order == Orders::end)
        isOver = true;
      else if (*order == Orders::begin)
        talk = true;
      else
        players.push_back({std::make_unique<Link>("127.0.0.1", port, *order, ""),
                           traffic[players.size() / roomsOfOne]});
    }
    // Serves one room per turn. Turn 3 reaches players 3, 28, 53 and 78, the four members of one
    // room.
    for (std::size_t i = std::size_t(turn % roomsOfOne); i < players.size(); i += roomsOfOne) {
      players[i].receive();
      // The number of full rounds is the number of the frame, so data goes out in every second
      // frame, while receiving happens in each.
      if (talk && turn / roomsOfOne % 2) players[i].send();
      players[i].link->flush();
    }
  }
  long heard = 0;
  for (const Player& player : players) heard += player.heard;
  if (write(results, &heard, sizeof heard) != sizeof heard) std::abort();
}

// --- The relay and a minimal forwarder ---

// The least possible work: passes messages to everybody with the same ticket.
class Bare {
 public:
  Bare() {
    // Port 0 lets the system choose a free one, which is read back below.
    ENetAddress address{ENET_HOST_ANY, 0};
    enet_address_set_host_ip(&address, "127.0.0.1");
    host_ = enet_host_create(&address, 1000, services::channels, 0, 0);
    enet_socket_set_option(host_->socket, ENET_SOCKOPT_RCVBUF, 1 << 22);
    enet_socket_get_address(host_->socket, &address);
    port = address.port;
    // Starts last, when the host that the thread uses is ready.
    thread_ = std::thread([this] {
      while (!ends_) pass();
    });
  }
  ~Bare() {
    // The thread must have ended before the host that it works with is destroyed.
    ends_ = true;
    thread_.join();
    enet_host_destroy(host_);
  }

  int port;
  std::atomic<int> links = 0;

 private:
  using Room = std::vector<ENetPeer*>;

  void pass() {
    ENetEvent event;
    if (enet_host_service(host_, &event, 0) <= 0) {
      std::this_thread::sleep_for(std::chrono::milliseconds(2));
      return;
    }
    if (event.type != ENET_EVENT_TYPE_RECEIVE) return;
    ENetPacket* packet = event.packet;
    // A peer has no room until its first packet, which is taken as the ticket and not passed on.
    // All later ones go to the other members.
    if (const auto* room = static_cast<Room*>(event.peer->data)) {
      for (ENetPeer* other : *room)
        if (other != event.peer) enet_peer_send(other, event.channelID, packet);
    } else {
      Room& found = rooms_[std::string(reinterpret_cast<char*>(packet->data), packet->dataLength)];
      // A map doesn't move its elements when it grows, so the peers can keep pointers to their
      // rooms.
      found.push_back(event.peer);
      event.peer->data = &found;
      ++links;
    }
    // Each successful enet_peer_send() takes a share in the packet, and ENet frees it after the
    // last one. Without any share, it must be freed here.
    if (!packet->referenceCount) enet_packet_destroy(packet);
  }

  ENetHost* host_;
  std::map<std::string, Room> rooms_;
  std::atomic<bool> ends_ = false;
  std::thread thread_;
};

// The players of all rooms.
class Crowds {
 public:
  Crowds() {
    trafficOfACrowd();  // measured once, before the players start
    for (Process& one : all_) {
      int orders[2], results[2];
      if (pipe(orders) != 0 || pipe(results) != 0) throw std::runtime_error("no pipes");
      one = {fork(), orders[1], results[0]};
      if (one.id == 0) {
        // The child has inherited the writing ends of its own pipe and of earlier ones. If it kept
        // them open, closing them in the parent would not be noticed by the readers.
        for (const Process& other : all_) close(other.orders);
        play(orders[0], results[1]);
        // Leaves at once, without the destructors of static objects that were copied from the
        // parent.
        _exit(0);
      }
      close(orders[0]);
      close(results[1]);
    }
  }
  void goTo(int port) const {
    for (const Process& one : all_) tell(one, &port, sizeof port);
  }
  void hand(int room, const std::string& ticket) const {
    tell(all_[std::size_t(room / roomsOfOne)], ticket.data(), ticket.size());
  }
  // Can be called only once, since it closes the pipes. Closing one tells its players to stop, and
  // their count arrives before they exit.
  long end() const {  // returns the number of messages received
    long all = 0;
    for (const Process& one : all_) {
      long heard = 0;
      close(one.orders);
      if (read(one.results, &heard, sizeof heard) != sizeof heard)
        throw std::runtime_error("some players are gone");
      close(one.results);
      waitpid(one.id, nullptr, 0);
      all += heard;
    }
    return all;
  }

 private:
  struct Process {
    pid_t id = 0;
    int orders = -1, results = -1;
  };
  static void tell(const Process& one, const void* bytes, std::size_t count) {
    if (write(one.orders, bytes, count) != ssize_t(count)) throw std::runtime_error("nobody hears");
  }
  std::array<Process, processes> all_;
};

void wait(const std::function<bool()>& happened) {
  for (const double begun = secondsNow(); !happened(); usleep(1000))
    if (secondsNow() - begun > 30) throw std::runtime_error("not all come into their rooms");
}

struct Cost {
  double cores;      // average number of busy CPU cores
  double delivered;  // share of the messages
};

// Measures this process, whose threads only pass on messages.
Cost measure(const Crowds& crowds) {
  const auto busy = [] {
    timespec t;
    clock_gettime(CLOCK_PROCESS_CPUTIME_ID, &t);
    return double(t.tv_sec) + double(t.tv_nsec) * 1e-9;
  };
  // One order for each process, as the step is the number of rooms that a process has.
  for (int room = 0; room < rooms; room += roomsOfOne) crowds.hand(room, Orders::begin);
  const double begun = secondsNow(), before = busy();
  std::this_thread::sleep_for(std::chrono::duration<double>(seconds));
  const double took = secondsNow() - begun, cores = (busy() - before) / took;
  // Each player sends one message per frame on average, and three others should hear it: 200 * 4 *
  // 3 * 60 = 144000 per second.
  constexpr double messages = rooms * members * (members - 1) / frame;
  return {cores, double(crowds.end()) / messages / took};
}

Cost costOfRelay() {
  // The processes must be forked before the server starts its threads, because fork() copies only
  // the calling thread.
  const Crowds crowds;
  services::Rooms open;
  const services::Relay relay(open, 0, nullptr, 60000);
  crowds.goTo(relay.port());
  const auto name = [](int room) { return "room " + std::to_string(room); };
  for (int room = 0; room < rooms; ++room)
    crowds.hand(room, open.create({.id = name(room), .most = members}).text);
  // Guests join by the name of the room, so all rooms must be listed first.
  wait([&] { return open.list().size() == rooms; });
  for (int guest = 1; guest < members; ++guest)
    for (int room = 0; room < rooms; ++room) crowds.hand(room, open.join(name(room)).text);
  wait([&] {
    return std::ranges::all_of(open.list(),
                               [](const auto& room) { return room.connections == members; });
  });
  return measure(crowds);
}

Cost costOfBareForwarder() {
  const Crowds crowds;
  const Bare bare;
  crowds.goTo(bare.port);
  for (int member = 0; member < members; ++member)
    for (int room = 0; room < rooms; ++room) {
      std::string ticket = std::to_string(room);
      // All members of a room send the same ticket, filled up with spaces, because Orders reads
      // pieces of exactly this length.
      ticket.resize(services::ticketLength, ' ');
      crowds.hand(room, ticket);
    }
  wait([&] { return bare.links == rooms * members; });
  return measure(crowds);
}

// The goal is less than one core, and at most 1.5 times the cost of Bare. The result only counts if
// all messages were delivered; on a busy machine, that takes `chrt -r 1`.
void twoHundredRoomsOfFour(benchmark::State& state) {
  for (auto _ : state) {
    const Cost relay = costOfRelay(), bare = costOfBareForwarder();
    state.counters["cores"] = relay.cores;
    state.counters["bareCores"] = bare.cores;
    state.counters["ratio"] = relay.cores / bare.cores;
    state.counters["delivered"] = relay.delivered;
    state.counters["bareDelivered"] = bare.delivered;
  }
}
BENCHMARK(twoHundredRoomsOfFour)->Iterations(1)->Unit(benchmark::kSecond);

}  // namespace
