#pragma once

#include <string>

#include "engine/core/random.h"
#include "game/scenario/model/enums.h"

// A condition of a trigger, an If, a While loop or a button. Each type only reads its own fields.
struct QD_ConditionData {
  NESTED_ENUM(ConditionTypes, AlwaysTrue = 0, VariableCompare = 1, CreaturePropertiesCompare = 2,
              CreatureCountCompare = 3, ElapsedTimeCompare = 4, TriggerCompleted = 5,
              ObjectStateCompare = 6)

  ConditionTypes type = ConditionTypes::AlwaysTrue;
  std::string id = engine::newGuid();
  std::string stringParam;  // TriggerCompleted: the trigger's id
  int intParam = 0;         // a count; or seconds, unless floatParam > 0
  float floatParam = 0;     // seconds

  // Variable compare
  QD_VariableScopes variableScope = QD_VariableScopes::Global;
  std::string variableId;
  QD_CompareTypes compareType = QD_CompareTypes::Equal;
  QD_CompareValueSources compareValueSource = QD_CompareValueSources::Constant;
  std::string compareValue = "0";
  QD_VariableScopes rightVariableScope = QD_VariableScopes::Global;
  std::string rightVariableId;

  // Creature properties compare
  QD_VariableScopes creatureVariableScope = QD_VariableScopes::Local;
  std::string creatureVariableId = "event_enteredCreature";
  QD_CreatureSelectionSource creatureSource = QD_CreatureSelectionSource::Variable;
  std::string creatureMapCreatureId;
  QD_CreatureConditionParams creatureParam = QD_CreatureConditionParams::Type;
  QD_CreatureConditionKinds creatureKind = QD_CreatureConditionKinds::Player;
  QD_CreatureSpecialProperties creatureSpecialProperty = QD_CreatureSpecialProperties::IsShadow;
  QD_VariableScopes creatureRightVariableScope = QD_VariableScopes::Local;
  std::string creatureRightVariableId;

  // Object state compare
  QD_ObjectSelectionSource objectStateCompareSource = QD_ObjectSelectionSource::MapObject;
  std::string objectStateCompareObjectId;
  QD_VariableScopes objectStateCompareVariableScope = QD_VariableScopes::Local;
  std::string objectStateCompareVariableId;
  QD_ObjectStateCompareKind objectStateCompareKind = QD_ObjectStateCompareKind::Exists;
  bool objectStateCompareExpectTrue = true;

  // Creature count compare
  QD_CreatureCountScopes creatureCountScope = QD_CreatureCountScopes::Group;
  std::string creatureCountZoneId;
  std::string creatureCountGroupKey;
  QD_CreatureCountFactionFilters creatureCountFactionFilter = QD_CreatureCountFactionFilters::Any;

  bool operator==(const QD_ConditionData&) const = default;
  // AlwaysTrue with a variable counts as VariableCompare.
  ConditionTypes GetEffectiveConditionType() const;
  void RepairAmbiguousAlwaysTrueConditionType();
  // Resets compareValue if it belongs to another creatureParam.
  void RepairCreaturePropertiesCompareStaleCompareValue();
};
