#pragma once

#include "engine/core/component.h"

// A player of the session, as all peers know him.
class LobbyPlayer : public engine::Component {
 public:
  bool Ready() const;  // in a run: he has voted for the next floor
  void Ready(bool ready);
  void PerkSelectDone(bool done);
};
