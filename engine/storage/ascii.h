#pragma once

#include <string>
#include <string_view>

// For names and numbers in files and tags. Texts in the player's language need texts.h.
namespace engine::ascii {

constexpr bool isDigit(char c) { return c >= '0' && c <= '9'; }

inline std::string lower(std::string_view text) {
  std::string s(text);
  for (char& c : s)
    if (c >= 'A' && c <= 'Z') c |= 32;
  return s;
}

}  // namespace engine::ascii
