#pragma once

#include <string>

#include "engine/core/unbuilt.h"
#include "game/net/protocol/listeners.h"

// The lobby of online games, beside the world map.
class NetworkConnectManager : public GlobalEventListener {
 public:
  static inline engine::Ref<NetworkConnectManager> Instance;

  static bool IsShowed() { return UNBUILT(false); }
  void Btn_ShowLobby() { UNBUILT(); }
  // What goes on, with dots; empty: hides it
  void ShowProgressText(const std::string& value) { UNBUILT(); }
  void ChangeNicknameSuccess() { UNBUILT(); }
};
