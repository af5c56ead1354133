// Controller: the necromancer's attacks.
#include "game/combat/controller/controller.h"

#include "engine/core/unbuilt.h"
#include "game/combat/creature/creature.h"

void Controller::Necr_AttackSpd_Health(bool press) { UNBUILT(); }

engine::Routine Controller::NecroHealCoroutine(float cooldown) {
  UNBUILT();
  co_return;
}

void Controller::NecrSpecial(bool press) { UNBUILT(); }

void Controller::Necr_StrAttack_RUNES() {
  _creature->ST >= _creature->GetAttackPrice(4) ? Necr_CreateRune() : NoMana();
}
