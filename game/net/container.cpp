#include "game/net/container.h"

#include "engine/core/type.h"
#include "engine/core/unbuilt.h"

COMPONENT(ContainerNetworkController, getContsFromChild, instantiateOnAwake, disableAnimations,
          container)
COMPONENT(ArrowNetController, instantiateOnAwake, customObject)
COMPONENT(BloodNetController)
COMPONENT(NetPrefabReplacer)

void ContainerNetworkController::started() { UNBUILT(); }

void ContainerNetworkController::Attached() { UNBUILT(); }

void ContainerNetworkController::Detached() { UNBUILT(); }

void ContainerNetworkController::SendEvent_Attack(float damage,
                                                  engine::Ref<engine::SceneObject> arrowSource,
                                                  int index) {
  UNBUILT();
}

void ContainerNetworkController::UpdateStateHP() { UNBUILT(); }

void ArrowNetController::started() { UNBUILT(); }

void ArrowNetController::Attached() { UNBUILT(); }

void ArrowNetController::ChangeEnableState(bool enabled) { UNBUILT(); }

engine::Routine ArrowNetController::SetParentWithDelay(float delay,
                                                       engine::Ref<engine::SceneObject> parent) {
  return UNBUILT();
}

engine::Ref<engine::Sprite> BloodNetController::SR() { return UNBUILT(); }

engine::Ref<PoisonTrigger> BloodNetController::PT() { return UNBUILT(); }

engine::Ref<RandomSprite> BloodNetController::RS() { return UNBUILT(); }

void BloodNetController::Attached() { UNBUILT(); }

void BloodNetController::DisableAfter(float time) { UNBUILT(); }

void BloodNetController::SendRandomIndex(int index) { UNBUILT(); }

void BloodNetController::SendChangeBloodEvent(bool poison) { UNBUILT(); }

void NetPrefabReplacer::SceneLoadLocalDone(const std::string& scene) { UNBUILT(); }
