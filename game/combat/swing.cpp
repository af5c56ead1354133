#include "game/combat/controller.h"

#include "engine/core/unbuilt.h"

engine::Routine Controller::OverlapAttackEventCoroutine(
    std::vector<engine::Ref<engine::Collider>> colls, DamageStruct damage, bool powerAttack) {
  UNBUILT();
  co_return;
}
