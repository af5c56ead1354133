#pragma once

#include <atomic>
#include <map>
#include <mutex>
#include <optional>
#include <string>
#include <vector>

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
  enum class Refusal { None, Exists, Gone, Full, TooMany };
  struct Ticket {
    std::string text;  // empty: refused
    Refusal refusal = Refusal::None;
    std::string token, key;  // of the room
  };

  Ticket create(Room room);  // nobody sees it before its host has reached the relay
  Ticket join(const std::string& id);
  std::vector<Room> list() const;  // in the order of their opening

  // The relay's
  struct Seat {
    std::string room;
    bool isHost = false;
    int most = 0;
  };
  void linksLeft(std::size_t links) { linksLeft_ = links; }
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
  };
  std::string issue(Seat seat);
  void forgetExpired();

  std::atomic<std::size_t> linksLeft_ = 1000;  // of the relay
  mutable std::mutex mutex_;
  std::map<std::string, Entry> rooms_;
  std::map<std::string, Issued> tickets_;
  long opened_ = 0;
};

}  // namespace services
