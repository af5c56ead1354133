#pragma once

#include <string>

#include "game/net/protocol/listeners.h"
#include "game/net/protocol/states.h"

class BossAI_M_PumpkinHead;

// Shares the Pumpkin Head's level and attacks with the other players.
class BossNetworkCtrl_Pumpkinhead : public EntityEventListener<BossState_Pumpkinhead> {
 public:
  engine::Ref<BossAI_M_PumpkinHead> boss;

  void enabled() override;
  void Attached() override;
  void Lvl(int lvl);
  void SendAttackEvent(std::string attackID);
  using AnyEvent::OnEvent;
  void OnEvent(AttackEvent_BossAttack& event) override;

 private:
  void takeShape();
};
