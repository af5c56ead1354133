#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "game/dungeon/objects/guaranteed_loot.h"
#include "game/editor/spawns/spawn_panel.h"

class InEditor_UI_ContainerGuaranteedLootRowItem;
class InEditor_UI_EditorItemPickerWindow;
class InEditor_UI_Window;
class QD_ContainerGuaranteedLootListEditor;

// The column headers of a loot table.
class InEditor_UI_ContainerLootColumnHeaders : public InEditor_UI_SpawnCreaturesColumnHeaders {
 public:
  Cell _qualityColumnRect;  // empty: the child "Txt_Quality"

  void TryAutoBind() override;
  void ApplyColumnLabels(const char* title) override;
  void Apply(const Columns& columns, float referenceRowWidth) override;
};

// A loot list and the component that contains it. Without the component, the list no longer exists.
struct LootList {
  using Entries = QD_ContainerGuaranteedLootUtility::Entries;

  engine::Ref<engine::Component> owner;
  Entries* entries = nullptr;

  Entries* get() const { return owner ? entries : nullptr; }
  bool operator==(const LootList&) const = default;
};

// A table for the guaranteed loot of a container or creature. It changes the list directly, and
// reports each change.
class InEditor_UI_ContainerLootPanel : public InEditor_UI_SpawnCreaturesPanel {
 public:
  using PickMode = GuaranteedLootPickMode;
  using Row = InEditor_UI_ContainerGuaranteedLootRowItem;

  struct Host {
    std::function<engine::Ref<InEditor_UI_EditorItemPickerWindow>()> ensurePicker;
    std::function<void(const engine::Ref<InEditor_UI_Window>&)> openSubWindow;
    std::function<void()> onChanged;
  };

  engine::Ref<Row> _lootRowPrefab;  // empty: _rowPrefab, if it has this type

  InEditor_UI_ContainerLootPanel();
  ~InEditor_UI_ContainerLootPanel() override;

  engine::Ref<Row> LootRowPrefab() const;
  // Keeps the first host until the table is unbound.
  void BindLootList(const LootList& list, PickMode pickMode, const Host& host, bool panelActive);
  void UnbindLootList();
  void RefreshIfBoundTo(const LootList& list);

 private:
  std::unique_ptr<QD_ContainerGuaranteedLootListEditor> _listEditor;
};

// The logic of the table. All tables share one clipboard.
class QD_ContainerGuaranteedLootListEditor {
 public:
  using Panel = engine::Ref<InEditor_UI_ContainerLootPanel>;
  using Host = InEditor_UI_ContainerLootPanel::Host;
  using Row = InEditor_UI_ContainerGuaranteedLootRowItem;
  using Entry = QD_ContainerGuaranteedLootEntryData;
  using Entries = LootList::Entries;
  using Root = engine::Ref<engine::SceneObject>;

  QD_ContainerGuaranteedLootListEditor(const Panel& panel, const Host& host);
  QD_ContainerGuaranteedLootListEditor(const QD_ContainerGuaranteedLootListEditor&) = delete;
  QD_ContainerGuaranteedLootListEditor& operator=(const QD_ContainerGuaranteedLootListEditor&) =
      delete;

  void Bind(const LootList& list, GuaranteedLootPickMode pickMode, bool panelActive);
  const LootList& BoundList() const { return _list; }
  void Clear();
  void Refresh();
  void RemoveAt(int index);
  void OpenPickerForAdd();
  void OpenPickerForReplace(int index);
  void CopyToClipboard();
  void PasteFromClipboard();
  void NotifyChanged();
  static float ResolveReferenceRowWidth(const Root& rowsParent, const engine::Ref<Row>& rowPrefab);

 private:
  Root listParent() const;
  void clearRows();
  void addRow(const Root& parent, int index, const QD_ContainerLootTableColumnVisibility& columns);
  void change(int index, const Entry& known, int Entry::*value, int to);
  void refreshOnceUnused();
  void showMissingParts();
  void showButtons();
  void openPicker(const char* title, const std::function<void(Entries&, std::string name)>& take);

  Panel _panel;
  Host _host;
  std::vector<engine::Ref<Row>> _spawnedRows;
  bool _listenersBound = false;
  LootList _list;
  GuaranteedLootPickMode _pickMode = GuaranteedLootPickMode::DropAll;
  engine::RoutineHandle _refresh;
};
