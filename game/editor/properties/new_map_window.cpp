#include "game/editor/properties/new_map_window.h"

#include "engine/core/log.h"
#include "engine/core/types/type.h"
#include "engine/render/tilemap.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/dropdown.h"
#include "game/dungeon/floor/tile_layers.h"
#include "game/editor/core/editor_system.h"
#include "game/editor/drawing/tiles_dropdown.h"
#include "game/foundation/constants.h"

COMPONENT(InEditor_UI_CreateNewMapWindow, _dd_sizeX, _dd_sizeY, _dd_fillFloor, _dd_fillWalls,
          ShowUI, Btn_CreateNewMap)

static std::string DescribeFillForLog(const InEditor_TilesDropdown::TileRef& tile) {
  if (!tile) return "null";
  const std::string index = " index=" + std::to_string(tile->index);
  return (tile->tile && !tile->tile->name.empty() ? tile->tile->name : "QD_Tile") + index;
}

void InEditor_UI_CreateNewMapWindow::created() {
  std::vector<std::string> options;
  for (const auto& size : engine::enumTable<c::MapSizes>().members) {
    mapSizes.push_back(size.value);
    options.push_back(std::to_string(size.value));
  }
  for (const auto& dropdown : {_dd_sizeX, _dd_sizeY}) {
    dropdown->options = options;
    dropdown->showValue();
  }
}

void InEditor_UI_CreateNewMapWindow::ShowUI(bool show) {
  using enum InEditor_TilesDropdown::NewMapFillMode;
  _dd_fillFloor->HideDropdown();
  _dd_fillWalls->HideDropdown();
  if (show) {
    _dd_fillWalls->RefreshForNewMapFill(WallsWithEmptyOption);
    _dd_fillFloor->RefreshForNewMapFill(FloorOnly);
  }
  object().setActive(show);
}

void InEditor_UI_CreateNewMapWindow::Btn_CreateNewMap() {
  const int width = mapSizes.at(std::size_t(_dd_sizeX->value()));
  const int height = mapSizes.at(std::size_t(_dd_sizeY->value()));
  const auto floor = _dd_fillFloor->GetSelectedFillQdTile();
  const auto walls = _dd_fillWalls->GetSelectedFillQdTile();
  engine::log::info("[InEditor/NewMap/UI] кнопка создания: size=(" + std::to_string(width) + "x" +
                    std::to_string(height) + "), floor=" + DescribeFillForLog(floor) +
                    ", walls=" + DescribeFillForLog(walls) + ", noBorderWalls=" +
                    (_dd_fillWalls->IsEmptyWallFillSelected() ? "True" : "False") +
                    ", floorDd=True, wallDd=True");
  const auto system = InEditor_System::Instance;
  if (!system) return engine::log::error("[InEditor/NewMap/UI] InEditor_System.Instance == null");
  system->leaveMap([=] { system->CreateNewFile_Map(width, height, floor, walls, false); });
}
