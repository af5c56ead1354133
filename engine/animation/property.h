#pragma once

#include "engine/animation/animator.h"

namespace engine {

// One value of an object or component that clips and tweens move. It is looked up once; from then
// on it costs no search.
class Property {
 public:
  Property() = default;
  // What a track means below an object. The path names the object, or an object on the way to it:
  // when no such way exists, the nearest object of that name is taken. None when there is nothing.
  static Property find(SceneObject& root, const ClipTrack& track);
  static Property picture(SceneObject& root, std::string_view path);

  // False when it was not found, or its object is gone.
  bool lives() const { return bool(owner_); }
  // It has no values in between: it is on or off, or a whole number.
  bool jumps() const;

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
    Picture  // in the memory of a component
  };
  Property(Object& owner, Kind kind, void* value = nullptr)
      : owner_(&owner), kind_(kind), value_(value) {}
  static Property field(SceneObject& object, std::string_view name);

  Ref<Object> owner_;
  Kind kind_ = Kind::X;
  void* value_ = nullptr;
};

// The colour of whatever is drawn, or none. Alpha is also that of a group.
Colour* colourOf(Component& component);
float* alphaOf(Component& component);

}  // namespace engine
