#pragma once

#include "engine/core/component.h"

// A row of the console, as high as its text. Long texts can be folded, and open with a click. With
// a gamepad, selecting rows scrolls the list.
class QD_ScenarioDebugLineUI : public engine::Component {
 public:
  engine::Ref<engine::Label> _label;
  engine::Ref<engine::LayoutElement> _layoutElement;
  float _emptyRowHeight = 12;  // of rows that only separate others

  void SetText(const std::string& text, engine::Colour colour);
  void SetExpandableText(const std::string& fullText, engine::Colour colour, int maxCollapsedChars);
  void toggle();

 private:
  void showText();

  std::string _fullText;  // empty: cannot be folded
  int _maxCollapsedChars = 8;
  bool _expanded = false;
};
