#include "game/combat/controller.h"

#include "engine/core/unbuilt.h"

void Controller::Necr_AttackSpd_Health(bool press) { UNBUILT(); }

engine::Routine Controller::NecroHealCoroutine(float cooldown) {
  UNBUILT();
  co_return;
}

void Controller::NecrSpecial(bool press) { UNBUILT(); }

void Controller::Necr_StrAttack_RUNES() { UNBUILT(); }
