#pragma once

#include <charconv>
#include <optional>
#include <string_view>

namespace engine::texts {

// Returns an empty result if the text is anything but an integer.
inline std::optional<int> wholeNumber(std::string_view text) {
  int value = 0;
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
  if (error != std::errc() || end != text.data() + text.size()) return {};
  return value;
}

}  // namespace engine::texts
