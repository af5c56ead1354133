#pragma once

#include <functional>
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "game/editor/forms/form_window.h"
#include "game/scenario/model/records.h"

class InEditor_UI_CustomMenuButtonsPanel;
class InEditor_UI_ScenarioConditionWindow;
class InEditor_UI_ScenarioCreaturePickerWindow;
class InEditor_UI_ScenarioLogicRowItem;
class InEditor_UI_ScenarioObjectPickerWindow;
class InEditor_UI_ScenarioSpawnCreatureRowItem;
class InEditor_UI_SpawnBehaviorsPanel;
class InEditor_UI_SpawnCreaturesPanel;
class QD_SpawnCreatureEntriesListEditor;

// The window for editing one action of a flow. It changes the action immediately and tells the code
// that opened the window, which is responsible for undo. Most choices change which rows are needed,
// so all of them are recreated.
//
// If there is no template for dropdown rows, names are typed.
class InEditor_UI_ScenarioActionWindow : public InEditor_UI_DynamicEditorFormWindow {
 public:
  using ActionTypes = QD_ActionData::ActionTypes;
  using Data = std::shared_ptr<QD_ActionData>;
  using Ids = std::vector<std::string>;
  using Variable = std::shared_ptr<QD_ScenarioVariable>;
  using FindVariable = std::function<Variable(QD_VariableScopes, const std::string&)>;
  using Condition = std::shared_ptr<QD_ConditionData>;
  using MenuButton = std::shared_ptr<QD_CustomMenuButtonData>;
  using Conditions = std::shared_ptr<QD_List<QD_ConditionData>>;  // also keeps their button alive
  using Form = engine::Ref<InEditor_UI_DynamicEditorFormWindow>;
  template <class T>
  using Field = engine::Ref<T>;

  static constexpr const char* CreatureGroupKeyComboNoneLabel = "(none)";
  static constexpr int MaxCustomMenuButtonsPerAction = 32;

  // Authored
  Field<engine::ComboBox> cb_type;
  Field<engine::ComboBox> cb_scope, cb_variable;  // choose a variable if names are typed
  Root row_variable;                              // contains these two; may be empty
  Field<engine::Button> btn_delete;
  Icon _iconCreatureGroupKeyManualRow, _iconCreatureGroupKeyApply;

  // Authored: lists below the rows, and windows opened from them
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

  // Supplied by the code that opens the window. All members may be empty.
  struct Opener {
    std::function<Ids(QD_VariableScopes)> getVariablesByScope;
    FindVariable getVariableByScopeAndId;
    std::function<Ids()> getSpawnZoneIds;
    Action onChanged;  // after every change
    Action onDelete;   // after confirmation, before the window closes
    // The creature provided by the trigger's event
    std::function<std::string()> getPreferredCreatureContextVariableId;
    std::function<Ids()> getCustomEventIds, getCustomMenuCallbackIds, getTimerIds;
    Field<InEditor_UI_ScenarioConditionWindow> conditionEditor;  // for buttons of menus
  };
  void ShowEditor(const Data& data, const Opener& opener);

  const Data& editedAction() const { return edited_; }
  // Called after an undo with the new record of the same action. If that is null, the window
  // closes, together with all windows opened from it.
  void followChange(const Data& data);

  const auto& GetSpawnCreaturesPanelTemplate() const { return _spawnCreaturesPanel; }
  const auto& GetSpawnCreaturePickerTemplate() const { return _spawnCreaturePickerPrefab; }

 private:
  // The dropdowns above the rows. If names are typed, two of them choose a variable.
  void EnsureDropdowns();
  void BindListeners();
  void OnTypeChanged(int index, const std::string& label);
  void OnScopeChanged(int index);
  void OnVariableChanged(int index);
  void writeDefaultsOfType() const;
  int GetVisibleTypeIndex() const;
  bool TryResolveActionTypeByLabel(const std::string& label, ActionTypes& type) const;
  void RefreshVariableDropdown();
  void askToDelete();

  // Refreshing
  void ApplyDataToUi();
  void RefreshRows();  // all rows and the three lists
  void RebuildParamRows(bool variableAction);
  void copyForEditing(const Data& data);
  bool hasLostPreviewedRow() const;
  void notify() const;  // stores the copy and calls onChanged
  void refreshAndNotify();

