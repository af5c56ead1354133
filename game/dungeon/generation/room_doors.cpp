/*
 * Finds the places of doors in two ways. `CreateDoors` walks along the walls around a room and
 * spawns doors in the gaps, so rooms and corridors must be dug before it runs.
 * `GetDoorScenePosition` looks at no cells and reads the door offsets of the hand-made room
 * instead.
 */
#include "engine/core/random.h"
#include "engine/scene/scene_object.h"
#include "game/dungeon/generation/generation.h"
#include "game/dungeon/generation/palace_room.h"

using c::TileTypes;
using engine::Int2;

void Generation::CreateDoors(Room& room, bool locked) {
  if (doors.empty()) return;
  auto isFloor = [&](Int2 cell) { return floor->TileEquals(cell.x, cell.y, TileTypes::floor); };
  // Places a door if the cell is a gap of one cell in a wall. `along` is the wall's direction.
  auto tryDoor = [&](Int2 cell, Int2 along, Int2 across) {
    if (GetOccupied(cell.x, cell.y) || !isFloor(cell)) return;
    if (isFloor(cell + along) || isFloor(cell - along)) return;
    if (!isFloor(cell + across) || !isFloor(cell - across)) return;
    const auto& door = doors.size() == 1 ? doors[0] : engine::floorRandom().pick(doors);
    engine::spawn(door, {engine::Vec2(cell), door->angle()});
    // Both loops below visit the corners, and rooms can share a wall. The mark keeps a second door
    // out of the same gap.
    occupieds(cell.x, cell.y) = true;
  };
  // `x2` and `y2` are the first cells past the room, so its walls lie at `x1 - 1` and `x2`.
  for (int x = room.x1 - 1; x <= room.x2; ++x)
    for (int y : {room.y1 - 1, room.y2}) tryDoor({x, y}, {1, 0}, {0, 1});
  for (int y = room.y1 - 1; y <= room.y2; ++y)
    for (int x : {room.x1 - 1, room.x2}) tryDoor({x, y}, {0, 1}, {1, 0});
}

engine::Vec2 Generation::GetDoorScenePosition(const Room& room, RoomSides dir) {
  const PalaceRoom* model = room.manualRoom.get();
  // Offsets count from the room's low corner, and a negative one means no door on that side. With
  // `x1` 10 and `DoorNorth` 3, the door is at x 13. Without a door the room's centre is returned.
  if (model && dir == RoomSides::w && model->DoorWest >= 0)
    return Int2{room.x1 - 1, room.y1 + model->DoorWest};
  if (model && dir == RoomSides::n && model->DoorNorth >= 0)
    return Int2{room.x1 + model->DoorNorth, room.y2};
  if (model && dir == RoomSides::e && model->DoorEst >= 0)
    return Int2{room.x2, room.y1 + model->DoorEst};
  if (model && dir == RoomSides::s && model->DoorSouth >= 0)
    return Int2{room.x1 + model->DoorSouth, room.y1 - 1};
  return room.Center();
}
