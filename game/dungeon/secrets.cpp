#include "game/dungeon/generation.h"

#include "engine/core/unbuilt.h"

bool Generation::CreateSecretRoom() { return UNBUILT(); }

void Generation::BuildSecretCorridor() { UNBUILT(); }

void Generation::BuildSecretRooms() { UNBUILT(); }

bool Generation::CheckNearestHidden(int x, int y) const { return UNBUILT(); }

void Generation::ShowSecretRoom(int roomIndex, bool shakeCamera) { UNBUILT(); }

void Generation::ShowSecretRoom(const std::vector<engine::Ref<engine::Sprite>>& overlayTiles,
                                bool shakeCamera) {
  UNBUILT();
}

engine::Routine Generation::ShowRoomCoroutine(
    std::vector<engine::Ref<engine::Sprite>> overlayTiles) {
  return UNBUILT();
}
