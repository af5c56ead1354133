#pragma once

#include "engine/core/component.h"

// A player of the session, as all peers know him.
class LobbyPlayer : public engine::Component {
 public:
  void Ready(bool ready);
};
