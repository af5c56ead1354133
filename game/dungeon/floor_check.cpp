/*
 * Defines the check of a generated floor, the test whether a room's interior can be reached, and
 * two searches for the nearest walkable tile. Each body is one UNBUILT expression, and only
 * ValidateGeneration passes it a value, true.
 */
#include "game/dungeon/generation.h"

#include "engine/core/unbuilt.h"

bool Generation::ValidateGeneration(const std::string& label) { return UNBUILT(true); }

bool Generation::IsRoomInteriorReachableForValidation(
    const Room& room, const std::set<engine::Int2>& reachable,
    const std::function<bool(engine::Int2)>& isPassable) {
  return UNBUILT();
}

engine::Int2 RoomHelper::GetNearestWalkableTile(engine::Vec2 center,
                                                const std::set<engine::Int2>& walkableTiles) {
  return UNBUILT();
}

engine::Int2 RoomHelper::GetNearestWalkableTileInsideRoom(
    engine::Vec2 center, const std::set<engine::Int2>& walkableTiles, int x1, int y1,
    int x2Exclusive, int y2Exclusive) {
  return UNBUILT();
}
