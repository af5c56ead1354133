/*
 * Searches the grotto's destroyable walls in four directions for one with enough open floor in
 * front.
 */
#pragma once

#include <optional>

#include "game/dungeon/floor/floor.h"
#include "game/dungeon/generation/generation.h"

struct Burrow {
  engine::Vec2 mouth;
  float angle = 0;
};

// Finds a wall of the grotto that faces open floor.
inline std::optional<Burrow> findBurrow(const Generation& grotto) {
  const auto isFree = [&](engine::Vec2 at) {
    return grotto.floor->TileEquals(engine::toIntNearest(at.x), engine::toIntNearest(at.y),
                                    c::TileTypes::floor);
  };
  for (const auto& [cell, wall] : *grotto.destroyableWallsCache)
    for (const float angle : {0.f, 90.f, 180.f, -90.f}) {
      const engine::Vec2 ahead = engine::Vec2::fromAngle(angle), aside = ahead.turned(90);
      // An entry whose wall is gone never fits.
      bool fits = bool(wall);
      // Needs 15 free cells, 5 deep and 3 wide. For a wall at (10, 4) and ahead = (1, 0), these
      // are x 11 to 15 and y 3 to 5, and the mouth is (11, 4).
      for (int i = 1; i <= 5; ++i)
        for (int j = -1; j <= 1; ++j)
          fits &= isFree(engine::Vec2(cell) + ahead * float(i) + aside * float(j));
      if (fits) return Burrow{engine::Vec2(cell) + ahead, angle};
    }
  return {};
}
