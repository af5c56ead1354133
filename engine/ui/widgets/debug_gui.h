#pragma once

#include <string>

#include "engine/core/maths.h"

// Plain text and boxes for developers, in front of everything else. Call these functions every
// frame. Positions are relative to the upper left corner of a screen 720 high, y down.
namespace engine::debug_gui {

void box(Rect place);
void label(Rect place, const std::string& text);

// A box with lines of text. Its name must be unique. Call these between beginArea and endArea:
void beginArea(const std::string& name, Rect place);
void line(const std::string& text);
void gap(float height);
void beginScroll(float height);  // for a list; keeps its scroll position
void endScroll();
void endArea();

}  // namespace engine::debug_gui
