#include "game/dungeon/generation.h"

#include "engine/core/unbuilt.h"

void Generation::CreateDoors(Room& room, bool locked) { UNBUILT(); }

engine::Vec2 Generation::GetDoorScenePosition(const Room& room, RoomSides dir) { return UNBUILT(); }