  // Rows. While SuppressFormCallbacks is on, their callbacks are not called. Rows may be empty.
  Made<InEditor_UI_ScenarioActionParamRow> AddParamRow(const std::string& label,
                                                       const std::string& value,
                                                       const std::string& placeholder,
                                                       const TextAction& onEndEdit);
  Made<InEditor_UI_ScenarioActionComboboxParamRow> AddComboboxParamRow(
      const std::string& label, const InEditor_Choices& options, int selectedIndex,
      const std::function<void(int)>& onSelected, bool showScenePickButton = false,
      bool showScenePingButton = false, const Action& onScenePick = {},
      const Action& onScenePing = {}, const Icon& pickButtonIcon = {},
      const Icon& pingButtonIcon = {});
  void AddColorParamRow(const std::string& label, engine::Colour color, const Action& onClick);
  void AddToggleParamRow(const std::string& label, bool isOn,
                         const std::function<void(bool)>& onChanged);
  void AddSectionHeaderRow(const std::string& title);
  Made<InEditor_UI_DynamicFormInfoBoxRow> AddPreviewRow(const std::string& label,
                                                        const std::string& value);
  void AddActionParamButtonRow(const std::string& buttonText, const Action& onClick);
  bool usesComboboxes() const { return bool(_comboboxRowPrefab); }

  // Rows that change a field of the action and call notify()
  void addText(const std::string& label, std::string QD_ActionData::*field,
               const std::string& placeholder, const Action& also = {});
  // Fields for numbers show the value returned by `store`, which can limit it. Invalid numbers are
  // not passed to it.
  void addNumber(const std::string& label, double value, const std::string& placeholder,
                 const std::function<double(double)>& store);
  void addWholeNumber(const std::string& label, int value, const std::string& placeholder,
                      const std::function<int(int)>& store);
  void addNumberField(const std::string& label, const std::string& value,
                      const std::string& placeholder, bool isWhole,
                      const std::function<double(double)>& store);
  void addYesOrNo(const std::string& label, bool QD_ActionData::*field,
                  const std::function<bool(const std::string&)>& read = {});  // reads typed text
  // Adds the stored id to the list, even if it is empty or no longer on the map.
  void offer(std::string& stored, Ids& ids) const;
  // If the list is empty, the row says so. If `also` is given, it is called after a choice, and all
  // rows are refreshed.
  void addIds(const std::string& label, Ids ids, std::string QD_ActionData::*field,
              const char* noneLabel, const Action& also = {});

  // Rows that change a field and refresh all rows. Without dropdowns, the enum's member is typed.
  template <class Enum>
  void addEnum(const std::string& label, Enum QD_ActionData::*field, const Action& also = {},
               const std::string& placeholder = {}) {
    const auto store = [data = _data, field, also](int value) {
      if (std::exchange((*data).*field, Enum(value)) == Enum(value)) return;
      if (also) also();
    };
    addMembers(label, engine::enumTable<Enum>(), int((*_data).*field), store, placeholder);
  }
  // The scope of a variable, and the variable itself, chosen from those in that scope.
  void addVariable(const std::string& scopeLabel, QD_VariableScopes QD_ActionData::*scope,
                   const std::string& label, std::string QD_ActionData::*id,
                   const std::function<Ids()>& offered, const char* noneLabel,
                   const Action& also = {});
  void addMembers(const std::string& label, const engine::EnumTable& members, int value,
                  const std::function<void(int)>& store, const std::string& placeholder);

  // Rows of single types
  void addTimerRows();
  void BuildStartTimerIdPickerRows();
  void addSpawnCreatureRows();
  void addSpawnObjectRows();
  void addSpawnTargetRows();
  void addSpawnDelayRow();
  void addGroupKeyRows();
  void addCustomEventRow();
  void addMessageRows();
  void addPerkProgressRows();

  // Rows that edit objects, creatures and objectives
  struct PlacedThings {
    Ids ids, displayLines;
    const char* noneLabel;
    std::function<void(const TextAction& apply, const Action& refresh)> beginPick;
    std::function<void(const std::string& id, bool closeWindows)> ping;
  };
  void addPlacedThing(const std::string& label, const PlacedThings& things,
                      std::string QD_ActionData::*field);
  void RebuildEditObjectRows();
  void RebuildEditObjectSetActiveRows();
  void RebuildEditObjectBoolValueRows();
  void addObjectCommandRow();
  void RebuildEditObjectPropertiesRows();
  void RebuildEditCreatureRows();
  void addCreatureOperandRows();
  void RebuildEditCreaturePropertiesRows();
  struct PropertiesOf {
    const char *kind, *target;
    bool (*canOpen)(const Data&, const QD_ScenarioData*, const FindVariable&);
    bool (*tryOpen)(const Data&, const QD_ScenarioData*, const FindVariable&, const Action&);
    const char* whyNot;
    bool isConfigured;
  };
  void addPropertiesRows(const PropertiesOf& properties);
  void RebuildScenarioObjectiveRows();

