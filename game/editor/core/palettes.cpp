// InEditor_Manager: tabs and palettes.
#include <algorithm>

#include "engine/core/log.h"
#include "engine/core/types/type.h"
#include "engine/physics/collider.h"
#include "engine/render/picture.h"
#include "engine/render/tilemap.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "engine/ui/dropdown.h"
#include "engine/ui/graphic.h"
#include "engine/ui/scroll_view.h"
#include "game/combat/creature/creature.h"
#include "game/editor/core/editor_manager.h"
#include "game/editor/core/editor_system.h"
#include "game/editor/core/object_setup.h"
#include "game/foundation/keys/maps.h"
#include "game/foundation/lists.h"
#include "game/foundation/players_language.h"
#include "game/foundation/prefs.h"
#include "game/items/item.h"
#include "game/maps/lists/catalogues.h"
#include "game/ui/kit/tooltip.h"
#include "game/ui/rows/creature_card.h"

using engine::Colour;
using engine::Ref;

namespace {

// Preference keys
constexpr char currentTabKey[] = "editor_currentTab", objectsTabKey[] = "editor_objectsTab",
               creaturesTabKey[] = "editor_creaturesTab", itemsTabKey[] = "editor_itemsTab",
               tilesTabKey[] = "editor_tilesTab";

// The chosen entry keeps its full colour, while the others are shown at half brightness.
constexpr Colour chosenTint{1, 1, 1, 1}, otherTint{0.5f, 0.5f, 0.5f, 1};

// Fills a dropdown with one option for each enum member. The tab handlers cast an option's
// position straight to the enum, so the members must be numbered from 0 in the order of the table.
template <class Category>
void offerCategories(engine::Dropdown& dropdown, const char* key) {
  dropdown.options.clear();
  for (const auto& member : engine::enumTable<Category>().members)
    dropdown.options.push_back(engine::texts::upper(inPlayersLanguage(member.name)));
  dropdown.setSilent(FileBasedPrefs::GetInt(key, 0));
  dropdown.showValue();
}

}  // namespace

// --- Tabs ---

void InEditor_Manager::InitializeDropdowns() {
  // The stored choices are put in before the handlers are attached below. No palette is built
  // here: DrawRightPanel does that for the tab that is opened.
  offerCategories<ItemsTabs>(*dd_Items, itemsTabKey);
  offerCategories<CreaturesTabs>(*dd_Creatures, creaturesTabKey);
  offerCategories<ObjectTabs>(*dd_Objects, objectsTabKey);
  dd_Items->onChanged.add(this, &InEditor_Manager::DD_ChangeItemsTab);
  dd_Creatures->onChanged.add(this, &InEditor_Manager::DD_ChangeCreaturesTab);
  dd_Objects->onChanged.add(this, &InEditor_Manager::DD_ChangeObjectTab);
}

void InEditor_Manager::restoreTab() {
  // A stored number may not fit the present tabs: with four tabs, 7 becomes 3 and -2 becomes 0.
  // AllTabs must not be empty, because clamp needs an upper bound that is not below the lower one.
  const int stored = FileBasedPrefs::GetInt(currentTabKey, 0);
  SelectTab(std::clamp(stored, 0, int(AllTabs.size()) - 1));
}

// Opens a tab: drops what was armed in the former one, marks the tab's button, shows its body and
// rebuilds its palette. The index is used both as a value of Tabs and as a position in AllTabs and
// TabsBody, so all three must have the same order.
void InEditor_Manager::SelectTab(int index) {
  if (Tabs(index) != _currentTab) {
    DrawedObject = {};
    DrawedTile = nullptr;
    ResetTilesSelection();  // otherwise, the selection's handle would move cells instead of things
  }
  // Must be set before DrawRightPanel, which chooses the palette by it, and after the comparison
  // above, which needs the former tab.
  _currentTab = Tabs(index);
  for (int i = 0; i < std::ssize(AllTabs); ++i) {
    const auto& tab = AllTabs[std::size_t(i)]->object();
    const Colour colour = i == index ? chosenTint : otherTint;
    tab.get<engine::Image>()->colour = colour;
    tab.child(0)->get<engine::Image>()->colour = colour;
  }
  for (int i = 0; i < std::ssize(TabsBody); ++i) TabsBody[std::size_t(i)]->setActive(i == index);
  DrawRightPanel();
  // The collider of the walls is only needed for placing things. Without it, drawing is faster.
  tilemap_Walls->object().get<engine::CompositeCollider>()->setEnabled(_currentTab != Tabs::Tiles);
  UpdateCursorIndicator();
  setAllActive(InEditor_System::Instance->tileTools, _currentTab == Tabs::Tiles);
  FileBasedPrefs::SetInt(currentTabKey, index);
}

