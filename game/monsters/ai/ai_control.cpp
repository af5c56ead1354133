// AIController: under the control of a hero.
#include "game/monsters/ai/ai_controller.h"

#include "engine/core/unbuilt.h"

void AIController::Control(engine::Ref<engine::SceneObject> effect, float time,
                           engine::Ref<engine::SceneObject> wizard) {
  UNBUILT();
}

engine::Routine AIController::controlTime(engine::Ref<engine::SceneObject> effect, float time,
                                          engine::Ref<engine::SceneObject> wizard) {
  return UNBUILT();
}

void AIController::ControllOff() { UNBUILT(); }
