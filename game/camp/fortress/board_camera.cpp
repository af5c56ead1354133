/*
 * Fits a camera to the board on screen: while enabled, it listens to beforeCull, and each call
 * sets size and position so that the world point `corner` lies under the board's upper left
 * corner.
 */
#include "game/camp/fortress/board_camera.h"

#include "engine/core/types/type.h"
#include "engine/render/camera.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/rect_transform.h"

COMPONENT(BoardCamera, board, corner, unitsPerCell)

using engine::Vec2;

void BoardCamera::enabled() {
  get<engine::CameraView>()->beforeCull.add(this, &BoardCamera::follow);
}

void BoardCamera::disabled() {
  get<engine::CameraView>()->beforeCull.remove(this, &BoardCamera::follow);
}

// Called just before drawing, as the lawn would otherwise be a frame late.
void BoardCamera::follow() {
  const auto camera = get<engine::CameraView>();
  const auto [lowerLeft, upperLeft, upperRight, lowerRight] = board->corners();
  // Pixels per world unit: a board 1800 wide that covers 900 pixels gives 900 / 1800 * 90 = 45.
  const float pixels = (upperRight.x - upperLeft.x) / board->realSize().x * unitsPerCell;
  if (pixels <= 0) return;
  const engine::Rect screen = camera->onScreen();
  const Vec2 middle{screen.x + screen.width / 2, screen.y + screen.height / 2};
  camera->size = screen.height / 2 / pixels;
  const Vec2 at = corner + (middle - upperLeft) * (1 / pixels);
  object().position({at.x, at.y, object().position().z});
}
