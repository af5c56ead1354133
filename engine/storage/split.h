#pragma once

#include <ranges>
#include <string>
#include <vector>

namespace engine::texts {

// Empty pieces count; an empty text has none.
inline std::vector<std::string> split(const std::string& text, char mark) {
  std::vector<std::string> pieces;
  for (const auto piece : std::views::split(text, mark))
    pieces.emplace_back(piece.begin(), piece.end());
  return pieces;
}

}  // namespace engine::texts
