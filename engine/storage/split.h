#pragma once

#include <ranges>
#include <string>
#include <vector>

namespace engine::texts {

// Keeps empty pieces, so there is always at least one.
inline std::vector<std::string> split(const std::string& text, char mark) {
  if (text.empty()) return {""};
  std::vector<std::string> pieces;
  for (const auto piece : std::views::split(text, mark))
    pieces.emplace_back(piece.begin(), piece.end());
  return pieces;
}

}  // namespace engine::texts
