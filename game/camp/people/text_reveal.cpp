#include "game/camp/people/text_reveal.h"

#include <algorithm>
#include <limits>

#include "engine/core/time.h"
#include "engine/storage/texts.h"

namespace {

constexpr std::string_view transparent = "<color=#00000000>";
constexpr std::string_view colourStart = "<color=";
constexpr std::string_view colourEnd = "</color>";

// Returns the tag at this position, or a single character.
std::string_view pieceAt(std::string_view text, std::size_t at) {
  if (const std::size_t close = text[at] == '<' ? text.find('>', at) : text.npos;
      close != text.npos)
    return text.substr(at, close + 1 - at);
  std::size_t end = at + 1;
  while (end < text.size() && (text[end] & 0xC0) == 0x80) ++end;
  return text.substr(at, end - at);
}

bool isTag(std::string_view piece) { return piece.size() > 1 && piece[0] == '<'; }

struct Reach {
  int letters = 0;
  std::size_t end = 0;  // position in the source
};

// Goes forward by this number of letters. An unclosed "<" ends the text.
Reach measureLetters(std::string_view text, int most) {
  Reach reach;
  while (reach.letters < most && reach.end < text.size()) {
    const std::string_view piece = pieceAt(text, reach.end);
    if (piece == "<") break;
    reach.letters += !isTag(piece);
    reach.end += piece.size();
  }
  return reach;
}

std::string tinted(std::string_view text, std::string_view colour) {
  if (!TextAnimationHelper::ShouldWrapWithTargetColor(text, colour)) return std::string(text);
  return std::string(colourStart).append(colour).append(">").append(text).append(colourEnd);
}

}  // namespace

std::string TextAnimationHelper::CreateAnimatedText(std::string_view text, int visibleLength,
                                                    std::string_view targetColor) {
  if (text.empty() || visibleLength >= GetVisibleCharacterCount(text))
    return GetFinalText(text, targetColor);
  const std::size_t cut = GetSourceIndexForVisibleLength(text, visibleLength);
  const Tags open = GetOpenTagsAtPosition(text, cut);
  return tinted(std::string(text.substr(0, cut)) + BuildClosingTags(open), targetColor) +
         BuildOpeningTags(open) + MakeTextInvisible(text.substr(cut));
}

std::string TextAnimationHelper::GetFinalText(std::string_view text, std::string_view targetColor) {
  return text.empty() ? "" : tinted(text, targetColor);
}

std::string TextAnimationHelper::MakeTextInvisible(std::string_view text) {
  std::string hidden;
  bool spanIsOpen = false;
  for (std::size_t at = 0; at < text.size();) {
    const std::string_view piece = pieceAt(text, at);
    at += piece.size();
    if (!isTag(piece)) {
      if (!std::exchange(spanIsOpen, true)) hidden += transparent;
      hidden += piece;
    } else if (const std::string tag = engine::texts::lower(piece); tag.starts_with(colourStart)) {
      if (std::exchange(spanIsOpen, true)) hidden += colourEnd;
      hidden += transparent;
    } else {
      hidden += piece;
      if (tag == colourEnd) spanIsOpen = false;
    }
  }
  if (spanIsOpen) hidden += colourEnd;
  return hidden;
}

bool TextAnimationHelper::IsLate(double begun, int visibleLength, double secondsPerLetter) {
  return engine::time::unscaledNow() >= begun + (visibleLength + 1) * secondsPerLetter;
}

int TextAnimationHelper::GetVisibleCharacterCount(std::string_view text) {
  return measureLetters(text, std::numeric_limits<int>::max()).letters;
}

std::size_t TextAnimationHelper::GetSourceIndexForVisibleLength(std::string_view text,
                                                                int visibleLength) {
  return measureLetters(text, visibleLength).end;
}

TextAnimationHelper::Tags TextAnimationHelper::GetOpenTagsAtPosition(std::string_view text,
                                                                     std::size_t position) {
  Tags open;
  for (std::size_t at = 0; at < std::min(position, text.size());) {
    const std::string_view piece = pieceAt(text, at);
    at += piece.size();
    if (piece.starts_with("</")) {
      if (!open.empty() && GetTagName(open.back()) == GetTagName(piece)) open.pop_back();
    } else if (isTag(piece) && !IsSelfClosingTag(piece) && !piece.ends_with("/>")) {
      open.emplace_back(piece);
    }
  }
  return open;
}

std::optional<std::string> TextAnimationHelper::GetTagName(std::string_view tag) {
  if (!isTag(tag) || !tag.ends_with('>')) return {};
  tag.remove_suffix(1);
  if (tag.starts_with("</")) return std::string(tag.substr(2));
  tag.remove_prefix(1);
  return std::string(tag.substr(0, tag.find_first_of(" =")));
}

bool TextAnimationHelper::IsSelfClosingTag(std::string_view tag) {
  constexpr std::string_view names[] = {"br", "hr", "img", "input", "meta", "link"};
  return tag.ends_with("/>") &&
         std::ranges::any_of(names, [&](auto name) { return tag.find(name) != tag.npos; });
}

std::string TextAnimationHelper::BuildClosingTags(const Tags& openTags) {
  std::string tags;
  for (auto tag = openTags.rbegin(); tag != openTags.rend(); ++tag)
    tags += "</" + GetTagName(*tag).value_or("") + ">";
  return tags;
}

std::string TextAnimationHelper::BuildOpeningTags(const Tags& openTags) {
  std::string tags;
  for (const std::string& tag : openTags) tags += tag;
  return tags;
}

bool TextAnimationHelper::HasInlineColor(std::string_view text) {
  return engine::texts::lower(text).find(colourStart) != text.npos;
}

bool TextAnimationHelper::ShouldWrapWithTargetColor(std::string_view visiblePart,
                                                    std::string_view targetColor) {
  return !targetColor.empty() && !HasInlineColor(visiblePart);
}
