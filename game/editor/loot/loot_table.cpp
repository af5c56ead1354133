/*
 * Lets the author edit a list of guaranteed loot as a table. The panel owns an editor object while
 * a list is bound; the editor spawns a row for each named entry and writes edits straight into the
 * list. Rows are rebuilt instead of updated, so their callbacks keep a copy of their entry and
 * look up its current place when they run. Changes to the number of entries rebuild the table at
 * once, while edited values wait until the author has finished with the fields. Callbacks of the
 * item picker can outlive the editor, and so they work on the list itself.
 */
#include "game/editor/loot/loot_table.h"

#include <algorithm>

#include "engine/core/log.h"
#include "engine/core/routine.h"
#include "engine/core/types/type.h"
#include "engine/scene/children.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "engine/storage/trimmed.h"
#include "engine/ui/control.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/text/label.h"
#include "game/editor/actions/list_hierarchy.h"
#include "game/editor/forms/in_use.h"
#include "game/editor/loot/loot_row.h"
#include "game/editor/pickers/item_picker.h"
#include "game/editor/properties/list_columns.h"
#include "game/items/equipment.h"
#include "game/maps/lists/catalogues.h"
#include "game/maps/placed/death_loot.h"

COMPONENT(InEditor_UI_ContainerLootColumnHeaders, _qualityColumnRect)
COMPONENT(InEditor_UI_ContainerLootPanel, _lootRowPrefab)

using engine::Ref;
using engine::texts::isBlank;
using engine::texts::trimmed;
using Headers = InEditor_UI_ContainerLootColumnHeaders;
using LootPanel = InEditor_UI_ContainerLootPanel;
using Editor = QD_ContainerGuaranteedLootListEditor;
using Loot = QD_ContainerGuaranteedLootUtility;
using Labels = QD_GuaranteedLootUiLabels;
using Items = InEditor_EditorItemCatalog;

namespace {

// Shared by all tables, so loot can be copied from one container to another. It holds copies and
// stays valid when the source list is gone.
Loot::Entries clipboard;

constexpr engine::Colour unknownColour{1, 0.55f, 0.55f, 1};

// Returns the entry's current index, because the list may have changed since the row was created.
// If the entry is gone, returns the old index, or -1 if that does not exist either.
int placeOf(const Loot::Entry& known, const Loot::Entries& entries, int index) {
  const auto isIt = [&](const Loot::Entry& entry) { return Loot::EntriesEqual({entry}, {known}); };
  const bool isInList = index >= 0 && index < std::ssize(entries);
  // The old index is tried first because of duplicates: if entries 1 and 3 are equal, the row made
  // for 3 must get 3, not 1.
  if (isInList && isIt(entries[std::size_t(index)])) return index;
  // The entry may have moved: if it was at 3 and entry 0 was removed, it is found at 2.
  const auto found = std::ranges::find_if(entries, isIt);
  if (found != entries.end()) return int(found - entries.begin());
  // After an edit, the entry differs from the row's copy until the table is rebuilt. The old index
  // still leads to it then.
  return isInList ? index : -1;
}

}  // namespace

// --- Column headers ---

void Headers::TryAutoBind() {
  // The base class binds the columns that both tables have; only the quality column is added here.
  InEditor_UI_SpawnCreaturesColumnHeaders::TryAutoBind();
  bind(_qualityColumnRect, "Txt_Quality");
}

// The title passed in is ignored, since this table has a fixed text for its item column.
void Headers::ApplyColumnLabels(const char*) {
  write(_previewColumnRect, Labels::ColumnPreview);
  write(_titleColumnRect, Labels::ColumnItem);
  write(_qualityColumnRect, Labels::ColumnQuality);
  write(_weightColumnRect, Labels::ColumnWeight);
  write(_countColumnRect, Labels::ColumnCount);
}

void Headers::Apply(const Columns& columns, float referenceRowWidth) {
  QD_ContainerLootTableLayout::ApplyHeader(get<engine::RectTransform>(), _previewColumnRect,
                                           _titleColumnRect, _qualityColumnRect, _weightColumnRect,
                                           _countColumnRect, columns, referenceRowWidth);
}

