#pragma once

#include "engine/core/forward.h"

// Attaches the arrow to the body in which it is stuck, as a part of its picture.
void attachToBody(engine::SceneObject& arrow);
