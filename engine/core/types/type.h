#pragma once

#include <array>
#include <concepts>
#include <memory>
#include <optional>
#include <type_traits>
#include <typeinfo>

#include "engine/core/asset.h"
#include "engine/core/component.h"

// One line in a class's .cpp tells the engine its saved fields, in order, and the operations that
// clips, buttons and files can call by name. Private members may be listed.
//
//   COMPONENT(SpikeTrap, delay, damage, spikes, Strike)
//   ASSET(Buff, value, seconds)
//   RECORD(DamageStruct, physical, fire)
//
// Templates, scenes, assets, saves and copies all use this description. A field can be a number,
// bool, text, enum, vector, colour, mask, curve, LocalText, Ref, RECORD, Event, or a vector, array,
// std::optional or std::shared_ptr of these. A pointer owns its record: copies are deep. A class
// with `std::string toJson() const` and `void fromJson(std::string_view)` defines its own format.
#define COMPONENT(Type, ...) ENGINE_DESCRIBE(Type, Component, __VA_ARGS__)
#define ASSET(Type, ...) ENGINE_DESCRIBE(Type, Asset, __VA_ARGS__)
#define RECORD(Type, ...) ENGINE_DESCRIBE(Type, Record, __VA_ARGS__)

#define ENGINE_DESCRIBE(Type_, kind, ...)                    \
  template <>                                                \
  struct engine::DescribedNames<Type_> {                     \
    static constexpr const char* type = #Type_;              \
    static constexpr const char* members = #__VA_ARGS__;     \
    static constexpr auto what = ::engine::Type::Kind::kind; \
  };                                                         \
  template struct engine::Described<Type_ __VA_OPT__(, ENGINE_EACH(Type_, __VA_ARGS__))>;

// Puts &Type:: before each member's name.
#define ENGINE_PARENS ()
#define ENGINE_EACH(T, ...) __VA_OPT__(ENGINE_EXPAND(ENGINE_ONE(T, __VA_ARGS__)))
#define ENGINE_ONE(T, member, ...) \
  &T::member __VA_OPT__(, ENGINE_AGAIN ENGINE_PARENS(T, __VA_ARGS__))
#define ENGINE_AGAIN() ENGINE_ONE
#define ENGINE_EXPAND(...) ENGINE_E1(ENGINE_E1(ENGINE_E1(ENGINE_E1(__VA_ARGS__))))
#define ENGINE_E1(...) ENGINE_E2(ENGINE_E2(ENGINE_E2(ENGINE_E2(__VA_ARGS__))))
#define ENGINE_E2(...) ENGINE_E3(ENGINE_E3(ENGINE_E3(ENGINE_E3(__VA_ARGS__))))
#define ENGINE_E3(...) ENGINE_E4(ENGINE_E4(ENGINE_E4(ENGINE_E4(__VA_ARGS__))))
#define ENGINE_E4(...) ENGINE_E5(ENGINE_E5(ENGINE_E5(ENGINE_E5(__VA_ARGS__))))
#define ENGINE_E5(...) __VA_ARGS__

namespace engine {

// How to copy, read and write values of one C++ type.
struct ValueType {
  enum class Kind : int {
    Bool,
    Int,
    UInt,
    Int64,
    UInt8,
    Float,
    Double,
    Text,
    Enum,
    Vec2,
    Vec3,
    Int2,
    Colour,
    Colour32,
    Rect,
    LayerMask,
    Curve,
    LocalText,
    Argument,
    Reference,
    Record,
    List,
    BoolList,
    Event,
    Optional,
    Custom
  };
  Kind kind;
  std::uint32_t bytes = 0;
  bool plain = false;  // can be copied byte by byte
  void (*assign)(void* to, const void* from) = nullptr;

  const EnumTable* (*enumTable)() = nullptr;  // Enum
  EnumForm enumForm = EnumForm::Number;
  std::string_view className = {};    // Reference: the class of its target
  const Type* (*record)() = nullptr;  // Record

  // List and BoolList
  const ValueType* element = nullptr;
  std::size_t fixedSize = 0;  // of an array; 0: a vector
  std::size_t (*size)(const void* list) = nullptr;
  void (*resize)(void* list, std::size_t size) = nullptr;
  void* (*at)(void* list, std::size_t index) = nullptr;  // not for BoolList

