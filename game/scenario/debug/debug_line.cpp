/*
 * Shows one row and switches long texts between a cut and a full form. SetText clears _fullText,
 * which turns folding off; SetExpandableText calls it first and fills _fullText only if the text
 * exceeds the limit.
 */
#include "game/scenario/debug/debug_line.h"

#include <algorithm>

#include "engine/core/types/type.h"
#include "engine/storage/texts.h"
#include "engine/ui/control.h"
#include "engine/ui/layout.h"
#include "engine/ui/text/label.h"
#include "game/foundation/players_language.h"

using Line = QD_ScenarioDebugLineUI;

COMPONENT(QD_ScenarioDebugLineUI, _label, _layoutElement, _emptyRowHeight, toggle)

void Line::SetText(const std::string& text, engine::Colour colour) {
  _fullText.clear();
  _label->text(inPlayersLanguage(text));
  _label->colour = colour;
  // Separators cannot be selected, so a gamepad passes over them.
  get<engine::Button>()->interactable(!text.empty());
  if (text.empty()) _layoutElement->minSize.y = _layoutElement->preferredSize.y = _emptyRowHeight;
}

void Line::SetExpandableText(const std::string& fullText, engine::Colour colour,
                             int maxCollapsedChars) {
  SetText(fullText, colour);
  _maxCollapsedChars = std::max(8, maxCollapsedChars);
  // Measures the translated text, as that is what gets cut. With a limit of 96, 96 characters stay
  // whole and 97 become 96 and "…".
  if (engine::texts::length(_label->text()) <= _maxCollapsedChars) return;
  _fullText = _label->text();
  showText();
}

void Line::toggle() {
  if (_fullText.empty()) return;
  _expanded = !_expanded;
  showText();
}

void Line::showText() {
  // Cutting bytes instead could split a character.
  const std::u32string all = engine::texts::characters(_fullText);
  _label->wrap = _expanded;
  _label->text(_expanded ? _fullText
                         : engine::texts::fromCharacters(std::u32string_view(all).substr(
                               0, std::size_t(_maxCollapsedChars))) +
                               "…");
}
