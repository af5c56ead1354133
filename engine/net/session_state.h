#pragma once

#include "engine/net/link.h"
#include "engine/net/listener.h"
#include "engine/net/packet.h"

// What the session offers to the rest of this folder.
namespace engine::net {

constexpr int hostNumber = 1, everybody = 0;

void post(int to, const Packet& message, bool mayGetLost = false);
Link::Traffic traffic();  // of the present session
Link* link();             // its own; none: it has not begun
// Every global listener that is active and enabled, one after the other.
void tell(const std::function<void(GlobalListener&)>& news);

}  // namespace engine::net
