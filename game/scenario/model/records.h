#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "game/maps/file/settings.h"
#include "game/scenario/actions/action_data.h"

// A case of a Switch.
struct QD_SwitchCaseBlock {
  std::string matchConstant;
  QD_List<QD_ActionNode> children;
};

// An action, or a block with branches. Only the fields for its kind are used.
struct QD_ActionNode {
  std::string id = engine::newGuid();
  QD_ActionNodeKind kind = QD_ActionNodeKind::Leaf;
  std::shared_ptr<QD_ActionData> leafAction;  // null for blocks

  // If
  QD_List<QD_ConditionData> ifConditions;
  QD_List<QD_ActionNode> thenChildren;
  QD_List<QD_ActionNode> elseChildren;

  // Switch
  QD_VariableScopes switchVariableScope = QD_VariableScopes::Global;
  std::string switchVariableId;
  QD_List<QD_SwitchCaseBlock> switchCases;
  QD_List<QD_ActionNode> switchDefaultChildren;

  // Loop
  QD_LoopModes loopMode = QD_LoopModes::Count;
  int loopCount = 1;
  QD_List<QD_ConditionData> loopWhileConditions;
  QD_List<QD_ActionNode> loopBody;
};

// A variable, either global or of a single trigger.
struct QD_ScenarioVariable {
  NESTED_ENUM(ValueTypes, Int = 0, Float = 1, Bool = 2, String = 3, Creature = 4, CustomZone = 5,
              Object = 6)

  std::string id = "var";  // unique in its scope
  ValueTypes valueType = ValueTypes::Int;
  std::string defaultValue = "0";
  bool editorIsScenarioEventContextVar = false;  // set by the trigger's event
};

// The event that starts a trigger.
struct QD_EventData {
  NESTED_ENUM(EventTypes, OnMapStart = 0, OnTimerElapsed = 1, OnUnitDied = 2, OnObjectDestroyed = 3,
              OnCreatureGroupCleared = 4, OnVariableChanged = 5, OnEnterZone = 6, OnCustomEvent = 7,
              OnObjectInteracted = 8, OnCustomMenuChoice = 9, OnPlayerRespawned = 10)

  EventTypes type = EventTypes::OnMapStart;
  std::string stringParam;  // id of the timer, unit, object, group, variable, zone or event
  int intParam = 0;
  float floatParam = 0;
};

// Waits for one event and, if all its conditions hold, runs its flow.
struct QD_TriggerData {
  std::string id = engine::newGuid();
  std::string title = "New Trigger";
  bool enabled = true;
  QD_TriggerExecutionModes executionMode = QD_TriggerExecutionModes::EveryTime;

  // Repeat
  float repeatIntervalSeconds = 1;
  bool repeatForever = true;
  int repeatCount = 1;  // number of repetitions after the first run

  engine::Colour treeLabelColor = {1, 1, 1, 1};
  QD_EventData eventData;
  QD_List<QD_ScenarioVariable> localVariables;
  QD_List<QD_ConditionData> conditions;
  QD_List<QD_ActionNode> actionFlowRoots;
};

// A group of creatures, declared by the author.
struct QD_ScenarioCreatureGroupDef {
  std::string groupKey;
  std::string displayName;
};

// A spawn list that several actions can use.
struct QD_CreatureSpawnPoolData {
  std::string poolId;
  std::string displayName;
  QD_List<QD_SpawnCreatureEntryData> entries;
};

// A folder or a trigger in the editor's tree of events.
struct QD_ScenarioTreeNode {
  std::string id = engine::newGuid();
  std::string title = "Folder";
  bool isFolder = false;
  bool isExpanded = true;
  std::string triggerId;  // empty for folders
  QD_List<QD_ScenarioTreeNode> children;
  engine::Colour treeLabelColor = {1, 1, 1, 1};
};

// The scripted logic of a map. Saved in the map's JSON format.
struct QD_ScenarioData {
  bool enabled = true;
  QD_List<QD_ScenarioVariable> variables;
  QD_List<QD_ScenarioCreatureGroupDef> creatureGroupDefinitions;
  QD_List<QD_CreatureSpawnPoolData> creatureSpawnPools;
  QD_List<QD_TriggerData> triggers;    // in the order in which they are checked
  QD_MapScenarioSettings mapSettings;  // use MapSettings() to read it
  QD_List<QD_ScenarioTreeNode> eventTree;

  // Repaired at each call.
  QD_MapScenarioSettings& EnsureMapSettings();
  QD_MapScenarioSettings& MapSettings() { return EnsureMapSettings(); }

  // Applies all repairs needed after reading the scenario from this map file, in the right order.
  void RepairAfterLoading(std::string_view fullMapJson);
  // Repairs the conditions of all triggers. To be called after loading and before saving.
  void EnsureEngineYamlBlobsMatchScenarioRuntimeFields();

  // Use the tree or the triggers' flows from the file if they contain more than the loaded ones.
  static void TryPreferEventTreeFromJsonRoot(std::string_view fullMapJson,
                                             QD_ScenarioData& scenario);
  static void TryPreferActionFlowRootsFromJsonRoot(std::string_view fullMapJson,
                                                   QD_ScenarioData& scenario);
  static void RepairAllTriggerActionFlowRoots(QD_ScenarioData& scenario);
  static void RepairEventTreeFolderSemantics(QD_List<QD_ScenarioTreeNode>& roots);
  // The next three do not repair conditions of menu buttons.
  static void RepairAmbiguousAlwaysTrueConditionTypesInTrigger(QD_TriggerData& trigger);
  static void RepairAmbiguousAlwaysTrueInActionFlowRoots(QD_List<QD_ActionNode>& roots);
  static void RepairCreaturePropertiesCompareValuesInTrigger(QD_TriggerData& trigger);
};
