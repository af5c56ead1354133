#pragma once

#include <fmt/format.h>

#include "game/dungeon/generation/palace_room.h"
#include "game/monsters/mob.h"
#include "tools/floors/visit.h"

// Where something stands.
inline engine::Int2 cellOf(const engine::SceneObject& object) {
  return {engine::toIntNearest(object.position().x), engine::toIntNearest(object.position().y)};
}

// What keeps a floor from being played; empty: nothing.
inline std::string faults(const FloorVisit& visit) {
  const Floor& floor = visit.floor();
  const auto heroes = engine::findByTag("Player"), stairs = engine::findByTag("Stairs");
  if (heroes.size() != 1) return fmt::format("{} heroes", heroes.size());
  if (stairs.size() != 1) return fmt::format("{} stairs", stairs.size());

  Grid<bool> reached(floor.GetWidth(), floor.GetHeight());
  std::vector<engine::Int2> open{cellOf(*heroes[0])};
  int cells = 0;
  while (!open.empty()) {
    const auto [x, y] = open.back();
    open.pop_back();
    if (!floor.TileEquals(x, y, c::TileTypes::floor) || reached(x, y) || visit.isBlocked({x, y}))
      continue;
    reached(x, y) = true;
    ++cells;
    for (engine::Int2 next : {engine::Int2{x + 1, y}, {x - 1, y}, {x, y + 1}, {x, y - 1}})
      open.push_back(next);
  }
  const auto wanted = std::ranges::count_if(
      visit.generator().availableTiles, [&](engine::Int2 cell) { return !visit.isBlocked(cell); });
  if (cells != wanted) return fmt::format("{} of {} cells can be reached", cells, wanted);
  const auto [x, y] = cellOf(*stairs[0]);
  if (!reached(x, y)) return "the stairs cannot be reached";
  for (const auto& monster : engine::findAll<Mob>()) {
    const auto [mx, my] = cellOf(monster->object());
    if (!reached(mx, my)) return monster->object().name + " cannot be reached";
  }
  if (visit.restarts() > 5) return fmt::format("{} restarts", visit.restarts());
  return "";
}

// Cells, monsters and their levels.
inline std::string description(const FloorVisit& visit) {
  const Floor& floor = visit.floor();
  std::string text;
  for (int y = 0; y < floor.GetHeight(); ++y) {
    for (int x = 0; x < floor.GetWidth(); ++x) text += " #.Dh"[int(floor.GetTile(x, y))];
    text += '\n';
  }
  for (const auto& monster : engine::findAll<Mob>()) {
    const auto [x, y] = cellOf(monster->object());
    text += fmt::format("{} {} at {}, {}\n", monster->object().name, monster->lvl, x, y);
  }
  return text;
}
