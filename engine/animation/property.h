#pragma once

#include "engine/animation/animator.h"

namespace engine {

// A value of an object or component that clips and tweens animate. It is only looked up once.
class Property {
 public:
  Property() = default;
  // Finds the value that a track refers to. If the object's path is not found, the nearest object
  // below `root` with that name is used. Empty if there is none.
  static Property find(SceneObject& root, const ClipTrack& track);
  static Property picture(SceneObject& root, std::string_view path);

  // Whether it was found, and its object still exists.
  bool isBound() const { return bool(owner_); }
  // Whether it changes abruptly: a bool or whole number.
  bool isDiscrete() const;

  float get() const;
  void set(float value) const;
  Ref<Picture> picture() const { return *static_cast<Ref<Picture>*>(value_); }
  void picture(const Ref<Picture>& p) const { *static_cast<Ref<Picture>*>(value_) = p; }

 private:
  enum class Kind : int {
    X,
    Y,
    Angle,
    ScaleX,
    ScaleY,
    Active,  // of the scene object
    Float,
    Double,
    Int,
    Bool,
    Picture  // a Ref<Picture> of a component
  };
  Property(Object& owner, Kind kind, void* value = nullptr)
      : owner_(&owner), kind_(kind), value_(value) {}
  static Property field(SceneObject& object, std::string_view name);

  Ref<Object> owner_;
  Kind kind_ = Kind::X;
  void* value_ = nullptr;
};

// Return the colour or opacity of something drawn, or null. `alphaOf` also takes canvas groups.
Colour* colourOf(Component& component);
float* alphaOf(Component& component);

}  // namespace engine
