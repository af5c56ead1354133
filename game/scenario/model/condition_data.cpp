/*
 * Lists the stored fields of a condition and repairs fields that do not fit together. One repair
 * writes the effective type back into type; the other resets a compareValue that does not suit
 * creatureParam. Neither needs the other to run first.
 */
#include "game/scenario/model/condition_data.h"

#include <charconv>
#include <cmath>

#include "engine/core/types/type.h"
#include "engine/storage/trimmed.h"
#include "game/foundation/constants.h"
#include "game/monsters/kinds.h"
#include "game/scenario/model/parse.h"

// Names and order as in map files.
RECORD(QD_ConditionData, type, id, stringParam, intParam, floatParam, variableScope, variableId,
       compareType, compareValueSource, compareValue, rightVariableScope, rightVariableId,
       creatureVariableScope, creatureVariableId, creatureSource, creatureMapCreatureId,
       creatureParam, creatureKind, creatureSpecialProperty, creatureRightVariableScope,
       creatureRightVariableId, objectStateCompareSource, objectStateCompareObjectId,
       objectStateCompareVariableScope, objectStateCompareVariableId, objectStateCompareKind,
       objectStateCompareExpectTrue, creatureCountScope, creatureCountZoneId, creatureCountGroupKey,
       creatureCountFactionFilter)

namespace {

// Unlike in texts typed by authors, commas are not accepted.
bool isNumber(std::string_view text) {
  // from_chars refuses a leading plus, so "+5" is read as "5". "+-5" keeps its plus and is
  // refused; without it, "-5" would pass.
  if (text.starts_with('+') && !text.starts_with("+-")) text.remove_prefix(1);
  float number = 0;
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
  // The whole text must be used up, so "5,5" fails at the comma. from_chars also reads "inf" and
  // "nan", which isfinite rejects. An empty text is an error.
  return error == std::errc() && end == text.data() + text.size() && std::isfinite(number);
}

template <class Enum>
bool isMemberName(std::string_view text) {
  return parseMember(engine::enumTable<Enum>(), text).has_value();
}

}  // namespace

QD_ConditionData::ConditionTypes QD_ConditionData::GetEffectiveConditionType() const {
  // variableId is empty by default, so an untouched AlwaysTrue remains one.
  if (type == ConditionTypes::AlwaysTrue && !variableId.empty())
    return ConditionTypes::VariableCompare;
  return type;
}

void QD_ConditionData::RepairAmbiguousAlwaysTrueConditionType() {
  type = GetEffectiveConditionType();
}

void QD_ConditionData::RepairCreaturePropertiesCompareStaleCompareValue() {
  // Other types keep their compareValue, as VariableCompare uses the same field.
  if (type != ConditionTypes::CreaturePropertiesCompare) return;
  using Param = QD_CreatureConditionParams;
  // Trimmed only for the checks: " 5 " passes and is stored unchanged. Each case reads text before
  // it assigns compareValue, into which text may point.
  const std::string_view text = engine::texts::trimmed(compareValue);
  switch (creatureParam) {
    case Param::SameCreature:
    case Param::Type:
    case Param::SpecialProperty:
      // An old value left here would make otherwise equal conditions differ.
      compareValue.clear();
      break;
    case Param::HealthValue:
    case Param::HealthPercent:
    case Param::ManaValue:
    case Param::ManaPercent:
      // After a change from Faction to HealthPercent, "Human" is not a number and becomes "0".
      if (!isNumber(text)) compareValue = "0";
      break;
    case Param::Faction:
      // Factions may be given by number or by name, so a number left over from HealthValue is
      // kept.
      if (!isNumber(text) && !isMemberName<c::Factions>(text))
        compareValue = engine::enumName(c::Factions::Human);
      break;
    case Param::MobClass:
      if (!isMemberName<MobClassess>(text)) compareValue = engine::enumName(MobClassess::animal);
      break;
    case Param::MobPriority:
      if (!isMemberName<MobPriority>(text)) compareValue = engine::enumName(MobPriority::normal);
      break;
    default:
      break;
  }
}
