/*
 * Shows a list of creature entries in a panel and applies the author's edits to it. Bind chooses
 * the list and its display options, then Refresh draws the rows, column headers, hint and allowed
 * buttons. Callbacks from buttons and rows change the bound list directly, redraw it and report
 * through _onChanged. Adding and replacing first go through a creature picker, whose answer may
 * come after the list has changed or another was bound, so entries are tracked by pointer and
 * checked again. The list is shared with the caller, while the clipboard is shared by all editors.
 */
#include "game/editor/spawns/spawn_entries.h"

#include "engine/core/log.h"
#include "engine/storage/texts.h"
#include "engine/storage/trimmed.h"
#include "engine/ui/control.h"
#include "engine/ui/text/label.h"
#include "game/editor/actions/binding.h"
#include "game/editor/actions/creature_pictures.h"
#include "game/editor/actions/list_hierarchy.h"
#include "game/editor/actions/shown_rows.h"
#include "game/editor/events/list_rows.h"
#include "game/editor/pickers/scenario_pickers.h"
#include "game/editor/spawns/spawn_panel.h"
#include "game/maps/lists/catalogues.h"
#include "game/maps/placed/spawn_entry.h"
#include "game/scenario/model/spawn_list.h"

using Editor = QD_SpawnCreatureEntriesListEditor;
using Data = QD_ScenarioSpawnCreatureDataUtility;
using Hierarchy = QD_ScenarioUiSpawnHierarchy;
using Loot = QD_ScenarioSpawnCreatureEntryLootUtility;
using Modes = QD_SpawnCreatureEntryModes;
using Properties = QD_ScenarioSpawnCreatureEntryPropertiesUtility;
using Row = InEditor_UI_ScenarioSpawnCreatureRowItem;
using Root = engine::Ref<engine::SceneObject>;

// Holds clones, so it stays valid after the list it was copied from is changed or unbound.
Editor::Entries Editor::s_clipboard;

Editor::QD_SpawnCreatureEntriesListEditor(const Panel& panel,
                                          const std::function<Picker()>& ensurePicker,
                                          const std::function<void(const Window&)>& openSubWindow,
                                          const std::function<bool()>& getSuppress,
                                          const std::function<void()>& onChanged,
                                          const std::function<void(int)>& openEntryProperties)
    : _panel(panel),
      _ensurePicker(ensurePicker),
      _openSubWindow(openSubWindow),
      _getSuppress(getSuppress),
      _onChanged(onChanged),
      _openEntryProperties(openEntryProperties) {}

void Editor::ConfigureHints(const char* emptyHint, const char* populatedHint) {
  // Null keeps the present hint. The panel isn't redrawn here, so new texts appear with the next
  // Refresh.
  if (emptyHint) _emptyHint = emptyHint;
  if (populatedHint) _populatedHint = populatedHint;
}

void Editor::Bind(const std::shared_ptr<Entries>& entries, Modes entryMode, bool panelActive,
                  bool readOnly, bool showWeightField, bool alwaysShowWeightField) {
  _entries = entries;
  _entryMode = entryMode;
  _readOnly = readOnly;
  _showWeightField = showWeightField;
  _alwaysShowWeightField = alwaysShowWeightField;
  if (_panel) {
    // The buttons may have been bound to another list.
    _panel->bind({[this] { OnAddClicked(); }, [this] { CopyToClipboard(); },
                  [this] { PasteFromClipboard(); }});
    _panel->object().setActive(panelActive);
  }
  // Has to follow setActive, because Refresh only clears the rows of an inactive panel.
  Refresh();
}

void Editor::NotifyChanged() {
  // Redraws first, so the rows already match the list when the callback runs.
  Refresh();
  if (_onChanged) _onChanged();
}

// --- Showing the list ---

bool Editor::isFull(const Entries& entries) const {
  return entries.size() >= std::size_t(Data::MaxCreatureEntriesPerAction);
}

bool Editor::showsWeight() const {
  // Weights matter when one entry is drawn at random by weight, so otherwise the column needs
  // _alwaysShowWeightField.
  return _alwaysShowWeightField || (_showWeightField && _entryMode == Modes::RandomWeightedOne);
}

void Editor::clearRows() {
  if (_panel && _panel->ListRoot()) shown_rows::make<Row>(_panel->ListRoot(), {}, 0);
}

