#pragma once

#include "tools/bake/drawing/painters.h"

// The frames and controls of the interface. Sizes are in pixels of a screen 720 high.
namespace bake {

Picture paintPanel(const Fields& recipe, Icons&);  // window, tooltip, plate
Picture paintButton(const Fields& recipe, Icons&);
Picture paintFocus(const Fields& recipe, Icons&);  // drawn on top of what is selected
Picture paintSlot(const Fields& recipe, Icons&);
Picture paintTrough(const Fields& recipe, Icons&);   // a bar without its filling
Picture paintFilling(const Fields& recipe, Icons&);  // as large as its bar; the game cuts it off
Picture paintRoundButton(const Fields& recipe, Icons&);
Picture paintDiamond(const Fields& recipe, Icons&);
Picture paintKey(const Fields& recipe, Icons&);  // a button of a gamepad

// Everything else, shape by shape: see shapes.cpp.
Picture paintShapes(const Fields& recipe, Icons& icons);

}  // namespace bake
