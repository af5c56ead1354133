#include "game/dungeon/generation.h"

#include "engine/core/unbuilt.h"

void Generation::DrawTile(int x, int y, const QD_Tile& tileData, bool useEffect,
                          bool addToCustomTilesList) {
  UNBUILT();
}

void Generation::DrawTile(int x, int y, engine::Ref<QD_Tile_Asset> tileData, bool useEffect,
                          bool addToCustomTilesList) {
  UNBUILT();
}

void Generation::ClearOverlayLayersAt(int x, int y) { UNBUILT(); }

void Generation::DrawManualRoomCustomOverlayTiles(Room& room) { UNBUILT(); }

void Generation::ApplyManualRoomCustomOverlayTilesForAllRooms() { UNBUILT(); }

void Generation::ApplyRemoveTiles() { UNBUILT(); }

bool Generation::IsReservedManualOverlayCell(int x, int y) const { return UNBUILT(); }
