#pragma once

#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "game/combat/creature/creature.h"

// All that is described of a creature and its controller, besides what effects do elsewhere: names
// and values, always in the same order.
using CreatureState = std::vector<std::pair<std::string_view, double>>;

CreatureState stateOf(Creature& creature);
void expectSame(const CreatureState& before, const CreatureState& after, const std::string& what);
