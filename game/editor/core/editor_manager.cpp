/*
 * Prepares the lists of things and tiles that the editor offers, resets the data of the open map,
 * and removes or finds things on it. created() loads and sorts the lists first; started() builds
 * dropdowns and axis handles, and only if the editor's window exists. Things on the map are
 * children of separate parents for objects, prefabs, creatures and items. The first child of
 * ItemsParent is not treated as an item, so clearing and searching both start after it.
 */
#include "game/editor/core/editor_manager.h"

#include <algorithm>

#include "engine/core/date.h"
#include "engine/core/random.h"
#include "engine/core/types/type.h"
#include "engine/scene/children.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "game/editor/core/editor_system.h"
#include "game/editor/view/editor_camera.h"
#include "game/foundation/players_language.h"
#include "game/items/drop.h"
#include "game/items/item.h"
#include "game/maps/lists/prefabs.h"
#include "game/monsters/saveable.h"

COMPONENT(InEditor_Manager, ObjectsParent, PrefabsParent, CreaturesParent, ItemsParent, AllTabs,
          TabsBody, TileButtonPrefab, TileButtonParent, ObjButtonParent, CreaturesButtonParent,
          ItemsButtonParent, btnImage_default, btnImage_selected, tileBtnBG_Wall, tileBtnBG_Floor,
          dd_Objects, dd_Creatures, dd_Items, itemsPreviewRoot, ObjectsSystem, ObjectsContainers,
          ObjectsEnvironment, ObjectsTraps, ObjectsInteractive, ObjectsLighting, ObjectsSpecial,
          ObjectsOther, AllMobsList, ItemsCoinsAndSpheres, ItemsHead, ItemsBody, ItemsWeapon,
          ItemsSecondHand, ItemsRing, ItemsUsable, ItemsArtifact, ItemsPassive, ItemsKey,
          ItemsOther, tilemap_Walls, tilemap_FloorPrefab, brushPrefab, brushButtons, tileBtnMods,
          tgl_drawOverOtherLayers, tgl_drawOverWalls, tileLayerBtnRoot, tileLayerBtnPrefab,
          layerFlashTile, tileLayerFlashColor, selectionBox, shadowPrefab, shadowsParent,
          SelectorPrefab, axisRoot, MoveAxisPrefab, RotationAxisPrefab, ScaleAxisPrefab,
          selectableObjects, SelectionZoneMaterial, btn_Copy, btn_Cut, btn_Paste, DebugMessages,
          SelectTab, SwitchBrushSize, ChangeTilesMod, Toggle_DrawOverOtherLayers,
          Toggle_DrawOverWalls, Btn_Undo, Btn_Redo, Command_Copy, Command_Cut, Command_Paste,
          Command_Duplicate)

using engine::Ref;
using engine::SceneObject;

Ref<InEditor_Manager> InEditor_Manager::Instance;

// --- Start ---

void InEditor_Manager::created() {
  Instance = this;
  if (const auto decorations = PrefabsDatabase::Instance())
    ObjectsDecorations = decorations->GetPrefabs();
  // Has to follow the loading of the decorations, which are sorted along with the other lists.
  SortArrays();
  if (const auto registry = TilesDatabase::Instance())
    for (const QD_Tile& tile : registry->tilesDatabase)
      _tilesList.push_back(std::make_shared<const QD_Tile>(tile));
  // Tiles with the same index keep their order from the database.
  std::ranges::stable_sort(_tilesList, {}, [](const TileRef& tile) { return tile->index; });
}

void InEditor_Manager::started() {
  if (!InEditor_System::exists()) return;  // maps can be read and written without the window
  InitializeDropdowns();
  restoreToggles();
  // Pairs each model with the member that receives its copy. A model that is not set is skipped
  // and leaves its handle empty, so code that uses a handle has to allow for that.
  for (const auto& [model, handle] :
       {std::pair(&MoveAxisPrefab, &MoveAxis), std::pair(&RotationAxisPrefab, &RotateAxis),
        std::pair(&ScaleAxisPrefab, &ScaleAxis)}) {
    if (!*model) continue;
    *handle = engine::spawn(*model, axisRoot);
    (*handle)->setActive(false);
    // Only the child named "parts" is registered for scaling with the zoom, not the handle itself.
    InEditor_CameraController::Instance->_scaleWithZoom.push_back((*handle)->child("parts"));
  }
  restoreTab();
  RefreshClipboardActionButtonsState();
}

void InEditor_Manager::SortArrays() {
  for (Templates* list :
       {&ObjectsSystem, &ObjectsContainers, &ObjectsEnvironment, &ObjectsTraps, &ObjectsInteractive,
        &ObjectsLighting, &ObjectsSpecial, &ObjectsOther, &ObjectsDecorations, &AllMobsList})
    std::ranges::stable_sort(*list, {}, [](const Thing& model) { return model->name; });
  // Mobs without a SavingObject are taken out of the list, so they are not offered to the author.
  std::erase_if(AllMobsList, [](const Thing& model) { return !model->get<SavingObject>(); });
}

// --- The open map ---

void InEditor_Manager::ResetManifestForNewMap() {
  MapManifestId = engine::newGuid();
  MapManifestTitle = inPlayersLanguage("Untitled");
  MapManifestDescription.clear();
  MapManifestAuthor.clear();
  MapManifestBaseLanguage = engine::texts::language();
  MapManifestTags.clear();
  // Resetting leaves the difficulty and the minutes without a value, which is distinct from zero.
  MapManifestDifficulty.reset();
  MapManifestEstimatedMinutes.reset();
  // One reading of the clock serves both, so a new map has equal creation and update times.
  MapCreatedAtUtc = MapUpdatedAtUtc = engine::Date::utc().toIso();
}

// childCount is the number of leading children to keep: 0 removes all of them and 1 spares the
// first. An empty parent is ignored.
void InEditor_Manager::DestroyChildsAfter(const Thing& parent, int childCount) {
  if (parent) engine::destroyChildren(*parent, childCount);
}

void InEditor_Manager::RemoveAllObjects() {
  // The selection is dropped while its objects still exist, or it would go on referring to
  // destroyed ones.
  if (!SelectedObjects.empty()) SelectOnly({});
  for (const auto& parent : {ObjectsParent, PrefabsParent, CreaturesParent})
    DestroyChildsAfter(parent, 0);
  // Keeps the first child, which FindObjectOnScene() skips as well.
  DestroyChildsAfter(ItemsParent, 1);
}

// --- Items used by things on the map ---

Ref<SO_Item> InEditor_Manager::GetKeyItem(const std::string& keyID) const {
  for (const auto& item : ItemsKey)
    if (item->Name == keyID) return item;
  return {};
}

// Items are matched by name, so a different SO_Item object with an equal name is found too.
// Children without an ItemDrop, or whose drop has no item, are passed over, and the first match in
// child order is returned.
InEditor_Manager::Thing InEditor_Manager::FindObjectOnScene(const Ref<SO_Item>& item) const {
  if (!item) return {};
  for (int i = 1; i < ItemsParent->childCount(); ++i) {
    const auto drop = ItemsParent->child(i)->get<ItemDrop>();
    if (drop && drop->item && drop->item->Name == item->Name) return ItemsParent->child(i);
  }
  return {};
}
