#pragma once

#include "engine/scene/scene_object.h"

namespace engine {

// Empties a list, from its last row; so many of the first ones stay.
inline void destroyChildren(SceneObject& parent, int keep = 0) {
  while (parent.childCount() > keep) destroy(parent.child(parent.childCount() - 1));
}

}  // namespace engine
