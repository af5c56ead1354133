#pragma once

#include "engine/core/component.h"

// Shares a boss with the other players.
class BossNetworkCtrl_Pumpkinhead : public engine::Component {
 public:
  void Lvl(int lvl);
};
