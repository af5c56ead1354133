#pragma once

#include <string>

#include "game/net/protocol/listeners.h"
#include "game/net/protocol/states.h"

class BossAI_M_PumpkinHead;

// Shares the pumpkin head with the other players: his level, and each of his attacks.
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
