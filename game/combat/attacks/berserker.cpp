// Controller: the berserker's attacks.
#include "game/combat/controller/controller.h"

#include "engine/core/unbuilt.h"
#include "game/combat/creature/creature.h"

void Controller::BersRotateAttackLoop(bool press) { UNBUILT(); }

engine::Routine Controller::BersRotateAttackCoroutine() {
  UNBUILT();
  co_return;
}

void Controller::BersMoveToTargetAttack() { UNBUILT(); }

engine::Routine Controller::BersMoveToTargetCoroutine(engine::Ref<engine::SceneObject> target) {
  UNBUILT();
  co_return;
}

void Controller::DisableBersTrail() { UNBUILT(); }

void Controller::CheckBerserkerSpecials(float hpMax) { _creature->CheckBerserkerSpecials(hpMax); }

void Controller::BersSpecAddHP(float hpMax) { UNBUILT(); }

void Controller::BersSpecFunction(bool press) { UNBUILT(); }
