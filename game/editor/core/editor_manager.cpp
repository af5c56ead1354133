#include "game/editor/core/editor_manager.h"

#include "engine/core/type.h"
#include "engine/render/tilemap.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/control.h"
#include "game/editor/core/editor_tile.h"
#include "game/items/item.h"
#include "game/maps/lists/prefabs.h"

COMPONENT(InEditor_Manager, ObjectsParent, PrefabsParent, CreaturesParent, ItemsParent,
          ObjectsSystem, ObjectsContainers, ObjectsEnvironment, ObjectsTraps, ObjectsInteractive,
          ObjectsLighting, ObjectsSpecial, ObjectsOther, AllMobsList, ItemsCoinsAndSpheres,
          ItemsHead, ItemsBody, ItemsWeapon, ItemsSecondHand, ItemsRing, ItemsUsable, ItemsArtifact,
          ItemsPassive, ItemsKey, ItemsOther, tgl_drawOverOtherLayers, tgl_drawOverWalls,
          DebugMessages)

engine::Ref<InEditor_Manager> InEditor_Manager::Instance;

void InEditor_Manager::created() {
  Instance = this;
  if (const auto decorations = PrefabsDatabase::Instance())
    ObjectsDecorations = decorations->GetPrefabs();
}

bool InEditor_Manager::isDrawOverOtherLayers() const {
  return tgl_drawOverOtherLayers && tgl_drawOverOtherLayers->value();
}

bool InEditor_Manager::isDrawOverWalls() const {
  return tgl_drawOverWalls && tgl_drawOverWalls->value();
}

engine::Ref<InEditor_Tile> InEditor_Manager::CreateLegacyTileFromQdTile(
    const std::shared_ptr<const QD_Tile>& source) {
  if (!source) return {};
  engine::Ref<InEditor_Tile> tile;
  if (source->GetTileType() == TilesType::Walls) {
    tile = engine::makeAsset<InEditor_TileWall>();
  } else {
    const auto floor = engine::makeAsset<InEditor_TileFloor>();
    floor->overlayType = source->GetTileType() == TilesType::Overlay;
    tile = floor;
  }
  tile->index = source->index;
  tile->_tile = source->tile;
  tile->CustomIcon = source->CustomIcon;
  tile->name = source->tile ? source->tile->name : "LegacyTile_" + std::to_string(source->index);
  return tile;
}
