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

// The name of a class that may only be declared: "Creature", "engine::Sprite".
template <class T>
constexpr std::string_view className() {
  std::string_view text = __PRETTY_FUNCTION__;  // "… [T = Creature]"
  std::size_t from = text.find("T = ") + 4;
  return text.substr(from, text.size() - 1 - from);
}

// Thrown when a reference is used that names nothing (any more).
class NoneReference : public std::logic_error {
 public:
  explicit NoneReference(const char* type);
};

// Names an object for as long as it lives. Zero names nothing.
struct Handle {
  std::uint32_t slot = 0;  // the top bit: the slot counts its handles
  std::uint32_t stamp = 0;

  static constexpr std::uint32_t counted = 1u << 31;

  friend bool operator==(Handle, Handle) = default;
  friend auto operator<=>(Handle, Handle) = default;
};

namespace life {

// One entry for every object. A destroyed object changes its stamp at once, so that all handles
// read as none while the object itself can still finish what it is doing.
struct Slot {
  Object* object = nullptr;
  std::uint32_t stamp = 0;
  std::uint32_t handles = 0;  // only for objects that live as long as somebody holds them
};

constexpr std::uint32_t mostObjects = 1u << 20;
extern Slot slots[mostObjects];

inline Object* find(Handle h) {
  const Slot& s = slots[h.slot & ~Handle::counted];
  return s.stamp == h.stamp ? s.object : nullptr;
}

// Until its last callbacks have run, a destroyed object can still be saved from its end.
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

// Whether objects are of a class, remembered for each class of objects.
struct KindTest {
  const std::type_info& kind;
  std::uint8_t* answers = nullptr;  // by Type::number
  int size = 0;
};
template <class T>
inline constinit KindTest kindTest{typeid(T)};
bool isOf(const Object& object, KindTest& test);

// As dynamic_cast, several times as fast.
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

// A weak reference to a scene object, component or asset. It reads as none once the thing is
// destroyed; using it then throws. Copies of assets live as long as a Ref holds them.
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

  // None when the object is gone.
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
    return a.handle_ == b.handle_ || (!a && !b);  // all that is gone is equally none
  }
  friend bool operator==(const Ref& a, const T* b) { return a.get() == b; }
  friend bool operator==(const Ref& a, std::nullptr_t) { return !a; }
  // For ordered containers: stays the same when the object dies.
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

// The same object seen as another class, or none when it isn't one.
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
