#pragma once

#include "engine/core/types/values.h"

namespace engine {

// The root of scene objects, components and data assets: whatever a reference can name.
class Object {
 public:
  Object();
  virtual ~Object();
  Object(const Object&) = delete;
  Object& operator=(const Object&) = delete;

  // Grows with every object made; templates have one too.
  int id() const { return id_; }
  const Type& type() const;
  // It was destroyed, and every reference reads as none; only its own code still runs.
  bool isGone() const { return life::slots[slot_ & ~Handle::counted].stamp != stamp_; }

 private:
  friend Handle life::of(const Object*);
  friend bool life::isOf(const Object&, life::KindTest&);
  friend class SceneObject;
  friend class Component;
  friend struct Assets;
  friend struct Lifecycle;
  friend struct Type;

  // From now on every reference reads as none (or names the object again).
  void hide();
  void showAgain();
  // The object lives as long as a reference holds it.
  void countHandles();

  std::uint32_t slot_, stamp_;
  int id_;
  const Type* type_ = nullptr;  // known for whatever the engine made by its description
};

}  // namespace engine
