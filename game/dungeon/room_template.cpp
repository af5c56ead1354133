/*
 * Registers the room types PalaceRoom and PalaceRoomsCreator with the engine, together with their
 * fields. PalaceRoom has the settings of a single room, such as size, doors and overlays, while
 * PalaceRoomsCreator groups rooms by size and keeps corridors apart. The queries on PalaceRoom are
 * const, so asking a room for a door or a tile must not change it.
 */
#include "game/dungeon/palace_room.h"

#include "engine/core/type.h"
#include "engine/core/unbuilt.h"

// The names have to match the members of the class, so renaming a field means changing it here as
// well.
COMPONENT(PalaceRoom, sizeX, sizeY, canBeStartRoom, StartPosition, canBeStairsRoom, StairsPosition,
          secretRoom, useDirectionDisabling, useDirectionEnabling, disable_IfDoorNorth,
          disable_IfDoorEst, disable_IfDoorSouth, disable_IfDoorWest, enable_IfDoorNorth,
          enable_IfDoorEst, enable_IfDoorSouth, enable_IfDoorWest, DoorNorth, DoorEst, DoorSouth,
          DoorWest, emptyTiles, overlayTiles, customOverlayTiles, overlayRandomFill,
          roomOverlayInclude_activeLayers, roomOverlayInclude_walls, roomOverlayInclude_corridors,
          roomOverlayInclude_fillChance, chestIfDeadEnd, deadEndWideMod, disableObjectNearDeadEnd,
          autoAddEnemies, autoLvlModifier, ObjectsWithChance, hiddenZone, hiddenZoneChance,
          hiddenZoneGo, zoneIfNotHidden, hiddenZone_topOverlay, useCondition, condition,
          conditionInverse, sfx_onShow, _debug_textureFloor, _debug_textureWall, _secretType)
COMPONENT(PalaceRoomsCreator, prefix, SmallRooms_3x5, SmallRooms_4x3, SmallRooms_4x4,
          SmallRooms_5x3, SmallRooms_5x4, SmallRooms_6x4, MiddleRooms6x7, MiddleRooms7x7,
          MiddleRooms7x9, MiddleRooms8x5, MiddleRooms8x6, LargeRooms7x11, LargeRooms9x9, Corridors,
          createChilds)

PalaceRoom::PalaceRoom() = default;

// Defaulted here and not in the class, so the code that destroys the members is generated in this
// file.
PalaceRoom::~PalaceRoom() = default;

RoomSides PalaceRoom::GetNearestDir(const GenerationRoom& place, engine::Vec2 targetPoint) const {
  return UNBUILT();
}

RoomSides PalaceRoom::GetRandomDoorDir() const { return UNBUILT(); }

// There are two results: the returned bool and the tile, which is handed back through the
// reference.
bool PalaceRoom::TryGetOverlayTile(int x, int y, engine::Ref<QD_Tile_Asset>& tile) const {
  return UNBUILT();
}

c::TileTypes PalaceRoom::GetHiddenZoneTile(int x, int y) const {
  return UNBUILT(c::TileTypes::floor);
}

bool PalaceRoom::Equals(const PalaceRoom& other) const { return UNBUILT(); }
