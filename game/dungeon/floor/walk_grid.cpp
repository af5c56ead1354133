/*
 * Keeps two separate records of passable cells: the nodes of PathGrid::Instance, filled by its
 * scans, and passageMap, filled by physics box tests. The overloads of RegenerateArea that take a
 * point change only passageMap; the others, like OnWallDestroyed, refresh only part of the path
 * grid. GenerateGrid writes both, but only in a boss arena. Without a path grid the methods that
 * need it do nothing, and IsObstacle reports an obstacle.
 */
#include "game/dungeon/floor/walk_grid.h"

#include <fmt/format.h>

#include "engine/core/log.h"
#include "engine/core/types/type.h"
#include "engine/physics/collider.h"
#include "engine/physics/path.h"
#include "engine/physics/query.h"
#include "engine/scene/scene_object.h"
#include "game/dungeon/generation/generation.h"
#include "game/dungeon/run/game_manager.h"

COMPONENT(WorldGrid, layer, freezeRecalculate, drawGizmos)

using engine::Int2;
using engine::LayerMask;
using engine::PathGrid;
using engine::Rect;
using engine::Ref;
using engine::Vec2;

namespace {

bool isFree(Vec2 centre, float side, LayerMask mask) {
  // The box is smaller than a cell, so colliders that fill the next cells stay out of it: around
  // 4, a side of 1/3 covers about 3.83 to 4.17.
  return engine::physics::inBox(centre, {side, side}, 0, mask).empty();
}

bool isWhole(float x) { return x == std::floor(x); }

}  // namespace

// Replaces the whole map. GenerateGrid keeps this size later, because it makes a map only while
// the width is 0.
void WorldGrid::InitGrid(int sizeX, int sizeY) { passageMap = {sizeX, sizeY}; }

// The coordinates of the nodes are 1 to width and 1 to height.
void WorldGrid::GenerateFullGrid(int width, int height) {
  if (!PathGrid::Instance) return;
  PathGrid::Instance->resize({float(width) / 2 + 0.5f, float(height) / 2 + 0.5f}, {width, height});
  PathGrid::Instance->scan();
}

void WorldGrid::GenerateCustomGrid(int minX, int minY, int fullSizeX, int fullSizeY) {
  if (!PathGrid::Instance) return;
  Int2 size{fullSizeX - minX, fullSizeY - minY};
  Vec2 centre = Vec2(size) / 2;
  // An odd side loses a node, so that all nodes lie on whole coordinates.
  auto fit = [](float& middle, int& side) {
    // A side of 10 has its middle at 5, moved to 5.5, which gives nodes 1 to 10. A side of 9 has
    // 4.5 and shrinks to 8, which gives nodes 1 to 8.
    if (isWhole(middle))
      middle += 0.5f;
    else
      --side;
  };
  fit(centre.x, size.x);
  fit(centre.y, size.y);
  PathGrid::Instance->resize(centre, size);
  PathGrid::Instance->scan();
}

void WorldGrid::OnWallDestroyed(int x, int y) {
  // The rectangle is the one cell around its node: for 7, 3 it spans 6.5 to 7.5 and 2.5 to 3.5.
  if (PathGrid::Instance) PathGrid::Instance->scanLater({float(x) - 0.5f, float(y) - 0.5f, 1, 1});
}

void WorldGrid::RegenerateArea(Ref<engine::Collider> obstacle) {
  const auto grid = PathGrid::Instance;
  if (!grid || !obstacle) return;
  const Rect own = obstacle->bounds();
  const Rect area{own.x - 0.25f, own.y - 0.25f, own.width + 0.5f, own.height + 0.5f};
  grid->scan(area);
  const LayerMask mask = LayerMask::of({obstacle->object().layer});
  // After the scan, nodes in the area are set again by a point test against the obstacle's own
  // layer, and this result stands. Bounds from 2 to 3 grow to 1.75 to 3.25, so the nodes 2 and 3
  // are tested.
  for (int x = int(std::ceil(area.x)); float(x) <= area.max().x; ++x)
    for (int y = int(std::ceil(area.y)); float(y) <= area.max().y; ++y)
      if (grid->contains({x, y}))
        grid->setWalkable({x, y}, !engine::physics::atPoint(Int2{x, y}, mask));
}

