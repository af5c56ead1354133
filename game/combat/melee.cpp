#include "game/combat/controller.h"

#include "engine/core/unbuilt.h"

void Controller::AttackEvent(float mod) { UNBUILT(); }

void Controller::OverlapAttackEvent(const std::vector<engine::Ref<engine::Collider>>& colls,
                                    const DamageStruct& damage, bool powerAttack) {
  UNBUILT();
}

void Controller::CheckWallSparks() { UNBUILT(); }

void Controller::ExplosionEvent(int index) { UNBUILT(); }

void Controller::BackRollEvent(float speed) { UNBUILT(); }

void Controller::FrontRollEvent(float speed) { UNBUILT(); }

void Controller::ChangeAlpha() { UNBUILT(); }

void Controller::AlphaOff() { UNBUILT(); }

engine::Routine Controller::StealthTimeOut() {
  UNBUILT();
  co_return;
}
