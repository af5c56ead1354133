// InEditor_UI_ScenarioActionWindow: rows for actions that edit objects, creatures and objectives.
#include "engine/core/log.h"
#include "engine/scene/scene.h"
#include "engine/storage/texts.h"
#include "engine/storage/trimmed.h"
#include "game/editor/actions/action_window.h"
#include "game/editor/actions/edit_labels.h"
#include "game/editor/actions/edit_properties.h"
#include "game/editor/actions/pick.h"
#include "game/editor/core/editor_manager.h"
#include "game/foundation/lists.h"
#include "game/maps/lists/dropdowns.h"
#include "game/maps/model/map_model.h"
#include "game/maps/placed/object_id.h"
#include "game/scenario/model/parse.h"
#include "game/scenario/model/zone_variables.h"

using Window = InEditor_UI_ScenarioActionWindow;
using Ids = Window::Ids;
using Types = QD_ActionData::ActionTypes;
using Value = QD_ScenarioVariable::ValueTypes;
using Pick = InEditor_ScenarioObjectPickSession;
using Sources = QD_ScenarioObjectSelectionUiLabels;
using ObjectLabels = QD_ScenarioEditObjectOperationUiLabels;
using CreatureLabels = QD_ScenarioEditCreatureOperationUiLabels;
using D = QD_ActionData;

// Adds a row to choose something on the map, from a list or by clicking on it.
void Window::addPlacedThing(const std::string& label, const PlacedThings& things,
                            std::string QD_ActionData::*field) {
  const Data data = _data;
  std::string& stored = (*data).*field;
  Ids ids = things.ids, lines = things.displayLines;
  if (ids.empty()) lines = {things.noneLabel};
  offer(stored, ids);
  if (ids.empty()) ids = {""};
  if (ids.size() > lines.size()) lines.insert(lines.begin(), "");
  const int selected = int(std::ranges::find(ids, stored) - ids.begin());
  const auto apply = [data, field](const std::string& id) { (*data).*field = id; };
  AddComboboxParamRow(
      label, InEditor_Choices::names(lines, things.noneLabel), selected,
      [this, ids, apply](int index) {
        apply(ids[std::size_t(index)]);
        refreshAndNotify();  // other things have other commands
      },
      true, true,
      [this, data, apply, begin = things.beginPick, type = data->type] {
        if (data->type == type) begin(apply, [this] { refreshAndNotify(); });
      },
      [data, field, ping = things.ping] { ping((*data).*field, true); });
}

// --- Objects ---

void Window::RebuildEditObjectRows() {
  const Data data = _data;
  AddSectionHeaderRow("Target");
  AddComboboxParamRow("Object source:", Sources::SourceDropdownLabels(),
                      Sources::SourceToDropdownIndex(data->editObjectSource),
                      [this, data](int index) {
                        data->editObjectSource = Sources::DropdownIndexToSource(index);
                        refreshAndNotify();
                      });
  const bool isPlaced = data->editObjectSource != QD_ObjectSelectionSource::Variable;
  if (!isPlaced) {
    if (usesComboboxes())
      addVariable(
          "Variable scope:", &D::editObjectVariableScope,
          "Object variable:", &D::editObjectVariableId,
          [this, data] { return variableIds(data->editObjectVariableScope, {Value::Object}); },
          "No object variables");
  } else {
    const auto mode = QD_MapObjectDropdownMode::AllUniqueOnScene;
    const auto choices = QD_ScenarioMapObjectDropdown::Build(mode, data->editObjectUniqueId);
    addPlacedThing(
        "Object:",
        {choices.ids, choices.displayLines,
         "(no objects on map — use Make Unique or spawn + Save as variable)",
         [mode](const auto& apply, const auto& refresh) { Pick::BeginPick(mode, apply, refresh); },
         &Pick::TryPingUniqueId},
        &D::editObjectUniqueId);
    if (!usesComboboxes()) addText("Object ID:", &D::editObjectUniqueId, "uuid");
  }

  AddSectionHeaderRow("Operation");
  if (usesComboboxes())
    AddComboboxParamRow("Operation:", ObjectLabels::DropdownLabels(),
                        ObjectLabels::OperationToDropdownIndex(data->editObjectOperation),
                        [this, data](int index) {
                          data->editObjectOperation = ObjectLabels::DropdownIndexToOperation(index);
                          refreshAndNotify();
                        });
  else if (isPlaced)
    addEnum("Operation:", &D::editObjectOperation, {}, "SetActive");
  switch (data->editObjectOperation) {
    case QD_EditObjectOperation::SetActive:
      return RebuildEditObjectSetActiveRows();
    case QD_EditObjectOperation::SetUsableObjectEnabled:
      return RebuildEditObjectBoolValueRows();
    case QD_EditObjectOperation::RunObjectCommand:
      return addObjectCommandRow();
    case QD_EditObjectOperation::EditProperties:
      return RebuildEditObjectPropertiesRows();
    case QD_EditObjectOperation::DestroyObject:
      return;
  }
}

