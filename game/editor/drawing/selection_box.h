#pragma once

#include "engine/core/component.h"

// The outline of the selected cells.
class TilemapSelectionBox : public engine::Component {
 public:
  engine::Vec2 offset;  // from a cell's position to its lower left corner

  // Sets the box at the start of a move, including both cells.
  void SetLocalVariables(engine::Int2 start, engine::Int2 end);
  void DrawSelectionBox(engine::Int2 start, engine::Int2 end);
  void AddShift(engine::Int2 shift) { DrawSelectionBox(start + shift, end + shift); }

 private:
  engine::Int2 start, end;
};
