#pragma once

#include <map>
#include <string>
#include <variant>

#include "engine/core/ref.h"
#include "game/combat/forward.h"

// What a variable holds while a map is played, or nothing. Zones and objects are held by their id.
using QD_ScenarioValue =
    std::variant<std::monostate, int, float, bool, std::string, engine::Ref<Creature>>;
// By the variables' ids.
using QD_ScenarioValues = std::map<std::string, QD_ScenarioValue, std::less<>>;

bool isNothing(const QD_ScenarioValue& value);           // also a creature that is gone
std::string textOf(const QD_ScenarioValue& value);       // a creature's is its id, or else its name
std::string shownTextOf(const QD_ScenarioValue& value);  // with the language's decimal mark
