#pragma once

#include <memory>
#include <string>

#include "game/editor/forms/form_window.h"
#include "game/scenario/model/forward.h"

class InEditor_UI_ConfirmPopup;
class InEditor_UI_ScenarioActionWindow;
class InEditor_UI_ScenarioCreaturePickerWindow;
class InEditor_UI_SpawnCreaturesPanel;
class QD_SpawnCreatureEntriesListEditor;
struct QD_CreatureSpawnPoolData;

// The named lists of creatures that spawning actions can draw from, and what is in the selected
// one.
class InEditor_UI_CreatureSpawnPoolsWindow : public InEditor_UI_DynamicEditorFormWindow {
 public:
  // Authored
  Root _poolsListRoot, _poolRowPrefab;
  engine::Ref<engine::Button> _btnDeletePool;
  engine::Ref<engine::Label> _txtPoolsHint;
  Root _poolDetailFormRoot;  // of the rows about the selected pool
  engine::Ref<InEditor_UI_ConfirmPopup> _confirmPopup;
  engine::Ref<InEditor_UI_SpawnCreaturesPanel> _spawnCreaturesPanel;
  engine::Ref<InEditor_UI_ScenarioCreaturePickerWindow> _spawnCreaturePickerPrefab;
  Root _spawnCreaturePickerParent;  // none: this window

  // Due before the first showing. What this window lacks it takes from the action window.
  void ValidateAndResolveBindings(
      const engine::Ref<InEditor_UI_ScenarioActionWindow>& actionWindow);
  void ShowForCurrentMap();
  void RefreshUi();
  void Btn_Close() override;

  // Buttons
  void OnAddPoolClicked();
  void ConfirmDeleteSelectedPool() { ConfirmDeletePool(_selectedPool); }

 private:
  using Pool = std::shared_ptr<QD_CreatureSpawnPoolData>;

  QD_List<QD_CreatureSpawnPoolData>* pools() const;  // of the open map; none: there is no map

  void RefreshPoolList();
  void RefreshSelectedPoolDetail();
  void BuildDetailRows();
  void renamePool(const Pool& pool, const std::string& text);

  void ConfirmDeletePool(const Pool& pool);
  void RemovePoolAndRefresh(const Pool& pool);
  engine::Ref<InEditor_UI_ConfirmPopup> ResolveConfirmPopup() const;

  void EnsureEntriesEditor();
  engine::Ref<InEditor_UI_ScenarioCreaturePickerWindow> EnsureSpawnCreaturePickerWindow();
  void DismissCreaturePickerIfOpen();

  std::shared_ptr<QD_SpawnCreatureEntriesListEditor> _entriesEditor;
  engine::Ref<InEditor_UI_ScenarioCreaturePickerWindow> _spawnCreaturePickerInstance;
  Pool _selectedPool, _lastSelectedPoolForPickerDismiss;
};
