#include "game/foundation/singleton_gm.h"

#include "engine/core/unbuilt.h"

engine::Ref<engine::SceneObject> runControllerObject() { return UNBUILT(); }
