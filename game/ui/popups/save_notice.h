#pragma once

#include "engine/core/component.h"

// Tells the player, for as long as it lasts, that progress does not reach the disk.
class SaveNotice : public engine::Component {
 public:
  engine::Ref<engine::SceneObject> notice;

  void frame() override;

 private:
  double nextTry_ = 0;  // real time
};