  // Variable operations. Settings that do not fit the variable are replaced.
  struct RandomRangeBound {
    const char* name;
    QD_CompareValueSources QD_ActionData::*source;
    std::string QD_ActionData::*constant;
    QD_VariableScopes QD_ActionData::*scope;
    std::string QD_ActionData::*variableId;
  };
  void RebuildVariableOperationRows();
  void addOperationRow();
  void addConstantRow();
  void addSourceVariableRows();
  void addOperand(const std::string& label, std::string QD_ActionData::*field,
                  const std::string& placeholder);
  void addQueryRows();
  void AppendRandomRangeBoundUi(const RandomRangeBound& bound);
  void addCreatureCountRows();
  void showOperation();  // updates the preview
  std::string summaryOfOperation() const;
  Ids GetCompatibleVariableIds() const;
  Ids GetCompatibleRightVariableIds() const;
  Ids BuildZoneOptionsForVariableCreatureQuery() const;
  void EnsureCompatibleVariableSelection();
  void EnsureVariableOperationCompatibleWithSelectedVariable();
  void ensureCompatibility();  // needed when the variable or operation has changed
  void NormalizeValueBySelectedVariable();
  std::string ResolveCustomZoneConstantValue(const std::string& text) const;
  void RefreshRightVariableDropdown();
  bool SyncVariableOpCreatureCountZoneIdWithAvailableZones();  // returns whether it has changed

  // Data from the opener. Ids are sorted, except those of variables and zones.
  Ids GetSpawnZoneIds() const;
  Ids variableIds(QD_VariableScopes scope,
                  std::initializer_list<QD_ScenarioVariable::ValueTypes> types) const;
  Ids GetNumericVariableIdsByScope(QD_VariableScopes scope) const;
  Ids BuildStartTimerIdOptions() const;
  Ids BuildCustomEventIdOptions() const;
  Ids BuildCustomMenuCallbackIdOptions() const;
  Variable ResolveVariable(QD_VariableScopes scope, const std::string& id) const;
  std::string ResolvePreferredCreatureVariableIdFallback() const;
  void chooseCreatureVariable() const;  // unless the author has chosen one

  // Where to spawn, and where spawned things look
  struct ZoneTarget;
  static const ZoneTarget& spawnZone();
  static const ZoneTarget& lookAtZone();
  void addZoneRows(const ZoneTarget& target, bool useCombobox);
  void syncZone(const ZoneTarget& target);  // replaces a missing zone by the first
  Ids zoneVariables(QD_VariableScopes scope, const std::string& selected) const;
  void AppendSpawnCustomZoneTargetRows(bool useCombobox);
  void AppendSpawnRotationRows(bool useCombobox);
  void AppendSpawnRotationLookAtZoneRows(bool useCombobox);
  void SyncSpawnCustomZoneTargetSelection();
  void SyncSpawnRotationLookAtTargetSelection();
  Ids GetCustomZoneVariableIdsByScope(QD_VariableScopes scope) const;
  Ids GetRotationLookAtCustomZoneVariableIdsByScope(QD_VariableScopes scope) const;

  // What to spawn: creatures from a pool, or a list in the panel
  void BuildSpawnCreaturePoolPickerRows();
  void EnsureDefaultCreaturePoolIdAssigned();
  static std::string GetCreaturePoolIdFromPickerList(const Ids& poolIds, int index);
  void RefreshSpawnCreaturesSection();
  void NotifySpawnEntriesChanged();
  void EnsureSpawnCreatureEntriesEditor();
  Field<InEditor_UI_ScenarioCreaturePickerWindow> EnsureSpawnCreaturePickerWindow();
  void OpenSpawnCreatureEntryProperties(int index);

  // Objects in the panel. The functions with "Creature" in their name are older than objects.
  void showObjectEntries();
  void showObjectEntry(InEditor_UI_ScenarioSpawnCreatureRowItem& row, int index);
  void EnsureSpawnCreaturesPanelListenersBound();
  void ClearSpawnCreatureRows();
  static std::string FormatSpawnEntryShortName(const std::string& path);
  static Icon TryGetObjectSpriteForSpawnRowPrefabPath(const std::string& path);
  static float ResolveSpawnCreatureReferenceRowWidth(const Root& rowsParent,
                                                     const Root& rowTemplate);
  void OnAddSpawnCreatureEntryClicked();
  Field<InEditor_UI_ScenarioObjectPickerWindow> EnsureSpawnObjectPickerWindow();
  void pickObject(const char* title,
                  const std::function<bool(QD_ActionData&, const std::string& path)>& take);
  void OpenSpawnObjectPickerForAdd();
  void OpenSpawnEntryPickerForReplace(int index);
  void OpenSpawnObjectPickerForReplace(int index);
  void RemoveSpawnEntryAt(int index);
  void OpenSpawnObjectEntryProperties(int index);
  void CopySpawnCreaturesToClipboard();
  void PasteSpawnCreaturesFromClipboard();

