#pragma once

#include "engine/core/component.h"
#include "engine/core/unbuilt.h"

// What lies in a chest of the camp.
class ChestContainer : public engine::Component {
 public:
  static inline engine::Ref<ChestContainer> Instance;

  engine::Ref<engine::SceneObject> defaultSelected;

  void HideChest() { UNBUILT(); }
  void returnFromBag() { UNBUILT(); }  // it has the focus again
};
