#pragma once

#include "engine/core/component.h"

// What tells a captain from his pack.
class CaptainMark : public engine::Component {
 public:
  engine::Ref<engine::SceneObject> mark;   // its "crown" is set on his head
  engine::Ref<engine::Material> material;  // in which his body shows his colour

  void show();

 private:
  engine::Ref<engine::SceneObject> shown_;
};
