#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/maths.h"

namespace engine {

// A text without its tags, and what they say about it.
struct RichText {
  struct Run {
    int from = 0, to = 0;  // bytes of the text
    std::optional<Colour> colour;
    float size = 0;  // 0: the label's
    bool bold = false, italic = false, underlined = false;
    int link = -1;       // in `links`
    std::string sprite;  // the run is one character that stands for this picture
  };
  std::string text;
  std::vector<Run> runs;  // they cover the text without gaps
  std::vector<std::string> links;
};

RichText parseRichText(std::string_view source);
RichText asTyped(std::string_view source);
// "red", "#F80", "#FF8000", with or without alpha; "#red" too. None: no colour.
std::optional<Colour> colourOfTag(std::string_view value);
// The text in such a colour; without one it stays as it is.
inline std::string coloured(std::string_view colour, const std::string& text) {
  return colour.empty() ? text : "<color=" + std::string(colour) + ">" + text + "</color>";
}

}  // namespace engine
