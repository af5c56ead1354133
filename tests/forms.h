#pragma once

#include <string>

class Visitor;

// Fills in the forms of the map editor by mouse and keyboard. Rows are found by their labels, and
// buttons by their texts. If several are the same, a number follows: "Scope:" is the first and
// "Scope:#2" the second. Rows without a label are found by their object's name. Labels are given as
// in the code, whatever the game's language.
class Forms {
 public:
  explicit Forms(Visitor& hands) : hands_(hands) {}

  void choose(const std::string& row, const std::string& option);  // from a dropdown
  void type(const std::string& row, const std::string& text);      // replaces the old text
  void press(const std::string& row, const std::string& button);
  void press(const std::string& button);
  void edit(const std::string& row);  // only starts editing
  static bool has(const std::string& row);
  static std::string shown(const std::string& row);  // the selected option or the text

 private:
  template <class Part>
  engine::Ref<Part> pressed(const std::string& row);

  Visitor& hands_;
};
