#pragma once

#include "engine/net/link.h"
#include "engine/net/listener.h"
#include "engine/net/packet.h"

// What session.cpp provides to the rest of this folder.
namespace engine::net {

constexpr int hostNumber = 1, everybody = 0;

void post(int to, const Packet& message, bool mayGetLost = false);
Link::Traffic traffic();  // in the current session
Link* link();             // null before a session
// Calls the function for every global listener that is active and enabled.
void tell(const std::function<void(GlobalListener&)>& news);

}  // namespace engine::net
