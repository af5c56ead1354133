#include "game/combat/arrow_controller.h"

#include "engine/core/type.h"
#include "engine/core/unbuilt.h"

COMPONENT(ArrowController_SpawnOnCollision, spawnObjectOnEnterWall, SpawnedObject, rotationMod,
          done)
COMPONENT(ActivateOnAttack, IUO_parent, stopArrows)

void ArrowController::triggerEntered(engine::Collider& other) { UNBUILT(); }

bool ArrowController::MissTarget() { return UNBUILT(); }

void ArrowController::EnterWallRPC() { UNBUILT(); }

void ArrowController::EnterCreatureRPC(engine::Ref<Creature> cr,
                                       engine::Ref<engine::SceneObject> coll) {
  UNBUILT();
}

void ArrowController::EnterContainerRPC(engine::Ref<engine::SceneObject> coll) { UNBUILT(); }

void ArrowController::Explosion(engine::Ref<Creature> cr) { UNBUILT(); }

void ArrowController::ExplosionSpawnObject() { UNBUILT(); }

void ArrowController::TryApplyDebuff(engine::Ref<Creature> cr, engine::Ref<Debuff> targetDebuff) {
  UNBUILT();
}

void ArrowController_SpawnOnCollision::triggerEntered(engine::Collider& other) { UNBUILT(); }

void ActivateOnAttack::SetDamage(engine::Ref<Creature> source) { UNBUILT(); }
