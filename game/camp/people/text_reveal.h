#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

// For text with tags that appears letter by letter. The rest of the text is already in the label,
// but invisible, so that words never move. Lengths are in characters, positions in bytes.
class TextAnimationHelper {
 public:
  using Tags = std::vector<std::string>;  // complete, the outermost first

  static std::string CreateAnimatedText(std::string_view text, int visibleLength,
                                        std::string_view targetColor);
  // Only adds the colour if it is not empty and the text has no colours of its own.
  static std::string GetFinalText(std::string_view text, std::string_view targetColor);
  static std::string MakeTextInvisible(std::string_view text);

  // Whether the next letter is already due, as several can be in a slow frame.
  static bool IsLate(double begun, int visibleLength, double secondsPerLetter);

  static int GetVisibleCharacterCount(std::string_view text);
  static std::size_t GetSourceIndexForVisibleLength(std::string_view text, int visibleLength);
  static Tags GetOpenTagsAtPosition(std::string_view text, std::size_t position);
  static std::optional<std::string> GetTagName(std::string_view tag);
  static bool IsSelfClosingTag(std::string_view tag);
  static std::string BuildClosingTags(const Tags& openTags);
  static std::string BuildOpeningTags(const Tags& openTags);
  static bool HasInlineColor(std::string_view text);
  static bool ShouldWrapWithTargetColor(std::string_view visiblePart, std::string_view targetColor);
};
