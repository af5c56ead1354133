#pragma once

#include <initializer_list>
#include <string_view>

#include "engine/core/types/type.h"

// Replaces RECORD for records whose map form is more than their fields under their own names.
//
//   static const bool described = json::describeRecord<Lamp>(
//       "Lamp", {json::member<&Lamp::reach>("reach"), json::oldMember<&Lamp::reach>("radius")});
namespace engine::json {

namespace members {

template <class Owner, class Value>
Owner ownerOf(Value Owner::*);
template <auto field>
using ValueOf = typename engine::detail::MemberOf<decltype(field)>::Value;

template <auto field>
void* place(void* owner) {
  return &(static_cast<decltype(ownerOf(field))*>(owner)->*field);
}

}  // namespace members

template <auto field>
Field member(std::string_view name) {
  return {name, &valueType<members::ValueOf<field>>(), members::place<field>};
}

// A name used by older files: read into the field, but never written. Not for the form of saves.
template <auto field>
Field oldMember(std::string_view name) {
  static const ValueType type{.kind = ValueType::Kind::Optional,
                              .assign = [](void*, const void*) {},
                              .element = &valueType<members::ValueOf<field>>(),
                              .held = [](void*) -> void* { return nullptr; },
                              .fill = [](void* value) { return value; },
                              .clear = [](void*) {}};
  return {name, &type, members::place<field>};
}

// An enum that is read and written as EnumForm::TolerantName here only.
template <auto field>
Field tolerantEnumMember(std::string_view name) {
  static const ValueType type = [] {
    ValueType tolerant = valueType<members::ValueOf<field>>();
    tolerant.enumForm = EnumForm::TolerantName;
    return tolerant;
  }();
  return {name, &type, members::place<field>};
}

// The converter has `static std::string WriteJson(const Value&)` and `static Value
// ReadJson(std::string_view)`, which throws Error if it refuses the text.
template <auto field, class Converter>
Field convertedMember(std::string_view name) {
  using Value = members::ValueOf<field>;
  static const ValueType type{
      .kind = ValueType::Kind::Custom,
      .bytes = sizeof(Value),
      .assign = valueType<Value>().assign,
      .toJson =
          [](const void* value) { return Converter::WriteJson(*static_cast<const Value*>(value)); },
      .fromJson =
          [](void* value, std::string_view text) {
            *static_cast<Value*>(value) = Converter::ReadJson(text);
          }};
  return {name, &type, members::place<field>};
}

template <class T>
bool describeRecord(const char* name, std::initializer_list<Field> fields) {
  static Type type = describe<T>(name, Type::Kind::Record, "");
  type.fields = fields;
  registerType(&type);
  return true;
}

}  // namespace engine::json
