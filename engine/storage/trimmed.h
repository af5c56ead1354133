#pragma once

#include <string>
#include <string_view>

namespace engine::texts {

// Returns the text without white space at both ends.
inline std::string_view trimmed(std::string_view text) {
  constexpr const char* blanks = " \t\r\n";
  const std::size_t first = text.find_first_not_of(blanks);
  if (first == text.npos) return {};
  return text.substr(first, text.find_last_not_of(blanks) - first + 1);
}

inline std::string trimmedCopy(std::string_view text) { return std::string(trimmed(text)); }

}  // namespace engine::texts
