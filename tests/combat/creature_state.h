#pragma once

#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "game/combat/creature/creature.h"

// All fields of a creature and its controller as names and values, always in the same order, plus
// what effects change elsewhere.
using CreatureState = std::vector<std::pair<std::string_view, double>>;

CreatureState stateOf(Creature& creature);
void expectSame(const CreatureState& before, const CreatureState& after, const std::string& what);
