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
  std::string token;  // what its host tells about it, in words that only the games know
  int most = 0, connections = 0;
  std::string key;  // with which guests hide from others what they tell the host
};

// The rooms that players can find, and the tickets that let them into the relay. The directory and
// the relay use it at the same time.
class Rooms {
 public:
  enum class Refusal {
    None,
    Exists,
    Gone,
    Full,
    TooMany,
    Crowd  // too many of those who play come from his address
  };
  struct Ticket {
    std::string text;  // empty: refused
    Refusal refusal = Refusal::None;
    std::string token, key;  // of the room
  };

  // Nobody sees it before its host has reached the relay.
  Ticket create(Room room, Caller caller = 0);
  Ticket join(const std::string& id, Caller caller = 0);
  std::vector<Room> list() const;  // in the order of their opening

  // The relay's
  struct Seat {
    std::string room;
    bool isHost = false;
    int most = 0;
  };
  static constexpr std::size_t mostLinksOfCaller = 128;  // far more than any party has
  void linksLeft(std::size_t links) { linksLeft_ = links; }
  void links(std::map<Caller, std::size_t> ofCallers);  // that are taken
  // Each ticket works once, soon, and only for the room as it was then.
  std::optional<Seat> redeem(const std::string& ticket);
  void publish(const std::string& id, std::string token);
  void count(const std::string& id, int connections);
  void close(const std::string& id);

 private:
  struct Entry : Room {
    long opened = 0;  // a growing number; 0: its host is still to come
  };
  struct Issued {
    Seat seat;
    long until;  // a second of this machine's clock
    Caller caller;
  };
  std::string issue(Seat seat, Caller caller);
  bool isCrowd(Caller caller) const;
  void forgetExpired();

  std::atomic<std::size_t> linksLeft_ = 1000;  // of the relay
  mutable std::mutex mutex_;
  std::map<std::string, Entry> rooms_;
  std::map<std::string, Issued> tickets_;
  std::map<Caller, std::size_t> links_;  // without those who may have as many as they like
  long opened_ = 0;
};

}  // namespace services
