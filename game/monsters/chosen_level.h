#pragma once

#include "engine/core/component.h"
#include "game/monsters/forward.h"

// Marks a monster whose level was set by a map's author. Only the difficulty can raise it.
class ChosenLevel : public engine::Component {
 public:
  static void keep(Mob& mob);  // keeps its current level
  // Sets the usual level of its kind, unless the monster has a level or gets one automatically.
  static void takeUsual(Mob& mob);
};

// Recalculates a living monster's values from its template after a change of level, rank or affix.
void reapplyLevel(Mob& mob);