  // Optional. `element` describes the value in it.
  void* (*held)(void* optional) = nullptr;  // the value, or null
  void* (*fill)(void* optional) = nullptr;  // creates a new value and returns it
  void (*clear)(void* optional) = nullptr;

  // Custom
  std::string (*toJson)(const void* value) = nullptr;
  void (*fromJson)(void* value, std::string_view json) = nullptr;
};

struct CopyPlan;

struct Field {
  std::string_view name;
  const ValueType* type;
  void* (*at)(void* owner);  // owner: the start of the whole object or record
};

struct Operation {
  std::string_view name;
  void (*call)(void* owner, const Argument& argument);
};

// The description of a class, made by COMPONENT, ASSET or RECORD.
struct Type {
  enum class Kind : int { Component, Asset, Record };

  // Callbacks that the class or one of its bases overrides.
  struct Callbacks {
    bool frame, lateFrame, physicsStep, triggerEntered, triggerStayed, triggerLeft, contactBegan;
  };

  std::string_view name;
  Kind kind;
  const std::type_info* info;
  void* (*make)();                    // null if abstract; returns components and assets as Object*
  std::vector<Field> fields;          // excluding the bases'
  std::vector<Operation> operations;  // excluding the bases'
  Callbacks callbacks;
  int createdOrder, startedOrder, frameOrder;
  mutable int number = -1;  // its index in all()

  // The nearest base class with a description, or null.
  const Type* base() const;
  bool derivesFrom(std::string_view className) const;  // also true for itself and interfaces
  const Field* field(std::string_view name) const;     // bases included
  const Operation* operation(std::string_view name) const;
  // All fields, those of the bases first.
  const std::vector<const Field*>& allFields() const;

  Object* makeObject() const;  // a component or an asset

  static const Type* find(std::string_view name);  // "Mob", "engine::Sprite", "Sprite"; or null
  static const Type* find(const std::type_info& info);
  static const std::vector<const Type*>& all();

