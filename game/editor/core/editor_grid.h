#pragma once

#include "engine/core/enums.h"

// Which lines of the grid are drawn: every tenth, every fifth, every cell.
ENUM(EditorGridDisplayMode, Off = 0, CoarseOnly = 1, CoarseAndMedium = 2, AllDensities = 3)
