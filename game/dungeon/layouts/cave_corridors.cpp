#include "game/dungeon/generation/generation.h"

#include "engine/core/unbuilt.h"

void Generation::BuildSecretCorridor_Cave() { UNBUILT(); }

void Generation::BuildCorridorFunction_Cave(Room& r1, engine::Int2 targetPoint, RoomSides dir,
                                            bool secretRoom) {
  UNBUILT();
}

void Generation::BuildLockedCorridor_Cave() { UNBUILT(); }

void Generation::BuildCorners_Cave() { UNBUILT(); }

namespace {

// Takes the corner's cell and the two beside it, along the walls.
bool reserveCorner(Generation& generator, engine::Int2 corner, engine::Int2 inward,
                   bool needsFloor) {
  const engine::Int2 x{inward.x, 0}, y{0, inward.y};
  const auto isFloor = [&](engine::Int2 cell) {
    return generator.floor->TileEquals(cell.x, cell.y, c::TileTypes::floor);
  };
  const auto isTaken = [&](engine::Int2 cell) { return generator.GetOccupied(cell.x, cell.y); };
  const std::array block{corner, corner + x, corner + y};
  const std::array walls{corner - x, corner - y, corner - x + y, corner + x - y};
  const std::array inside{corner + x, corner + y, corner + inward};
  if (std::ranges::any_of(block, isTaken) || std::ranges::any_of(walls, isFloor)) return false;
  if (needsFloor && !std::ranges::all_of(inside, isFloor)) return false;
  for (engine::Int2 cell : block) generator.occupy(cell);
  return true;
}

}  // namespace

bool Generation::CheckCorner_LD(int x, int y, bool additionalCheck) {
  return reserveCorner(*this, {x, y}, {1, 1}, additionalCheck);
}

bool Generation::CheckCorner_RD(int x, int y, bool additionalCheck) {
  return reserveCorner(*this, {x, y}, {-1, 1}, additionalCheck);
}

bool Generation::CheckCorner_LT(int x, int y, bool additionalCheck) {
  return reserveCorner(*this, {x, y}, {1, -1}, additionalCheck);
}

bool Generation::CheckCorner_RT(int x, int y, bool additionalCheck) {
  return reserveCorner(*this, {x, y}, {-1, -1}, additionalCheck);
}
