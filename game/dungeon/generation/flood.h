#pragma once

#include <set>
#include <vector>

#include "engine/core/maths.h"

// Returns all cells that can be reached from the start over passable cells, without diagonal steps.
template <class Test>
std::set<engine::Int2> flood(engine::Int2 start, const Test& isPassable) {
  constexpr engine::Int2 sides[] = {{0, 1}, {0, -1}, {-1, 0}, {1, 0}};
  std::set<engine::Int2> reached{start};
  std::vector<engine::Int2> open{start};
  for (std::size_t i = 0; i < open.size(); ++i)
    for (const engine::Int2 step : sides) {
      const engine::Int2 next = open[i] + step;
      if (!reached.contains(next) && isPassable(next)) {
        reached.insert(next);
        open.push_back(next);
      }
    }
  return reached;
}
