#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

// The steps of a typewriter for marked-up text. What is still to come stays in the label, unseen,
// so that no word moves. Lengths count characters; positions count bytes.
class TextAnimationHelper {
 public:
  using Tags = std::vector<std::string>;  // as written, the outermost first

  static std::string CreateAnimatedText(std::string_view text, int visibleLength,
                                        std::string_view targetColor);
  // An empty colour, or a text with colours of its own, is not tinted.
  static std::string GetFinalText(std::string_view text, std::string_view targetColor);
  static std::string MakeTextInvisible(std::string_view text);

  // The next letter is due already: slow frames owe several of them.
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
