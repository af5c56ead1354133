#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "game/editor/forms/form_window.h"
#include "game/scenario/model/action_data.h"

struct QD_ScenarioVariable;
class InEditor_UI_CustomMenuButtonsPanel;
class InEditor_UI_ScenarioConditionWindow;
class InEditor_UI_ScenarioCreaturePickerWindow;
class InEditor_UI_ScenarioLogicRowItem;
class InEditor_UI_ScenarioObjectPickerWindow;
class InEditor_UI_SpawnBehaviorsPanel;
class InEditor_UI_SpawnCreaturesPanel;
class QD_SpawnCreatureEntriesListEditor;

// The window in which an author sets up one action of a flow. It writes into the action at once,
// and tells whoever has opened it; to take an edit back is his business. Most choices change which
// rows there are, and then all of them are made anew.
//
// Without a template for rows with a dropdown, names are typed.
class InEditor_UI_ScenarioActionWindow : public InEditor_UI_DynamicEditorFormWindow {
 public:
  using ActionTypes = QD_ActionData::ActionTypes;
  using Data = std::shared_ptr<QD_ActionData>;
  using Ids = std::vector<std::string>;
  using Variable = std::shared_ptr<QD_ScenarioVariable>;
  using Condition = std::shared_ptr<QD_ConditionData>;
  using MenuButton = std::shared_ptr<QD_CustomMenuButtonData>;
  using Form = engine::Ref<InEditor_UI_DynamicEditorFormWindow>;
  template <class T>
  using Field = engine::Ref<T>;

  static constexpr const char* CreatureGroupKeyComboNoneLabel = "(none)";
  static constexpr int MaxCustomMenuButtonsPerAction = 32;

  // Authored
  Field<engine::ComboBox> cb_type;
  Field<engine::ComboBox> cb_scope, cb_variable;  // of a variable, where names are typed
  Root row_variable;                              // holds these two; may be none
  Field<engine::Button> btn_delete;
  Icon _iconCreatureGroupKeyManualRow, _iconCreatureGroupKeyApply;

  // Authored: lists below the rows, and the windows that they open
  Field<InEditor_UI_SpawnBehaviorsPanel> _spawnBehaviorsPanel;
  Form _spawnBehaviorWindowPrefab;
  Root _spawnBehaviorWindowParent;
  Field<InEditor_UI_SpawnCreaturesPanel> _spawnCreaturesPanel;
  Field<InEditor_UI_ScenarioCreaturePickerWindow> _spawnCreaturePickerPrefab;
  Root _spawnCreaturePickerParent;
  Field<InEditor_UI_ScenarioObjectPickerWindow> _spawnObjectPickerPrefab;
  Root _spawnObjectPickerParent;
  Field<InEditor_UI_CustomMenuButtonsPanel> _customMenuButtonsPanel;
  Form _dynamicFormWindowPrefab;
  Root _dynamicFormWindowParent;
  Field<InEditor_UI_ScenarioLogicRowItem> _customMenuConditionRowPrefab;

  // onDelete is called once the author has confirmed, before the window closes. Without a
  // conditionEditor the last one stays.
  void ShowEditor(
      const Data& data, const std::function<Ids(QD_VariableScopes)>& getVariablesByScope,
      const std::function<Variable(QD_VariableScopes, const std::string&)>& getVariableByScopeAndId,
      const std::function<Ids()>& getSpawnZoneIds, const Action& onChanged, const Action& onDelete,
      const std::function<std::string()>& getPreferredCreatureContextVariableId,
      const std::function<Ids()>& getCustomEventIds,
      const std::function<Ids()>& getCustomMenuCallbackIds, const std::function<Ids()>& getTimerIds,
      const Field<InEditor_UI_ScenarioConditionWindow>& conditionEditor = {});

  const Data& editedAction() const { return _data; }
  // After an undo: the same action as it is now. None: it is gone, and the window closes with
  // whatever it has opened.
  void follow(const Data& data);

