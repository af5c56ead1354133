#pragma once

#include "engine/core/component.h"
#include "game/monsters/forward.h"

// On a monster whose level a map's author chose: nothing but the difficulty raises it.
class ChosenLevel : public engine::Component {
 public:
  static void keep(Mob& mob);       // the level that it has
  static void takeUsual(Mob& mob);  // that of its kind, unless it has one or finds its own
};

// A living one gets the strength of its new level, rank and affix, from its template's values on.
void growAnew(Mob& mob);
