#pragma once

#include "engine/core/types/values.h"

namespace engine {

// Base class of scene objects, components and assets: everything that a Ref can refer to.
class Object {
 public:
  Object();
  virtual ~Object();
  Object(const Object&) = delete;
  Object& operator=(const Object&) = delete;

  // Unique, and higher for newer objects. Templates have one, too.
  int id() const { return id_; }
  const Type& type() const;
  // Whether it was destroyed. References to it are empty then, but its own code may still be
  // running.
  bool isGone() const { return life::slots[slot_ & ~Handle::counted].stamp != stamp_; }

 private:
  friend Handle life::of(const Object*);
  friend bool life::isOf(const Object&, life::KindTest&);
  friend class SceneObject;
  friend class Component;
  friend struct Assets;
  friend struct Lifecycle;
  friend struct Type;

  // Empties all references to the object, or restores them.
  void expireRefs();
  void restoreRefs();
  // From now on, the object is deleted with the last reference to it.
  void countHandles();

  std::uint32_t slot_, stamp_;
  int id_;
  const Type* type_ = nullptr;  // null: look it up
};

}  // namespace engine
