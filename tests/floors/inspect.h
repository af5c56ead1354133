#pragma once

#include <fmt/format.h>

#include "engine/physics/collider.h"
#include "engine/physics/path.h"
#include "game/dungeon/generation/palace_room.h"
#include "game/dungeon/objects/container.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/usables/doors.h"
#include "game/monsters/mob.h"
#include "tools/floors/visit.h"

// The cell in which an object stands.
inline engine::Int2 cellOf(const engine::SceneObject& object) {
  return {engine::toIntNearest(object.position().x), engine::toIntNearest(object.position().y)};
}

// Returns the cells that a hero can reach, including those behind doors. Water and unbreakable
// furniture are in the way. `digs`: also through breakable walls. `solid`: further cells to avoid.
enum class Keys { All, None };
inline std::set<engine::Int2> reachOfHero(const FloorVisit& visit, bool digs, Keys keys = Keys::All,
                                          std::set<engine::Int2> solid = {}) {
  std::set<engine::Int2> reached;
  for (const auto& door : engine::findAll<UO_Door>())
    if (door->needKey && keys == Keys::None) solid.insert(cellOf(door->object()));
  for (const auto& collider : engine::findAll<engine::CircleCollider>())
    if (engine::PathGrid::Instance->obstacles.has(collider->object().layer))
      solid.insert(cellOf(collider->object()));
  std::vector<engine::Int2> open{cellOf(*engine::findByTag("Player").at(0))};
  while (!open.empty()) {
    const engine::Int2 cell = open.back();
    open.pop_back();
    const c::TileTypes kind = visit.floor().GetTile(cell.x, cell.y);
    if (digs ? kind < c::TileTypes::floor : kind != c::TileTypes::floor) continue;
    if (visit.isBlocked(cell) || !reached.insert(cell).second || solid.contains(cell)) continue;
    for (engine::Int2 step : {engine::Int2{1, 0}, {-1, 0}, {0, 1}, {0, -1}})
      open.push_back(cell + step);
  }
  return reached;
}

// Returns what is wrong with a floor's secrets, which must be hidden but breakable; empty: nothing.
inline std::string faultsOfSecrets(const FloorVisit& visit) {
  const auto reached = reachOfHero(visit, true);
  const auto& secrets = visit.generator().secretRoomsArray;
  for (std::size_t i = 0; i < secrets.size(); ++i) {
    const Generation::RoomSecret& secret = *secrets[i];
    const bool isNested = i > 0 && secret.pseudoSecret && secrets[i - 1]->hasHiddenZone;
    if (!secret.contentRoot || secret.contentRoot->isActiveInHierarchy())
      return "a secret's content is missing or shows";
    for (const auto& [x, y] : secret.secretTiles) {
      const bool isHidden = visit.floor().TileEquals(x, y, c::TileTypes::hidden);
      if (!visit.generator().tilemap_Walls->has({x, y}) ||
          (isHidden && visit.floor().HasLineNeighbour(x, y, c::TileTypes::floor)))
        return fmt::format("the secret at {}, {} lies open", x, y);
      if (reached.contains({x, y}) == isNested)
        return fmt::format("the way to the secret at {}, {} is wrong", x, y);
    }
  }
  return "";
}

// " in" and the name of the hand-made room at this cell; empty if there is none.
inline std::string roomAt(const FloorVisit& visit, engine::Int2 cell) {
  for (const auto& room : visit.generator().rooms)
    if (room->manualRoom && room->contains(cell))
      return " in " + room->manualRoom->object().templateName();
  return "";
}

// Returns why a floor cannot be played; empty if it can.
inline std::string faults(const FloorVisit& visit) {
  const auto heroes = engine::findByTag("Player"), stairs = engine::findByTag("Stairs");
  if (heroes.size() != 1) return fmt::format("{} heroes", heroes.size());
  if (stairs.size() != 1) return fmt::format("{} stairs", stairs.size());

  std::set<engine::Int2> doors;  // of two doors in one cell, one would stay shut
  for (const auto& door : engine::findAll<UO_Door>())
    if (const auto cell = cellOf(door->object()); !doors.insert(cell).second)
      return fmt::format("two doors at {}, {}{}", cell.x, cell.y, roomAt(visit, cell));

  const auto reached = reachOfHero(visit, false);
  for (engine::Int2 cell : visit.generator().availableTiles)
    if (!visit.isBlocked(cell) && !reached.contains(cell))
      return fmt::format("{}, {} cannot be reached{}", cell.x, cell.y, roomAt(visit, cell));
  const auto withoutKeys = reachOfHero(visit, false, Keys::None);
  if (!withoutKeys.contains(cellOf(*stairs[0]))) return "the stairs cannot be reached";
  for (const auto& monster : GameManager::Instance->mobsGo)
    if (!withoutKeys.contains(cellOf(*monster))) return monster->name + " cannot be reached";
  for (const auto& container : engine::findAll<Container>()) {
    const engine::Int2 cell = cellOf(container->object());
    if (!reached.contains(cell) || cell == cellOf(*stairs[0]) || cell == cellOf(*heroes[0]))
      return fmt::format("{} must not stand at {}, {}", container->object().name, cell.x, cell.y);
  }
  // Other players' games get the painted cells of hand-made rooms, but only up to this number.
  if (const auto painted = visit.floor().customTilesList.size(); painted > 128)
    return fmt::format("{} painted cells", painted);
  if (visit.restarts() > 5) return fmt::format("{} restarts", visit.restarts());
  return faultsOfSecrets(visit);
}

// All cells, and the monsters with their levels.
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

// Closed doors would block paths.
inline void openAllDoors(FloorVisit& visit) {
  for (const auto& door : engine::findAll<UO_Door>()) door->ScenarioSetOpened(true);
  visit.game.frame();
}

// Creates a small floor whose first secret is in this room, with its hidden zone if possible.
inline Generation::RoomSecret& findSecret(std::optional<FloorVisit>& visit, const std::string& name,
                                          bool pictures = false) {
  const auto onlyThis = [&](Generation& floor) {
    const auto room = engine::resources::find<PalaceRoom>("Rooms/" + name);
    room->hiddenZoneChance = 1;
    floor.AllManualRooms.resize(1);
    floor.SecretRooms.clear();
    (room->secretRoom ? floor.SecretRooms : floor.AllManualRooms) = {{.ManualRoom = room}};
  };
  for (std::uint64_t seed = 1; seed < 30; ++seed) {
    visit.emplace(FloorVisit::Wish{.seed = seed, .adjust = onlyThis, .pictures = pictures});
    if (!visit->generator().HasSecretRoom()) continue;
    while (!visit->generator().wasUpdateShadow) visit->game.frame();
    openAllDoors(*visit);
    return *visit->generator().secretRoomsArray[0];
  }
  throw std::runtime_error("no floor has " + name);
}
