// Controller: the wizard's spells.
#include "game/combat/controller/controller.h"

#include "engine/core/unbuilt.h"

void Controller::WizEvent(int index) { UNBUILT(); }

void Controller::WizSpecial(bool press) { UNBUILT(); }

engine::Routine Controller::FireTimedDamage(float cooldown) {
  UNBUILT();
  co_return;
}