  const auto& GetSpawnCreaturesPanelTemplate() const { return _spawnCreaturesPanel; }
  const auto& GetSpawnCreaturePickerTemplate() const { return _spawnCreaturePickerPrefab; }

 private:
  // Refreshing
  void ApplyDataToUi();
  void RefreshRows();  // all of them, and the three lists
  void RebuildParamRows(bool variableAction);

  // Rows. Nobody hears of them while SuppressFormCallbacks is on. Any may be none.
  Made<InEditor_UI_ScenarioActionParamRow> AddParamRow(const std::string& label,
                                                       const std::string& value,
                                                       const std::string& placeholder,
                                                       const TextAction& onEndEdit);
  Made<InEditor_UI_ScenarioActionComboboxParamRow> AddComboboxParamRow(
      const std::string& label, const Ids& options, int selectedIndex,
      const std::function<void(int)>& onSelected, bool showScenePickButton = false,
      bool showScenePingButton = false, const Action& onScenePick = {},
      const Action& onScenePing = {}, const Icon& pickButtonIcon = {},
      const Icon& pingButtonIcon = {});
  void AddToggleParamRow(const std::string& label, bool isOn,
                         const std::function<void(bool)>& onChanged);
  void AddSectionHeaderRow(const std::string& title);
  void AddPreviewRow(const std::string& label, const std::string& value);
  void AddActionParamButtonRow(const std::string& buttonText, const Action& onClick);
  bool usesComboboxes() const { return bool(_comboboxRowPrefab); }

  // What the opener knows
  Ids GetSpawnZoneIds();  // "No zones": there are none
  Ids GetNumericVariableIdsByScope(QD_VariableScopes scope) const;
  Ids BuildCustomMenuCallbackIdOptions() const;
  Variable ResolveVariable(QD_VariableScopes scope, const std::string& id) const;

  // Spawn lists
  void RefreshSpawnCreaturesSection();
  void BuildSpawnCreaturePoolPickerRows();
  void EnsureDefaultCreaturePoolIdAssigned();
  static std::string GetCreaturePoolIdFromPickerList(const Ids& poolIds, int index);
  void AppendSpawnCustomZoneTargetRows(bool useCombobox);
  void AppendSpawnRotationRows(bool useCombobox);
  void AppendSpawnRotationLookAtZoneRows(bool useCombobox);
  void SyncSpawnCustomZoneTargetSelection();
  void SyncSpawnRotationLookAtTargetSelection();
  Ids GetCustomZoneVariableIdsByScope(QD_VariableScopes scope) const;
  Ids GetRotationLookAtCustomZoneVariableIdsByScope(QD_VariableScopes scope) const;
  void OnAddSpawnCreatureEntryClicked();
  void CopySpawnCreaturesToClipboard();
  void PasteSpawnCreaturesFromClipboard();
  void OpenSpawnEntryPickerForReplace(int index);
  void OpenSpawnObjectPickerForReplace(int index);
  void OpenSpawnObjectPickerForAdd();
  void RemoveSpawnEntryAt(int index);
  void OpenSpawnObjectEntryProperties(int index);
  void OpenSpawnCreatureEntryProperties(int index);
  void NotifySpawnEntriesChanged();
  void EnsureSpawnCreatureEntriesEditor();
  Field<InEditor_UI_ScenarioCreaturePickerWindow> EnsureSpawnCreaturePickerWindow();
  Field<InEditor_UI_ScenarioObjectPickerWindow> EnsureSpawnObjectPickerWindow();
  void EnsureSpawnCreaturesPanelListenersBound();
  static std::string FormatSpawnEntryShortName(const std::string& path);
  static Icon TryGetObjectSpriteForSpawnRowPrefabPath(const std::string& path);
  static float ResolveSpawnCreatureReferenceRowWidth(const Root& rowsParent,
                                                     const Root& rowTemplate);
  void ClearSpawnCreatureRows();

