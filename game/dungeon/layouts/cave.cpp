#include "game/dungeon/layouts/cave.h"

#include "engine/core/type.h"
#include "engine/core/unbuilt.h"

COMPONENT(GenerateCave, width, height, seed, useSeed, wallNoiseSteps, wallNoiseChance,
          randomFillPercent, smoothValue, caveCorridorsNoiseChange)

void GenerateCave::Generate() { UNBUILT(); }

void GenerateCave::GenerateCats() { UNBUILT(); }

engine::Routine GenerateCave::GenerateCatsCoroutine() { return UNBUILT(); }

std::set<engine::Int2> GenerateCave::GetManualRoomObstacleTiles() { return UNBUILT(); }

void GenerateCave::NormalizeCaveWithRooms() { UNBUILT(); }

void GenerateCave::RemoveSingleTiles() { UNBUILT(); }

void GenerateCave::WallNoiseProcess() { UNBUILT(); }

bool GenerateCave::IsFlatWall(int x, int y, int minWalls) const { return UNBUILT(); }

void GenerateCave::CheckDeadEnds_CaveManualRoom(Room& r,
                                                const std::vector<RoomSides>& directionsOrder,
                                                int maxChests) {
  UNBUILT();
}