// Empties and hides the panel but keeps _entries and the options. Refresh then draws nothing until
// the panel is active again, which Bind can bring about.
void Editor::Clear() {
  clearRows();
  if (!_panel) return;
  _panel->RefreshColumnHeaders({}, 0, false);
  _panel->RefreshListScrollRaycastTarget(true);
  _panel->object().setActive(false);
}

void Editor::Refresh() {
  if (!_panel || !_panel->object().isActive()) return clearRows();
  if (!_entries) _entries = std::make_shared<Entries>();
  const Root parent = Hierarchy::ResolveListParent(_panel->ListRoot(), {}, &_panel->object(),
                                                   "SpawnCreaturesPanel List Root");
  const Root model = _panel->RowPrefab();
  if (!parent || !model) {
    _panel->hint("Назначь List Root и Row Prefab на панели существ.");
    _panel->RefreshColumnHeaders({}, 0, false);
    _panel->RefreshListScrollRaycastTarget(true);
    return;
  }
  const auto rows = shown_rows::make<Row>(parent, model, _entries->size());
  for (std::size_t i = 0; i < rows.size(); ++i) showRow(*rows[i], int(i));
  // The headers take their width from the rows' parent and prefab, so it can be found for an empty
  // list too.
  const float width = ResolveReferenceRowWidth(parent, model);
  for (const auto& row : rows) row->RefreshTableLayout();
  _panel->RefreshColumnHeaders({.ShowWeightColumn = showsWeight(), .ShowCountColumn = true}, width,
                               true);
  _panel->RefreshListScrollRaycastTarget(_entries->empty());
  showHint();
  // Copying stays allowed in a read-only list, since it only reads. Adding and pasting don't.
  _panel->allow({.add = !_readOnly && !isFull(*_entries),
                 .copy = !_entries->empty(),
                 .paste = !_readOnly && !s_clipboard.empty()});
}

void Editor::showRow(Row& row, int index) {
  Entry& entry = (*_entries)[std::size_t(index)];
  if (!entry) entry = Data::CreateDefaultEntry();
  // The list may change before the author uses this row.
  const auto at = [this, entry, index](auto act) {
    return [=, this] {
      const int place = shown_rows::placeOf(*_entries, entry, index);
      if (place >= 0) act(place);
    };
  };
  Row::Entry shown;
  shown.summaryWithoutCount = FormatSpawnEntryShortName(entry->prefabPath);
  if (entry->hasLoot()) shown.summaryWithoutCount += " [loot]";
  if (entry->creaturePropertiesConfigured) shown.summaryWithoutCount += " [props]";
  if (QD_ScenarioCreatureVariableEditorUtility::HasVariableBinding(*entry))
    shown.summaryWithoutCount += " [var]";
  shown.icon = QD_ScenarioCreatureRowVisuals::TryGetSpriteForSpawnRowPrefabPath(entry->prefabPath);
  // Only the displayed count is normalised; the stored one is left as it is.
  shown.count = Data::NormalizeCount(entry->count);
  // Count and weight belong to the entry, so these callbacks hold its pointer and need no place in
  // the list.
  shown.onCountCommitted = [this, entry](int count) {
    entry->count = count;
    NotifyChanged();
  };
  shown.showOpenButton = !_readOnly;
  // In a read-only list these handlers stay empty, which matters because RemoveAt and
  // OpenPickerForReplace don't test _readOnly themselves.
  if (!_readOnly) {
    shown.onOpen = at([this](int place) { OpenPickerForReplace(place); });
    shown.onDelete = at([this](int place) { RemoveAt(place); });
    shown.onProperties = at([this](int place) { _openEntryProperties(place); });
    // The button also guards the handler above, as _openEntryProperties may be empty and is called
    // there without a test.
    shown.showPropertiesButton = _openEntryProperties && Loot::PrefabHasCreature(entry->prefabPath);
  }
  shown.showWeight = showsWeight();
  shown.weight = entry->weight;
  if (shown.showWeight)
    shown.onWeightCommitted = [this, entry](int weight) {
      entry->weight = weight;
      NotifyChanged();
    };
  shown.columnVisibility = {.ShowWeightColumn = shown.showWeight, .ShowCountColumn = true};
  row.ConfigureAsSpawnCreatureEntryRow(shown);
}

