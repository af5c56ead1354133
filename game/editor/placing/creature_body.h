#pragma once

#include "engine/core/component.h"

// Lets the author click on a creature's body, not only on the ground below. Has no other effect.
class InEditor_CreatureBody : public engine::Component {
 public:
  void enabled() override { start(follow()); }

  engine::Rect bounds() const;  // in world coordinates

 private:
  engine::Routine follow();
  void fit();

  engine::Ref<engine::PolygonCollider> area_;
};
