#pragma once

#include <string>

class Visitor;

// Fills in the forms of the map editor, by mouse and keyboard. A row is known by its label, and
// where several have the same one, by its place among them: "Scope:" and "Scope:#2". So are
// buttons, by their text. What has neither is known by its name. Captions are those of the code,
// whatever language the author reads.
class Forms {
 public:
  explicit Forms(Visitor& hands) : hands_(hands) {}

  void choose(const std::string& row, const std::string& option);  // from its dropdown
  void type(const std::string& row, const std::string& text);      // in place of what is there
  void press(const std::string& row, const std::string& button);
  void press(const std::string& button);
  void edit(const std::string& row);  // only begins to
  static bool has(const std::string& row);
  static std::string shown(const std::string& row);  // its choice or text

 private:
  template <class Part>
  engine::Ref<Part> pressed(const std::string& row);

  Visitor& hands_;
};
