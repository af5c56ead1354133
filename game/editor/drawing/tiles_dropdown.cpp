/*
 * Offers the tiles for filling a new map in a dropdown and remembers the chosen one.
 * RefreshForNewMapFill builds the list for a mode and keeps or resets the choice. ShowDropdown
 * turns the list into buttons, and a click on one leads through SelectTile to the preview picture.
 * Buttons refer to tiles by their position in AllTiles, where null stands for no walls. A static
 * reference shared by the dropdowns lets one that opens close the one open before.
 */
#include "game/editor/drawing/tiles_dropdown.h"

#include <algorithm>

#include "engine/core/log.h"
#include "engine/core/types/type.h"
#include "engine/render/picture.h"
#include "engine/render/tilemap.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "engine/ui/control.h"
#include "engine/ui/graphic.h"
#include "game/editor/core/editor_manager.h"
#include "game/foundation/players_language.h"
#include "game/ui/kit/tooltip.h"

COMPONENT(InEditor_TilesDropdown, _dd, dButPrefab, colorSelected, colorNotSelected, _newMapFillMode,
          _previewImage, _emptyWallIcon, _emptyWallTip, ShowDropdown, HideDropdown)

using engine::Ref;

Ref<InEditor_TilesDropdown> InEditor_TilesDropdown::s_openDropdown;

// --- Available tiles ---

void InEditor_TilesDropdown::BuildTileListForMode() {
  AllTiles.clear();
  const auto editor = InEditor_Manager::Instance;
  if (!editor) return;
  switch (_newMapFillMode) {
    case NewMapFillMode::AllPaletteTiles:
      AllTiles = editor->GetQdTilesForNewMapFill();
      break;
    case NewMapFillMode::FloorOnly:
      AllTiles = editor->GetQdTilesForNewMapFloorFill();
      break;
    case NewMapFillMode::WallsWithEmptyOption:
      AllTiles = editor->GetQdTilesForNewMapWallFill();
      // The null entry goes to the front, so the first wall moves from position 0 to 1.
      AllTiles.insert(AllTiles.begin() + EmptyWallListIndex, nullptr);
  }
}

void InEditor_TilesDropdown::RefreshForNewMapFill(std::optional<NewMapFillMode> mode) {
  // Without an argument the present mode stays.
  _newMapFillMode = mode.value_or(_newMapFillMode);
  BuildTileListForMode();
  engine::log::info(
      "[InEditor/NewMap/Dropdown] RefreshForNewMapFill mode=" + engine::enumName(_newMapFillMode) +
      ": count=" + std::to_string(AllTiles.size()) + ", go=" + object().name);
  // In FloorOnly mode a refresh resets the choice. In the other modes it survives if the rebuilt
  // list has the same tile at the same position.
  if (_newMapFillMode == NewMapFillMode::FloorOnly || !isChoiceListed()) ApplyDefaultSelection();
  UpdatePreviewSprite();
}

bool InEditor_TilesDropdown::isChoiceListed() const {
  if (selectedTile >= std::ssize(AllTiles)) return false;
  // Position 0 is also the initial value, so only the flag shows that having no walls was really
  // chosen.
  if (offersNoWalls() && selectedTile == EmptyWallListIndex) return _emptyWallFillChosen;
  const TileRef& listed = AllTiles[std::size_t(selectedTile)];
  return listed && _selectedFillQdTile && listed->index == _selectedFillQdTile->index;
}

// Selects a floor or wall, never the entry without walls.
void InEditor_TilesDropdown::ApplyDefaultSelection() {
  selectedTile = 0;
  _selectedFillQdTile = nullptr;
  _emptyWallFillChosen = false;
  // With walls on offer this takes the first real tile, at position 1 after the null entry. The
  // other modes pass over walls. If nothing fits, no tile is selected.
  const auto first = std::ranges::find_if(AllTiles, [&](const TileRef& tile) {
    return tile && (offersNoWalls() || tile->GetTileType() != TilesType::Walls);
  });
  if (first == AllTiles.end()) return;
  selectedTile = int(first - AllTiles.begin());
  _selectedFillQdTile = *first;
}

// --- List ---

void InEditor_TilesDropdown::ShowDropdown() {
  if (AllTiles.empty()) RefreshForNewMapFill();
  // The same button opens and closes the list.
  if (_dd->isActiveInHierarchy()) return HideDropdown();
  // Must precede the assignment below, or this dropdown would hide itself instead of the other
  // one.
  if (s_openDropdown) s_openDropdown->HideDropdown();
  s_openDropdown = this;
  _dd->setActive(true);
  InEditor_Manager::DestroyChildsAfter(_dd, 0);
  for (int i = 0; i < std::ssize(AllTiles); ++i) addEntry(i);
}

void InEditor_TilesDropdown::addEntry(int index) {
  const auto entry = engine::spawn(dButPrefab, _dd);
  // The index is captured by value, and SelectTile checks it against the list as it is when the
  // click comes.
  entry->get<engine::Button>()->onClick.add(
      this, std::function<void()>([=, this] { SelectTile(index); }));
  const auto icon = entry->child(0)->get<engine::Image>();
  icon->picture = TileButtonIcon(index);
  icon->setEnabled(bool(icon->picture));
  entry->get<engine::Image>()->colour = index == selectedTile ? colorSelected : colorNotSelected;
  entry->name = TileButtonTipText(index);
  entry->get<TipOnSelect>()->customText = inPlayersLanguage(entry->name);
}

void InEditor_TilesDropdown::HideDropdown() {
  // Also runs from destroyed(), when the list object may be gone already.
  if (_dd) _dd->setActive(false);
  // Closing a dropdown must not forget another one that is open.
  if (s_openDropdown == this) s_openDropdown = {};
}

void InEditor_TilesDropdown::SelectTile(int index) {
  if (index < 0 || index >= std::ssize(AllTiles)) return;
  selectedTile = index;
  _selectedFillQdTile = AllTiles[std::size_t(index)];
  // A null tile is taken to be the entry without walls. The flag tells this apart from having no
  // choice.
  _emptyWallFillChosen = !_selectedFillQdTile;
  UpdatePreviewSprite();
  HideDropdown();
}

// --- Appearance ---

void InEditor_TilesDropdown::UpdatePreviewSprite() {
  // TileButtonIcon does not check its index, so an empty list has to be caught here.
  _previewImage->picture = AllTiles.empty() ? Ref<engine::Picture>() : TileButtonIcon(selectedTile);
  _previewImage->setEnabled(bool(_previewImage->picture));
}

Ref<engine::Picture> InEditor_TilesDropdown::TileButtonIcon(int index) const {
  const TileRef& tile = AllTiles[std::size_t(index)];
  return tile ? tile->GetTileIcon() : _emptyWallIcon;
}

std::string InEditor_TilesDropdown::TileButtonTipText(int index) const {
  const TileRef& tile = AllTiles[std::size_t(index)];
  if (!tile) return engine::texts::tryTranslate(_emptyWallTip).value_or(_emptyWallTip);
  const std::string number = std::to_string(tile->index);
  // A tile with the name Moss and index 12 gives "Moss [12]". Without a name, a wall gives "Тайл
  // #12 (стена)".
  if (tile->tile && !tile->tile->name.empty()) return tile->tile->name + " [" + number + "]";
  // Indexed by the number of the tile type, so the order has to match TilesType, and a new type
  // needs a word here.
  const char* kinds[] = {"пол", "оверлей", "стена"};
  return "Тайл #" + number + " (" + kinds[int(tile->GetTileType())] + ")";
}
