// InEditor_UI_ScenarioActionWindow: lists of spawned creatures and objects.
#include "engine/core/log.h"
#include "engine/scene/scene.h"
#include "engine/storage/texts.h"
#include "engine/storage/trimmed.h"
#include "game/editor/actions/action_window.h"
#include "game/editor/actions/binding.h"
#include "game/editor/actions/list_hierarchy.h"
#include "game/editor/actions/shown_rows.h"
#include "game/editor/core/editor_manager.h"
#include "game/editor/events/list_rows.h"
#include "game/editor/pickers/scenario_pickers.h"
#include "game/editor/spawns/spawn_entries.h"
#include "game/editor/spawns/spawn_panel.h"
#include "game/editor/spawns/spawn_previews.h"
#include "game/maps/lists/catalogues.h"
#include "game/maps/placed/spawn_entry.h"
#include "game/scenario/model/spawn_list.h"

using engine::Ref;
using Editor = InEditor_UI_ScenarioActionWindow;
using Catalogue = InEditor_ScenarioObjectCatalog;
using Creatures = QD_ScenarioSpawnCreatureDataUtility;
using Entry = std::shared_ptr<QD_SpawnObjectEntryData>;
using Objects = QD_ScenarioSpawnObjectDataUtility;
using Row = InEditor_UI_ScenarioSpawnCreatureRowItem;

namespace {

constexpr std::size_t mostObjects = std::size_t(Objects::MaxObjectEntriesPerAction);

QD_List<QD_SpawnObjectEntryData> s_spawnObjectsClipboard;

}  // namespace

// --- Creatures ---

void Editor::EnsureSpawnCreatureEntriesEditor() {
  if (_spawnCreatureEntriesEditor) return;
  _spawnCreatureEntriesEditor = std::make_shared<QD_SpawnCreatureEntriesListEditor>(
      _spawnCreaturesPanel, [this] { return EnsureSpawnCreaturePickerWindow(); },
      [this](const Ref<InEditor_UI_Window>& window) { OpenSubWindow(window); },
      [this] { return SuppressFormCallbacks(); }, [this] { NotifySpawnEntriesChanged(); },
      [this](int index) { OpenSpawnCreatureEntryProperties(index); });
}

void Editor::RefreshSpawnCreaturesSection() {
  if (_data && _data->type == ActionTypes::SpawnCreature) {
    EnsureSpawnCreatureEntriesEditor();
    if (Creatures::NormalizeSpawnListSource(_data->spawnListSource) ==
        QD_SpawnCreatureListSource::InlineEntries) {
      _spawnCreatureEntriesEditor->ConfigureHints(
          "Add rows with +. Shared spawn settings are configured above and in Behaviors.",
          "Each row is creature type and amount; use Properties for death loot and variable link. "
          "Target, delay and behaviors are shared.");
      const std::shared_ptr<QD_SpawnCreatureEntriesListEditor::Entries> entries(
          _data, &_data->spawnCreatureEntries);
      return _spawnCreatureEntriesEditor->Bind(entries, _data->spawnEntryMode, true, false, true,
                                               false);
    }
    _spawnCreatureEntriesEditor->Clear();
  }
  showObjectEntries();
}

void Editor::NotifySpawnEntriesChanged() {
  RefreshSpawnCreaturesSection();
  notify();
}

void Editor::OpenSpawnCreatureEntryProperties(int index) {
  if (!_data || index < 0 || index >= int(_data->spawnCreatureEntries.size())) return;
  const auto& entry = _data->spawnCreatureEntries[std::size_t(index)];
  if (entry && !QD_ScenarioSpawnCreatureEntryPreviewSession::TryOpen(
                   entry, [this] { NotifySpawnEntriesChanged(); }))
    engine::log::warning(
        "[ScenarioActionWindow] Could not open creature properties for spawn row #" +
        std::to_string(index) + ".");
}

Ref<InEditor_UI_ScenarioCreaturePickerWindow> Editor::EnsureSpawnCreaturePickerWindow() {
  return ensureWindow(_spawnCreaturePickerInstance, _spawnCreaturePickerPrefab,
                      _spawnCreaturePickerParent);
}

// --- Objects ---

// Called for each list, because creatures and objects share the panel's buttons.
void Editor::EnsureSpawnCreaturesPanelListenersBound() {
  const auto& panel = _spawnCreaturesPanel;
  if (!panel) return;
  panel->bind({[this] { OnAddSpawnCreatureEntryClicked(); },
               [this] { CopySpawnCreaturesToClipboard(); },
               [this] { PasteSpawnCreaturesFromClipboard(); }});
}

