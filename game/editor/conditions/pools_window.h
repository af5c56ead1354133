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

// Shows the named creature lists that spawn actions can use, and edits the selected one.
class InEditor_UI_CreatureSpawnPoolsWindow : public InEditor_UI_DynamicEditorFormWindow {
 public:
  // Authored
  Root _poolsListRoot, _poolRowPrefab;
  engine::Ref<engine::Button> _btnDeletePool;
  engine::Ref<engine::Label> _txtPoolsHint;
  Root _poolDetailFormRoot;  // parent of the selected pool's rows
  engine::Ref<InEditor_UI_ConfirmPopup> _confirmPopup;
  engine::Ref<InEditor_UI_SpawnCreaturesPanel> _spawnCreaturesPanel;
  engine::Ref<InEditor_UI_ScenarioCreaturePickerWindow> _spawnCreaturePickerPrefab;
  Root _spawnCreaturePickerParent;  // empty: this window

  // To be called before showing the window. Missing templates are taken from the action window.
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

  QD_List<QD_CreatureSpawnPoolData>* pools() const;  // of the open map; null if there is none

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