// Rebuilds the open tab's palette by calling the same handlers as the dropdowns, with the stored
// category. Tiles have no dropdown here: they start with floors and a disabled brush, and only the
// floor layer is restored.
void InEditor_Manager::DrawRightPanel() {
  switch (_currentTab) {
    case Tabs::Tiles:
      InitializeAllBrushPos();
      SwitchBrushSize(int(BrushSizes::_disabled));
      ChangeTilesMod(int(TilesType::Floor));
      ChangeTileFloorLayer(FileBasedPrefs::GetInt(keys::editor_tileFloorLayer, 0));
      return FileBasedPrefs::SetInt(tilesTabKey, 0);
    case Tabs::Objects:
      return DD_ChangeObjectTab(FileBasedPrefs::GetInt(objectsTabKey, 0));
    case Tabs::Creatures:
      return DD_ChangeCreaturesTab(FileBasedPrefs::GetInt(creaturesTabKey, 0));
    case Tabs::Items:
      return DD_ChangeItemsTab(FileBasedPrefs::GetInt(itemsTabKey, 0));
    case Tabs::Something:
      return;
  }
}

// The buttons are rebuilt before the choice is cleared, because SelectObject(-1) tints the buttons
// that exist at that moment. It also resets oldIndex. Otherwise, the first click in the new
// palette could count as a second click on an entry of the old one. The handlers for creatures and
// items keep the same order.
void InEditor_Manager::DD_ChangeObjectTab(int index) {
  objTab = ObjectTabs(index);
  GenerateObjectsButton();
  SelectObject(-1);
  FileBasedPrefs::SetInt(objectsTabKey, index);
}

void InEditor_Manager::DD_ChangeCreaturesTab(int index) {
  creaturesTab = CreaturesTabs(index);
  GenerateCreaturesButton();
  SelectCreature(-1);
  FileBasedPrefs::SetInt(creaturesTabKey, index);
  engine::log::info("[EDITOR]: editor_creaturesTab: " + std::to_string(index));
}

void InEditor_Manager::DD_ChangeItemsTab(int index) {
  itemsTab = ItemsTabs(index);
  GenerateItemsButton();
  SelectItem(-1);
  FileBasedPrefs::SetInt(itemsTabKey, index);
}

// --- Creating the palettes ---

// Scrolls to the top, because the next palette may be too short to scroll.
void InEditor_Manager::clearPalette(const Thing& parent) {
  parent->getInParents<engine::ScrollView>()->value({1, 1});
  DestroyChildsAfter(parent, 0);
  // addEntry numbers entries by the size of this list, so it has to be empty for the next palette
  // to start at 0.
  tempButtons.clear();
}

// Adds a button that calls `choose` with its own position in the palette. Callers must therefore
// add entries in the order of the list in which that position is looked up later. Returns the
// entry's picture, so that the caller can still resize it.
Ref<engine::Image> InEditor_Manager::addEntry(const Thing& parent, const Ref<engine::Picture>& icon,
                                              const std::string& name,
                                              void (InEditor_Manager::*choose)(int),
                                              const std::string& title) {
  const auto entry = engine::spawn(TileButtonPrefab, parent);
  entry->name = name;
  const auto picture = entry->child(0)->get<engine::Image>();
  picture->picture = icon;
  entry->get<TipOnSelect>()->customText = title.empty() ? inPlayersLanguage(name) : title;
  const auto button = entry->get<engine::Button>();
  // Read before the button is added, so the first entry gets 0. The lambda copies the number, and
  // later entries do not change it.
  const int index = int(tempButtons.size());
  button->onClick.add(this, std::function<void()>([=, this] { (this->*choose)(index); }));
  tempButtons.push_back(button);
  return picture;
}

// Shows the tiles of the current type. Positions refer to sortedList, not to _tilesList: if the
// types are floor, wall, floor, the second floor is entry 1 here, though it is at 2 in the full
// list.
void InEditor_Manager::GenerateTileButtons() {
  clearPalette(TileButtonParent);
  sortedList = _tilesList;
  std::erase_if(sortedList, [&](const TileRef& tile) { return tile->GetTileType() != _tilesMod; });
  for (const TileRef& tile : sortedList)
    addEntry(TileButtonParent, tile->GetTileIcon(),
             tile->tile->name + " [" + std::to_string(tile->index) + "]",
             &InEditor_Manager::chooseTile);
  // The armed tile outlives a rebuild, so its new entry is marked again. If it is of another type,
  // nothing is marked, but it stays armed.
  const auto armed = std::ranges::find(sortedList, DrawedTile);
  showChoice(armed == sortedList.end() ? -1 : int(armed - sortedList.begin()));
}

void InEditor_Manager::GenerateObjectsButton() {
  using Catalogue = InEditor_ScenarioObjectCatalog;
  objects = Catalogue::GetTemplates(this, QD_ScenarioObjectCategory(objTab));
  clearPalette(ObjButtonParent);
  for (const Thing& model : objects) {
    // The picture is kept because a template can bring its own icon size, which is applied as a
    // scale.
    const auto icon = addEntry(ObjButtonParent, Catalogue::TryGetSpriteFromTemplate(model),
                               model->name, &InEditor_Manager::SelectObject, titleOf(model));
    if (const auto own = model->get<InEditor_ObjCustomProps>())
      icon->object().localScale(own->customIconSize);
  }
}

