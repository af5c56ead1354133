#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "game/maps/file/settings.h"
#include "game/scenario/actions/action_data.h"

// One case of a Switch.
struct QD_SwitchCaseBlock {
  std::string matchConstant;
  QD_List<QD_ActionNode> children;
};

// An action, or a block with branches. Only the fields of its kind mean anything.
struct QD_ActionNode {
  std::string id = engine::newGuid();
  QD_ActionNodeKind kind = QD_ActionNodeKind::Leaf;
  std::shared_ptr<QD_ActionData> leafAction;  // none in a block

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

// A variable of the whole scenario, or of one trigger.
struct QD_ScenarioVariable {
  NESTED_ENUM(ValueTypes, Int = 0, Float = 1, Bool = 2, String = 3, Creature = 4, CustomZone = 5,
              Object = 6)

  std::string id = "var";  // its name, unique in its scope
  ValueTypes valueType = ValueTypes::Int;
  std::string defaultValue = "0";
  bool editorIsScenarioEventContextVar = false;  // filled by the trigger's event
};

// What starts a trigger.
struct QD_EventData {
  NESTED_ENUM(EventTypes, OnMapStart = 0, OnTimerElapsed = 1, OnUnitDied = 2, OnObjectDestroyed = 3,
              OnCreatureGroupCleared = 4, OnVariableChanged = 5, OnEnterZone = 6, OnCustomEvent = 7,
              OnObjectInteracted = 8, OnCustomMenuChoice = 9, OnPlayerRespawned = 10)

  EventTypes type = EventTypes::OnMapStart;
  std::string stringParam;  // the timer, unit, object, group, variable, zone or event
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
  int repeatCount = 1;  // runs after the first

  engine::Colour treeLabelColor = {1, 1, 1, 1};
  QD_EventData eventData;
  QD_List<QD_ScenarioVariable> localVariables;
  QD_List<QD_ConditionData> conditions;
  QD_List<QD_ActionNode> actionFlowRoots;
};

// A group of creatures that the author has declared.
struct QD_ScenarioCreatureGroupDef {
  std::string groupKey;
  std::string displayName;
};

// A spawn list that several actions can name.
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
  std::string triggerId;  // empty in a folder
  QD_List<QD_ScenarioTreeNode> children;
  engine::Colour treeLabelColor = {1, 1, 1, 1};
};

// The scripted logic of one map. Files hold it in the map form of JSON.
struct QD_ScenarioData {
  bool enabled = true;
  QD_List<QD_ScenarioVariable> variables;
  QD_List<QD_ScenarioCreatureGroupDef> creatureGroupDefinitions;
  QD_List<QD_CreatureSpawnPoolData> creatureSpawnPools;
  QD_List<QD_TriggerData> triggers;    // in the order in which they are tried
  QD_MapScenarioSettings mapSettings;  // read it through MapSettings()
  QD_List<QD_ScenarioTreeNode> eventTree;

  // Repaired each time they are handed out.
  QD_MapScenarioSettings& EnsureMapSettings();
  QD_MapScenarioSettings& MapSettings() { return EnsureMapSettings(); }

  // All that a scenario needs once it has been read from this map file, in the right order.
  void RepairAfterLoading(std::string_view fullMapJson);
  // Repairs the conditions of all triggers; due after loading and before saving.
  void EnsureEngineYamlBlobsMatchScenarioRuntimeFields();

  // Take the file's tree, or a trigger's flow, where it is richer than the loaded one.
  static void TryPreferEventTreeFromJsonRoot(std::string_view fullMapJson,
                                             QD_ScenarioData& scenario);
  static void TryPreferActionFlowRootsFromJsonRoot(std::string_view fullMapJson,
                                                   QD_ScenarioData& scenario);
  static void RepairAllTriggerActionFlowRoots(QD_ScenarioData& scenario);
  static void RepairEventTreeFolderSemantics(QD_List<QD_ScenarioTreeNode>& roots);
  // These three leave the conditions of menu buttons alone.
  static void RepairAmbiguousAlwaysTrueConditionTypesInTrigger(QD_TriggerData& trigger);
  static void RepairAmbiguousAlwaysTrueInActionFlowRoots(QD_List<QD_ActionNode>& roots);
  static void RepairCreaturePropertiesCompareValuesInTrigger(QD_TriggerData& trigger);
};
