#pragma once

#include "engine/core/component.h"
#include "game/dungeon/floor/grid.h"

// Where creatures can walk: the path grid of the floor, and a simple map of passable cells.
class WorldGrid : public engine::Component {
 public:
  engine::LayerMask layer;  // what blocks cells of the passage map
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