void Editor::showHint() {
  // The configured text has the lowest priority. It remains only for a filled list in neither
  // random mode and without a properties callback.
  std::string hint = _populatedHint;
  if (_entries->empty())
    hint = _emptyHint;
  else if (_entryMode == Modes::RandomWeightedOne)
    hint = "Случайная строка по весу (поле Weight на строке).";
  else if (_entryMode == Modes::RandomOne)
    hint = "Случайно выбирается одна строка списка, затем спавнится её количество.";
  else if (_openEntryProperties)
    hint =
        "Each row is creature type and amount; use Properties for death loot and variable link. "
        "Target and delay are shared.";
  _panel->hint(hint);
}

std::string Editor::FormatSpawnEntryShortName(const std::string& prefabPath) {
  return engine::texts::isBlank(prefabPath) ? "<not selected>" : readableNameAt(prefabPath);
}

float Editor::ResolveReferenceRowWidth(const Root& rowsParent, const Root& rowPrefab) {
  return Row::GetReferenceRowWidth(rowsParent, rowPrefab);
}

// --- Changing the list ---

void Editor::OnAddClicked() {
  // Tests the limit and read-only state again instead of relying on the button being disabled.
  if (!isSuppressed() && !_readOnly && _entries && !isFull(*_entries)) OpenPickerForAdd();
}

void Editor::openPicker(const char* title,
                        const std::function<bool(Entries&, const std::string&)>& take) {
  const Picker picker = _ensurePicker ? _ensurePicker() : nullptr;
  if (!picker)
    return engine::log::warning("[SpawnCreatureEntriesEditor] Creature picker is not assigned.");
  if (_openSubWindow) _openSubWindow(picker);
  // The list bound now is captured as the target, so a choice made after another Bind still goes
  // to the list it was meant for. `take` is copied too, because the picker may answer after this
  // function has returned.
  picker->ShowPickCreature(
      [=, this, target = _entries](const std::string& chosen) {
        const std::string path(engine::texts::trimmed(chosen));
        if (path.empty() || !target || !take(*target, path)) return;
        // Another list may be on show by now, and then needs no redraw. The change is reported in
        // either case.
        if (target == _entries) Refresh();
        if (_onChanged) _onChanged();
      },
      title);
}

void Editor::OpenPickerForAdd() {
  openPicker("Add creature", [this](Entries& entries, const std::string& path) {
    // The list may have filled up while the picker was open. Returning false drops the choice
    // without a redraw or a report.
    if (isFull(entries)) return false;
    const Entry entry = entries.emplace_back(std::make_shared<QD_SpawnCreatureEntryData>());
    entry->prefabPath = path;
    return true;
  });
}

void Editor::OpenPickerForReplace(int index) {
  if (!_entries || index < 0 || index >= int(_entries->size())) return;
  // Keeps the entry itself, so the choice reaches it even if its row moves while the picker is
  // open. If it was removed, nothing is replaced.
  const Entry opened = (*_entries)[std::size_t(index)];
  openPicker("Replace creature", [=](Entries& entries, const std::string& path) {
    const int place = shown_rows::placeOf(entries, opened, index);
    if (place < 0) return false;
    Entry& entry = entries[std::size_t(place)];
    if (!entry) entry = Data::CreateDefaultEntry();
    // Only the prefab changes; the entry's count, weight and other settings carry over to the new
    // creature.
    entry->prefabPath = path;
    return true;
  });
}

void Editor::RemoveAt(int index) {
  if (!_entries || index < 0 || index >= int(_entries->size())) return;
  _entries->erase(_entries->begin() + index);
  NotifyChanged();
}

void Editor::CopyToClipboard() {
  if (!_entries) return;
  s_clipboard.clear();
  // Null entries are skipped, so the clipboard may be shorter than the list.
  for (const Entry& entry : *_entries)
    if (entry) s_clipboard.push_back(Data::CloneEntry(entry));
  // Lets the panel allow pasting now. _onChanged isn't called, because the list's data was only
  // read.
  Refresh();
}

void Editor::PasteFromClipboard() {
  if (isSuppressed() || _readOnly || s_clipboard.empty() || !_entries) return;
  // The pasted entries replace the list's contents, but the list object stays the same, so the
  // caller sees the result. Fresh clones keep later edits out of the clipboard.
  _entries->clear();
  for (const Entry& entry : s_clipboard) _entries->push_back(Data::CloneEntry(entry));
  NotifyChanged();
}
