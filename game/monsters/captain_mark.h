#pragma once

#include "engine/core/component.h"

// Makes a captain stand out from his pack.
class CaptainMark : public engine::Component {
 public:
  engine::Ref<engine::SceneObject> mark;   // template with a "crown" for his head
  engine::Ref<engine::Material> material;  // shows his colour

  void show();

 private:
  engine::Ref<engine::SceneObject> shown_;
};
