#pragma once

#include "engine/core/component.h"

// How a button of the toolbar shows that its mode is on: by the colour of its face, and by its
// child "mark", when it has one.
void showTool(const engine::Ref<engine::Button>& button, engine::Colour face, bool on);
// The chosen one of several.
void showChosen(const engine::Ref<engine::Button>& button, bool on);
