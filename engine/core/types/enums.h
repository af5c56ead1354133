#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

// Declares an enum whose members are known by name at run time: in files, keys, clips and terms.
// A trailing underscore, needed where a member is a C++ word, is no part of the name.
#define ENUM(Type, ...)                  \
  enum class Type : int { __VA_ARGS__ }; \
  constexpr std::string_view enumText(Type) { return #__VA_ARGS__; }

// The same inside a class.
#define NESTED_ENUM(Type, ...)           \
  enum class Type : int { __VA_ARGS__ }; \
  friend constexpr std::string_view enumText(Type) { return #__VA_ARGS__; }

namespace engine {

// How files that players exchange hold a value: as its number, or as its name. A tolerant one
// takes the smallest member for whatever it does not know. Specialise enumForm beside the enum.
enum class EnumForm : int { Number, Name, TolerantName };
template <class E>
inline constexpr EnumForm enumForm = EnumForm::Number;

struct EnumTable {
  struct Member {
    std::string name;
    int value;
  };
  std::vector<Member> members;  // as declared

  explicit EnumTable(std::string_view text);
  const std::string* name(int value) const;       // none: no such member
  const int* value(std::string_view name) const;  // letter by letter; none: no such member
};

template <class E>
requires requires(E e) { enumText(e); }
const EnumTable& enumTable() {
  static const EnumTable table(enumText(E{}));
  return table;
}

// The member's name, or its number when it has none.
template <class E>
std::string enumName(E value) {
  const std::string* name = enumTable<E>().name(int(value));
  return name ? *name : std::to_string(int(value));
}

template <class E>
std::optional<E> enumValue(std::string_view name) {
  const int* value = enumTable<E>().value(name);
  return value ? std::optional<E>(E(*value)) : std::nullopt;
}

}  // namespace engine