// --- Panel ---

LootPanel::InEditor_UI_ContainerLootPanel() = default;
// Defined here because the header only declares the editor class before the panel, and unique_ptr
// needs the full class to delete it.
LootPanel::~InEditor_UI_ContainerLootPanel() = default;

Ref<LootPanel::Row> LootPanel::LootRowPrefab() const {
  // With neither prefab set, this returns an empty reference, and Refresh shows a hint instead of
  // rows.
  if (_lootRowPrefab || !_rowPrefab) return _lootRowPrefab;
  return _rowPrefab->get<Row>();
}

void LootPanel::BindLootList(const LootList& list, PickMode pickMode, const Host& host,
                             bool panelActive) {
  if (!_listEditor)
    _listEditor = std::make_unique<QD_ContainerGuaranteedLootListEditor>(this, host);
  _listEditor->Bind(list, pickMode, panelActive);
}

void LootPanel::UnbindLootList() {
  // Clear must come before the editor is destroyed, because it stops the routine that would still
  // call it.
  if (_listEditor) _listEditor->Clear();
  _listEditor = nullptr;
}

void LootPanel::RefreshIfBoundTo(const LootList& list) {
  // Compares the owner and the address of the list, not the entries. A table that now shows
  // another list is left alone.
  if (_listEditor && _listEditor->BoundList() == list) _listEditor->Refresh();
}

// --- Binding ---

Editor::QD_ContainerGuaranteedLootListEditor(const Panel& panel, const Host& host)
    : _panel(panel), _host(host) {}

void Editor::Bind(const LootList& list, GuaranteedLootPickMode pickMode, bool panelActive) {
  _list = list;
  _pickMode = pickMode;
  // The buttons are connected once per binding period. Their functions read _list when clicked, so
  // binding another list needs no new listeners.
  if (!std::exchange(_listenersBound, true))
    _panel->bind({[this] { OpenPickerForAdd(); }, [this] { CopyToClipboard(); },
                  [this] { PasteFromClipboard(); }});
  // Must come before Refresh, which only clears the rows if the panel is inactive.
  _panel->object().setActive(panelActive);
  Refresh();
}

void Editor::Clear() {
  clearRows();
  _listenersBound = false;
  if (!_panel) return;
  // A waiting refresh holds a pointer to this editor, which UnbindLootList destroys next.
  _panel->stop(_refresh);
  _panel->RefreshColumnHeaders({}, 0, false);
  _panel->RefreshListScrollRaycastTarget(true);
  _panel->object().setActive(false);
}

// --- Rows ---

Editor::Root Editor::listParent() const {
  return QD_ScenarioUiSpawnHierarchy::ResolveListParent(_panel->ListRoot(), {}, &_panel->object(),
                                                        "ContainerLootPanel List Root");
}

void Editor::clearRows() {
  _spawnedRows.clear();
  const Root parent = _panel ? _panel->ListRoot() : Root();
  // Removes all children of the list root, not just spawned rows, so nothing else may be placed
  // there.
  if (parent) engine::destroyChildren(*parent);
}

void Editor::Refresh() {
  clearRows();
  if (!_panel || !_panel->object().isActive()) return;
  // This refresh does the work of one that may still be waiting.
  _panel->stop(_refresh);
  const Ref<Row> model = _panel->LootRowPrefab();
  const Root parent = listParent();
  if (!model || !parent) return showMissingParts();
  // Stands in for a list that no longer exists, so the table is drawn as empty.
  static const Entries nothing;
  const Entries& entries = _list.get() ? *_list.get() : nothing;
  const auto columns = Loot::ResolveTableColumnVisibility(_pickMode, entries);
  // Entries without a name get no row, but the index still counts them. If entry 1 of 3 is blank,
  // the rows have the indices 0 and 2.
  for (int i = 0; i < std::ssize(entries); ++i)
    if (!isBlank(entries[std::size_t(i)].itemName)) addRow(parent, i, columns);

  const float width = ResolveReferenceRowWidth(parent, model);
  for (const auto& row : _spawnedRows) row->RefreshTableLayout();
  _panel->RefreshColumnHeaders(columns, width, true);
  _panel->hint(entries.empty() ? Labels::PoolEmptyHint
                               : std::to_string(entries.size()) + Labels::PoolItemsHintSuffix);
  _panel->RefreshListScrollRaycastTarget(_spawnedRows.empty());
  showButtons();
}

