// InEditor_Manager: floor layers.
#include <algorithm>

#include "engine/core/time.h"
#include "engine/render/tilemap.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/rect_transform.h"
#include "game/editor/core/editor_log.h"
#include "game/editor/core/editor_manager.h"
#include "game/editor/drawing/layer_button.h"
#include "game/foundation/keys/maps.h"
#include "game/foundation/lists.h"
#include "game/foundation/prefs.h"
#include "game/maps/model/map_model.h"

using engine::Ref;

// --- Buttons ---

void InEditor_Manager::UpdateTileLayerButtons() {
  if (!CurrentMap)
    return QD_Editor::LogWarning("UpdateTileLayerButtons ERROR! Current Map is EMPTY!");
  DestroyChildsAfter(tileLayerBtnRoot, 0);
  tileLayerBtns.clear();
  for (int i = 0; i < CurrentMap->LayersCountCurrent(); ++i) {
    const auto button = engine::spawn(tileLayerBtnPrefab, tileLayerBtnRoot);
    tileLayerBtns.push_back(button->get<InEditor_UI_LayerButton>());
    tileLayerBtns.back()->SetAsLayerButton([this, i] { ChangeTileFloorLayer(i); },
                                           CurrentMap->layersData[std::size_t(i)]);
  }
  CheckTilemapsCount();
  for (const auto& floor : tilemap_Floor)
    floor->object().setActive(true);  // the new buttons show them as visible
  if (CurrentMap->LayersCountCurrent() < mostFloors)
    engine::spawn(tileLayerBtnPrefab, tileLayerBtnRoot)
        ->get<InEditor_UI_LayerButton>()
        ->SetAsPlusButton([this] { AddTileFloorLayer(); });
  ChangeTileFloorLayer(_tileFloorLayer);
}

void InEditor_Manager::ChangeTileFloorLayer(int layerIndex) {
  const int layers = CurrentMap ? CurrentMap->LayersCountCurrent() : 0;
  _tileFloorLayer = std::clamp(layerIndex, 0, std::max(0, layers - 1));
  for (int i = 0; i < std::ssize(tileLayerBtns); ++i)
    tileLayerBtns[std::size_t(i)]->SetSelectedState(i == _tileFloorLayer);
  flashLayer(layerIndex);
  FileBasedPrefs::SetInt(keys::editor_tileFloorLayer, _tileFloorLayer);
}

// --- Layers ---

void InEditor_Manager::AddTileFloorLayer() {
  if (!CurrentMap) return QD_Editor::LogWarning("AddTileFloorLayer ERROR! Current Map is EMPTY!");
  CurrentMap->AddLayer();
  UpdateTileLayerButtons();
}

void InEditor_Manager::ModifyLayerIndex(const Layer& layer, bool up) {
  if (!CurrentMap->ModifyLayerIndex(layer, up)) return;
  RedrawMap();
  UpdateTileLayerButtons();
}

void InEditor_Manager::RemoveLayer(const Layer& layer) {
  if (!contains(CurrentMap->layersData, layer)) return;
  CurrentMap->RemoveLayer(layer);
  engine::destroy(Ref<engine::SceneObject>(&tilemap_Floor.back()->object()));
  tilemap_Floor.pop_back();
  RedrawMap();
  UpdateTileLayerButtons();
}

// --- Tilemaps ---

void InEditor_Manager::CheckTilemapsCount() {
  while (std::ssize(tilemap_Floor) < CurrentMap->LayersCountCurrent()) CreateTilemapFloor();
}

void InEditor_Manager::CreateTilemapFloor() {
  const int place = int(tilemap_Floor.size());
  const auto made = engine::spawn(tilemap_FloorPrefab, shadowsParent->parent());
  made->name = "TileMap_Floor [" + std::to_string(place) + "]";
  made->localPosition({0, 0, 1 - float(place)});
  tilemap_Floor.push_back(made->get<engine::Tilemap>());
  tilemap_Floor.back()->order = place;
}

void InEditor_Manager::ShowTileFloorLayer(int index, bool show) {
  const auto floor = GetTilemapByLayerIndex(index + 1, false);
  if (!floor) return;
  floor->object().setActive(show);
  if (show) flashLayer(index);
}

// --- Highlighting the cells of a layer ---

void InEditor_Manager::flashLayer(int layerIndex) {
  const auto shown =
      GetTilemapByLayerIndex(_tilesMod == TilesType::Walls ? 0 : layerIndex + 1, false);
  if (!CurrentMap || !shown) return;
  stop(flash);
  flash = start(TileLayerFlashLight(shown));
}

engine::Routine InEditor_Manager::TileLayerFlashLight(Ref<engine::Tilemap> layer) {
  const auto cover = engine::spawn(tilemap_FloorPrefab, layer->object().parent());
  const engine::OnExit end([cover] { engine::destroy(cover); });
  const auto light = cover->get<engine::Tilemap>();
  light->sortingLayer = engine::SortingLayer::Glow;
  for (const engine::Int2 cell : cellsOf(*layer)) light->set(cell, layerFlashTile);
  const auto shine = [&](float share) {
    light->colour = tileLayerFlashColor;
    light->colour.a *= std::clamp(share, 0.f, 1.f);
  };
  float share = 0;
  for (; share < 1; share += 30 * engine::time::delta()) {
    shine(share);
    co_await engine::nextPhysicsStep();
  }
  co_await engine::realSeconds(0.1);
  for (; share > 0; share -= 15 * engine::time::delta()) {
    shine(share);
    co_await engine::nextPhysicsStep();
  }
}
