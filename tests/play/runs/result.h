#pragma once

#include <map>
#include <string>

#include "game/ui/result/death_screen.h"

// The values on the result screen, as players see them.
using ResultLines = std::map<DeathResultLine::ResultType, std::string>;
ResultLines resultLines();