  // Behaviours of spawned creatures
  void RefreshSpawnBehaviorsSection();
  void refreshBehaviors();
  void OnAddSpawnBehaviorClicked();
  void RemoveSpawnBehaviorAt(int index);
  void OpenSpawnBehaviorEditor(int index);
  void closeSpawnBehaviorForm();
  static std::shared_ptr<QD_SpawnBehaviorData> CloneSpawnBehavior(
      const std::shared_ptr<QD_SpawnBehaviorData>& source);
  void CopySpawnBehaviorsToClipboard();
  void PasteSpawnBehaviorsFromClipboard();
  void EnsureSpawnBehaviorsPanelListenersBound();
  Form EnsureSpawnBehaviorFormWindow();
  void ClearSpawnBehaviorRows();

  // Buttons of menus
  void RebuildShowCustomButtonsEditorRows();
  void NotifyShowCustomButtonsChanged();
  void RefreshCustomMenuButtonsSection();
  void showCustomMenuButtonRow(InEditor_UI_ScenarioSpawnCreatureRowItem& row, int index);
  void OnAddCustomMenuButtonClicked();
  void RemoveCustomMenuButtonAt(int index);
  static MenuButton CloneCustomMenuButton(const MenuButton& source);
  void CopyCustomMenuButtonsToClipboard();
  void PasteCustomMenuButtonsFromClipboard();
  void EnsureCustomMenuButtonsPanelListenersBound();
  void ClearCustomMenuButtonRows();
  static Icon EnsureCustomMenuRowIconPlaceholder();

  // The form of one button
  Form EnsureCustomMenuButtonFormWindow();
  void OpenCustomMenuButtonEditor(int index);
  void closeCustomMenuButtonForm();
  void RefreshCustomMenuButtonEditorIfOpen();
  void OnCustomMenuButtonFormChanged(bool fullRebuild);
  void RebuildCustomMenuButtonForm(const Form& form, const MenuButton& button);
  void AppendCustomMenuButtonCostFormRows(const Form& form, const MenuButton& button);
  void AppendCustomMenuButtonConditionFormSection(const Form& form, const std::string& title,
                                                  const Conditions& list, engine::Colour rowTint);
  void addConditionRow(const Form& form, const Conditions& list, int index, engine::Colour tint);
  Root ResolveCustomMenuConditionRowPrefab() const;
  Condition CreateDefaultCustomMenuCondition() const;
  static void EnsureCustomMenuConditionId(const Condition& condition);
  void OpenCustomMenuConditionEditor(const Conditions& list, int conditionIndex);
  void DeleteCustomMenuCondition(const Conditions& list, int conditionIndex);
  void closeCustomMenuCondition();
  static std::string StripRichTextTags(const std::string& text);

  // Returns a window that is created hidden when first needed. Empty if there is no template.
  template <class T>
  Field<T> ensureWindow(Field<T>& made, const Field<T>& model, const Root& parent) {
    if (made || !model) return made;
    const Root window = spawnHidden(&model->object(), parent);
    return made = window ? window->template get<T>() : Field<T>();
  }
  Root spawnHidden(const Root& model, const Root& parent);

  // The action, and a copy of it. Automatic changes by the window only affect the copy, until the
  // author changes something: viewing an action must not change it.
  Data edited_, _data;
  Opener opener_;

  std::vector<ActionTypes> _visibleActionTypes;  // by index in cb_type
  bool _showCreatureGroupKeyManualRow = false, _showTimerIdManualRow = false;
  // True after a change that may need further choices: empty ids are then replaced by the first
  // possible one. Not done when only viewing an action.
  bool choosesFirst_ = false;
  Ids _timerIdPickerIds;
  Made<InEditor_UI_ScenarioActionParamRow> constantRow_, newGroupKeyRow_;
  Made<InEditor_UI_DynamicFormInfoBoxRow> operationPreview_;

  // Spawn lists and behaviours
  Form _spawnBehaviorWindowInstance;
  std::shared_ptr<QD_SpawnBehaviorData> _editingSpawnBehavior;  // may be null
  Field<InEditor_UI_ScenarioCreaturePickerWindow> _spawnCreaturePickerInstance;
  Field<InEditor_UI_ScenarioObjectPickerWindow> _spawnObjectPickerInstance;
  std::shared_ptr<QD_SpawnCreatureEntriesListEditor> _spawnCreatureEntriesEditor;
  bool _spawnBehaviorsPanelListenersBound = false;

  // Buttons of menus
  Form _customMenuButtonFormInstance;
  int _selectedCustomMenuButtonIndex = -1;  // -1: none
  MenuButton _editingCustomMenuButton;
  Condition _activeCustomMenuCondition;  // shown in the condition window; may be null
  bool _customMenuButtonsPanelListenersBound = false;
};
