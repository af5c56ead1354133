#pragma once

#include "engine/core/component.h"

// A line around the selected cells.
class TilemapSelectionBox : public engine::Component {
 public:
  engine::Vec2 offset;  // from a cell's place to its lower left corner

  // The box from which a move begins; both cells belong to it.
  void SetLocalVariables(engine::Int2 start, engine::Int2 end);
  void DrawSelectionBox(engine::Int2 start, engine::Int2 end);
  void AddShift(engine::Int2 shift) { DrawSelectionBox(start + shift, end + shift); }

 private:
  engine::Int2 start, end;
};
