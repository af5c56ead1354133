#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/maths.h"

namespace engine {

// A text without its tags, and the formatting that they describe.
struct RichText {
  struct Run {
    int from = 0, to = 0;  // bytes of the text
    std::optional<Colour> colour;
    float size = 0;  // 0: that of the label
    bool bold = false, italic = false, underlined = false;
    int link = -1;       // index in `links`
    std::string sprite;  // the run is a single character, replaced by this picture
  };
  std::string text;
  std::vector<Run> runs;  // in order and without gaps
  std::vector<std::string> links;
};

RichText parseRichText(std::string_view source);
RichText asTyped(std::string_view source);
// "red", "#F80", "#FF8000", with or without alpha; also "#red". Anything else gives an empty
// result.
std::optional<Colour> colourOfTag(std::string_view value);
// Adds tags for this colour, unless it is empty.
inline std::string coloured(std::string_view colour, const std::string& text) {
  return colour.empty() ? text : "<color=" + std::string(colour) + ">" + text + "</color>";
}

}  // namespace engine
