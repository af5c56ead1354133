#pragma once

#include "engine/core/component.h"

// An arrow around the first local hero that points to something far away.
class UIArrowToTarget : public engine::Component {
 public:
  engine::Ref<engine::SceneObject> image;
  bool needBeVisible = false;  // shown while the target is out of sight, however near it is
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
