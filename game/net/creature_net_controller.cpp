#include "game/net/creature_net_controller.h"

#include "engine/core/type.h"
#include "engine/core/unbuilt.h"

COMPONENT(CreatureNetController, instantiateOnAwake, customTemplate)

void CreatureNetController::started() { UNBUILT(); }

void CreatureNetController::Attached() { UNBUILT(); }

void CreatureNetController::SimulateOwner() { UNBUILT(); }

void CreatureNetController::forcePosition() { UNBUILT(); }

void CreatureNetController::GetHealthFromNetwork() { UNBUILT(); }

void CreatureNetController::OnGetMobStats() { UNBUILT(); }

void CreatureNetController::SendEvent_GetDamage(float damage, engine::Ref<Controller> source,
                                                engine::Ref<ArrowController> arrowSource,
                                                bool showPopup) {
  UNBUILT();
}

void CreatureNetController::SendEvent_MobStats() { UNBUILT(); }

void CreatureNetController::SendEvent_Attack(int index, bool pressed) { UNBUILT(); }

void CreatureNetController::SendEvent_AttackStrength(int index, bool pressed) { UNBUILT(); }

void CreatureNetController::SendEvent_AttackSpecial(bool pressed) { UNBUILT(); }

void CreatureNetController::SendEvent_GetBuff(bool buff, int type, float time,
                                              const std::string& path) {
  UNBUILT();
}

void CreatureNetController::SendEvent_SetAsControlled(bool controlled, float time,
                                                      engine::Ref<engine::SceneObject> wizard) {
  UNBUILT();
}
