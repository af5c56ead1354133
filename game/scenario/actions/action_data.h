/*
 * Holds the plain records that make up a scenario action. QD_ActionData is the root: its type says
 * which group of fields counts, and it owns the nested lists of spawn rows, spawn behaviors and
 * menu buttons as well as the two property snapshots. The few methods work out their answer from
 * the fields on every call, so nothing has to be refreshed after an edit. The same member names
 * are listed again in the RECORD lines of action_data.cpp, so a field that is renamed or added
 * here needs the matching change there. The summaries in action_texts.cpp read these fields and
 * show how unusual values are understood.
 */
#pragma once

#include <string>
#include <vector>

#include "engine/core/types/values.h"
#include "game/dungeon/objects/guaranteed_loot.h"
#include "game/scenario/model/condition_data.h"
#include "game/scenario/model/forward.h"

// A row of a spawn list, in an action or in a pool.
struct QD_SpawnCreatureEntryData {
  std::string prefabPath;
  int count = 1;
  int weight = 1;  // for RandomWeightedOne
  // Not enough on its own for hasLoot(): the entry list below also needs at least one row.
  bool creatureGuaranteedDeathLootEnabled = false;
  GuaranteedLootPickMode creatureGuaranteedDeathLootPickMode = GuaranteedLootPickMode::DropAll;
  int creatureGuaranteedDeathLootFixedCount = 1;
  std::vector<QD_ContainerGuaranteedLootEntryData> creatureGuaranteedDeathLootEntries;
  std::string scenarioSpawnMapCreatureId;
  // Only matters together with the id on the next line. With an empty id nothing is stored,
  // whatever the scope is.
  QD_VariableScopes savedCreatureVariableScope = QD_VariableScopes::Local;
  std::string savedCreatureVariableId;  // empty: not stored
  // Independent of the loot flag above. hasLoot() does not look at it, so a row can have loot
  // without configured properties, and the reverse.
  bool creaturePropertiesConfigured = false;
  // Decides how the next two numbers are read. Type 1 with creatureLevelVar1 = 5 means level 5;
  // type 2 with 3 and 7 means a level from 3 to 7.
  int creatureLevelingType = 0;  // 0 automatic, 1 fixed, 2 range
  int creatureLevelVar1 = 0;     // depending on the type: percentage, level or lowest level
  int creatureLevelVar2 = 0;     // highest level of a range
  bool creatureUseAutoSize = true;
  int creatureMobPriority = 0;  // a MobPriority
  int creatureMobUpper = 0;
  int creatureFaction = -1;                           // a c::Factions; -1: not changed
  // Channels are floats, unlike the 0 to 255 integers of the object snapshot. A colour of four
  // zeros means white, not black or invisible.
  engine::Colour creatureCustomColor = {1, 1, 1, 1};  // alpha 0: white

  bool hasLoot() const {
    // Both parts are needed. An enabled flag with an empty list counts as no loot, and rows that
    // are kept while the flag is off are ignored.
    return creatureGuaranteedDeathLootEnabled && !creatureGuaranteedDeathLootEntries.empty();
  }
};

// A row of a SpawnObject action.
struct QD_SpawnObjectEntryData {
  std::string prefabPath;
  int count = 1;
  bool containerGuaranteedLootEnabled = false;
  GuaranteedLootPickMode containerGuaranteedLootPickMode = GuaranteedLootPickMode::DropAll;
  int containerGuaranteedLootFixedCount = 1;
  std::vector<QD_ContainerGuaranteedLootEntryData> containerGuaranteedLootEntries;
  // Tells a configured value of 0 apart from hit points that were left alone, which the number
  // itself cannot do.
  bool containerHpConfigured = false;
  int containerHp = 0;
  std::string scenarioSpawnObjectId;
  QD_VariableScopes savedObjectVariableScope = QD_VariableScopes::Local;
  std::string savedObjectVariableId;  // empty: not stored

  bool hasLoot() const {
    // Same rule as for creature rows: the flag and at least one entry.
    return containerGuaranteedLootEnabled && !containerGuaranteedLootEntries.empty();
  }
};

// Applied to every creature that an action spawns.
struct QD_SpawnBehaviorData {
  // Selects which of the groups below counts; the fields of the other groups keep their defaults
  // and have no meaning.
  QD_SpawnBehaviorTypes type = QD_SpawnBehaviorTypes::MoveToZone;

  // MoveToZone
  std::string zoneId;
  float arriveDistance = 0.5f;
  bool ignoreAggro = false;

  // MoveToCharacter
  QD_SpawnBehaviorCharacterTargetModes characterTargetMode =
      QD_SpawnBehaviorCharacterTargetModes::NearestPlayerCharacter;
  int characterTargetPlayerIndex = 0;

