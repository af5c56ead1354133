#pragma once

#include <map>
#include <string>

#include "game/ui/result/death_screen.h"

// The values of the result screen, as the player reads them.
using ResultLines = std::map<DeathResultLine::ResultType, std::string>;
ResultLines resultLines();
