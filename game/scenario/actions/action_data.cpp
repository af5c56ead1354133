#include "game/scenario/actions/action_data.h"

#include "engine/core/types/type.h"

// Names and order as in map files.
RECORD(QD_SpawnCreatureEntryData, prefabPath, count, weight, creatureGuaranteedDeathLootEnabled,
       creatureGuaranteedDeathLootPickMode, creatureGuaranteedDeathLootFixedCount,
       creatureGuaranteedDeathLootEntries, scenarioSpawnMapCreatureId, savedCreatureVariableScope,
       savedCreatureVariableId, creaturePropertiesConfigured, creatureLevelingType,
       creatureLevelVar1, creatureLevelVar2, creatureUseAutoSize, creatureMobPriority,
       creatureMobUpper, creatureFaction, creatureCustomColor)
RECORD(QD_SpawnObjectEntryData, prefabPath, count, containerGuaranteedLootEnabled,
       containerGuaranteedLootPickMode, containerGuaranteedLootFixedCount,
       containerGuaranteedLootEntries, containerHpConfigured, containerHp, scenarioSpawnObjectId,
       savedObjectVariableScope, savedObjectVariableId)
RECORD(QD_SpawnBehaviorData, type, zoneId, arriveDistance, ignoreAggro, characterTargetMode,
       characterTargetPlayerIndex, parameter, parameterOperation, parameterValueSource,
       parameterConstantValue, parameterVariableScope, parameterVariableId)
RECORD(QD_CreatureScenarioPropertiesSnapshot, creaturePropertiesConfigured, creatureLevelingType,
       creatureLevelVar1, creatureLevelVar2, creatureUseAutoSize, creatureMobPriority,
       creatureMobUpper, creatureFaction, creatureCustomColor, creatureGuaranteedDeathLootEnabled,
       creatureGuaranteedDeathLootPickMode, creatureGuaranteedDeathLootFixedCount,
       creatureGuaranteedDeathLootEntries)
RECORD(QD_ObjectScenarioPropertiesSnapshot, containerGuaranteedLootEnabled,
       containerGuaranteedLootPickMode, containerGuaranteedLootFixedCount,
       containerGuaranteedLootEntries, containerHpConfigured, containerHp, trapDamageConfigured,
       trapDamage, trapDamageType, trapAnimationSpeedConfigured, trapAnimationSpeed,
       trapRotationSpeedConfigured, trapRotationSpeed, objectSpriteColorConfigured,
       objectSpriteColorR, objectSpriteColorG, objectSpriteColorB, objectSpriteColorA,
       objectLightColorConfigured, objectLightColorR, objectLightColorG, objectLightColorB,
       objectLightColorA)
RECORD(QD_CustomMenuCostEntryData, resourceVariableScope, resourceVariableId, amount, iconId,
       labelRaw)
RECORD(QD_CustomMenuButtonData, buttonId, textRaw, iconId, colorPreset, showConditions,
       enableConditions, disabledReasonRaw, costs, spendCostsOnClick)
RECORD(QD_ActionData, type, id, stringParam, intParam, floatParam, variableScope, variableId,
       variableOperation, valueSource, rightVariableScope, rightVariableId, value,
       variableOperationQueryType, variableOpCreatureCountScope, variableOpCreatureCountZoneId,
       variableOpCreatureCountGroupKey, variableOpCreatureCountFactionFilter,
       variableOpRandomRangeMinSource, variableOpRandomRangeMinConstant,
       variableOpRandomRangeMinVariableScope, variableOpRandomRangeMinVariableId,
       variableOpRandomRangeMaxSource, variableOpRandomRangeMaxConstant,
       variableOpRandomRangeMaxVariableScope, variableOpRandomRangeMaxVariableId, spawnTarget,
       spawnCustomZoneSource, spawnCustomZoneId, spawnCustomZoneVariableScope,
       spawnCustomZoneVariableId, spawnRotationMode, spawnRotationFixedAngle,
       spawnRotationLookAtTarget, spawnRotationLookAtCustomZoneSource,
       spawnRotationLookAtCustomZoneId, spawnRotationLookAtCustomZoneVariableScope,
       spawnRotationLookAtCustomZoneVariableId, spawnDelaySeconds, spawnCreatureGroupKey,
       spawnEntryMode, spawnListSource, spawnCreaturePoolId, spawnCreatureEntries, spawnBehaviors,
       addPerkProgressFullUpgrade, addPerkProgressValueSource, addPerkProgressValue,
       addPerkProgressVariableScope, addPerkProgressVariableId, spawnObjectEntries,
       editCreatureSource, editCreatureVariableScope, editCreatureVariableId,
       editCreatureMapCreatureId, editCreatureOperation, editCreatureValueMode, editCreatureValue,
       editCreatureZoneId, editCreaturePropertiesSnapshot, editObjectSource, editObjectUniqueId,
       editObjectVariableScope, editObjectVariableId, editObjectOperation, editObjectSetActiveMode,
       editObjectBoolParam, editObjectBoolVariableScope, editObjectBoolVariableId,
       editObjectCommandId, editObjectPropertiesSnapshot, scenarioObjectiveOperation,
       scenarioObjectiveSlot, scenarioObjectiveText, scenarioObjectiveCompleted,
       scenarioObjectiveVisible, showMessageAnimation, showMessageColor, showMessageFontSize,
       showCustomButtonsPanelId, showCustomButtonsTitleRaw, showCustomButtonsDescriptionRaw,
       showCustomButtonsCallbackEventId, showCustomButtonsEntries)
