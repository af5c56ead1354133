#include "game/persistence/dungeon_saving.h"

#include "engine/core/unbuilt.h"

void DungeonSaving::LoadFloor() { UNBUILT(); }

bool DungeonSaving::CanResolveHiddenZoneManualRoom(int manualRoomIndex,
                                                   engine::Ref<Generation> generator) {
  return UNBUILT();
}
