#include "game/net/container.h"

#include "engine/core/type.h"
#include "engine/core/unbuilt.h"
#include "engine/render/renderer.h"
#include "engine/scene/scene_object.h"
#include "game/dungeon/furnishing/sprite_variants.h"
#include "game/dungeon/traps/zones.h"

COMPONENT(ContainerNetworkController, getContsFromChild, instantiateOnAwake, disableAnimations,
          container)
COMPONENT(ArrowNetController, instantiateOnAwake, customObject)
COMPONENT(StaticNetworkObject, instantiateOnAwake)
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

engine::Ref<engine::Sprite> BloodNetController::SR() {
  if (!_sr) _sr = object().getInChildren<engine::Sprite>();
  return _sr;
}

engine::Ref<PoisonTrigger> BloodNetController::PT() {
  if (!_pt) _pt = get<PoisonTrigger>();
  return _pt;
}

engine::Ref<RandomSprite> BloodNetController::RS() {
  if (!_rs) _rs = get<RandomSprite>();
  return _rs;
}

void BloodNetController::Attached() { UNBUILT(); }

namespace {

engine::Routine switchOffAfter(engine::Ref<engine::SceneObject> puddle, float time) {
  co_await engine::seconds(time);
  puddle->setActive(false);
}

}  // namespace

void BloodNetController::DisableAfter(float time) {
  stop(switchOff);
  if (time <= 0) return object().setActive(false);
  switchOff = start(switchOffAfter(&object(), time));
}

void BloodNetController::SendRandomIndex(int index) { UNBUILT(); }

void BloodNetController::SendChangeBloodEvent(bool poison) { UNBUILT(); }

void NetPrefabReplacer::SceneLoadLocalDone(const std::string& scene) { UNBUILT(); }

void StaticNetworkObject::created() { UNBUILT(); }
