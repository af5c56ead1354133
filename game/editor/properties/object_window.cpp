#include "game/editor/properties/object_window.h"

#include <optional>

#include "engine/core/routine.h"
#include "engine/core/types/type.h"
#include "engine/scene/scene.h"
#include "engine/storage/texts.h"
#include "engine/ui/control.h"
#include "game/camp/people/npc.h"
#include "game/dungeon/objects/container.h"
#include "game/dungeon/usables/doors.h"
#include "game/dungeon/usables/teleports.h"
#include "game/editor/actions/previews.h"
#include "game/editor/core/editor_system.h"
#include "game/editor/forms/in_use.h"
#include "game/editor/loot/loot_table.h"
#include "game/editor/pickers/item_picker.h"
#include "game/editor/properties/links.h"
#include "game/editor/properties/object_sections.h"
#include "game/editor/rows/text_rows.h"
#include "game/editor/spawns/spawn_previews.h"
#include "game/maps/lists/catalogues.h"
#include "game/maps/placed/colours.h"
#include "game/maps/placed/object_id.h"
#include "game/maps/placed/object_override.h"
#include "game/maps/placed/placed_settings.h"

COMPONENT(InEditor_UI_ObjectProperties, zoneColorPickerDialogTemplate, _containerLootPanelTemplate,
          _itemPickerPrefab, _itemPickerParent, _btnCopyProperties, _btnPasteProperties,
          _linkedObjectPickerRow, CopyPropertiesToClipboard, PastePropertiesFromClipboard)

using engine::Ref;
using Properties = InEditor_UI_ObjectProperties;
using Thing = Properties::Thing;
using Snapshots = QD_ObjectScenarioPropertiesSnapshotUtility;
using Looks = QD_ObjectVisualColorEditorUtility;
using Inactive = engine::SceneObject::Inactive;

static std::optional<QD_ObjectScenarioPropertiesSnapshot> clipboard;  // shared by all windows

void Properties::created() {
  if (!_linkedObjectPickerRow && contentRoot)
    _linkedObjectPickerRow = contentRoot->child("Properties_SelectGO");
  _providers = allObjectPropertiesProviders();
}

// --- Showing objects ---

void Properties::ShowProperties(const Thing& object) {
  QD_ScenarioSpawnObjectEntryPreviewSession::CloseAndSyncIfNotTarget(object);
  QD_ScenarioEditObjectPropertiesPreviewSession::CloseAndSyncIfNotTarget(object);
  stop(refresh_);
  if (!this->object().isActive() || object != _selectedObject) {
    closeInnerWindows();  // for the previous object
    Show(ResolvePropertiesHeader(object));
  }
  _selectedObject = object;
  _activeContainerLootTarget = {};
  _activeContainerLootProps = {};
  if (_containerLootPanelInstance) _containerLootPanelInstance->UnbindLootList();
  _containerLootPanelInstance = {};
  ClearDynamicRows();
  ConfigureLinkedObjectPickerRow(object);
  if (!object) return;
  Looks::SeedSessionFromScene(object);
  for (const auto& provider : _providers)
    if (provider->CanHandle(object)) provider->BuildForm(object, *this);
  AppendScenarioIdentitySection(object);
  visit_.show({object});
  RefreshPropertiesClipboardButtons();
  UpdateLinesColor();
}

void Properties::RefreshSelectedObjectProperties() {
  stop(refresh_);
  if (!isInUse(object())) return ShowProperties(_selectedObject);
  refresh_ = start(onceUnused(&object(), [this] { ShowProperties(_selectedObject); }));
}

void Properties::RefreshIfOpen() {
  if (object().isActiveInHierarchy()) RefreshSelectedObjectProperties();
}

void Properties::Changed() { visit_.changed(); }

// Closes the window if the object has left the map, for example by undo.
void Properties::frame() {
  if (visit_.isOver()) CloseUnconditionally();
}

void Properties::disabled() { visit_.end(); }

std::string Properties::ResolvePropertiesHeader(const Thing& object) {
  Thing root;
  const std::string name = readableName(
      UniqueObjOnScene::TryGetEditorPlacedSavingRoot(object, root) ? templateOf(root) : object);
  return name.empty() ? "Object" : name;
}

// --- Links ---

// Containers can have an owner, if there are any characters on the map.
bool Properties::RequiresLinkedObjectPicker(const Thing& object) {
  if (!object || object->isIsolated()) return false;  // previews of actions cannot have links
  return object->get<UO_ManualTeleport>() || object->get<UO_Door>() ||
         (object->get<Container>() && engine::findFirst<NPC>());
}

