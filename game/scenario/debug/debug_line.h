#pragma once

#include "engine/core/component.h"

// A row of the console, as high as its text. A long one may be folded: a click opens it. Gamepads
// scroll by going from row to row.
class QD_ScenarioDebugLineUI : public engine::Component {
 public:
  engine::Ref<engine::Label> _label;
  engine::Ref<engine::LayoutElement> _layoutElement;
  float _emptyRowHeight = 12;  // of one that only separates others

  void SetText(const std::string& text, engine::Colour colour);
  void SetExpandableText(const std::string& fullText, engine::Colour colour, int maxCollapsedChars);
  void toggle();

 private:
  void showText();

  std::string _fullText;  // none: it cannot be folded
  int _maxCollapsedChars = 8;
  bool _expanded = false;
};