void Editor::ClearSpawnCreatureRows() {
  if (_spawnCreaturesPanel && _spawnCreaturesPanel->ListRoot())
    shown_rows::make<Row>(_spawnCreaturesPanel->ListRoot(), {}, 0);
}

void Editor::showObjectEntries() {
  const auto& panel = _spawnCreaturesPanel;
  const bool isShown = _data && _data->type == ActionTypes::SpawnObject;
  EnsureSpawnCreaturesPanelListenersBound();
  if (!panel) {
    if (isShown)
      engine::log::warning(
          "[ScenarioActionWindow] Для действия SpawnCreature назначь _spawnCreaturesPanel.");
    return;
  }
  panel->object().setActive(isShown);
  const Root parent =
      isShown ? QD_ScenarioUiSpawnHierarchy::ResolveListParent(
                    panel->ListRoot(), {}, &panel->object(), "SpawnCreaturesPanel List Root")
              : Root();
  if (!parent || !panel->RowPrefab()) {
    ClearSpawnCreatureRows();
    if (isShown)
      panel->hint(
          "Назначь List Root (или оставь пустым — родитель возьмётся от панели), префаб "
          "InEditor_UI_ScenarioSpawnCreatureRowItem.");
    panel->RefreshColumnHeaders({}, 0, false);
    panel->RefreshListScrollRaycastTarget(true);
    return;
  }

  auto& entries = _data->spawnObjectEntries;
  const auto rows = shown_rows::make<Row>(parent, panel->RowPrefab(), entries.size());
  for (std::size_t i = 0; i < rows.size(); ++i) showObjectEntry(*rows[i], int(i));
  const float width = ResolveSpawnCreatureReferenceRowWidth(parent, panel->RowPrefab());
  for (const auto& row : rows) row->RefreshTableLayout();
  panel->RefreshColumnHeaders({.ShowCountColumn = true}, width, true,
                              engine::texts::translate("UI/MapEditor/SpawnedObject").c_str());
  panel->RefreshListScrollRaycastTarget(entries.empty());
  panel->hint(entries.empty()
                  ? "Add rows with +. Shared spawn settings are configured above."
                  : "Each row is object type and amount; use Properties for container loot. "
                    "Target and delay are shared.");
  panel->allow({.add = entries.size() < mostObjects,
                .copy = !entries.empty(),
                .paste = !s_spawnObjectsClipboard.empty()});
}

void Editor::showObjectEntry(Row& row, int index) {
  Entry& entry = _data->spawnObjectEntries[std::size_t(index)];
  if (!entry) entry = std::make_shared<QD_SpawnObjectEntryData>();
  const auto at = [this, entry, index](void (Editor::*act)(int)) {
    return
        [=, this] { (this->*act)(shown_rows::placeOf(_data->spawnObjectEntries, entry, index)); };
  };
  Row::Entry shown;
  shown.summaryWithoutCount = FormatSpawnEntryShortName(entry->prefabPath);
  if (entry->hasLoot()) shown.summaryWithoutCount += " [loot]";
  if (QD_ScenarioObjectVariableEditorUtility::HasVariableBinding(*entry))
    shown.summaryWithoutCount += " [var]";
  shown.icon = TryGetObjectSpriteForSpawnRowPrefabPath(entry->prefabPath);
  shown.count = Creatures::NormalizeCount(entry->count);
  shown.onOpen = at(&Editor::OpenSpawnEntryPickerForReplace);
  shown.onDelete = at(&Editor::RemoveSpawnEntryAt);
  shown.onCountCommitted = [this, entry](int count) {
    entry->count = count;
    NotifySpawnEntriesChanged();
  };
  shown.onProperties = at(&Editor::OpenSpawnObjectEntryProperties);
  shown.showPropertiesButton =
      QD_ScenarioSpawnObjectEntryLootUtility::PrefabHasContainer(entry->prefabPath);
  shown.columnVisibility = {.ShowCountColumn = true};
  row.ConfigureAsSpawnObjectEntryRow(shown);
}

std::string Editor::FormatSpawnEntryShortName(const std::string& path) {
  return QD_SpawnCreatureEntriesListEditor::FormatSpawnEntryShortName(path);
}

Editor::Icon Editor::TryGetObjectSpriteForSpawnRowPrefabPath(const std::string& path) {
  const auto editor = InEditor_Manager::Instance;
  return editor ? Catalogue::TryGetSpriteFromTemplate(
                      Catalogue::TryGetTemplateByStoredPath(editor, path))
                : Icon();
}

float Editor::ResolveSpawnCreatureReferenceRowWidth(const Root& rowsParent,
                                                    const Root& rowTemplate) {
  return QD_SpawnCreatureEntriesListEditor::ResolveReferenceRowWidth(rowsParent, rowTemplate);
}

