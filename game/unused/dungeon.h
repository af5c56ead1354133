#pragma once

#include <string>
#include <vector>

#include "engine/core/component.h"
#include "game/dungeon/forward.h"
#include "game/foundation/constants.h"

// Rooms are files in content/Rooms. The groups of a scene in which they are designed.
class PalaceRoomsCreator : public engine::Component {
 public:
  std::string prefix;
  engine::Ref<engine::SceneObject> SmallRooms_3x5;  // not read
  engine::Ref<engine::SceneObject> SmallRooms_4x3;  // not read
  engine::Ref<engine::SceneObject> SmallRooms_4x4;  // not read
  engine::Ref<engine::SceneObject> SmallRooms_5x3;  // not read
  engine::Ref<engine::SceneObject> SmallRooms_5x4;  // not read
  engine::Ref<engine::SceneObject> SmallRooms_6x4;  // not read
  engine::Ref<engine::SceneObject> MiddleRooms6x7;  // not read
  engine::Ref<engine::SceneObject> MiddleRooms7x7;  // not read
  engine::Ref<engine::SceneObject> MiddleRooms7x9;  // not read
  engine::Ref<engine::SceneObject> MiddleRooms8x5;  // not read
  engine::Ref<engine::SceneObject> MiddleRooms8x6;  // not read
  engine::Ref<engine::SceneObject> LargeRooms7x11;  // not read
  engine::Ref<engine::SceneObject> LargeRooms9x9;   // not read
  engine::Ref<engine::SceneObject> Corridors;       // not read
  bool createChilds = false;                        // not read
};

// Rooms are files in content/Rooms. A scene in which their templates are drawn.
class EditorTemplateScene : public engine::Component {
 public:
  static engine::Ref<EditorTemplateScene> Instance;

  engine::Ref<engine::Tilemap> tilemap_floor;
  engine::Ref<engine::Tilemap> tilemap_floorOverlay;
  engine::Ref<engine::Tilemap> tilemap_walls;
  std::vector<engine::Int2> tiles_cache;  // cells painted so far

  void enabled() override;
  void disabled() override;
  void DrawTile(int x, int y, engine::Ref<engine::Tile> tile, bool wall);
  void DrawTileOverlay(int x, int y, engine::Ref<engine::Tile> tile);
  void ClearTilemap();
};

// Walls fall in floor/wall_breaking.cpp. Its cell of the floor changes when it is gone.
class ChangeFloorMap : public engine::Component {
 public:
  c::TileTypes OnDestroyType = c::TileTypes::empty;

  void destroyed() override;
};

// Stored numbers are in FileBasedPrefs.
struct PrefsInt {
  std::string ID;
  int Value = 0;
};

// The ghost is struck like any creature. Marks where it can be touched.
class DamageToGhost : public engine::Component {};

// Doors are in dungeon/usables/doors.cpp. The run toggles one in which a hero stands.
class Door : public engine::Component {
 public:
  bool opened = false;
  bool needKey = false;  // it does not answer at all
  engine::Ref<engine::SceneObject> Opened;
  engine::Ref<engine::SceneObject> Closed;
  engine::Ref<engine::Sound> UseDoorSound;

  // Caches
  engine::Ref<GameManager> gm;

  void created() override;
  void triggerEntered(engine::Collider& other) override;
  void triggerLeft(engine::Collider& other) override;
  void UseDoor();
  void UpdateDoor();
};
