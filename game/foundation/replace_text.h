#pragma once

#include <string>
#include <vector>

#include "engine/core/types/values.h"

// Every occurrence of the key; what is inserted is not searched again.
std::string replaceAll(const std::string& text, const std::string& key,
                       const std::string& replacement);

// Fills a placeholder of a text.
struct ReplaceText {
  NESTED_ENUM(TextMods, normal = 0, ToUpper = 1, ToLower = 2)

  std::string key;  // the placeholder; empty: nothing is replaced
  engine::LocalText result;
  std::string customResult;  // stands in for an empty translation
  TextMods textMod = TextMods::normal;
  std::string colorCode;  // empty: no colour tag

  std::string Replace(const std::string& currentString, const std::string& prefix = "",
                      const std::string& postfix = "") const;
};

struct ReplaceTextContainer {
  std::vector<ReplaceText> replaceTexts;
};
