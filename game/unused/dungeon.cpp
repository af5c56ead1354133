/*
 * Paints and clears room templates on three tilemaps, changes a floor cell when an object is
 * destroyed, and runs a door through the GameManager. Drawing records its cells in tiles_cache,
 * which clearing walks through later. A door stores itself in doorObj when the player enters, and
 * GameManager::OpenDoor then uses whatever door is stored.
 */
#include "game/unused/dungeon.h"

#include "engine/core/types/type.h"
#include "engine/physics/collider.h"
#include "engine/render/tilemap.h"
#include "engine/scene/scene.h"
#include "engine/scene/scene_object.h"
#include "game/dungeon/generation/generation.h"
#include "game/dungeon/run/game_manager.h"
#include "game/foundation/show.h"

using engine::Int2;
using engine::Ref;
using engine::Tile;

COMPONENT(PalaceRoomsCreator, prefix, SmallRooms_3x5, SmallRooms_4x3, SmallRooms_4x4,
          SmallRooms_5x3, SmallRooms_5x4, SmallRooms_6x4, MiddleRooms6x7, MiddleRooms7x7,
          MiddleRooms7x9, MiddleRooms8x5, MiddleRooms8x6, LargeRooms7x11, LargeRooms9x9, Corridors,
          createChilds)
COMPONENT(EditorTemplateScene, tilemap_floor, tilemap_floorOverlay, tilemap_walls, tiles_cache)
COMPONENT(ChangeFloorMap, OnDestroyType)
RECORD(PrefsInt, ID, Value)
COMPONENT(DamageToGhost)

Ref<EditorTemplateScene> EditorTemplateScene::Instance;

void EditorTemplateScene::enabled() { Instance = this; }

void EditorTemplateScene::disabled() {
  Instance = {};
  // Must come before the cache is emptied, because it reads the painted cells from there.
  ClearTilemap();
  tiles_cache.clear();
}

void EditorTemplateScene::DrawTile(int x, int y, Ref<Tile> tile, bool wall) {
  (wall ? tilemap_walls : tilemap_floor)->set({x, y}, tile);
  // A cell drawn twice is listed twice, which merely clears it twice.
  tiles_cache.push_back({x, y});
}

void EditorTemplateScene::DrawTileOverlay(int x, int y, Ref<Tile> tile) {
  tilemap_floorOverlay->set({x, y}, tile);
}

void EditorTemplateScene::ClearTilemap() {
  for (Int2 cell : tiles_cache) {
    tilemap_walls->set(cell, {});
    tilemap_floor->set(cell, {});
  }
  // Also empties a fixed square of 20 by 20 cells, x and y from -10 to 9, whether or not they are
  // in the cache.
  for (int x = -10; x < 10; ++x)
    for (int y = -10; y < 10; ++y)
      for (auto& map : {tilemap_floor, tilemap_floorOverlay, tilemap_walls}) map->set({x, y}, {});
}

void ChangeFloorMap::destroyed() {
  const auto generator = Generation::Instance;
  // Fractions are dropped toward zero, so a position of (3.7, 2.2) gives cell (3, 2).
  const Int2 cell{engine::toIntTowardZero(object().position().x),
                  engine::toIntTowardZero(object().position().y)};
  // Without a generator or a floor, nothing is changed.
  if (generator && generator->floor) generator->floor->SetTile(cell.x, cell.y, OnDestroyType);
}

COMPONENT(Door, opened, needKey, Opened, Closed, UseDoorSound, UseDoor)

void Door::created() {
  UpdateDoor();
  gm = GameManager::Instance ? GameManager::Instance : engine::findFirst<GameManager>();
}

void Door::triggerEntered(engine::Collider& other) {
  // A door that needs a key never registers, so OpenDoor cannot reach it this way; UseDoor tests
  // needKey again for direct calls.
  if (gm && other.object().tag == "Player" && !needKey) gm->doorObj = this;
}

void Door::triggerLeft(engine::Collider& other) {
  if (gm && other.object().tag == "Player") gm->doorObj = {};
}

void Door::UseDoor() {
  if (needKey) return;
  opened = !opened;
  UpdateDoor();
  if (UseDoorSound) show::soundEverywhere({UseDoorSound});
}

void Door::UpdateDoor() {
  Opened->setActive(opened);
  Closed->setActive(!opened);
}

void GameManager::OpenDoor() {
  // Does nothing while no door is stored.
  if (doorObj) doorObj->UseDoor();
}
