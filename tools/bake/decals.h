#pragma once

#include "tools/bake/drawing/painters.h"

// Marks on floors and walls. They are lit like the stone below them.
namespace bake {

Picture paintCrack(const Fields& recipe, Icons&);
Picture paintRubble(const Fields& recipe, Icons&);
Picture paintBlood(const Fields& recipe, Icons&);
Picture paintSplashes(const Fields& recipe, Icons&);
Picture paintLitter(const Fields& recipe, Icons& icons);  // an icon that lies flat on the floor
Picture paintNiche(const Fields& recipe, Icons& icons);   // a hole in a wall, with an icon in it
Picture paintStairs(const Fields& recipe, Icons&);        // up and back into the dark

}  // namespace bake
