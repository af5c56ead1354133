#pragma once

#include "engine/core/unbuilt.h"
#include "game/net/protocol/listeners.h"

// The lobby of online games, beside the world map.
class NetworkConnectManager : public GlobalEventListener {
 public:
  static inline engine::Ref<NetworkConnectManager> Instance;

  static bool IsShowed() { return UNBUILT(false); }
  void Btn_ShowLobby() { UNBUILT(); }
};
