#pragma once

#include "tools/bake/drawing/painters.h"

// What marks a floor or a wall. Light and relief treat it like the stone below it.
namespace bake {

Picture paintCrack(const Fields& recipe, Icons&);
Picture paintRubble(const Fields& recipe, Icons&);
Picture paintBlood(const Fields& recipe, Icons&);
Picture paintSplashes(const Fields& recipe, Icons&);
Picture paintLitter(const Fields& recipe, Icons& icons);  // a glyph that lies flat on the floor
Picture paintNiche(const Fields& recipe, Icons& icons);   // a hole in a wall with a glyph in it
Picture paintStairs(const Fields& recipe, Icons&);        // up and back into the dark

}  // namespace bake