  // Behaviours of spawned creatures
  void RefreshSpawnBehaviorsSection();
  void OnAddSpawnBehaviorClicked();
  void CopySpawnBehaviorsToClipboard();
  void PasteSpawnBehaviorsFromClipboard();
  void OpenSpawnBehaviorEditor(int index);
  void RemoveSpawnBehaviorAt(int index);
  static std::shared_ptr<QD_SpawnBehaviorData> CloneSpawnBehavior(
      const std::shared_ptr<QD_SpawnBehaviorData>& source);
  void EnsureSpawnBehaviorsPanelListenersBound();
  Form EnsureSpawnBehaviorFormWindow();
  void ClearSpawnBehaviorRows();
  void BindSpawnBehaviorsPanelButton(const Field<engine::Button>& button, const Action& handler);

  // Buttons of menus
  void RebuildShowCustomButtonsEditorRows();
  void RefreshCustomMenuButtonsSection();
  void OnAddCustomMenuButtonClicked();
  void CopyCustomMenuButtonsToClipboard();
  void PasteCustomMenuButtonsFromClipboard();
  void OpenCustomMenuButtonEditor(int index);
  void RemoveCustomMenuButtonAt(int index);
  static MenuButton CloneCustomMenuButton(const MenuButton& source);
  Form EnsureCustomMenuButtonFormWindow();
  void RebuildCustomMenuButtonForm(const Form& form, const MenuButton& button);
  void AppendCustomMenuButtonCostFormRows(const Form& form, const MenuButton& button);
  void AppendCustomMenuButtonConditionFormSection(const Form& form, const std::string& title,
                                                  QD_List<QD_ConditionData>& list,
                                                  engine::Colour rowTint);
  void OnCustomMenuButtonFormChanged(bool fullRebuild);
  void RefreshCustomMenuButtonEditorIfOpen();
  void OpenCustomMenuConditionEditor(QD_List<QD_ConditionData>& list, int conditionIndex);
  void DeleteCustomMenuCondition(QD_List<QD_ConditionData>& list, int conditionIndex);
  Condition CreateDefaultCustomMenuCondition() const;
  static void EnsureCustomMenuConditionId(const Condition& condition);
  Field<InEditor_UI_ScenarioLogicRowItem> ResolveCustomMenuConditionRowPrefab() const;
  void NotifyShowCustomButtonsChanged();
  static std::string StripRichTextTags(const std::string& text);
  void EnsureCustomMenuButtonsPanelListenersBound();
  void ClearCustomMenuButtonRows();

  // The action and what its opener knows
  Data _data;
  std::function<Ids(QD_VariableScopes)> _getVariablesByScope;
  std::function<Variable(QD_VariableScopes, const std::string&)> _getVariableByScopeAndId;
  std::function<std::string()> _getPreferredCreatureContextVariableId;
  std::function<Ids()> _getSpawnZoneIds, _getCustomEventIds, _getCustomMenuCallbackIds,
      _getTimerIds;
  Action _onChanged, _onDelete;
  Field<InEditor_UI_ScenarioConditionWindow> _conditionEditor;

  // Spawn lists and behaviours
  std::vector<Root> _spawnedBehaviorRows, _spawnedCreatureRows;
  Form _spawnBehaviorWindowInstance;
  Field<InEditor_UI_ScenarioCreaturePickerWindow> _spawnCreaturePickerInstance;
  Field<InEditor_UI_ScenarioObjectPickerWindow> _spawnObjectPickerInstance;
  std::shared_ptr<QD_SpawnCreatureEntriesListEditor> _spawnCreatureEntriesEditor;
  bool _spawnBehaviorsPanelListenersBound = false, _spawnCreaturesPanelListenersBound = false;

  // Buttons of menus
  std::vector<Root> _spawnedCustomMenuButtonRows;
  Form _customMenuButtonFormInstance;
  int _selectedCustomMenuButtonIndex = -1;  // -1: none
  MenuButton _editingCustomMenuButton;
  QD_List<QD_ConditionData>* _activeCustomMenuConditionList = nullptr;
  int _activeCustomMenuConditionIndex = -1;
  bool _customMenuButtonsPanelListenersBound = false;
};
