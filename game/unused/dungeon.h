#pragma once

#include <string>
#include <vector>

#include "engine/core/component.h"
#include "game/dungeon/forward.h"
#include "game/foundation/constants.h"

// Groups of rooms in a scene for designing them. Rooms are now files in content/Rooms.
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

// Draws templates of rooms in a scene. Rooms are now files in content/Rooms.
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

// Changes its cell of the floor when its object is destroyed. Replaced by floor/wall_breaking.cpp.
class ChangeFloorMap : public engine::Component {
 public:
  c::TileTypes OnDestroyType = c::TileTypes::empty;

  void destroyed() override;
};

// A stored number. Replaced by FileBasedPrefs.
struct PrefsInt {
  std::string ID;
  int Value = 0;
};

// Marks where a ghost can be hit. Ghosts are now hit like all other creatures.
class DamageToGhost : public engine::Component {};

// A door that the run opens or closes while a hero stands in it. Replaced by UO_Door in
// dungeon/usables/doors.cpp.
class Door : public engine::Component {
 public:
  bool opened = false;
  bool needKey = false;  // the door does not react at all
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
