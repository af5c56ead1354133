#pragma once

#include <cstdint>
#include <vector>

typedef struct _ENetHost ENetHost;
typedef struct _ENetPeer ENetPeer;

namespace services {

constexpr std::uint32_t longestSilence = 5000;  // milliseconds; then somebody counts as lost

// Finds out within seconds who is gone. ENet itself needs half a minute: it repeats one question
// after ever longer pauses, and where messages get lost it can't tell bad luck from silence before.
class Watch {
 public:
  explicit Watch(std::uint32_t patience = longestSilence) : patience_(patience) {}

  static void over(ENetPeer& link);             // ENet no longer judges by itself
  std::vector<ENetPeer*> lost(ENetHost& host);  // to be asked many times in a second

 private:
  std::uint32_t patience_;
  std::uint32_t asked_ = 0, awake_ = 0;  // since when this program has been watching
};

}  // namespace services
