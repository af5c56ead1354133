#pragma once

#include "game/net/protocol/listeners.h"
#include "game/net/protocol/states.h"

// A player of the session, as all peers know him.
class LobbyPlayer : public EntityEventListener<PlayerInfo> {
 public:
  bool Ready() const;  // in a run: he has voted for the next floor
  void Ready(bool ready);
  void PerkSelectDone(bool done);
};
