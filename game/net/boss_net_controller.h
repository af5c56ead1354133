#pragma once

#include "game/net/protocol/listeners.h"
#include "game/net/protocol/states.h"

// Shares a boss with the other players.
class BossNetworkCtrl_Pumpkinhead : public EntityEventListener<BossState_Pumpkinhead> {
 public:
  void Lvl(int lvl);
};
