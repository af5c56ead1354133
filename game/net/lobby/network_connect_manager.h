#pragma once

#include "engine/core/component.h"
#include "engine/core/unbuilt.h"

// The lobby of online games, beside the world map.
class NetworkConnectManager : public engine::Component {
 public:
  static inline engine::Ref<NetworkConnectManager> Instance;

  static bool IsShowed() { return UNBUILT(false); }
  void Btn_ShowLobby() { UNBUILT(); }
};
