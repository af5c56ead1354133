#include "game/dungeon/generation/generation.h"

#include "engine/core/unbuilt.h"

bool Generation::CreateSecretRoom() { return UNBUILT(); }

void Generation::BuildSecretCorridor() { UNBUILT(); }

void Generation::BuildSecretRooms() { UNBUILT(); }

bool Generation::CheckNearestHidden(int x, int y) const {
  for (int i = x - 1; i <= x + 1; ++i)
    for (int j = y - 1; j <= y + 1; ++j)
      if (floor->TileEqualsOrHidden(i, j, c::TileTypes::destr)) return true;
  return false;
}

void Generation::ShowSecretRoom(int roomIndex, bool shakeCamera) { UNBUILT(); }

void Generation::ShowSecretRoom(const std::vector<engine::Ref<engine::Sprite>>& overlayTiles,
                                bool shakeCamera) {
  UNBUILT();
}

engine::Routine Generation::ShowRoomCoroutine(
    std::vector<engine::Ref<engine::Sprite>> overlayTiles) {
  return UNBUILT();
}
