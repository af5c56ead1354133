#pragma once

#include "game/monsters/ai/ai_controller.h"

// The brain of companions' templates; it thinks like any other.
class AI_Pet : public AIController {};
