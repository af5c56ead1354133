/*
 * Answers questions about a hand-made room while a floor is built: on which side a door lies, and
 * which overlay or hidden-zone tile belongs on a cell. Both door choosers skip sides with a
 * negative offset. Cells are relative to the room, except in GetNearestDir, which uses the placed
 * room's corners to work in floor coordinates. CreateCopy and Equals each handle only a part of
 * the fields, so a new field has to be considered in both.
 */
#include "game/dungeon/generation/palace_room.h"

#include "engine/core/random.h"
#include "engine/core/types/type.h"
#include "engine/scene/scene_object.h"
#include "game/dungeon/generation/generation.h"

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

namespace {

bool holds(const std::vector<engine::Int2>& cells, int x, int y) {
  return std::ranges::count(cells, engine::Int2{x, y});
}

}  // namespace

PalaceRoom::PalaceRoom() = default;

PalaceRoom::~PalaceRoom() = default;

int PalaceRoom::doorOffset(RoomSides side) const {
  switch (side) {
    case RoomSides::n:
      return DoorNorth;
    case RoomSides::e:
      return DoorEst;
    case RoomSides::s:
      return DoorSouth;
    // Covers w and any other value, so a side added to RoomSides would read as DoorWest.
    default:
      return DoorWest;
  }
}

RoomSides PalaceRoom::GetNearestDir(const GenerationRoom& place, engine::Vec2 targetPoint) const {
  const struct {
    RoomSides side;
    int offset;
    engine::Int2 door;
  } doors[] = {
      {RoomSides::e, DoorEst, {place.x2, place.y1 + DoorEst}},
      {RoomSides::s, DoorSouth, {place.x1 + DoorSouth, place.y1}},
      {RoomSides::w, DoorWest, {place.x1, place.y1 + DoorWest}},
      {RoomSides::n, DoorNorth, {place.x1 + DoorNorth, place.y2}},
  };
  RoomSides best = RoomSides::n;
  // Distances are squared, so 999 admits doors up to about 31.6 cells away. If none qualifies, the
  // result stays n, even without a door there.
  float nearest = 999;
  for (const auto& [side, offset, door] : doors) {
    const float distance = (targetPoint - door).squaredLength();
    if (offset < 0 || distance >= nearest) continue;
    nearest = distance;
    best = side;
  }
  return best;
}

// Returns n for a room without doors. Only a choice between two or more draws from floorRandom.
RoomSides PalaceRoom::GetRandomDoorDir() const {
  std::vector<RoomSides> sides;
  if (DoorEst >= 0) sides.push_back(RoomSides::e);
  if (DoorSouth >= 0) sides.push_back(RoomSides::s);
  if (DoorWest >= 0) sides.push_back(RoomSides::w);
  if (DoorNorth >= 0) sides.push_back(RoomSides::n);
  if (sides.empty()) return RoomSides::n;
  return sides.size() == 1 ? sides[0] : engine::floorRandom().pick(sides);
}

bool PalaceRoom::TryGetOverlayTile(int x, int y, engine::Ref<QD_Tile_Asset>& tile) const {
  for (const PaintedTile& cell : customOverlayTiles)
    if (cell.x == x && cell.y == y) {
      // The first painted cell at a position wins. An index outside overlayTiles makes at() throw.
      tile = overlayTiles.at(std::size_t(cell.z));
      return true;
    }
  tile = {};
  return false;
}

c::TileTypes PalaceRoom::GetHiddenZoneTile(int x, int y) const {
  if (!hiddenZone || hiddenZone_topOverlay.empty()) return c::TileTypes::floor;
  if (holds(hiddenZone_topOverlay, x, y)) return c::TileTypes::hidden;
  // Tested before the neighbours, so the ring around the room stays wall even beside the hidden
  // zone. With {0, 2} hidden in an open 6 by 6 room, (-1, 2) is wall, (1, 3) is destr and (2, 2)
  // is floor.
  if (x == -1 || y == -1 || x == sizeX || y == sizeY || holds(emptyTiles, x, y))
    return c::TileTypes::wall;
  for (engine::Int2 cell : hiddenZone_topOverlay)
    if (std::abs(cell.x - x) <= 1 && std::abs(cell.y - y) <= 1) return c::TileTypes::destr;
  return c::TileTypes::floor;
}

// The copy shares room with the original. Fields not assigned here keep their defaults, so the
// copy of a room with a hidden zone does not equal its original.
engine::Ref<PalaceRoom> PalaceRoom::CreateCopy() const {
  PalaceRoom& copy = engine::createTemplate(object().templateName())->add<PalaceRoom>();
  copy.sizeX = sizeX;
  copy.sizeY = sizeY;
  copy.room = room;
  copy.DoorNorth = DoorNorth;
  copy.DoorEst = DoorEst;
  copy.DoorSouth = DoorSouth;
  copy.DoorWest = DoorWest;
  copy.neighbr_N = neighbr_N;
  copy.neighbr_E = neighbr_E;
  copy.neighbr_S = neighbr_S;
  copy.neighbr_W = neighbr_W;
  return &copy;
}

bool PalaceRoom::Equals(const PalaceRoom& other) const {
  // The parameter must stay a reference, as std::tie keeps references to its members.
  auto identity = [](const PalaceRoom& r) {
    return std::tie(r.sizeX, r.sizeY, r.canBeStairsRoom, r.canBeStartRoom, r.StartPosition,
                    r.StairsPosition, r.secretRoom, r._secretType, r.overlayRandomFill,
                    r.autoAddEnemies, r.hiddenZone, r.DoorNorth, r.DoorEst, r.DoorSouth,
                    r.DoorWest);
  };
  return identity(*this) == identity(other);
}
