#pragma once

#include "engine/core/component.h"

// Shows a notice for as long as progress cannot be saved to the disk.
class SaveNotice : public engine::Component {
 public:
  engine::Ref<engine::SceneObject> notice;

  void frame() override;

 private:
  double nextTry_ = 0;  // in real time
};
