#pragma once

#include "engine/scene/scene_object.h"

// The run controller's object; empty outside a run.
engine::Ref<engine::SceneObject> runControllerObject();

// A component of the run controller's object, found when it is first needed.
template <class T>
class SingletonGM : public engine::Component {
 public:
  static engine::Ref<T> Instance() {
    if (!_instance)
      if (auto object = runControllerObject()) _instance = object->get<T>();
    return _instance;
  }

 private:
  static inline engine::Ref<T> _instance;
};
