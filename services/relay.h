#pragma once

#include <atomic>
#include <deque>
#include <map>
#include <memory>
#include <thread>

#include "services/frame.h"
#include "services/rooms.h"
#include "services/watch.h"

typedef struct _ENetHost ENetHost;
typedef struct _ENetPeer ENetPeer;
typedef struct _ENetPacket ENetPacket;
typedef struct _ENetEvent ENetEvent;

namespace services {

class Limits;

// Forwards messages between the members of a room, and adds the sender's number. Games need a
// ticket from the directory, and the host's consent.
class Relay {
 public:
  // Port 0 means any free one. Throws if the port is taken. Links that show no ticket within
  // `patience` milliseconds are closed. Null limits: only for this computer, without limits.
  Relay(Rooms& rooms, int port, const Limits* limits, int patience, Watch watch = Watch());
  ~Relay();

  int port() const { return port_; }

 private:
  struct Table;
  struct Guest;  // a link that has shown its ticket
  struct Stranger {
    ENetPeer* link;
    std::uint32_t connection;  // ENet reuses links: this tells connections apart
    std::uint32_t until;
  };

  void run();
  static int inspectDatagram(ENetHost* host, ENetEvent*);
  bool tryAccepting(const ENetHost& host);
  void countLinks();
  void disconnectStrangers();
  void disconnectSlow();
  void removeLost();
  void hear(ENetPeer& link, ENetPacket& packet, std::uint8_t channel);
  void admit(ENetPeer& link, const Frame& hello);
  void welcome(Table& table, ENetPeer& link);
  void answer(Table& table, const Frame& frame);
  void publish(Table& table, std::string_view token);
  void remove(Table& table, std::uint16_t member);
  void forward(Table& table, const Guest& from, std::uint16_t to, ENetPacket& packet,
               std::uint8_t channel);
  void dismiss(ENetPeer& link);
  void lose(ENetPeer& link);
  void send(ENetPeer& link, const Frame& frame);
  void send(ENetPeer& link, ENetPacket& packet, std::uint8_t channel);

  Rooms& rooms_;
  int port_ = 0;
  std::shared_ptr<ENetHost> host_;
  std::map<std::string, std::shared_ptr<Table>> tables_;
  const Limits* limits_;
  std::size_t unfinished_ = 0;  // connections not yet confirmed
  std::uint32_t counted_ = 0;   // time of the last count
  int patience_;
  Watch watch_;
  std::deque<Stranger> strangers_;  // all recent links, oldest first
  std::vector<ENetPeer*> slow_;     // too much data is waiting for them
  std::atomic<bool> ends_ = false;
  std::thread thread_;
};

}  // namespace services
