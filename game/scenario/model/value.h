#pragma once

#include <map>
#include <string>
#include <variant>

#include "engine/core/ref.h"
#include "game/combat/forward.h"

// The value of a variable while a map is played; may be empty. Zones and objects are stored by id.
using QD_ScenarioValue =
    std::variant<std::monostate, int, float, bool, std::string, engine::Ref<Creature>>;
// Values by variable id.
using QD_ScenarioValues = std::map<std::string, QD_ScenarioValue, std::less<>>;

bool isNothing(const QD_ScenarioValue& value);           // true also for a missing creature
std::string textOf(const QD_ScenarioValue& value);       // for a creature, its id or name
std::string shownTextOf(const QD_ScenarioValue& value);  // with the language's decimal mark