  // Filled at first use.
  mutable const std::vector<const Field*>* knownFields = nullptr;
  mutable const CopyPlan* copyPlan = nullptr;
};

bool derivesFrom(const std::type_info& info, const std::type_info& base);
// Whether the class has this name, or one of its bases and interfaces.
bool derivesFrom(const std::type_info& info, std::string_view className);

void registerType(const Type* type);

template <class T>
struct DescribedNames;

// To be specialised for record templates, such as dictionaries.
template <class T>
struct RecordOf {
  static const Type* type() { return Type::find(typeid(T)); }
};

template <class V>
const ValueType& valueType();

namespace detail {

std::vector<std::string_view> splitNames(std::string_view list);

template <class V>
struct ListOf : std::false_type {};
template <class E>
struct ListOf<std::vector<E>> : std::true_type {
  using Element = E;
  static constexpr std::size_t fixed = 0;
};
template <class E, std::size_t n>
struct ListOf<std::array<E, n>> : std::true_type {
  using Element = E;
  static constexpr std::size_t fixed = n;
};
template <class V>
struct RefOf : std::false_type {};
template <class T>
struct RefOf<Ref<T>> : std::true_type {};
template <class V>
struct OptionalOf : std::false_type {};
template <class E>
struct OptionalOf<std::optional<E>> : std::true_type {
  using Element = E;
  static void* held(std::optional<E>& o) { return o ? &*o : nullptr; }
  static void* fill(std::optional<E>& o) { return &o.emplace(); }
};
template <class E>
struct OptionalOf<std::shared_ptr<E>> : std::true_type {
  using Element = E;
  static void* held(std::shared_ptr<E>& o) { return o.get(); }
  static void* fill(std::shared_ptr<E>& o) { return (o = std::make_shared<E>()).get(); }
};
template <class V>
concept WritesItself = requires(V v, const V c, std::string_view text) {
  { c.toJson() } -> std::convertible_to<std::string>;
  v.fromJson(text);
};
template <class V>
struct IsEvent : std::false_type {};
template <class... A>
struct IsEvent<Event<A...>> : std::true_type {};

template <class V>
constexpr ValueType::Kind plainKind() {
  using K = ValueType::Kind;
  if constexpr (std::is_same_v<V, bool>)
    return K::Bool;
  else if constexpr (std::is_same_v<V, int>)
    return K::Int;
  else if constexpr (std::is_same_v<V, unsigned>)
    return K::UInt;
  else if constexpr (std::is_integral_v<V> && sizeof(V) == 8)
    return K::Int64;
  else if constexpr (std::is_integral_v<V> && sizeof(V) == 1)
    return K::UInt8;
  else if constexpr (std::is_same_v<V, float>)
    return K::Float;
  else if constexpr (std::is_same_v<V, double>)
    return K::Double;
  else if constexpr (std::is_same_v<V, std::string>)
    return K::Text;
  else if constexpr (std::is_same_v<V, Vec2>)
    return K::Vec2;
  else if constexpr (std::is_same_v<V, Vec3>)
    return K::Vec3;
  else if constexpr (std::is_same_v<V, Int2>)
    return K::Int2;
  else if constexpr (std::is_same_v<V, Colour>)
    return K::Colour;
  else if constexpr (std::is_same_v<V, Colour32>)
    return K::Colour32;
  else if constexpr (std::is_same_v<V, Rect>)
    return K::Rect;
  else if constexpr (std::is_same_v<V, LayerMask>)
    return K::LayerMask;
  else if constexpr (std::is_same_v<V, Curve>)
    return K::Curve;
  else if constexpr (std::is_same_v<V, LocalText>)
    return K::LocalText;
  else if constexpr (std::is_same_v<V, Argument>)
    return K::Argument;
  else if constexpr (IsEvent<V>::value)
    return K::Event;  // an Event has the address of its first member, the wired calls
  else
    return K::Record;
}

template <class V>
ValueType makeValueType() {
  using K = ValueType::Kind;
  ValueType t{};
  t.bytes = sizeof(V);
  t.assign = [](void* to, const void* from) {
    *static_cast<V*>(to) = *static_cast<const V*>(from);
  };
  if constexpr (std::is_enum_v<V>) {
    static_assert(sizeof(V) == sizeof(int));
    t.kind = K::Enum;
    t.plain = true;
    t.enumForm = enumForm<V>;
    t.enumTable = [] { return &enumTable<V>(); };
  } else if constexpr (RefOf<V>::value) {
    t.kind = K::Reference;
    t.className = className<typename V::Target>();
  } else if constexpr (std::is_same_v<V, std::vector<bool>>) {
    t.kind = K::BoolList;
    t.size = [](const void* l) { return static_cast<const V*>(l)->size(); };
    t.resize = [](void* l, std::size_t n) { static_cast<V*>(l)->resize(n); };
  } else if constexpr (ListOf<V>::value) {
    t.kind = K::List;
    t.element = &valueType<typename ListOf<V>::Element>();
    t.fixedSize = ListOf<V>::fixed;
    t.size = [](const void* l) { return static_cast<const V*>(l)->size(); };
    t.resize = [](void* l, std::size_t n) {
      if constexpr (!ListOf<V>::fixed) static_cast<V*>(l)->resize(n);
    };
    t.at = [](void* l, std::size_t i) -> void* { return &(*static_cast<V*>(l))[i]; };
  } else if constexpr (OptionalOf<V>::value) {
    using O = OptionalOf<V>;
    t.kind = K::Optional;
    t.element = &valueType<typename O::Element>();
    t.held = [](void* o) { return O::held(*static_cast<V*>(o)); };
    t.fill = [](void* o) { return O::fill(*static_cast<V*>(o)); };
    t.clear = [](void* o) { static_cast<V*>(o)->reset(); };
  } else if constexpr (WritesItself<V>) {
    t.kind = K::Custom;
    t.toJson = [](const void* v) -> std::string { return static_cast<const V*>(v)->toJson(); };
    t.fromJson = [](void* v, std::string_view json) { static_cast<V*>(v)->fromJson(json); };
  } else {
    t.kind = plainKind<V>();
    t.plain = t.kind != K::Record && std::is_trivially_copyable_v<V>;
    if (t.kind == K::Record) t.record = [] { return RecordOf<V>::type(); };
  }
  return t;
}

template <class P>
struct MemberOf;
template <class T, class V>
struct MemberOf<V T::*> {
  using Value = V;
};

// Converts an argument to the type of the operation's parameter. Without one, it gives 0 or empty.
template <class P>
std::remove_cvref_t<P> convert(const Argument& a) {
  using V = std::remove_cvref_t<P>;
  if constexpr (std::is_same_v<V, std::string>)
    return a.text;
  else if constexpr (std::is_same_v<V, LocalText>)
    return LocalText{a.text};
  else if constexpr (std::is_same_v<V, bool>)
    return a.number != 0;
  else if constexpr (std::is_enum_v<V>) {
    const int* value = a.text.empty() ? nullptr : enumTable<V>().value(a.text);
    return value ? V(*value) : V(int(a.number));
  } else if constexpr (std::is_arithmetic_v<V>)
    return V(a.number);
  else
    return V{};  // only code passes positions and references
}

template <class T, class R, class C, class... P>
void callMember(void* owner, R (C::*function)(P...), const Argument& a) {
  static_assert(sizeof...(P) <= 1, "an operation called by name takes at most one argument");
  (static_cast<T*>(owner)->*function)(convert<P>(a)...);
}
template <class T, class R, class C, class... P>
void callMember(void* owner, R (C::*function)(P...) const, const Argument& a) {
  static_assert(sizeof...(P) <= 1, "an operation called by name takes at most one argument");
  (static_cast<T*>(owner)->*function)(convert<P>(a)...);
}

template <class T, auto member>
void addMember(Type& type, std::string_view name) {
  using M = decltype(member);
  if constexpr (std::is_member_function_pointer_v<M>) {
    type.operations.push_back(
        {name, [](void* owner, const Argument& a) { callMember<T>(owner, member, a); }});
  } else {
    using V = typename MemberOf<M>::Value;
    type.fields.push_back({name, &valueType<V>(), [](void* owner) -> void* {
                             return &(static_cast<T*>(owner)->*member);
                           }});
  }
}

template <class T>
constexpr Type::Callbacks callbacksOf() {
  if constexpr (std::is_base_of_v<Component, T>) {
    using Plain = void (Component::*)();
    using Report = void (Component::*)(Collider&);
    return {!std::is_same_v<decltype(&T::frame), Plain>,
            !std::is_same_v<decltype(&T::lateFrame), Plain>,
            !std::is_same_v<decltype(&T::physicsStep), Plain>,
            !std::is_same_v<decltype(&T::triggerEntered), Report>,
            !std::is_same_v<decltype(&T::triggerStayed), Report>,
            !std::is_same_v<decltype(&T::triggerLeft), Report>,
            !std::is_same_v<decltype(&T::contactBegan), Report>};
  }
  return {};
}

template <class T>
constexpr int createdOrderOf() {
  if constexpr (requires { T::createdOrder; }) return T::createdOrder;
  return 4;
}
template <class T>
constexpr int startedOrderOf() {
  if constexpr (requires { T::startedOrder; }) return T::startedOrder;
  return 0;
}

template <class T>
constexpr int frameOrderOf() {
  if constexpr (requires { T::frameOrder; }) return T::frameOrder;
  return createdOrderOf<T>();
}

template <class T>
constexpr auto makerOf() -> void* (*)() {
  if constexpr (std::is_abstract_v<T> || !std::is_default_constructible_v<T>)
    return nullptr;
  else if constexpr (std::is_base_of_v<Object, T>)
    return []() -> void* { return static_cast<Object*>(new T); };
  else
    return []() -> void* { return new T; };
}

}  // namespace detail

template <class V>
const ValueType& valueType() {
  static const ValueType type = detail::makeValueType<V>();
  return type;
}

// Creates the description of T. The names are separated by commas, in the order of the members.
template <class T, auto... members>
Type describe(const char* name, Type::Kind kind, const char* names) {
  Type type{name,
            kind,
            &typeid(T),
            detail::makerOf<T>(),
            {},
            {},
            detail::callbacksOf<T>(),
            detail::createdOrderOf<T>(),
            detail::startedOrderOf<T>(),
            detail::frameOrderOf<T>()};
  // An array of functions: a fold expression over hundreds of members is too much for compilers.
  static constexpr void (*add[])(Type&, std::string_view) = {[](Type&, std::string_view) {},
                                                             &detail::addMember<T, members>...};
  std::vector<std::string_view> each = detail::splitNames(names);
  for (std::size_t i = 0; i < each.size(); ++i) add[i + 1](type, each[i]);
  return type;
}

// Explicit instantiations may name private members, which lets the macros reach them.
template <class T, auto... members>
struct Described {
  static const bool registered;
};
template <class T, auto... members>
const bool Described<T, members...>::registered = [] {
  using Names = DescribedNames<T>;
  static const Type type = describe<T, members...>(Names::type, Names::what, Names::members);
  registerType(&type);
  return true;
}();

}  // namespace engine
