#pragma once

#include "engine/core/component.h"

// An arrow beside a local hero that points to something far away.
class UIArrowToTarget : public engine::Component {
 public:
  int player = 0;  // its hero belongs to this player
  engine::Ref<engine::SceneObject> image;
  bool needBeVisible = false;  // shown while the target is out of view, whatever its distance
  engine::Ref<engine::SceneObject> target;
  float showDistance = 1.5f;                   // squared distance, in cells
  engine::Ref<engine::SceneObject> SkullIcon;  // shown for a dead target

  void created() override;
  void frame() override;
  void ChangeTarget(engine::Ref<engine::SceneObject> to, bool visible, float distance);

 private:
  bool isNeeded() const;
  void point();
};