void InEditor_Manager::GenerateCreaturesButton() {
  objects = InEditor_ScenarioCreatureCatalog::GetTemplates(
      this, QD_ScenarioCreatureCategory(creaturesTab));
  clearPalette(CreaturesButtonParent);
  for (const Thing& model : objects) {
    // The creature is dereferenced without a check, so each template of this catalogue must have a
    // Creature.
    const auto creature = model->get<Creature>();
    addEntry(CreaturesButtonParent, portraitOf(*creature), model->name,
             &InEditor_Manager::SelectCreature, titleOf(model));
  }
}

// Existing drops come first. Drops of items are created when chosen.
void InEditor_Manager::GenerateItemsButton() {
  // Only the category Other has existing drops. Elsewhere the list has to be emptied, because
  // choose() subtracts its size to find the item: with 3 drops and 5 items, entries 0 to 2 are
  // drops and entry 4 is item 1.
  objects = itemsTab == ItemsTabs::Other ? ItemsCoinsAndSpheres : Templates();
  shownItems = InEditor_EditorItemCatalog::GetItems(this, QD_EditorItemCategory(itemsTab));
  clearPalette(ItemsButtonParent);
  for (const Thing& model : objects)
    addEntry(ItemsButtonParent, InEditor_ScenarioObjectCatalog::TryGetSpriteFromTemplate(model),
             model->name, &InEditor_Manager::SelectItem, titleOf(model));
  for (const auto& item : shownItems)
    addEntry(ItemsButtonParent, item->Icon, item->name, &InEditor_Manager::SelectItem,
             item->titleLocalized.text());
}

// --- Choosing ---

void InEditor_Manager::showChoice(int index) {
  for (int i = 0; i < std::ssize(tempButtons); ++i) {
    const auto face = tempButtons[std::size_t(i)]->get<engine::Image>();
    // With -1 nothing is chosen, so all entries are bright instead of all being dimmed.
    face->colour = index == -1 || i == index ? chosenTint : otherTint;
    face->picture = i == index ? btnImage_selected : btnImage_default;
  }
}

// Arms a tile for drawing. Choosing the armed tile again, or a position outside the list, disarms
// it and disables the brush. With keepCurrentBrushType, an active eraser stays active.
void InEditor_Manager::SelectTile(int index, bool keepCurrentBrushType) {
  engine::log::info("[EDITOR]: Select Tile Button: [" + std::to_string(index) + "]");
  const bool known = index >= 0 && index < std::ssize(sortedList);
  if (!known || sortedList[std::size_t(index)] == DrawedTile) index = -1;
  showChoice(index);
  const auto system = InEditor_System::Instance;
  if (index < 0) {
    DrawedTile = nullptr;
    SwitchBrushSize(int(BrushSizes::_disabled));
  } else {
    DrawedTile = sortedList[std::size_t(index)];
    // Only the first case that fits is run: leave the eraser, else enable a disabled brush at size
    // one, else rebuild a brush that has no cells.
    if (!keepCurrentBrushType && system->BrushType() == InEditor_System::BrushTypes::Eraser)
      system->Btn_ChangeBrushType(int(InEditor_System::BrushTypes::Brush));
    else if (_currentBrushSize == BrushSizes::_disabled)
      SwitchBrushSize(int(BrushSizes::one));
    else if (!brushParent || brushParent->childCount() == 0)
      UpdateBrush(0);
  }
  UpdateCursorIndicator();
  system->UpdateBrushButtonsVisual();
}

// Common part of the palettes of things. A second click on the same entry becomes -1 and disarms
// it. A call with -1 always clears the choice, even if oldIndex is already -1.
void InEditor_Manager::choose(int index) {
  if (index == oldIndex) index = -1;
  oldIndex = index;
  showChoice(index);
  DrawedObject = index >= 0 && index < std::ssize(objects) ? objects[std::size_t(index)] : Thing();
  // Positions after the last object belong to items. The other palettes do not clear shownItems,
  // but their buttons never get this far, since each of them stands for one of the objects.
  if (const int item = index - int(objects.size()); item >= 0 && item < std::ssize(shownItems))
    DrawedObject = previewOf(shownItems[std::size_t(item)]);
  // Comes after DrawedObject has its final value, so that brush and cursor are updated for the new
  // choice.
  UpdateBrush(0);
  UpdateCursorIndicator();
}

// Creates the drop that is to be placed and keeps it under itemsPreviewRoot. The drop chosen
// before is destroyed, so the caller has to replace its reference to it, as choose() does with
// DrawedObject. The last drop stays there when the choice is cleared.
InEditor_Manager::Thing InEditor_Manager::previewOf(const Ref<SO_Item>& item) {
  DestroyChildsAfter(itemsPreviewRoot, 0);
  const auto drop = item->CreateDrop();
  drop->setParent(itemsPreviewRoot);
  return drop;
}

void InEditor_Manager::SelectObject(int index) { choose(index); }
void InEditor_Manager::SelectCreature(int index) { choose(index); }
void InEditor_Manager::SelectItem(int index) { choose(index); }
