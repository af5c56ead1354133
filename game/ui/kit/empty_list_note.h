#pragma once

#include "engine/core/component.h"

// Shows the label on its object only while a list is empty.
class EmptyListNote : public engine::Component {
 public:
  engine::Ref<engine::SceneObject> rows;

  void lateFrame() override;
};
