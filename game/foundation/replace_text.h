#pragma once

#include <string>
#include <vector>

#include "engine/core/types/values.h"

// Replaces all occurrences of the key. The replacement itself is not searched.
std::string replaceAll(const std::string& text, const std::string& key,
                       const std::string& replacement);

// Replaces a placeholder in a text.
struct ReplaceText {
  NESTED_ENUM(TextMods, normal = 0, ToUpper = 1, ToLower = 2)

  std::string key;  // the placeholder; empty: does nothing
  engine::LocalText result;
  std::string customResult;  // used if there is no translation
  TextMods textMod = TextMods::normal;
  std::string colorCode;  // empty: no colour tag

  std::string Replace(const std::string& currentString, const std::string& prefix = "",
                      const std::string& postfix = "") const;
};

struct ReplaceTextContainer {
  std::vector<ReplaceText> replaceTexts;
};
