#pragma once

#include <functional>
#include <string>

#include "tests/forms.h"
#include "tests/visitor.h"

// The map of content/Maps/README.md, made and won as that page says, by pointer and keys alone.
// Change the two together.
class FirstMap {
 public:
  using Look = std::function<void(const std::string& step)>;

  explicit FirstMap(Look look = [](const std::string&) {}) : look_(std::move(look)) {}

  // From the fortress and back.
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
