#pragma once

#include <string>
#include <string_view>

#include "engine/core/types/type.h"

// Converts records, assets and components to and from JSON, according to their descriptions.
namespace engine::json {

// The form of saves: compact, in the order of declaration, bases first. Missing optional records
// are written as default values, never as null.
std::string save(const Type& type, const void* value);
// Skips values that do not fit. Returns false and changes nothing if the text is blank or broken;
// `error` is only set if it is broken.
bool load(const Type& type, void* value, std::string_view text, std::string* error = nullptr);

// The form of maps, which players exchange. Missing optional records are left out.
enum class Layout : int { Compact, Indented };
std::string saveMap(const Type& type, const void* value, Layout layout = Layout::Compact);
// Members missing from the text keep their values. On failure, returns false with a message; some
// of the value may have been read by then.
bool loadMap(const Type& type, void* value, std::string_view text, std::string* error = nullptr);
// Reads one member of the outermost object, and nothing after it.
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

// The shortest decimal text that reads back as the same number.
std::string number(float value);
// As a JSON string with quotes.
std::string quoted(std::string_view text);

}  // namespace engine::json
