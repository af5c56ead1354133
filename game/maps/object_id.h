#pragma once

#include <string>

#include "engine/core/component.h"
#include "engine/core/unbuilt.h"

// An id under which links and scenarios find their object again after a load.
class UniqueObjOnScene : public engine::Component {
 public:
  std::string GetID() const { return UNBUILT(); }
  void GenerateID() { UNBUILT(); }
  // Nothing for an empty id.
  static void EnsureOnRootWithPersistedId(engine::Ref<engine::SceneObject> root,
                                          const std::string& persistedId) {
    UNBUILT();
  }
};