void Editor::addRow(const Root& parent, int index,
                    const QD_ContainerLootTableColumnVisibility& columns) {
  // A copy, because the callbacks below use it to recognise the entry after the list has changed.
  // A reference could dangle once the vector grows or shrinks.
  const Entry entry = (*_list.get())[std::size_t(index)];
  const Ref<SO_Item> item = Items::TryGetItemByName(entry.itemName);
  // Takes a pointer to the member to edit, so that weight, count and quality share the same path
  // through change().
  const auto setter = [this, index, entry](int Entry::*value) {
    return [this, index, entry, value](int to) { change(index, entry, value, to); };
  };
  InEditor_UI_ContainerGuaranteedLootRowItem::Entry shown;
  // An entry with an unknown item keeps its row, under its stored name, so that the author can
  // replace or delete it.
  shown.summary = item ? Items::GetDisplayName(item) : entry.itemName + " (not found)";
  if (!item) shown.summaryColor = unknownColour;
  if (item) shown.icon = item->Icon;
  shown.columnVisibility = columns;
  shown.showWeight = Loot::UsesWeightedPick(_pickMode);
  shown.weight = entry.weight;
  shown.onWeightCommitted = setter(&Entry::weight);
  shown.showUsableCount = bool(engine::as<SO_ItemUsable>(item));
  shown.usableStackCount = entry.usableStackCount;
  shown.onUsableStackCommitted = setter(&Entry::usableStackCount);
  shown.showEquipQuality = bool(engine::as<SO_ItemEquip>(item));
  shown.equipQualityDropdownIndex = Loot::EquipQualityToDropdownIndex(entry.equipQuality);
  // The row reports a position in the dropdown, which is converted to the stored quality before it
  // reaches the list.
  shown.onEquipQualityIndexCommitted = [quality = setter(&Entry::equipQuality)](int option) {
    quality(Loot::EquipQualityFromDropdownIndex(option));
  };
  // Evaluated on the click, not now. It gives -1 if the list is gone, and both functions that use
  // it ignore -1.
  const auto place = [this, index, entry] {
    return _list.get() ? placeOf(entry, *_list.get(), index) : -1;
  };
  shown.onOpen = [this, place] { OpenPickerForReplace(place()); };
  shown.onDelete = [this, place] { RemoveAt(place()); };
  _spawnedRows.push_back(
      engine::spawn(Root(&_panel->LootRowPrefab()->object()), parent)->get<Row>());
  _spawnedRows.back()->ConfigureAsContainerLootRow(shown);
}

float Editor::ResolveReferenceRowWidth(const Root& rowsParent, const Ref<Row>& rowPrefab) {
  return Row::GetReferenceRowWidth(rowsParent, rowPrefab ? Root(&rowPrefab->object()) : Root());
}

void Editor::showMissingParts() {
  _panel->hint(Labels::MissingBindingsHint);
  _panel->RefreshColumnHeaders({}, 0, false);
  _panel->RefreshListScrollRaycastTarget(true);
}

void Editor::showButtons() {
  const std::size_t count = _list.get() ? _list.get()->size() : 0;
  // Adding stops at MaxEntries. Pasting needs only a filled clipboard, because it replaces the
  // list and does not add to it.
  _panel->allow({.add = _list.get() && count<Loot::MaxEntries, .copy = count> 0,
                 .paste = !clipboard.empty()});
}

// --- Changes ---

void Editor::NotifyChanged() {
  Refresh();
  if (_host.onChanged) _host.onChanged();
}

