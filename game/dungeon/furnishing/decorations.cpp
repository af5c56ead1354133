#include "game/dungeon/furnishing/decorations.h"

#include "engine/core/type.h"
#include "engine/core/unbuilt.h"
#include "game/dungeon/generation/generation.h"

RECORD(WeightedRandom_Object, item, value, weightOfChilds)
COMPONENT(RandomObject, objects, saveHierarchy, disableCurseEffect)
RECORD(RandomGenTile, chance, noise, customSpeed, surfaceType, tile, tile_minimap, showHeadOnly,
       customStepsParticles, stepsAfterExitTime, customStepsParticles_AfterExit, customStepSFX,
       overrideFloorTile)

const WeightedRandom_Object* WeightedRandom_Object::GetRandomItem(
    const std::vector<WeightedRandom_Object>& list) {
  return UNBUILT();
}

void RandomObject::created() { UNBUILT(); }

void Generation::BuildDecorations(bool decorsOnly) { UNBUILT(); }

void Generation::BuildDecorations_Editor(float chance) { UNBUILT(); }

void Generation::ClearDecorations() { UNBUILT(); }

Generation::Room* Generation::TileFromRoom(int x, int y) {
  for (const auto& room : rooms)
    if (x >= room->x1 - 1 && x <= room->x2 + 1 && y >= room->y1 - 1 && y <= room->y2 + 1)
      return room.get();
  return nullptr;
}

void Generation::ReBuildRoomsContent() { UNBUILT(); }

bool Generation::RandomGen() { return UNBUILT(); }

bool Generation::Gen2(bool character) { return UNBUILT(); }

void Generation::RandomEnemies() { UNBUILT(); }

void Generation::RandomTraps() { UNBUILT(); }

void Generation::RandomEnvironment() { UNBUILT(); }
