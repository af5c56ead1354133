#pragma once

#include "engine/core/component.h"

// Lets the mouse find a creature by its body, not only by the ground that it stands on. Nothing
// else notices the shape.
class InEditor_CreatureBody : public engine::Component {
 public:
  void enabled() override { start(follow()); }

  engine::Rect bounds() const;  // in the world

 private:
  engine::Routine follow();
  void fit();

  engine::Ref<engine::PolygonCollider> area_;
};