void Editor::change(int index, const Entry& known, int Entry::*value, int to) {
  Entries* const entries = _list.get();
  const int place = entries ? placeOf(known, *entries, index) : -1;
  // An equal value ends here, so leaving a field without changing it neither rebuilds the table
  // nor reports a change.
  if (place < 0 || (*entries)[std::size_t(place)].*value == to) return;
  (*entries)[std::size_t(place)].*value = to;
  // The edit comes from a field inside a row, and the author may already be typing in the next
  // one. Only the table waits; the change is reported at once.
  refreshOnceUnused();
  if (_host.onChanged) _host.onChanged();
}

void Editor::refreshOnceUnused() {
  // Stops an earlier wait, so that several quick edits lead to one rebuild.
  _panel->stop(_refresh);
  if (!isInUse(_panel->object())) return Refresh();
  _refresh = _panel->start(onceUnused(&_panel->object(), [this] { Refresh(); }));
}

void Editor::RemoveAt(int index) {
  Entries* const entries = _list.get();
  if (!entries || index < 0 || index >= std::ssize(*entries)) return;
  entries->erase(entries->begin() + index);
  NotifyChanged();
}

void Editor::openPicker(const char* title,
                        const std::function<void(Entries&, std::string name)>& take) {
  const auto picker =
      _host.ensurePicker ? _host.ensurePicker() : Ref<InEditor_UI_EditorItemPickerWindow>();
  if (!picker)
    return engine::log::warning("[ContainerLootEditor] Item picker is not assigned.", _panel.get());
  if (_host.openSubWindow) _host.openSubWindow(picker);
  // By then, the table may show another list or no longer exist.
  picker->ShowPickItem(
      [panel = _panel, target = _list, take,
       onChanged = _host.onChanged](const std::string& chosen) {
        const std::string name(trimmed(chosen));
        // The list's owner may have been destroyed while the picker was open. A blank choice
        // changes nothing.
        if (!target.get() || name.empty()) return;
        // Compared afterwards, because `take` may do nothing, for example when the list is full or
        // the entry to replace is gone.
        const Entries before = *target.get();
        take(*target.get(), name);
        if (Loot::EntriesEqual(before, *target.get())) return;
        // The list is already changed at this point. The table only redraws if it still shows it,
        // but the change is reported either way.
        if (panel) panel->RefreshIfBoundTo(target);
        if (onChanged) onChanged();
      },
      title);
}

void Editor::OpenPickerForAdd() {
  if (!_list.get() || _list.get()->size() >= Loot::MaxEntries) return;
  // The limit is checked again when the item is chosen, since the list may have grown in the
  // meantime.
  openPicker(Labels::PickerAddItem, [](Entries& entries, std::string name) {
    if (entries.size() < Loot::MaxEntries) entries.push_back({.itemName = std::move(name)});
  });
}

void Editor::OpenPickerForReplace(int index) {
  if (!_list.get() || index < 0 || index >= std::ssize(*_list.get())) return;
  const Entry known = (*_list.get())[std::size_t(index)];
  openPicker(Labels::PickerReplaceItem, [index, known](Entries& entries, std::string name) {
    const int place = placeOf(known, entries, index);
    if (place < 0) return;
    Entry& entry = entries[std::size_t(place)];
    // Only the weight survives a replacement. Count and quality return to their defaults, as they
    // may not apply to the new item.
    entry = {.itemName = std::move(name), .weight = entry.weight};
  });
}

void Editor::CopyToClipboard() {
  if (!_list.get()) return;
  clipboard = *_list.get();
  std::erase_if(clipboard, [](const Entry& entry) { return isBlank(entry.itemName); });
  // The loot is unchanged, so no change is reported. The refresh is needed to enable the paste
  // button.
  Refresh();
}

// Replaces the whole list: pasting 2 entries into a list of 5 leaves 2.
void Editor::PasteFromClipboard() {
  if (clipboard.empty() || !_list.get()) return;
  *_list.get() = clipboard;
  // The clipboard is not limited when copying, so a longer list is cut here and its last entries
  // are dropped.
  if (_list.get()->size() > Loot::MaxEntries) _list.get()->resize(Loot::MaxEntries);
  NotifyChanged();
}
