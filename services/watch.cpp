/*
 * Pings links that have been quiet for a moment, and reports those that stay silent for longer
 * than the patience allows.
 */
#include "services/watch.h"

#include <enet/enet.h>

#include <algorithm>

namespace services {

void Watch::disableTimeout(ENetPeer& link) {
  constexpr std::uint32_t never = 24 * 60 * 60 * 1000 - 1;
  enet_peer_timeout(&link, 0, never, never);
}

std::vector<ENetPeer*> Watch::lost(ENetHost& host) {
  constexpr std::uint32_t pause = 400;  // milliseconds between two pings
  const std::uint32_t now = enet_time_get();
  if (now - asked_ < pause) return {};
  if (now - asked_ > 3 * pause) awake_ = now;  // this program was not running
  asked_ = now;
  std::vector<ENetPeer*> silent;
  for (std::size_t i = 0; i < host.peerCount; ++i) {
    ENetPeer& link = host.peers[i];
    // ENet sets this time to 0 in places without a connection.
    if (!link.lastReceiveTime || now - link.lastReceiveTime < pause) continue;
    enet_peer_ping(&link);
    // After a pause of 10 seconds every link seems silent for that long, but the time since awake_
    // is 0, so none is lost yet.
    if (std::min(now - link.lastReceiveTime, now - awake_) > patience_) silent.push_back(&link);
  }
  return silent;
}

}  // namespace services
