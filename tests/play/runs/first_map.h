#pragma once

#include <functional>
#include <string>

#include "tests/forms.h"
#include "tests/visitor.h"

// Creates and wins the map of content/Maps/README.md as described there, by mouse and keyboard
// only. Keep the two in agreement.
class FirstMap {
 public:
  using Look = std::function<void(const std::string& step)>;

  explicit FirstMap(Look look = [](const std::string&) {}) : look_(std::move(look)) {}

  // Both start in the fortress and end there.
  void make();
  void win();

 private:
  void carve();
  void furnish();
  void placeThing(const std::string& tab, const std::string& heading, const std::string& thing,
                  engine::Vec2 cell, bool isTurned = false);
  void writeEvents();
  void addEvent(const std::string& title, const std::string& type);
  void addAction(const std::string& category, const std::string& action = "");
  void save();

  Look look_;
  Visitor hands_{Visitor::With::Mouse};
  Forms forms_{hands_};
};
