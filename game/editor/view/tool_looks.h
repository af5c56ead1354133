#pragma once

#include "engine/core/component.h"

// Shows whether a toolbar button is on, with its colour and its child "mark", if there is one.
void showTool(const engine::Ref<engine::Button>& button, engine::Colour face, bool on);
// Marks the selected button of a group.
void showChosen(const engine::Ref<engine::Button>& button, bool on);
