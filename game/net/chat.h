#pragma once

#include <string>

#include "engine/core/ref.h"
#include "engine/core/unbuilt.h"
#include "game/net/forward.h"

class ChatSystem {
 public:
  static bool IsFocused() { return UNBUILT(); }  // the player is typing
  // Shows a line, and sends it when it is this player's.
  static void SendMessageFunction(const engine::Ref<LobbyPlayer>& sender,
                                  const std::string& message, bool sendToOthers) {
    UNBUILT();
  }
};
