#pragma once

#include <vector>

#include "game/dungeon/forward.h"
#include "game/dungeon/generation/generation.h"

// Burrows. Miners start from one place and dig in the directions with the most rock. A new lair is
// dug every second, but nothing draws or furnishes it.
class GenerateLair : public Generation {
 public:
  int countOfMiners = 3;
  int defaultMineLength = 10;  // steps
  int defaultMineSize = 2;     // side of the square that a step digs, in cells

  // Caches
  std::vector<std::vector<engine::Vec2>> redPos;  // the path of each miner, then the tunnels
  bool isFinished = false;                        // until the next lair is begun

  void Generate() override;
  void GenerateMap();
  engine::Routine InitializeMiner(engine::Int2 position, int size, int length);
  void MineBetweenPoints(engine::Int2 pointA, engine::Int2 pointB, int size);
  int GetTypesCount(engine::Int2 position, int width, int height, c::TileTypes type,
                    bool ignoreNull) const;  // -1: too close to the edge

 private:
  engine::Int2 randomStart() const;
  bool findStep(engine::Int2& cell, engine::Int2 direction, int size, int step) const;
  engine::Int2 emptiestDirection(engine::Int2 cell) const;
};
