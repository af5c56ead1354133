#pragma once

#include "engine/core/forward.h"

// It moves with the body in which it sticks from now on, and is a part of its picture.
void fasten(engine::SceneObject& arrow);