  // ModifyParameter
  QD_SpawnBehaviorParameters parameter = QD_SpawnBehaviorParameters::Level;
  QD_VariableOperationTypes parameterOperation = QD_VariableOperationTypes::Set;
  // Chooses between the constant text and the variable named by the scope and id below.
  QD_CompareValueSources parameterValueSource = QD_CompareValueSources::Constant;
  // Text, not a number, so it must be converted before any arithmetic. With the defaults of this
  // group, the behavior sets the level to 1.
  std::string parameterConstantValue = "1";
  QD_VariableScopes parameterVariableScope = QD_VariableScopes::Global;
  std::string parameterVariableId;
};

// The changes that EditProperties makes to a creature.
struct QD_CreatureScenarioPropertiesSnapshot {
  // Covers the level, size, mob, faction and colour fields, but not the loot, which has its own
  // flag further down.
  bool creaturePropertiesConfigured = false;
  // From here on the fields repeat those of QD_SpawnCreatureEntryData with the same names and
  // defaults. The structs share no base, so a property meant for both has to be added twice, and
  // to both RECORD lists.
  int creatureLevelingType = 0;  // 0 automatic, 1 fixed, 2 range
  int creatureLevelVar1 = 0;     // depending on the type: percentage, level or lowest level
  int creatureLevelVar2 = 0;     // highest level of a range
  bool creatureUseAutoSize = true;
  int creatureMobPriority = 0;  // a MobPriority
  int creatureMobUpper = 0;
  int creatureFaction = -1;                           // a c::Factions; -1: not changed
  engine::Colour creatureCustomColor = {1, 1, 1, 1};  // alpha 0: white
  bool creatureGuaranteedDeathLootEnabled = false;
  GuaranteedLootPickMode creatureGuaranteedDeathLootPickMode = GuaranteedLootPickMode::DropAll;
  int creatureGuaranteedDeathLootFixedCount = 1;
  std::vector<QD_ContainerGuaranteedLootEntryData> creatureGuaranteedDeathLootEntries;

  bool hasLoot() const {
    return creatureGuaranteedDeathLootEnabled && !creatureGuaranteedDeathLootEntries.empty();
  }
  // Loot alone is enough. With the properties flag off, one loot row and the loot flag on give
  // true; the loot flag with an empty list gives false.
  bool HasAnyConfigured() const { return creaturePropertiesConfigured || hasLoot(); }
};

// The changes that EditProperties makes to an object. Values only count if their flag is set.
struct QD_ObjectScenarioPropertiesSnapshot {
  bool containerGuaranteedLootEnabled = false;
  GuaranteedLootPickMode containerGuaranteedLootPickMode = GuaranteedLootPickMode::DropAll;
  int containerGuaranteedLootFixedCount = 1;
  std::vector<QD_ContainerGuaranteedLootEntryData> containerGuaranteedLootEntries;
  bool containerHpConfigured = false;
  int containerHp = 0;
  bool trapDamageConfigured = false;
  float trapDamage = 0;
  // Has no flag of its own and goes with trapDamageConfigured.
  int trapDamageType = 0;  // a c::DamageTypes
  bool trapAnimationSpeedConfigured = false;
  float trapAnimationSpeed = 1;
  bool trapRotationSpeedConfigured = false;
  float trapRotationSpeed = 0;
  // Works in two steps: the flag turns on the colour as a whole, and -1 then leaves out single
  // channels. With the flag set, R = 255 and the rest at -1, only red changes.
  bool objectSpriteColorConfigured = false;
  int objectSpriteColorR = -1;  // 0 to 255; -1: not changed
  int objectSpriteColorG = -1;
  int objectSpriteColorB = -1;
  int objectSpriteColorA = -1;
  bool objectLightColorConfigured = false;
  int objectLightColorR = -1;  // 0 to 255; -1: not changed
  int objectLightColorG = -1;
  int objectLightColorB = -1;
  int objectLightColorA = -1;

  bool hasLoot() const {
    return containerGuaranteedLootEnabled && !containerGuaranteedLootEntries.empty();
  }
  bool HasAnyConfigured() const {
    // Tests flags, never values, so a configured trap damage of 0 still counts. A new group of
    // values needs its flag in this list, or a snapshot that sets nothing else would be reported
    // as empty.
    return hasLoot() || containerHpConfigured || trapDamageConfigured ||
           trapAnimationSpeedConfigured || trapRotationSpeedConfigured ||
           objectSpriteColorConfigured || objectLightColorConfigured;
  }
};

