#include "game/dungeon/generation.h"

#include "engine/core/unbuilt.h"

bool Generation::TryBuildOtherForRooms() { return UNBUILT(); }

bool Generation::TryBuildOtherForRoomsBase() { return UNBUILT(); }

void Generation::BuildCreatures(Room& room, bool character, bool stairsRoom) { UNBUILT(); }

int Generation::GetRandomMobLvl(bool isEnemy) { return UNBUILT(1); }

void Generation::CreateMiniboss(Room& room) { UNBUILT(); }

void Generation::SpawnMobOnPosiiton(float x, float y, int lvlMod) { UNBUILT(); }

void Generation::CreateMobsFromSpawnPoints() { UNBUILT(); }

void Generation::ApplyManualRoomMobLevel(Mob& mob, const PalaceRoom& roomTemplate) { UNBUILT(); }

engine::Int2 Generation::GetEmptySpaceInRoom(const Room& room) {
  return UNBUILT(engine::Int2{-1, -1});
}

void Generation::TryBuildHeroes() { UNBUILT(); }

void Generation::CreateStairs(float x, float y) { UNBUILT(); }
