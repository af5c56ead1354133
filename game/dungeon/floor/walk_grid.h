#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "engine/core/component.h"
#include "game/dungeon/floor/grid.h"

// Where creatures can walk: the path grid of the floor, and a simple map of passable cells.
class WorldGrid : public engine::Component {
 public:
  engine::LayerMask layer;  // obstacles of the passage map
  bool freezeRecalculate = false;
  bool drawGizmos = false;  // not read

  // Caches
  Grid<bool> passageMap;

  void InitGrid(int sizeX, int sizeY);
  void GenerateFullGrid(int width, int height);
  void GenerateCustomGrid(int minX, int minY, int fullSizeX, int fullSizeY);
  void OnWallDestroyed(int x, int y);
  static void RegenerateArea(engine::Ref<engine::Collider> obstacle);
  static void RegenerateArea(engine::Rect bounds);
  static void RegenerateArea(const engine::SceneObject& thing);  // at the end of the frame
  void RegenerateArea(engine::Int2 point, int radius);
  void RegenerateArea(engine::Int2 point, int radius, engine::LayerMask customLayer);
  static bool IsObstacle(engine::Int2 point);
  void GenerateGrid(int minX, int minY, int fullSizeX, int fullSizeY);
  engine::Routine GenerateGridWithDelay(float delay, int minX, int minY, int fullSizeX,
                                        int fullSizeY);

 private:
  void UpdatePassages(engine::Int2 point, int radius, engine::LayerMask mask, float side);
};

// A step of a searched path.
struct PathNode {
  engine::Vec2 position;
  float G = 0;  // steps from the start
  float H = 0;  // estimate to the target
  std::shared_ptr<PathNode> parent;

  float F() const { return G + H; }
  std::vector<engine::Vec2> GetPathForNode() const;
};

// Not used: creatures find their ways in engine/physics/path_grid.cpp.
class PathFinding {
 public:
  static std::optional<std::vector<engine::Vec2>> FindPath(const Grid<bool>& field,
                                                           engine::Vec2 startPoint,
                                                           engine::Vec2 targetPoint,
                                                           bool limited = false,
                                                           bool debug = false);
  static std::vector<std::shared_ptr<PathNode>> GetNeighbours(const std::shared_ptr<PathNode>& node,
                                                              engine::Vec2 target,
                                                              const Grid<bool>& field);
  static int GetDistance(engine::Vec2 from, engine::Vec2 to);
  static engine::Vec2 GetLastTargetPosition(const Grid<bool>& field, engine::Vec2 targetPoint);
};
