#pragma once

#include <string>
#include <vector>

#include "engine/core/ref.h"
#include "game/items/forward.h"

class Partner;

// Describes everything on the floor, as this process's game knows it.
std::string census();
std::string party();  // describes the heroes as all players see them
std::string recordOf(const engine::Ref<SO_Item>& item);  // with everything that affects its value

std::string sortedLines(std::vector<std::string> lines);

// Checks that all players get the same text from `view`, once all messages have arrived.
void agree(Partner& partner, const std::string& what, std::string (*view)());
