#include "game/dungeon/generation.h"

#include "engine/core/unbuilt.h"

void Generation::GenerateCorridorsCoroutine() { UNBUILT(); }

bool Generation::IsConnected() const { return UNBUILT(); }

void Generation::GenerateCorridors() { UNBUILT(); }

bool Generation::AnyRoomsHasNotNeighbor() const { return UNBUILT(); }

std::vector<std::vector<int>> Generation::GetGraphComponents() const { return UNBUILT(); }

void Generation::ConnectDisconnectedComponents() { UNBUILT(); }

RoomSides Generation::GetDirectionToRoom(const Room& a, const Room& b) { return UNBUILT(); }

RoomSides Generation::GetOppositeDirection(RoomSides dir) { return UNBUILT(); }

bool Generation::BuildCorridorFunction(Room& r1, Room& r2, RoomSides curDirection,
                                       RoomSides& otherDirection, int roomIndex_1, int roomIndex_2,
                                       bool secretRoom, bool& addToNeighbours) {
  return UNBUILT();
}

Generation::Room* Generation::GetNearestExcluding(const Room& r, const std::set<int>& excludeRooms,
                                                  RoomSides& side, int& index) {
  return UNBUILT();
}

Generation::Room* Generation::GetNearest(const Room& r, RoomSides& side, int& index) {
  return UNBUILT();
}

engine::Int2 Generation::GetDoorPoint(const Room& r, RoomSides dir) { return UNBUILT(); }