void WorldGrid::RegenerateArea(Rect bounds) {
  const auto grid = PathGrid::Instance;
  if (!grid) return;
  // Bounds are captured by value, because the scan runs after this call has returned.
  grid->later("area", 0.1, [grid, bounds] { grid->scan(bounds); });
}

// Call it before removing a thing and after adding one. Things that block no path are skipped.
void WorldGrid::RegenerateArea(const engine::SceneObject& thing) {
  const auto grid = PathGrid::Instance;
  if (!grid) return;
  for (const auto& collider : thing.getAllInChildren<engine::Collider>())
    if (!collider->isTrigger() && grid->obstacles.has(collider->object().layer))
      grid->scanLater(collider->bounds());
}

void WorldGrid::RegenerateArea(Int2 point, int radius) {
  UpdatePassages(point, radius, layer, 1 / 3.f);
}

void WorldGrid::RegenerateArea(Int2 point, int radius, LayerMask customLayer) {
  UpdatePassages(point, radius, customLayer, 0.5f);
}

void WorldGrid::UpdatePassages(Int2 point, int radius, LayerMask mask, float side) {
  // The upper end is excluded: point 5 with radius 2 updates 3 to 6, and radius 0 updates nothing.
  // Cells below 1 are cut off here, those beyond the far sides by contains.
  for (int x = std::max(point.x - radius, 1); x < point.x + radius; ++x)
    for (int y = std::max(point.y - radius, 1); y < point.y + radius; ++y)
      if (passageMap.contains(x, y)) passageMap(x, y) = isFree(Int2{x, y}, side, mask);
}

bool WorldGrid::IsObstacle(Int2 point) {
  const auto grid = PathGrid::Instance;
  // The point counts from the corner of the grid, not from the origin of the world.
  return !grid || !grid->isWalkable(grid->corner() + point);
}

void WorldGrid::GenerateGrid(int minX, int minY, int fullSizeX, int fullSizeY) {
  const auto grid = PathGrid::Instance;
  if (freezeRecalculate || !grid) return;
  // Outside a boss arena the path grid keeps its size, only the given rectangle is scanned, and
  // passageMap stays as it was.
  if (!GameManager::Instance || !GameManager::Instance->BossArena) {
    grid->scan(Rect::between(Int2{minX, minY}, Int2{fullSizeX, fullSizeY}));
    return;
  }
  const auto generator = Generation::Instance;
  if (!generator || !generator->floor) {
    engine::log::info("A START : floor is null, return", this);
    grid->scan();
    return;
  }
  const Int2 size{generator->floor->GetWidth(), generator->floor->GetHeight()};
  Vec2 centre = Vec2(size) / 2;
  if (isWhole(centre.x)) centre.x += 0.5f;
  if (isWhole(centre.y)) centre.y += 0.5f;
  grid->resize(centre, size);
  grid->scan();

  // An existing map keeps its size even if the new floor is larger, so cells outside it are logged
  // below instead of written.
  if (passageMap.width() == 0) passageMap = {fullSizeX, fullSizeY};
  for (int x = minX; x < fullSizeX; ++x)
    for (int y = minY; y < fullSizeY; ++y)
      if (passageMap.contains(x, y))
        passageMap(x, y) = isFree(Int2{x, y}, 1 / 3.f, layer);
      else
        engine::log::warning(fmt::format("PassageMap Error (point [{}x{}], passageMap size: {}x{})",
                                         x, y, passageMap.width(), passageMap.height()),
                             this);
}

engine::Routine WorldGrid::GenerateGridWithDelay(float, int minX, int minY, int fullSizeX,
                                                 int fullSizeY) {
  // The freeze flag and the arena are checked after this wait, with the values they have then.
  co_await engine::nextPhysicsStep();
  GenerateGrid(minX, minY, fullSizeX, fullSizeY);
}
