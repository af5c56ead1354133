#include "game/net/boss_net_controller.h"

#include "engine/animation/animator.h"
#include "engine/core/time.h"
#include "engine/core/types/type.h"
#include "engine/net/session.h"
#include "game/monsters/masters/boss_pumpkin.h"
#include "game/monsters/mob.h"
#include "game/net/creature_net_controller.h"

COMPONENT(BossNetworkCtrl_Pumpkinhead, SendAttackEvent)

void BossNetworkCtrl_Pumpkinhead::enabled() { boss = get<BossAI_M_PumpkinHead>(); }

void BossNetworkCtrl_Pumpkinhead::Attached() {
  if (!boss) boss = get<BossAI_M_PumpkinHead>();
  const auto creature = get<Creature>();
  const auto animator = boss->EnsureAnim();
  state().animator(animator);
  state().changed("Lvl").add(this, [this](int) { get<Creature>()->lvl = state().Lvl(); });
  if (isOwner()) {
    Lvl(creature->lvl);
    // Sends all attacks, whatever triggers them.
    if (animator)
      animator->onTrigger.add(this, [this](std::string name) { SendAttackEvent(std::move(name)); });
  } else {
    boss->Initialize();
  }
  boss->ChangeControlled(isOwner());
}

void BossNetworkCtrl_Pumpkinhead::Lvl(int lvl) {
  if (isOwner()) state().Lvl(lvl);
}

void BossNetworkCtrl_Pumpkinhead::SendAttackEvent(std::string attackID) {
  const int code = AttackEvent_BossAttack::codeOf(attackID);
  if (!code || !isOwner()) return;
  AttackEvent_BossAttack attack(entity());
  attack.attackIndex(code);
  attack.Send();
}

// --- In the other games ---

void BossNetworkCtrl_Pumpkinhead::takeShape() {
  using Phases = BossAI_M_PumpkinHead::Phases;
  boss->phase = boss->BossType;
  boss->speed_mod = 1.2f;
  boss->nextAttack = engine::time::nowSeconds() + 5;
  const auto mob = get<Mob>();
  mob->attackCD *= 0.8f;
  if (boss->phase == Phases::Hunter) mob->creatureID = "pumpkin_head_hunter";
  if (boss->phase == Phases::Killer) mob->creatureID = "pumpkin_head_killer";
}

void BossNetworkCtrl_Pumpkinhead::OnEvent(AttackEvent_BossAttack& event) {
  const std::string attack(AttackEvent_BossAttack::attackOf(event.attackIndex()));
  if (event.FromSelf() || attack.empty() || !boss) return;
  const bool isHug = attack == "atckKus", isFire = attack == "atckFire";
  if (attack == "changePhase_Killer") takeShape();
  if (attack == "atckSpikes" || attack == "atck360") boss->speed_mod = 1.25f;
  if (attack == "pumpkins") boss->speed_mod = 1;
  if (isHug || isFire || attack == "atckArchMulti") boss->Staing(0);
  if (isHug || isFire) boss->ChangeRigidType(2);
  if (const auto animator = boss->EnsureAnim()) animator->trigger(attack);
  if (isHug || isFire)
    boss->nextAttack = engine::time::nowSeconds() + get<Creature>()->attackCD * (isHug ? 3.f : 2.f);
}
