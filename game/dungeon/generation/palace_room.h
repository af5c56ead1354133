#pragma once

#include <memory>
#include <vector>

#include "engine/core/component.h"
#include "game/camp/people/npc_conditions.h"
#include "game/dungeon/floor/floor.h"
#include "game/dungeon/forward.h"
#include "game/dungeon/furnishing/decorations.h"
#include "game/dungeon/kinds.h"

class GenerationRoom;

// A hand-made room that is copied into generated floors. Its cells are counted from the lower left.
class PalaceRoom : public engine::Component {
 public:
  NESTED_ENUM(SecretTypes, empty = 0, chest = 1, monsters = 2, altars = 3, chest_Part = 4)

  PalaceRoom();
  ~PalaceRoom() override;

  // Size and use
  int sizeX = 0;
  int sizeY = 0;
  bool canBeStartRoom = true;
  engine::Int2 StartPosition{-1, -1};
  bool canBeStairsRoom = true;
  engine::Int2 StairsPosition{-1, -1};
  bool secretRoom = false;
  bool useDirectionDisabling = false;
  bool useDirectionEnabling = false;  // not read

  // Objects that are only there without a door on that side, or only with one
  std::vector<engine::Ref<engine::SceneObject>> disable_IfDoorNorth;
  std::vector<engine::Ref<engine::SceneObject>> disable_IfDoorEst;
  std::vector<engine::Ref<engine::SceneObject>> disable_IfDoorSouth;
  std::vector<engine::Ref<engine::SceneObject>> disable_IfDoorWest;
  std::vector<engine::Ref<engine::SceneObject>> enable_IfDoorNorth;
  std::vector<engine::Ref<engine::SceneObject>> enable_IfDoorEst;
  std::vector<engine::Ref<engine::SceneObject>> enable_IfDoorSouth;
  std::vector<engine::Ref<engine::SceneObject>> enable_IfDoorWest;

  // Doors: offset along the side, from its lower or left end; -1: no door
  int DoorNorth = -1;
  int DoorEst = -1;
  int DoorSouth = -1;
  int DoorWest = -1;

  // Tiles
  std::vector<engine::Int2> emptyTiles;  // cells of the rectangle outside the room
  std::vector<engine::Ref<QD_Tile_Asset>> overlayTiles;
  std::vector<PaintedTile> customOverlayTiles;  // z is an index into overlayTiles
  bool overlayRandomFill = false;
  std::vector<bool> roomOverlayInclude_activeLayers;  // not read
  bool roomOverlayInclude_walls = false;
  bool roomOverlayInclude_corridors = false;  // not read
  float roomOverlayInclude_fillChance = 1;

  // Content
  engine::Ref<engine::SceneObject> chestIfDeadEnd;  // template for a door that leads nowhere
  bool deadEndWideMod = false;
  bool disableObjectNearDeadEnd = true;
  bool autoAddEnemies = false;
  float autoLvlModifier = 1;
  std::vector<WeightedRandom_Object> ObjectsWithChance;

  // Hidden zone
  bool hiddenZone = false;
  float hiddenZoneChance = 0.4f;
  engine::Ref<engine::SceneObject> hiddenZoneGo;
  engine::Ref<engine::SceneObject> zoneIfNotHidden;
  std::vector<engine::Int2> hiddenZone_topOverlay;

  // When it may be used
  bool useCondition = false;
  HardCondition condition;
  bool conditionInverse = false;
  engine::Ref<engine::Sound> sfx_onShow;
  engine::Ref<engine::Tile> _debug_textureFloor;  // not read
  engine::Ref<engine::Tile> _debug_textureWall;   // not read
  SecretTypes _secretType = SecretTypes::empty;

  // Caches
  std::shared_ptr<GenerationRoom> room;  // the room on the floor, for a copy
  engine::Ref<PalaceRoom> neighbr_N;
  engine::Ref<PalaceRoom> neighbr_E;
  engine::Ref<PalaceRoom> neighbr_S;
  engine::Ref<PalaceRoom> neighbr_W;

  int doorOffset(RoomSides side) const;
  RoomSides GetNearestDir(const GenerationRoom& place, engine::Vec2 targetPoint) const;
  RoomSides GetRandomDoorDir() const;
  bool TryGetOverlayTile(int x, int y, engine::Ref<QD_Tile_Asset>& tile) const;
  c::TileTypes GetHiddenZoneTile(int x, int y) const;
  engine::Ref<PalaceRoom> CreateCopy() const;  // copies only size, doors and position
  bool Equals(const PalaceRoom& other) const;
};
