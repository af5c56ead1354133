#include "game/foundation/update_loop.h"

#include "engine/core/type.h"
#include "engine/core/unbuilt.h"

COMPONENT(CustomUpdateManager)

engine::Ref<CustomUpdateManager> CustomUpdateManager::Instance;

void CustomUpdateManager::Register(engine::Ref<engine::Component>, ICustomUpdate&, UpdateTypes,
                                   float) {
  UNBUILT();
}
void CustomUpdateManager::RemoveRegistred(engine::Ref<engine::Component>, UpdateTypes) {
  UNBUILT();
}
bool CustomUpdateManager::CheckWasRegistered(engine::Ref<engine::Component>, UpdateTypes) const {
  return UNBUILT(false);
}
void CustomUpdateManager::RegisterCamera(engine::Ref<engine::SceneObject>) { UNBUILT(); }
void CustomUpdateManager::created() { UNBUILT(); }
void CustomUpdateManager::frame() { UNBUILT(); }
void CustomUpdateManager::physicsStep() { UNBUILT(); }
void CustomUpdateManager::lateFrame() { UNBUILT(); }
