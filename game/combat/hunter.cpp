#include "game/combat/controller.h"

#include "engine/core/unbuilt.h"

void Controller::HunterAttack() { UNBUILT(); }

bool Controller::CheckAttackMiss(engine::Ref<Creature> target) { return UNBUILT(); }

void Controller::HunterSpecial(bool press) { UNBUILT(); }

void Controller::HunterSign() { UNBUILT(); }

void Controller::ThrowKnives() { UNBUILT(); }
