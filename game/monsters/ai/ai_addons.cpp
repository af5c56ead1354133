#include "game/monsters/ai/ai_addons.h"

#include "engine/core/type.h"
#include "engine/core/unbuilt.h"

COMPONENT(AI_Tag, _aiController, _beh, value)
COMPONENT(AI_DropItemFriend)

bool AI_DropItemFriend::goForFood(float distance) { return UNBUILT(); }
