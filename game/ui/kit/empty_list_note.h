#pragma once

#include "engine/core/component.h"

// On a label: it is seen while a list has no rows.
class EmptyListNote : public engine::Component {
 public:
  engine::Ref<engine::SceneObject> rows;

  void lateFrame() override;
};
