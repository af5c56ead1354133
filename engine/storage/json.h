#pragma once

#include <nlohmann/json_fwd.hpp>
#include <string>
#include <string_view>

#include "engine/core/type.h"

// Records, assets and components as JSON text, by their descriptions.
namespace engine::json {

// The save form: compact, declaration order, bases first, null never written.
std::string save(const Type& type, const void* value);
bool load(const Type& type, void* value, std::string_view text);  // false: blank or broken
// The map form: empty members left out, indented or compact; reading keeps what is not named.
enum class Layout : int { Compact, Indented };
std::string saveMap(const Type& type, const void* value, Layout layout = Layout::Compact);
// Fails with a message instead of a crash, whatever the text holds.
bool loadMap(const Type& type, void* value, std::string_view text, std::string* error = nullptr);
// Reads one member and skips the rest of the text.
bool loadMember(std::string_view text, std::string_view member, const Type& type, void* value);

template <class T>
std::string save(const T& value) {
  return save(*RecordOf<T>::type(), &value);
}
template <class T>
bool load(T& value, std::string_view text) {
  return load(*RecordOf<T>::type(), &value, text);
}
template <class T>
std::string saveMap(const T& value, Layout layout = Layout::Compact) {
  return saveMap(*RecordOf<T>::type(), &value, layout);
}
template <class T>
bool loadMap(T& value, std::string_view text, std::string* error = nullptr) {
  return loadMap(*RecordOf<T>::type(), &value, text, error);
}

std::string number(float value);  // the shortest text that reads back the same, with a point

}  // namespace engine::json

namespace engine {

// Copies all saved fields: lists anew, references as they are.
void copyFields(const Type& type, void* to, const void* from);
bool equalFields(const Type& type, const void* a, const void* b);

}  // namespace engine