void Window::RebuildEditObjectSetActiveRows() {
  using Mode = QD_EditObjectSetActiveMode;
  const Data data = _data;
  if (usesComboboxes())
    AddComboboxParamRow("Active Mode:", {"True / False", "Switch", "Variable"},
                        int(data->editObjectSetActiveMode), [this, data](int index) {
                          data->editObjectSetActiveMode = Mode(index);
                          refreshAndNotify();
                        });
  else
    addEnum("Active Mode:", &D::editObjectSetActiveMode);
  if (data->editObjectSetActiveMode == Mode::Constant) RebuildEditObjectBoolValueRows();
  if (data->editObjectSetActiveMode != Mode::Variable) return;
  if (usesComboboxes())
    return addVariable(
        "Variable Scope:", &D::editObjectBoolVariableScope,
        "Bool Variable:", &D::editObjectBoolVariableId,
        [this, data] { return variableIds(data->editObjectBoolVariableScope, {Value::Bool}); },
        "No bool variables");
  addEnum("Variable Scope:", &D::editObjectBoolVariableScope);
  addText("Bool Variable:", &D::editObjectBoolVariableId, "bool_var");
}

void Window::RebuildEditObjectBoolValueRows() {
  addYesOrNo("Value:", &D::editObjectBoolParam, [](const std::string& text) {
    bool typed = false;
    return QD_ScenarioNumberParse::tryParseBool(text, typed) ? typed
                                                             : engine::texts::trimmed(text) == "1";
  });
}

// Includes a stored command that the object no longer has. If a variable selects the object, it
// offers the commands of all objects.
void Window::addObjectCommandRow() {
  using Discovery = QD_ScenarioObjectCommandDiscovery;
  const Data data = _data;
  if (!usesComboboxes()) return addText("Command ID:", &D::editObjectCommandId, "door.open");
  const bool mayBeAny = data->editObjectSource == QD_ObjectSelectionSource::Variable;
  std::vector<Discovery::Host> hosts;
  for (const auto& one : engine::findAll<UniqueObjOnScene>(engine::SceneObject::Inactive::Include))
    if (!one->GetID().empty() && (mayBeAny || one->GetID() == data->editObjectUniqueId))
      hosts.emplace_back(&one->object());
  Ids ids, labels;
  for (const auto& host : hosts)
    for (const auto& command : Discovery::CollectCommands(host)) {
      if (command.commandId.empty() || contains(ids, command.commandId)) continue;
      ids.push_back(command.commandId);
      labels.push_back(command.displayName.empty() ? command.commandId : command.displayName);
    }
  std::string& current = data->editObjectCommandId;
  if (choosesFirst_ && !hosts.empty() && !contains(ids, current))
    current = ids.empty() ? "" : ids.front();
  if (!contains(ids, current) && !(ids.empty() && current.empty())) {
    ids.push_back(current);
    labels.push_back(current);
  }
  if (ids.empty()) labels = {"No commands available"};
  const auto found = std::ranges::find(ids, current);
  AddComboboxParamRow("Command:", labels, found == ids.end() ? 0 : int(found - ids.begin()),
                      [this, data, ids](int index) {
                        if (ids.empty()) return;
                        data->editObjectCommandId = ids[std::size_t(index)];
                        notify();
                      });
}

void Window::RebuildEditObjectPropertiesRows() {
  using Utility = QD_ScenarioEditObjectPropertiesUtility;
  const bool isHeld = _data->editObjectSource == QD_ObjectSelectionSource::Variable;
  addPropertiesRows(
      {"object", "Object", &Utility::CanOpenEditorProperties, &Utility::TryOpenEditorProperties,
       isHeld ? "Select an Object variable linked to Spawn Object, or a map object with "
                "SavingObject path."
              : "Select a map object with a known prefab path, or link it via Spawn Object.",
       _data->editObjectPropertiesSnapshot.HasAnyConfigured()});
}

void Window::addPropertiesRows(const PropertiesOf& of) {
  const auto editor = InEditor_Manager::Instance;
  const auto map = editor ? editor->CurrentMap : nullptr;
  const auto scenario = map ? &map->scenarioData : nullptr;
  const std::string kind = of.kind;
  AddActionParamButtonRow("Open " + kind + " properties", [=, this, data = _data] {
    const auto onPropertiesChanged = [this, map] {
      if (map) map->MarkEditorSessionDirty();
      refreshAndNotify();
    };
    if (!of.tryOpen(data, scenario, opener_.getVariableByScopeAndId, onPropertiesChanged))
      engine::log::warning("[ScenarioActionWindow] Could not open " + kind +
                           " properties for Edit " + of.target + " target.");
  });
  if (!of.canOpen(_data, scenario, opener_.getVariableByScopeAndId))
    AddPreviewRow("Note:", of.whyNot);
  else if (!of.isConfigured)
    AddPreviewRow("Note:", "Snapshot is empty. Open " + kind +
                               " properties and configure overrides (Copy/Paste in the properties "
                               "window).");
}

// --- Creatures ---

