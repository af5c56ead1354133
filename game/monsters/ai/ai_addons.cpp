#include "game/monsters/ai/ai_addons.h"

#include "engine/core/type.h"

COMPONENT(AI_Tag, _aiController, _beh, value)
