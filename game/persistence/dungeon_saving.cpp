#include "game/persistence/dungeon_saving.h"

#include "engine/core/type.h"
#include "engine/core/unbuilt.h"
#include "game/persistence/records.h"

COMPONENT(DungeonSaving, GM, Gen)

DungeonSaving::DungeonSaving() = default;

DungeonSaving::~DungeonSaving() = default;

void DungeonSaving::SaveFloor(bool fullSaving, int playerPosID, const std::string& pathPrefix) {
  UNBUILT();
}

void DungeonSaving::SaveStaticLocation(const std::string& pathPrefix) { UNBUILT(); }

std::string DungeonSaving::NormalizeRoomName(const std::string& roomName) { return UNBUILT(); }

bool DungeonSaving::IsSameManualRoom(engine::Ref<PalaceRoom> a, engine::Ref<PalaceRoom> b) {
  return UNBUILT();
}
