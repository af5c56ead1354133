#pragma once

#include <initializer_list>
#include <string>
#include <vector>

// What a list offers: words of the editor in the player's language, or names as authors gave them.
class InEditor_Choices {
 public:
  InEditor_Choices() = default;
  InEditor_Choices(const std::vector<std::string>& captions);
  InEditor_Choices(std::initializer_list<std::string> captions);
  // The caption, which may stand among them, is the editor's.
  static InEditor_Choices names(std::vector<std::string> names, const std::string& caption = {});

  std::vector<std::string> texts;
};
