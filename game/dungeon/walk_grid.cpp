/*
 * Gives the methods of WorldGrid, PathNode and PathFinding bodies that consist of the UNBUILT()
 * marker, so the code here itself builds no grid and searches no path. The marker stands both as a
 * statement and as a returned value, so it has to convert to each return type used below, from
 * bool and int to vectors, optionals and routines.
 */
#include "game/dungeon/walk_grid.h"

#include "engine/core/type.h"
#include "engine/core/unbuilt.h"

COMPONENT(WorldGrid, layer, freezeRecalculate, drawGizmos)

void WorldGrid::InitGrid(int sizeX, int sizeY) { UNBUILT(); }

void WorldGrid::GenerateFullGrid(int width, int height) { UNBUILT(); }

void WorldGrid::GenerateCustomGrid(int minX, int minY, int fullSizeX, int fullSizeY) { UNBUILT(); }

void WorldGrid::OnWallDestroyed(int x, int y) { UNBUILT(); }

void WorldGrid::RegenerateArea(engine::Ref<engine::Collider> obstacle) { UNBUILT(); }

void WorldGrid::RegenerateArea(engine::Rect bounds) { UNBUILT(); }

void WorldGrid::RegenerateArea(engine::Int2 point, int radius) { UNBUILT(); }

void WorldGrid::RegenerateArea(engine::Int2 point, int radius, engine::LayerMask customLayer) {
  UNBUILT();
}

bool WorldGrid::IsObstacle(engine::Int2 point) { return UNBUILT(); }

void WorldGrid::GenerateGrid(int minX, int minY, int fullSizeX, int fullSizeY) { UNBUILT(); }

engine::Routine WorldGrid::GenerateGridWithDelay(float delay, int minX, int minY, int fullSizeX,
                                                 int fullSizeY) {
  return UNBUILT();
}

std::vector<engine::Vec2> PathNode::GetPathForNode() const { return UNBUILT(); }

// An empty optional is distinct from a path with no points, so a caller has to check the optional
// before reading the vector inside it.
std::optional<std::vector<engine::Vec2>> PathFinding::FindPath(const Grid<bool>& field,
                                                               engine::Vec2 startPoint,
                                                               engine::Vec2 targetPoint,
                                                               bool limited, bool debug) {
  return UNBUILT();
}

std::vector<std::shared_ptr<PathNode>> PathFinding::GetNeighbours(
    const std::shared_ptr<PathNode>& node, engine::Vec2 target, const Grid<bool>& field) {
  return UNBUILT();
}

int PathFinding::GetDistance(engine::Vec2 from, engine::Vec2 to) { return UNBUILT(); }

engine::Vec2 PathFinding::GetLastTargetPosition(const Grid<bool>& field, engine::Vec2 targetPoint) {
  return UNBUILT();
}