// A price, paid from a numeric variable.
struct QD_CustomMenuCostEntryData {
  QD_VariableScopes resourceVariableScope = QD_VariableScopes::Global;
  std::string resourceVariableId;
  float amount = 1;
  std::string iconId;
  std::string labelRaw;
};

// A button of a menu. Raw texts contain variable tokens that are not replaced yet.
struct QD_CustomMenuButtonData {
  std::string buttonId;
  std::string textRaw;
  std::string iconId;
  QD_CustomMenuButtonColorPreset colorPreset = QD_CustomMenuButtonColorPreset::Default;
  QD_List<QD_ConditionData> showConditions;
  QD_List<QD_ConditionData> enableConditions;
  std::string disabledReasonRaw;
  QD_List<QD_CustomMenuCostEntryData> costs;
  bool spendCostsOnClick = true;
};

// An action in a flow. Each type only reads its own group of fields.
struct QD_ActionData {
  // The numbers are written out so that a new type cannot shift the others. The catalog also
  // accepts them as labels, so renumbering would change what such a label means. A new type should
  // get a case in ActionSummary too.
  NESTED_ENUM(ActionTypes, Wait = 0, StartTimer = 1, SpawnCreature = 2, VariableOperation = 3,
              Victory = 4, Defeat = 5, EmitCustomEvent = 6, ShowMessage = 7, ShowNotification = 8,
              EditCreature = 9, AddPerkProgress = 10, SpawnObject = 11, EditObject = 12,
              ScenarioObjectiveOperation = 13, ShowCustomButtons = 14, StopExecution = 15,
              Break = 16, Continue = 17)

  ActionTypes type = ActionTypes::ShowMessage;
  // Made anew for each action that is built from defaults. A copy keeps the id of its source, so a
  // duplicate needs a new one if both must be told apart.
  std::string id = engine::newGuid();
  std::string stringParam;  // a text, or the id of a timer or event
  // For a timer, intParam = 30 with floatParam = 0 gives 30 seconds, while floatParam = 2.5 wins
  // over it and gives 2.5.
  int intParam = 0;         // a timer's seconds, unless floatParam > 0; 1: a menu can be closed
  // For a message, 0 or less means that it does not hide by itself.
  float floatParam = 0;     // seconds, or a spawn radius

  // Variable actions
  QD_VariableScopes variableScope = QD_VariableScopes::Global;
  std::string variableId;
  QD_VariableOperationTypes variableOperation = QD_VariableOperationTypes::Set;
  // Picks the right-hand side: the text in value, the variable in the two fields below, or the
  // query that the next group describes.
  QD_VariableOperationValueSource valueSource = QD_VariableOperationValueSource::Constant;
  QD_VariableScopes rightVariableScope = QD_VariableScopes::Global;
  std::string rightVariableId;
  std::string value = "0";

  // Variable operation query
  QD_VariableOperationQueryType variableOperationQueryType =
      QD_VariableOperationQueryType::CreatureCount;
  // Decides whether the zone id or the group key below is read; for WholeMap neither is.
  QD_CreatureCountScopes variableOpCreatureCountScope = QD_CreatureCountScopes::WholeMap;
  std::string variableOpCreatureCountZoneId;
  std::string variableOpCreatureCountGroupKey;
  QD_CreatureCountFactionFilters variableOpCreatureCountFactionFilter =
      QD_CreatureCountFactionFilters::Any;

  // Variable operation query: random range
  QD_CompareValueSources variableOpRandomRangeMinSource = QD_CompareValueSources::Constant;
  // Each bound has its own source, so one can be a constant and the other a variable. The defaults
  // give the range 0 to 10.
  std::string variableOpRandomRangeMinConstant = "0";
  QD_VariableScopes variableOpRandomRangeMinVariableScope = QD_VariableScopes::Global;
  std::string variableOpRandomRangeMinVariableId;
  QD_CompareValueSources variableOpRandomRangeMaxSource = QD_CompareValueSources::Constant;
  std::string variableOpRandomRangeMaxConstant = "10";
  QD_VariableScopes variableOpRandomRangeMaxVariableScope = QD_VariableScopes::Global;
  std::string variableOpRandomRangeMaxVariableId;

