#pragma once

#include <initializer_list>
#include <string>
#include <vector>

// The texts of a list: either words of the editor, which are translated, or names given by authors.
class InEditor_Choices {
 public:
  InEditor_Choices() = default;
  InEditor_Choices(const std::vector<std::string>& captions);
  InEditor_Choices(std::initializer_list<std::string> captions);
  // Only `caption`, which may be one of the names, is translated.
  static InEditor_Choices names(std::vector<std::string> names, const std::string& caption = {});

  std::vector<std::string> texts;
};
