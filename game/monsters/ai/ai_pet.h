#pragma once

#include "game/monsters/ai/ai_controller.h"

// The controller in companions' templates. Same as any other.
class AI_Pet : public AIController {};
