/*
 * Declares a component that lets the author pick the tile for filling a new map and reports the
 * choice to its callers. RefreshForNewMapFill sets the mode and builds the list, so it should run
 * before the choice is read. The choice consists of a position, a tile and a flag, which have to
 * change together.
 */
#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/core/component.h"

struct QD_Tile;

// A dropdown for the tile that fills a new map.
class InEditor_TilesDropdown : public engine::Component {
 public:
  NESTED_ENUM(NewMapFillMode, AllPaletteTiles = 0, FloorOnly = 1, WallsWithEmptyOption = 2)
  using TileRef = std::shared_ptr<const QD_Tile>;

  engine::Ref<engine::SceneObject> _dd;         // list of tiles
  engine::Ref<engine::SceneObject> dButPrefab;  // entry; its first child shows the tile
  engine::Colour colorSelected, colorNotSelected{0.5f, 0.5f, 0.5f, 1};
  NewMapFillMode _newMapFillMode = NewMapFillMode::FloorOnly;
  engine::Ref<engine::Image> _previewImage;  // shows the selected tile
  engine::Ref<engine::Picture> _emptyWallIcon;
  std::string _emptyWallTip = "Без рамки стен";  // may be a term

  void enabled() override { HideDropdown(); }
  void destroyed() override { HideDropdown(); }

  void RefreshForNewMapFill(std::optional<NewMapFillMode> mode = {});
  void ShowDropdown();
  void HideDropdown();
  void SelectTile(int index);
  TileRef GetSelectedFillQdTile() const { return _selectedFillQdTile; }
  // Separates the two reasons for a null result of GetSelectedFillQdTile: true means that no walls
  // are wanted, false that nothing is selected.
  bool IsEmptyWallFillSelected() const { return _emptyWallFillChosen; }

 private:
  static constexpr int EmptyWallListIndex = 0;
  static engine::Ref<InEditor_TilesDropdown> s_openDropdown;

  bool offersNoWalls() const { return _newMapFillMode == NewMapFillMode::WallsWithEmptyOption; }
  bool isChoiceListed() const;
  void BuildTileListForMode();
  void ApplyDefaultSelection();
  void UpdatePreviewSprite();
  void addEntry(int index);
  std::string TileButtonTipText(int index) const;
  engine::Ref<engine::Picture> TileButtonIcon(int index) const;

  std::vector<TileRef> AllTiles;  // null: no walls
  // Position in AllTiles. Its tile may differ once the list is rebuilt, which isChoiceListed
  // tests.
  int selectedTile = 0;
  TileRef _selectedFillQdTile;
  bool _emptyWallFillChosen = false;
};