void Properties::ConfigureLinkedObjectPickerRow(const Thing& object) {
  if (!_linkedObjectPickerRow) return;
  _linkedObjectPickerRow->setActive(RequiresLinkedObjectPicker(object));
  const auto row = _linkedObjectPickerRow->get<InEditor_UI_DynamicFormSummaryButtonRow>();
  if (!row || !_linkedObjectPickerRow->isActive()) return;
  std::string label, value;
  if (const auto teleport = object->get<UO_ManualTeleport>()) {
    label = "Linked exit:";
    if (teleport->targetTeleport) value = readableName(&teleport->targetTeleport->object());
  } else if (const auto door = object->get<UO_Door>()) {
    label = "Required key:";
    const auto key = InEditor_EditorItemCatalog::TryGetItemByName(door->keyID);
    value = key ? InEditor_EditorItemCatalog::GetDisplayName(key) : door->keyID;
  } else {
    label = engine::texts::translate("UI/MapEditor/Owner");
    if (const auto owner = object->get<Container>()->Master) value = readableName(&owner->object());
  }
  row->Setup(label, value.empty() ? "- NONE -" : value,
             engine::texts::translate("UI/MapEditor/Choose"), [this] { Btn_SelectObject(); });
}

void Properties::Btn_SelectObject() {
  const auto system = InEditor_System::Instance;
  if (!_selectedObject || !system || !system->Window_ObjectsList) return;
  system->Window_ObjectsList->ShowObjectsList(_selectedObject);
  OpenSubWindow(system->Window_ObjectsList);
}

// --- Item picker ---

Ref<InEditor_UI_EditorItemPickerWindow> Properties::EnsureItemPickerWindow() {
  if (!_itemPickerInstance)
    _itemPickerInstance = InEditor_UI_EditorItemPickerWindow::make(
        _itemPickerPrefab, _itemPickerParent ? _itemPickerParent : Thing(&object()),
        "[ObjectProperties]");
  return _itemPickerInstance;
}

// --- Clipboard ---

Properties::Targets Properties::targets() const {
  if (!_selectedObject) return {};
  Targets all;
  all.container = _selectedObject->getInChildren<Container>(Inactive::Include);
  if (all.container)
    all.loot =
        QD_ContainerGuaranteedLootUtility::EnsureEditorProperties(_selectedObject, all.container);
  all.isTrap = offersTrap(_selectedObject);
  all.hasLooks = offersLooks(_selectedObject);
  return all;
}

void Properties::CopyPropertiesToClipboard() {
  const Targets from = targets();
  if (!from.any()) return;
  auto& copied = clipboard.emplace();
  if (from.container)
    Snapshots::CaptureSnapshotFromEditorProperties(from.loot, from.container, copied);
  if (from.isTrap) {
    Snapshots::CaptureTrapDamageToSnapshot(_selectedObject, copied);
    Snapshots::CaptureTrapAnimationToSnapshot(_selectedObject, copied);
  }
  if (from.hasLooks) {
    Snapshots::CaptureObjectSpriteColorToSnapshot(_selectedObject, copied);
    Snapshots::CaptureObjectLightColorToSnapshot(_selectedObject, copied);
  }
  RefreshPropertiesClipboardButtons();
}

bool Properties::CanPastePropertiesToSelection() const {
  const Targets to = targets();
  return clipboard && to.any() &&
         Snapshots::SnapshotHasPasteableContentForTarget(*clipboard, bool(to.container), to.isTrap,
                                                         to.hasLooks);
}

void Properties::PastePropertiesFromClipboard() {
  if (!CanPastePropertiesToSelection()) return;
  const Targets to = targets();
  if (to.container && (clipboard->hasLoot() || clipboard->containerHpConfigured))
    Snapshots::ApplySnapshotToEditorProperties(to.loot, to.container, *clipboard);
  if (to.isTrap) {
    Snapshots::ApplySnapshotTrapDamageToEditor(_selectedObject, *clipboard);
    Snapshots::ApplySnapshotTrapAnimationToEditor(_selectedObject, *clipboard);
  }
  if (to.hasLooks) {
    Looks::ClearSession(_selectedObject);
    Snapshots::ApplySnapshotObjectSpriteColorToEditor(_selectedObject, *clipboard);
    Snapshots::ApplySnapshotObjectLightColorToEditor(_selectedObject, *clipboard);
  }
  Changed();
  RefreshSelectedObjectProperties();
}

void Properties::RefreshPropertiesClipboardButtons() {
  if (_btnCopyProperties) _btnCopyProperties->interactable(targets().any());
  if (_btnPasteProperties) _btnPasteProperties->interactable(CanPastePropertiesToSelection());
}
