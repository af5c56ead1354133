#pragma once

#include "engine/core/component.h"

// An arrow around a local hero that points to something far away.
class UIArrowToTarget : public engine::Component {
 public:
  int player = 0;  // whose hero
  engine::Ref<engine::SceneObject> image;
  bool needBeVisible = false;  // shown while his view lacks the target, however near it is
  engine::Ref<engine::SceneObject> target;
  float showDistance = 1.5f;                   // squared, cells
  engine::Ref<engine::SceneObject> SkullIcon;  // over a dead target

  void created() override;
  void frame() override;
  void ChangeTarget(engine::Ref<engine::SceneObject> to, bool visible, float distance);

 private:
  bool isNeeded() const;
  void point();
};
