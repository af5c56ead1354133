#include "game/dungeon/tile_layers.h"

#include "engine/core/type.h"
#include "engine/core/unbuilt.h"

COMPONENT(GridController, floorOverlayTemplate, movementObstaclesTemplate, speedModifierTemplate,
          poisonZoneTemplate, waterLayerTemplate, minimapOverlayTemplate, wallsOverlayTemplate)
RECORD(QD_Tile, tile, type, CustomIcon, effect, minimapTile, index)
ASSET(QD_Tile_Asset, tile, type, effect, minimapTile, forceRemoveFloor, removeOtherLayers, index,
      iconPreivew)
ASSET(TilesDatabase, tilesDatabase)
COMPONENT(AutoLocationTilemap, tile_catacombs, tile_crypt, tile_prison, tile_tomb, tile_waterDung,
          tile_borderlands, tile_grotto, addFromTilemap, collapseWallsAndBG, createShadows,
          shadowsTemplate, shadowsPosOffset, location, next)
COMPONENT(AutoLocationColor, color_Catacombs, color_Crypt, color_Prison, color_Tomb, color_Garden,
          color_Borderlands, color_DirtDung, location, next)
COMPONENT(EditorTemplateScene, tilemap_floor, tilemap_floorOverlay, tilemap_walls, tiles_cache)

engine::Ref<TilesDatabase> TilesDatabase::_instance;
engine::Ref<EditorTemplateScene> EditorTemplateScene::Instance;

engine::Ref<engine::Tilemap> GridController::tilemap_floorOverlay() { return UNBUILT(); }

engine::Ref<engine::Tilemap> GridController::tilemap_movementObstacles() { return UNBUILT(); }

engine::Ref<engine::Tilemap> GridController::tilemap_speedModifier() { return UNBUILT(); }

engine::Ref<engine::Tilemap> GridController::tilemap_poisonZone() { return UNBUILT(); }

engine::Ref<engine::Tilemap> GridController::tilemap_waterLayer() { return UNBUILT(); }

engine::Ref<engine::Tilemap> GridController::tilemap_minimapOverlay() { return UNBUILT(); }

engine::Ref<engine::Tilemap> GridController::tilemap_wallsOverlay() { return UNBUILT(); }

engine::Ref<engine::Tilemap> GridController::InstantiateMovementObstacleLayer(
    engine::Ref<engine::SceneObject> parent) {
  return UNBUILT();
}

engine::Ref<engine::Picture> QD_Tile::GetTileIcon() const { return UNBUILT(); }

QD_Tile QD_Tile_Asset::GetData() const { return UNBUILT(); }

void QD_Tile_Asset::SetData(const QD_Tile& data) { UNBUILT(); }

engine::Ref<TilesDatabase> TilesDatabase::Instance() { return UNBUILT(); }

void AutoLocationTilemap::started() { UNBUILT(); }

void AutoLocationTilemap::Init() { UNBUILT(); }

void AutoLocationTilemap::Replace() { UNBUILT(); }

void AutoLocationTilemap::GenerateShadowsLayer() { UNBUILT(); }

c::MapTypes AutoLocationTilemap::GetLocation(const std::string& next) { return UNBUILT(); }

c::MapTypes AutoLocationTilemap::GetLocationWithBossID(bool endlessMode) { return UNBUILT(); }

void AutoLocationColor::started() { UNBUILT(); }

void AutoLocationColor::Init() { UNBUILT(); }

void AutoLocationColor::UpdateColor() { UNBUILT(); }

void EditorTemplateScene::enabled() { UNBUILT(); }

void EditorTemplateScene::disabled() { UNBUILT(); }

void EditorTemplateScene::DrawTile(int x, int y, engine::Ref<engine::Tile> tile, bool wall) {
  UNBUILT();
}

void EditorTemplateScene::DrawTileOverlay(int x, int y, engine::Ref<engine::Tile> tile) {
  UNBUILT();
}

void EditorTemplateScene::ClearTilemap() { UNBUILT(); }
