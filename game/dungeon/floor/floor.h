#pragma once

#include <string>
#include <vector>

#include "engine/core/types/values.h"
#include "game/dungeon/floor/grid.h"
#include "game/foundation/constants.h"

// A cell painted with a tile of the registry.
struct PaintedTile {
  int x = 0;
  int y = 0;
  int z = 0;  // index in the registry
};

// The cells of a floor. Cell (x, y) is centred on world (x, y). Outside the grid, all is empty.
class Floor {
 public:
  Grid<c::TileTypes> map;
  std::vector<PaintedTile> customTilesList;  // no cell twice
  Grid<c::TileTypes> asBuilt;  // before any digging; no cells until the floor is finished

  Floor(int sizeX, int sizeY) : map(sizeX, sizeY, c::TileTypes::empty) {}

  // Cells
  int GetWidth() const { return map.width(); }
  int GetHeight() const { return map.height(); }
  bool CheckTileContains(int x, int y, int offset = 0) const;
  c::TileTypes GetTile(int x, int y) const;
  c::TileTypes GetTile(engine::Vec2 position) const;
  void SetTile(int x, int y, c::TileTypes type);
  bool TileEquals(int x, int y, c::TileTypes type) const;
  bool TileEquals(int x, int y, const std::vector<c::TileTypes>& types) const;
  bool TileEqualsOrHidden(int x, int y, c::TileTypes type) const;
  bool HasNeighbour(int x, int y, c::TileTypes type) const;      // any of 8
  bool HasLineNeighbour(int x, int y, c::TileTypes type) const;  // any of 4

  // Areas
  void FillArea(int x, int width, int y, int height, c::TileTypes type);
  bool CheckFieldFloor(int x, int y, int width, int height, int offset) const;  // true: blocked
  void ClearMap();
  void NormalizeMap(bool allWallsDestroyable);  // puts walls around the floor
  Floor beforeDigging() const;                  // without what has been dug since

  // Transfer
  Grid<bool> GetBoolMap() const;
  void SetBoolMap(const Grid<bool>& boolMap);
  void SetPositionsArray(const std::vector<engine::Vec2>& positions);
  void SetPositionsArray(const std::string& data);  // "x:y;x:y"
};
