/*
 * Fills placeholders in a text: picks and decorates the replacement, then swaps it in for the key.
 */
#include "game/foundation/replace_text.h"

#include "engine/core/types/type.h"
#include "engine/storage/texts.h"

RECORD(ReplaceText, key, result, customResult, textMod, colorCode)
RECORD(ReplaceTextContainer, replaceTexts)

std::string replaceAll(const std::string& text, const std::string& key,
                       const std::string& replacement) {
  // An empty key matches everywhere without moving the search forward, so the loop below would not
  // end.
  if (key.empty()) return text;
  std::string result;
  std::size_t from = 0;
  // The search resumes behind the match in the original text: key "a" with replacement "aa" turns
  // "aba" into "aabaa".
  for (std::size_t at; (at = text.find(key, from)) != text.npos; from = at + key.size())
    result.append(text, from, at - from).append(replacement);
  return result.append(text, from);
}

std::string ReplaceText::Replace(const std::string& currentString, const std::string& prefix,
                                 const std::string& postfix) const {
  std::string text = result.text();
  if (text.empty()) text = customResult;
  // Done before decorating, so prefix, postfix and tag keep their case.
  if (textMod == TextMods::ToUpper) text = engine::texts::upper(text);
  if (textMod == TextMods::ToLower) text = engine::texts::lower(text);
  text = prefix + text + postfix;
  if (!colorCode.empty()) text = "<color=" + colorCode + ">" + text + "</color>";
  return replaceAll(currentString, key, text);
}
