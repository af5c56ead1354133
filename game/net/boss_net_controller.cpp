#include "game/net/boss_net_controller.h"

#include "engine/core/type.h"
#include "engine/core/unbuilt.h"

COMPONENT(BossNetworkCtrl_Pumpkinhead)

void BossNetworkCtrl_Pumpkinhead::Lvl(int lvl) { UNBUILT(); }
