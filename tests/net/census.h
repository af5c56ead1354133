#pragma once

#include <string>
#include <vector>

#include "engine/core/ref.h"
#include "game/items/forward.h"

class Partner;

// What there is to meet on a floor, as the game in this process knows it.
std::string census();
std::string party();                                     // the heroes as everybody sees them
std::string recordOf(const engine::Ref<SO_Item>& item);  // with all that it is worth

std::string sortedLines(std::vector<std::string> lines);

// All players see the same, once everything has arrived that is on its way.
void agree(Partner& partner, const std::string& what, std::string (*view)());
