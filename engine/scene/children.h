#pragma once

#include "engine/scene/scene_object.h"

namespace engine {

// Destroys all children except the first `keep`.
inline void destroyChildren(SceneObject& parent, int keep = 0) {
  while (parent.childCount() > keep) destroy(parent.child(parent.childCount() - 1));
}

}  // namespace engine
