#pragma once

#include "game/net/protocol/events.h"

// What the host tells whoever arrives on a floor after the others, once for each such thing.

class Event_PoisonPuddle : public HostsEvent<Event_PoisonPuddle> {
 public:
  using HostsEvent::HostsEvent;
  net::Vector Position{*this, "Position", net::wholeFloat, net::wholeFloat};
  net::Float Time{*this, "Time", {0, 30, 0.1f}};  // seconds until it has dried
};
