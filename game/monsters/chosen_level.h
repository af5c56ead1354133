#pragma once

#include "engine/core/component.h"

// On a monster whose level a map's author chose: nothing but the difficulty raises it.
class ChosenLevel : public engine::Component {};
