/*
 * Refuses points inside a rectangle, measured in that rectangle's own coordinates, and accepts all
 * others. With a width of 100, x from 0 to just under 100 is in the hole.
 */
#include "game/ui/kit/click_through_mask.h"

#include "engine/core/types/type.h"
#include "engine/ui/rect_transform.h"

COMPONENT(ClickThroughMask, holeRect)

bool ClickThroughMask::IsRaycastLocationValid(engine::Vec2 screenPoint) const {
  if (!holeRect) return true;
  const engine::Rect hole = holeRect->rect();
  const engine::Vec2 at = holeRect->fromScreen(screenPoint) - hole.min();
  return !(at.x >= 0 && at.x < hole.width && at.y >= 0 && at.y < hole.height);
}
