#pragma once

#include <compare>
#include <cstdint>
#include <functional>
#include <stdexcept>
#include <string_view>
#include <type_traits>
#include <typeinfo>

#include "engine/core/forward.h"

namespace engine {

// Returns the name of a class, such as "Creature" or "engine::Sprite", which need not be defined.
template <class T>
constexpr std::string_view className() {
  std::string_view text = __PRETTY_FUNCTION__;  // "… [T = Creature]"
  std::size_t from = text.find("T = ") + 4;
  return text.substr(from, text.size() - 1 - from);
}

// Thrown when an empty reference is used.
class NoneReference : public std::logic_error {
 public:
  explicit NoneReference(const char* type);
};

// Identifies an object by its slot, and by a stamp that no other object in the slot has. All zeros:
// no object.
struct Handle {
  std::uint32_t slot = 0;  // the top bit is set if the slot counts its references
  std::uint32_t stamp = 0;

  static constexpr std::uint32_t counted = 1u << 31;

  friend bool operator==(Handle, Handle) = default;
  friend auto operator<=>(Handle, Handle) = default;
};

namespace life {

// One for each object. Destroying an object changes the stamp at once, which empties all references
// to it, while the object can still finish what it is doing.
struct Slot {
  Object* object = nullptr;
  std::uint32_t stamp = 0;
  std::uint32_t handles = 0;  // number of references, for objects deleted with the last one
};

constexpr std::uint32_t mostObjects = 1u << 20;
extern Slot slots[mostObjects];

inline Object* find(Handle h) {
  const Slot& s = slots[h.slot & ~Handle::counted];
  return s.stamp == h.stamp ? s.object : nullptr;
}

// Whether the object has ended for good. Until its last callbacks have run, a destroyed object can
// still be revived by moving it to another parent.
inline bool isOver(Handle h) {
  return (slots[h.slot & ~Handle::counted].stamp & 0x7fffffff) != h.stamp;
}

void release(Handle h);
Handle of(const Object* object);

template <class T>
Object* toObject(T* object) {
  if constexpr (std::is_base_of_v<Object, T>)
    return object;
  else
    return dynamic_cast<Object*>(object);  // an interface
}

// Remembers which classes derive from `kind`.
struct KindTest {
  const std::type_info& kind;
  std::uint8_t* answers = nullptr;  // indexed by Type::number
  int size = 0;
};
template <class T>
inline constinit KindTest kindTest{typeid(T)};
bool isOf(const Object& object, KindTest& test);

// Like dynamic_cast, but several times faster.
template <class T, class U>
T* cast(U* object) {
  if constexpr (std::is_convertible_v<U*, T*>)
    return object;
  else if constexpr (std::is_base_of_v<Object, U> && std::is_base_of_v<U, T>)
    return object && isOf(*object, kindTest<T>) ? static_cast<T*>(object) : nullptr;
  else
    return dynamic_cast<T*>(object);
}

}  // namespace life

// A weak reference to a scene object, component or asset. It is empty once its target is destroyed,
// and using it then throws. Only assets created at run time are kept alive by references.
template <class T>
class Ref {
 public:
  using Target = T;

  Ref() = default;
  Ref(std::nullptr_t) {}
  Ref(T* object) : handle_(object ? life::of(life::toObject(object)) : Handle{}) { retain(); }
  explicit Ref(Handle handle) : handle_(handle) { retain(); }
  Ref(const Ref& other) : handle_(other.handle_) { retain(); }
  Ref(Ref&& other) noexcept : handle_(other.handle_) { other.handle_ = {}; }
  template <class U>
  requires(!std::is_same_v<U, T> && std::is_convertible_v<U*, T*>) Ref(const Ref<U>& other)
      : handle_(other.handle()) {
    retain();
  }
  ~Ref() { drop(); }

  Ref& operator=(const Ref& other) {
    Ref copy(other);
    std::swap(handle_, copy.handle_);
    return *this;
  }
  Ref& operator=(Ref&& other) noexcept {
    std::swap(handle_, other.handle_);
    return *this;
  }

  // Returns null if the object was destroyed.
  T* get() const {
    Object* o = life::find(handle_);
    if constexpr (std::is_base_of_v<Object, T>)
      return static_cast<T*>(o);
    else
      return dynamic_cast<T*>(o);
  }
  T* operator->() const { return &**this; }
  T& operator*() const {
    T* object = get();
    if (!object) throw NoneReference(__PRETTY_FUNCTION__);
    return *object;
  }
  explicit operator bool() const { return life::find(handle_); }
  Handle handle() const { return handle_; }

  friend bool operator==(const Ref& a, const Ref& b) {
    return a.handle_ == b.handle_ || (!a && !b);  // all empty references are equal
  }
  friend bool operator==(const Ref& a, const T* b) { return a.get() == b; }
  friend bool operator==(const Ref& a, std::nullptr_t) { return !a; }
  // For ordered containers: the order does not change when an object is destroyed.
  friend auto operator<=>(const Ref& a, const Ref& b) { return a.handle_ <=> b.handle_; }

 private:
  void retain() {
    if (handle_.slot & Handle::counted) ++life::slots[handle_.slot & ~Handle::counted].handles;
  }
  void drop() {
    if (handle_.slot & Handle::counted) life::release(handle_);
  }

  Handle handle_;
};

template <class T>
Ref(T*) -> Ref<T>;

// The same object as another class, or empty if it is not of that class.
template <class T, class U>
Ref<T> as(const Ref<U>& object) {
  return Ref<T>(life::cast<T>(object.get()));
}
template <class T, class U>
bool is(const Ref<U>& object) {
  return life::cast<T>(object.get()) != nullptr;
}

}  // namespace engine

template <class T>
struct std::hash<engine::Ref<T>> {
  std::size_t operator()(const engine::Ref<T>& r) const {
    return std::hash<std::uint64_t>()(std::uint64_t(r.handle().slot) << 32 | r.handle().stamp);
  }
};