void Window::RebuildEditCreatureRows() {
  using Source = QD_CreatureSelectionSource;
  const Data data = _data;
  AddSectionHeaderRow("Target");
  if (usesComboboxes()) addEnum("Target source:", &D::editCreatureSource);
  if (data->editCreatureSource == Source::MapCreature) {
    const auto choices = QD_ScenarioMapCreatureDropdown::Build(data->editCreatureMapCreatureId);
    addPlacedThing("Map creature:",
                   {choices.ids, choices.displayLines,
                    "(no creatures on map — place a mob on Creatures layer)",
                    &Pick::BeginPickCreature, &Pick::TryPingMapCreatureId},
                   &D::editCreatureMapCreatureId);
  } else if (data->editCreatureSource == Source::Variable) {
    if (choosesFirst_) chooseCreatureVariable();
    if (usesComboboxes())
      addVariable(
          "Variable scope:", &D::editCreatureVariableScope,
          "Creature variable:", &D::editCreatureVariableId,
          [this, data] { return variableIds(data->editCreatureVariableScope, {Value::Creature}); },
          "No creature variables");
  }

  AddSectionHeaderRow("Operation");
  AddComboboxParamRow("Operation:", CreatureLabels::DropdownLabels(),
                      CreatureLabels::OperationToDropdownIndex(data->editCreatureOperation),
                      [this, data](int index) {
                        data->editCreatureOperation =
                            CreatureLabels::DropdownIndexToOperation(index);
                        refreshAndNotify();
                      });
  addCreatureOperandRows();
}

void Window::addCreatureOperandRows() {
  using enum QD_EditCreatureOperations;
  const Data data = _data;
  switch (data->editCreatureOperation) {
    case KillInstantly:
      return;
    case EditProperties:
      return RebuildEditCreaturePropertiesRows();
    case TeleportToZone:
      return addIds("Zone ID:", GetSpawnZoneIds(), &D::editCreatureZoneId,
                    QD_ScenarioCustomZoneVariableUtility::noZonesLabel);
    case RestoreHP:
    case RestoreMP:
    case ModifyMaxHP:
    case ModifyMaxMP:
    case ModifyDamage:
      AddComboboxParamRow("Value mode:", GetEnumNames<QD_EditCreatureValueModes>(),
                          int(data->editCreatureValueMode), [this, data](int index) {
                            data->editCreatureValueMode = QD_EditCreatureValueModes(index);
                            notify();
                          });
      [[fallthrough]];
    case SetPhysicalSize:
      return addNumber("Value:", data->editCreatureValue, "0",
                       [data](double typed) { return data->editCreatureValue = float(typed); });
  }
}

void Window::RebuildEditCreaturePropertiesRows() {
  using Utility = QD_ScenarioEditCreaturePropertiesUtility;
  const char* whyNot = "Edit Properties supports Map Creature or Variable source only.";
  if (_data->editCreatureSource == QD_CreatureSelectionSource::Variable)
    whyNot =
        "Select a Creature variable linked to Spawn Creature, or a map creature with SavingObject "
        "path.";
  if (_data->editCreatureSource == QD_CreatureSelectionSource::MapCreature)
    whyNot = "Select a map creature with a known prefab path, or link it via Spawn Creature.";
  addPropertiesRows({"creature", "Creature", &Utility::CanOpenEditorProperties,
                     &Utility::TryOpenEditorProperties, whyNot,
                     _data->editCreaturePropertiesSnapshot.HasAnyConfigured()});
}

// --- Objectives ---

void Window::RebuildScenarioObjectiveRows() {
  using enum QD_ScenarioObjectiveOperationType;
  const Data data = _data;
  data->scenarioObjectiveSlot = std::clamp(data->scenarioObjectiveSlot, 0, 2);
  const auto storeSlot = [data](int slot) {
    return data->scenarioObjectiveSlot = std::clamp(slot, 0, 2);
  };
  AddSectionHeaderRow("Objective");
  const auto setDefault = [data] {
    data->scenarioObjectiveCompleted = data->scenarioObjectiveOperation == SetCompleted;
  };
  addEnum("Operation:", &D::scenarioObjectiveOperation, setDefault, "SetObjective");
  const auto operation = data->scenarioObjectiveOperation;
  if (operation != ClearAllObjectives) {
    AddComboboxParamRow("Slot:", {"Slot 1", "Slot 2", "Slot 3"}, data->scenarioObjectiveSlot,
                        [this, storeSlot](int index) {
                          storeSlot(index);
                          notify();
                        });
    if (!usesComboboxes())
      addWholeNumber("Slot (1-3):", data->scenarioObjectiveSlot + 1, "1",
                     [storeSlot](int typed) { return storeSlot(std::max(typed, 1) - 1) + 1; });
  }
  if (operation == SetObjective)
    addText("Text:", &D::scenarioObjectiveText,
            usesComboboxes() ? "Defend the altar / Group A alive: {{groupA_alive}}"
                             : "{{groupA_alive}}");
  if (operation == SetObjective || operation == SetCompleted)
    addYesOrNo("Completed:", &D::scenarioObjectiveCompleted);
  if (operation == SetVisible) addYesOrNo("Visible:", &D::scenarioObjectiveVisible);
}
