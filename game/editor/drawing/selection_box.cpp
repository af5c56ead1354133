#include "game/editor/drawing/selection_box.h"

#include "engine/core/types/type.h"
#include "engine/render/renderer.h"
#include "engine/scene/scene_object.h"

COMPONENT(TilemapSelectionBox, offset)

void TilemapSelectionBox::SetLocalVariables(engine::Int2 from, engine::Int2 to) {
  start = from;
  end = to;
}

void TilemapSelectionBox::DrawSelectionBox(engine::Int2 from, engine::Int2 to) {
  const engine::Vec2 low = offset + engine::Vec2(from);
  const engine::Vec2 high = offset + engine::Vec2(to + engine::Int2{1, 1});
  get<engine::Line>()->points = {low, {high.x, low.y}, high, {low.x, high.y}, low};
}
