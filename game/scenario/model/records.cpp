/*
 * Ties the scenario's records to the member names under which the JSON storage knows them, and
 * hands out the map settings in repaired form. The description of QD_ScenarioData runs as the
 * initialiser of a static variable, so no function has to be called for it. It binds mapSettings
 * under two names, and either spelling leads to the same field.
 */
#include "game/scenario/model/records.h"

#include "engine/storage/json_members.h"

namespace json = engine::json;

// Names and order as in map files.
RECORD(QD_SwitchCaseBlock, matchConstant, children)
RECORD(QD_ActionNode, id, kind, leafAction, ifConditions, thenChildren, elseChildren,
       switchVariableScope, switchVariableId, switchCases, switchDefaultChildren, loopMode,
       loopCount, loopWhileConditions, loopBody)
RECORD(QD_ScenarioVariable, id, valueType, defaultValue, editorIsScenarioEventContextVar)
RECORD(QD_EventData, type, stringParam, intParam, floatParam)
RECORD(QD_TriggerData, id, title, enabled, executionMode, repeatIntervalSeconds, repeatForever,
       repeatCount, treeLabelColor, eventData, localVariables, conditions, actionFlowRoots)
RECORD(QD_ScenarioCreatureGroupDef, groupKey, displayName)
RECORD(QD_CreatureSpawnPoolData, poolId, displayName, entries)
RECORD(QD_ScenarioTreeNode, id, title, isFolder, isExpanded, triggerId, children, treeLabelColor)

static const bool described = json::describeRecord<QD_ScenarioData>(
    "QD_ScenarioData",
    {json::member<&QD_ScenarioData::enabled>("enabled"),
     json::member<&QD_ScenarioData::variables>("variables"),
     json::member<&QD_ScenarioData::creatureGroupDefinitions>("creatureGroupDefinitions"),
     json::member<&QD_ScenarioData::creatureSpawnPools>("creatureSpawnPools"),
     json::member<&QD_ScenarioData::triggers>("triggers"),
     json::member<&QD_ScenarioData::mapSettings>("mapSettings"),
     json::member<&QD_ScenarioData::eventTree>("eventTree"),
     json::oldMember<&QD_ScenarioData::mapSettings>("MapSettings")});

// Returns the member itself, not a copy, so what a caller changes stays in the scenario. Because
// the repair comes first, even a caller that only wants to read may alter the settings.
QD_MapScenarioSettings& QD_ScenarioData::EnsureMapSettings() {
  QD_MapScenarioSettingsMigrator::EnsureNestedDefaults(mapSettings, QD_MapAutoFixes::On);
  return mapSettings;
}
