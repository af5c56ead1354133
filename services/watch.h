#pragma once

#include <cstdint>
#include <vector>

typedef struct _ENetHost ENetHost;
typedef struct _ENetPeer ENetPeer;

namespace services {

constexpr std::uint32_t longestSilence = 5000;  // milliseconds until a link counts as lost

// Finds lost links within seconds. ENet itself needs half a minute: it repeats one message after
// ever longer pauses, and cannot tell a lost message from a lost link before.
class Watch {
 public:
  explicit Watch(std::uint32_t patience = longestSilence) : patience_(patience) {}

  static void disableTimeout(ENetPeer& link);   // disables ENet's own time-out
  std::vector<ENetPeer*> lost(ENetHost& host);  // to be called many times a second

 private:
  std::uint32_t patience_;
  std::uint32_t asked_ = 0, awake_ = 0;  // awake_: when this program last continued after a pause
};

}  // namespace services