  // Spawn creature
  QD_SpawnCreatureTargetTypes spawnTarget = QD_SpawnCreatureTargetTypes::PlayerSpawnPoint;
  QD_CompareValueSources spawnCustomZoneSource = QD_CompareValueSources::Constant;
  std::string spawnCustomZoneId;
  QD_VariableScopes spawnCustomZoneVariableScope = QD_VariableScopes::Global;
  std::string spawnCustomZoneVariableId;
  QD_SpawnCreatureRotationModes spawnRotationMode = QD_SpawnCreatureRotationModes::ToMapCenter;
  // Can lie outside one turn: the summary shows -90 as 270.
  float spawnRotationFixedAngle = 0;  // degrees
  QD_SpawnCreatureTargetTypes spawnRotationLookAtTarget =
      QD_SpawnCreatureTargetTypes::PlayerSpawnPoint;
  // Separate from the spawn zone fields above, so creatures can appear in one zone and face
  // another.
  QD_CompareValueSources spawnRotationLookAtCustomZoneSource = QD_CompareValueSources::Constant;
  std::string spawnRotationLookAtCustomZoneId;
  QD_VariableScopes spawnRotationLookAtCustomZoneVariableScope = QD_VariableScopes::Global;
  std::string spawnRotationLookAtCustomZoneVariableId;
  float spawnDelaySeconds = 0;
  std::string spawnCreatureGroupKey;
  QD_SpawnCreatureEntryModes spawnEntryMode = QD_SpawnCreatureEntryModes::All;
  QD_SpawnCreatureListSource spawnListSource = QD_SpawnCreatureListSource::InlineEntries;
  std::string spawnCreaturePoolId;
  QD_List<QD_SpawnCreatureEntryData> spawnCreatureEntries;
  QD_List<QD_SpawnBehaviorData> spawnBehaviors;

  // Add perk progress
  bool addPerkProgressFullUpgrade = true;
  QD_CompareValueSources addPerkProgressValueSource = QD_CompareValueSources::Constant;
  std::string addPerkProgressValue = "1";
  QD_VariableScopes addPerkProgressVariableScope = QD_VariableScopes::Global;
  std::string addPerkProgressVariableId;

  // Spawn object
  QD_List<QD_SpawnObjectEntryData> spawnObjectEntries;

  // Edit creature
  QD_CreatureSelectionSource editCreatureSource = QD_CreatureSelectionSource::Variable;
  // Forms a pair with the default id on the next line. Changing just one of them makes the pair
  // name a different variable.
  QD_VariableScopes editCreatureVariableScope = QD_VariableScopes::Local;
  std::string editCreatureVariableId = "event_enteredCreature";
  std::string editCreatureMapCreatureId;
  QD_EditCreatureOperations editCreatureOperation = QD_EditCreatureOperations::RestoreHP;
  QD_EditCreatureValueModes editCreatureValueMode = QD_EditCreatureValueModes::Absolute;
  // Its meaning depends on the operation and the mode: 25 is 25 points, or 25 percent in Percent
  // mode, while for SetPhysicalSize it is the size itself.
  float editCreatureValue = 0;
  std::string editCreatureZoneId;
  QD_CreatureScenarioPropertiesSnapshot editCreaturePropertiesSnapshot;

  // Edit object
  QD_ObjectSelectionSource editObjectSource = QD_ObjectSelectionSource::MapObject;
  std::string editObjectUniqueId;
  QD_VariableScopes editObjectVariableScope = QD_VariableScopes::Local;
  std::string editObjectVariableId;
  QD_EditObjectOperation editObjectOperation = QD_EditObjectOperation::SetActive;
  // Constant reads editObjectBoolParam, Variable reads the scope and id after it, and Switch needs
  // neither.
  QD_EditObjectSetActiveMode editObjectSetActiveMode = QD_EditObjectSetActiveMode::Constant;
  bool editObjectBoolParam = true;
  QD_VariableScopes editObjectBoolVariableScope = QD_VariableScopes::Global;
  std::string editObjectBoolVariableId;
  std::string editObjectCommandId;
  QD_ObjectScenarioPropertiesSnapshot editObjectPropertiesSnapshot;

  // Scenario objectives
  QD_ScenarioObjectiveOperationType scenarioObjectiveOperation =
      QD_ScenarioObjectiveOperationType::SetObjective;
  // Counted from zero here but from one in summaries, where 2 is shown as Slot 3.
  int scenarioObjectiveSlot = 0;  // 0 to 2
  std::string scenarioObjectiveText;
  bool scenarioObjectiveCompleted = false;
  bool scenarioObjectiveVisible = true;

  // Show message
  QD_ShowMessageAnimation showMessageAnimation = QD_ShowMessageAnimation::ColorFade;
  engine::Colour showMessageColor = {0.9f, 0.9f, 0.9f, 1};
  // The summary falls back to the same 55 for sizes of 0 or less, so the two numbers have to be
  // changed together.
  int showMessageFontSize = 55;

  // Show custom buttons
  std::string showCustomButtonsPanelId;
  std::string showCustomButtonsTitleRaw;
  std::string showCustomButtonsDescriptionRaw;
  std::string showCustomButtonsCallbackEventId;
  QD_List<QD_CustomMenuButtonData> showCustomButtonsEntries;
};
