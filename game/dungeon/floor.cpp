#include "game/dungeon/floor.h"

#include "engine/core/type.h"
#include "engine/core/unbuilt.h"

RECORD(PaintedTile, x, y, z)

bool Floor::CheckTileContains(int x, int y, int offset) const { return UNBUILT(); }

c::TileTypes Floor::GetTile(int x, int y) const { return UNBUILT(); }

c::TileTypes Floor::GetTile(engine::Vec2 position) const { return UNBUILT(); }

void Floor::SetTile(int x, int y, c::TileTypes type) { UNBUILT(); }

bool Floor::TileEquals(int x, int y, c::TileTypes type) const { return UNBUILT(); }

bool Floor::TileEquals(int x, int y, const std::vector<c::TileTypes>& types) const {
  return UNBUILT();
}

bool Floor::TileEqualsOrHidden(int x, int y, c::TileTypes type) const { return UNBUILT(); }

bool Floor::HasNeighbour(int x, int y, c::TileTypes type) const { return UNBUILT(); }

bool Floor::HasLineNeighbour(int x, int y, c::TileTypes type) const { return UNBUILT(); }

void Floor::FillArea(int x, int width, int y, int height, c::TileTypes type) { UNBUILT(); }

bool Floor::CheckFieldFloor(int x, int y, int width, int height, int offset) const {
  return UNBUILT();
}

void Floor::ClearMap() { UNBUILT(); }

void Floor::NormalizeMap(bool allWallsDestroyable) { UNBUILT(); }

Grid<bool> Floor::GetBoolMap() const { return UNBUILT(); }

void Floor::SetBoolMap(const Grid<bool>& boolMap) { UNBUILT(); }

void Floor::SetPositionsArray(const std::vector<engine::Vec2>& positions) { UNBUILT(); }

void Floor::SetPositionsArray(const std::string& data) { UNBUILT(); }
