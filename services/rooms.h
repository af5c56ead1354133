#pragma once

#include <atomic>
#include <map>
#include <mutex>
#include <optional>
#include <string>
#include <vector>

#include "services/limits.h"

namespace services {

constexpr std::size_t longestToken = 2000;

struct Room {
  std::string id;
  std::string token;  // the host's description, which only games can read
  int most = 0, connections = 0;
  std::string key;  // for encrypting what guests send to the host
};

// The rooms that players can find, and the tickets for the relay. Safe to use from several threads.
class Rooms {
 public:
  enum class Refusal {
    None,
    Exists,
    Gone,
    Full,
    TooMany,
    Crowd  // too many players with the same address
  };
  struct Ticket {
    std::string text;  // empty: refused
    Refusal refusal = Refusal::None;
    std::string token, key;  // of the room
  };

  // The room is invisible until its host has connected to the relay.
  Ticket create(Room room, Caller caller = 0);
  Ticket join(const std::string& id, Caller caller = 0);
  std::vector<Room> list() const;  // oldest first

  // For the relay
  struct Seat {
    std::string room;
    bool isHost = false;
    int most = 0;
  };
  static constexpr std::size_t mostLinksOfCaller = 128;  // far more than any party needs
  void linksLeft(std::size_t links) { linksLeft_ = links; }
  void links(std::map<Caller, std::size_t> ofCallers);  // number of links that each caller has open
  // Each ticket can only be used once, soon after it was issued, and only if the room still exists.
  std::optional<Seat> redeem(const std::string& ticket);
  void publish(const std::string& id, std::string token);
  void count(const std::string& id, int connections);
  void close(const std::string& id);

 private:
  struct Entry : Room {
    long opened = 0;  // order of opening; 0: the host has not connected yet
  };
  struct Issued {
    Seat seat;
    long until;  // in seconds, by the steady clock
    Caller caller;
  };
  std::string issue(Seat seat, Caller caller);
  bool isCrowd(Caller caller) const;
  void forgetExpired();

  std::atomic<std::size_t> linksLeft_ = 1000;  // of the relay
  mutable std::mutex mutex_;
  std::map<std::string, Entry> rooms_;
  std::map<std::string, Issued> tickets_;
  std::map<Caller, std::size_t> links_;  // without callers who are not limited
  long opened_ = 0;
};

}  // namespace services
