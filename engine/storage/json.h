#pragma once

#include <string>
#include <string_view>

#include "engine/core/types/type.h"

// Records, assets and components as JSON text, by their descriptions.
namespace engine::json {

// The save form: compact, in the order of declaration, bases first. Null is never written: a
// missing record is one of zeros and empty texts.
std::string save(const Type& type, const void* value);
// False: the text is blank or broken, and the value is as it was. What does not fit is skipped.
// Only a broken text has an error.
bool load(const Type& type, void* value, std::string_view text, std::string* error = nullptr);

// The map form, which players exchange: none is left out.
enum class Layout : int { Compact, Indented };
std::string saveMap(const Type& type, const void* value, Layout layout = Layout::Compact);
// Members that the text lacks keep their values. Whatever the text holds, a failure is a message;
// the value may then be read in part.
bool loadMap(const Type& type, void* value, std::string_view text, std::string* error = nullptr);
// Reads one member of the outermost object, and nothing behind it.
bool loadMember(std::string_view text, std::string_view member, const Type& type, void* value,
                std::string* error = nullptr);

template <class T>
std::string save(const T& value) {
  return save(*RecordOf<T>::type(), &value);
}
template <class T>
bool load(T& value, std::string_view text, std::string* error = nullptr) {
  return load(*RecordOf<T>::type(), &value, text, error);
}
template <class T>
std::string saveMap(const T& value, Layout layout = Layout::Compact) {
  return saveMap(*RecordOf<T>::type(), &value, layout);
}
template <class T>
bool loadMap(T& value, std::string_view text, std::string* error = nullptr) {
  return loadMap(*RecordOf<T>::type(), &value, text, error);
}

template <class T>
bool loadMember(std::string_view text, std::string_view member, T& value,
                std::string* error = nullptr) {
  return loadMember(text, member, *RecordOf<T>::type(), &value, error);
}

// The shortest text that reads back the same, with a point.
std::string number(float value);
// In quotes.
std::string quoted(std::string_view text);

}  // namespace engine::json
