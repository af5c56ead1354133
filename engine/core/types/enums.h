#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

// Declares an enum whose members can be found by name at run time, for files, keys, clips and
// terms. An underscore at the end, for members that would be C++ keywords, is not part of the name.
#define ENUM(Type, ...)                  \
  enum class Type : int { __VA_ARGS__ }; \
  constexpr std::string_view enumText(Type) { return #__VA_ARGS__; }

// The same inside a class.
#define NESTED_ENUM(Type, ...)           \
  enum class Type : int { __VA_ARGS__ }; \
  friend constexpr std::string_view enumText(Type) { return #__VA_ARGS__; }

namespace engine {

// How files that players exchange store an enum: by number or by name. TolerantName reads unknown
// names as the smallest member. To choose, specialise enumForm next to the enum.
enum class EnumForm : int { Number, Name, TolerantName };
template <class E>
inline constexpr EnumForm enumForm = EnumForm::Number;

struct EnumTable {
  struct Member {
    std::string name;
    int value;
  };
  std::vector<Member> members;  // in the order of declaration

  explicit EnumTable(std::string_view text);
  const std::string* name(int value) const;       // null: no such member
  const int* value(std::string_view name) const;  // case-sensitive; null: no such member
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