// --- Changing objects ---

void Editor::OnAddSpawnCreatureEntryClicked() {
  if (!SuppressFormCallbacks() && _data && _data->type == ActionTypes::SpawnObject &&
      _data->spawnObjectEntries.size() < mostObjects)
    OpenSpawnObjectPickerForAdd();
}

Ref<InEditor_UI_ScenarioObjectPickerWindow> Editor::EnsureSpawnObjectPickerWindow() {
  if (!_spawnObjectPickerInstance && !_spawnObjectPickerPrefab)
    _spawnObjectPickerInstance = engine::findFirst<InEditor_UI_ScenarioObjectPickerWindow>(
        engine::SceneObject::Inactive::Include);
  return ensureWindow(_spawnObjectPickerInstance, _spawnObjectPickerPrefab,
                      _spawnObjectPickerParent);
}

// Changes the action that was being edited when the picker was opened.
void Editor::pickObject(const char* title,
                        const std::function<bool(QD_ActionData&, const std::string&)>& take) {
  const auto picker = EnsureSpawnObjectPickerWindow();
  if (!picker)
    return engine::log::warning(
        "[ScenarioActionWindow] Object picker is not assigned/found. Assign "
        "_spawnObjectPickerPrefab for icon catalog UI.");
  OpenSubWindow(picker);
  picker->ShowPickObject(
      [=, this, data = _data](const std::string& chosen) {
        const std::string path(engine::texts::trimmed(chosen));
        if (!path.empty() && take(*data, path)) NotifySpawnEntriesChanged();
      },
      title);
}

void Editor::OpenSpawnObjectPickerForAdd() {
  pickObject("Add object", [](QD_ActionData& data, const std::string& path) {
    if (data.spawnObjectEntries.size() >= mostObjects) return false;
    data.spawnObjectEntries.emplace_back(std::make_shared<QD_SpawnObjectEntryData>())->prefabPath =
        path;
    return true;
  });
}

void Editor::OpenSpawnEntryPickerForReplace(int index) {
  if (_data && _data->type == ActionTypes::SpawnObject) OpenSpawnObjectPickerForReplace(index);
}

void Editor::OpenSpawnObjectPickerForReplace(int index) {
  if (index < 0 || index >= int(_data->spawnObjectEntries.size())) return;
  const Entry opened = _data->spawnObjectEntries[std::size_t(index)];
  pickObject("Replace object", [=](QD_ActionData& data, const std::string& path) {
    const int place = shown_rows::placeOf(data.spawnObjectEntries, opened, index);
    if (place < 0) return false;
    Entry& entry = data.spawnObjectEntries[std::size_t(place)];
    if (!entry) entry = std::make_shared<QD_SpawnObjectEntryData>();
    entry->prefabPath = path;
    return true;
  });
}

void Editor::RemoveSpawnEntryAt(int index) {
  if (!_data || _data->type != ActionTypes::SpawnObject || index < 0 ||
      index >= int(_data->spawnObjectEntries.size()))
    return;
  _data->spawnObjectEntries.erase(_data->spawnObjectEntries.begin() + index);
  NotifySpawnEntriesChanged();
}

void Editor::OpenSpawnObjectEntryProperties(int index) {
  if (!_data || index < 0 || index >= int(_data->spawnObjectEntries.size())) return;
  const Entry& entry = _data->spawnObjectEntries[std::size_t(index)];
  if (entry && !QD_ScenarioSpawnObjectEntryPreviewSession::TryOpen(
                   entry, [this] { NotifySpawnEntriesChanged(); }))
    engine::log::warning("[ScenarioActionWindow] Could not open object properties for spawn row #" +
                         std::to_string(index) + ".");
}

// --- Clipboard for objects ---

void Editor::CopySpawnCreaturesToClipboard() {
  if (!_data || _data->type != ActionTypes::SpawnObject) return;
  s_spawnObjectsClipboard.clear();
  for (const Entry& entry : _data->spawnObjectEntries)
    if (entry) s_spawnObjectsClipboard.push_back(Objects::CloneEntry(entry));
  RefreshSpawnCreaturesSection();
}

void Editor::PasteSpawnCreaturesFromClipboard() {
  if (!_data || _data->type != ActionTypes::SpawnObject || s_spawnObjectsClipboard.empty()) return;
  _data->spawnObjectEntries.clear();
  for (const Entry& entry : s_spawnObjectsClipboard)
    _data->spawnObjectEntries.push_back(Objects::CloneEntry(entry));
  NotifySpawnEntriesChanged();
}
