#pragma once

#include <string>

#include "engine/core/maths.h"

// Plain texts and boxes for developers, over everything else. They are drawn in the frame in which
// they were asked for. Places count from the upper left corner of a screen 720 high, y down.
namespace engine::debug_gui {

void box(Rect place);
void label(Rect place, const std::string& text);

// A box whose lines follow each other; its name must be its own. Between begin and end:
void beginArea(const std::string& name, Rect place);
void line(const std::string& text);
void gap(float height);
void beginScroll(float height);  // of the list; it remembers how far it was scrolled
void endScroll();
void endArea();

}  // namespace engine::debug_gui
