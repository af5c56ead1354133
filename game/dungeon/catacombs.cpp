#include "game/dungeon/catacombs.h"

#include "engine/core/type.h"
#include "engine/core/unbuilt.h"
#include "game/dungeon/generation.h"

COMPONENT(GenerateCatacombs)

bool Generation::TryGenerateWalls() { return UNBUILT(); }

bool Generation::GenerateRoom() { return UNBUILT(); }

bool Generation::TryBuildManualRoom(int x, int y, bool caveType) { return UNBUILT(); }

void Generation::BuildManualRoom(engine::Ref<PalaceRoom> tempRoom, int x, int width, int y,
                                 int height, bool caveType) {
  UNBUILT();
}

void Generation::CreateCorridor(Room& a, Room& b) { UNBUILT(); }

void Generation::BuildFloor(Floor& source, bool destroyOld) { UNBUILT(); }

void Generation::CreateTile(int x, int y, c::TileTypes type) { UNBUILT(); }

void Generation::GenerateGradientBorders(engine::Vec2 minPos, engine::Vec2 maxPos, float size) {
  UNBUILT();
}

void Generation::FinilizeFloor() { UNBUILT(); }

void Generation::CheckDeadEnds() { UNBUILT(); }

void GenerateCatacombs::Generate() { UNBUILT(); }

engine::Routine GenerateCatacombs::GenerateCoroutine() { return UNBUILT(); }
