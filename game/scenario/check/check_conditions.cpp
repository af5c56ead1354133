// Checks of conditions, and helpers for all checks of values.
#include "engine/core/maths.h"
#include "engine/storage/trimmed.h"
#include "game/scenario/check/checks.h"
#include "game/scenario/check/formatting.h"
#include "game/scenario/model/parse.h"
#include "game/scenario/model/switch_rules.h"

using engine::enumName;
using engine::texts::trimmed;
using Conditions = QD_ConditionData::ConditionTypes;
using Formatting = QD_ScenarioValidationFormatting;
using Types = QD_ScenarioVariable::ValueTypes;

// --- Shared ---

const QD_ScenarioVariable* ScenarioFacts::TryResolveVariable(QD_VariableScopes scope,
                                                             const std::string& id) const {
  // Any scope other than Global is looked up among the local variables, so an unknown scope value
  // is treated as local. The pointer handed back still belongs to the table and is valid only
  // while that entry lives. Null means that the id was not found or that its entry holds no
  // variable.
  const Variables& table = scope == QD_VariableScopes::Global ? globalVars : localVars;
  const auto found = table.find(id);
  return found == table.end() ? nullptr : found->second.get();
}

// The technical path is formatted onto an empty text and handed over as a part of its own, so the
// readable part stays the trigger's label plus the location. Callers add their own " | ..." part
// after it.
IssuePlace ScenarioFacts::atLocation(const std::string& location,
                                     std::string_view technicalPath) const {
  return {report, triggerLabel + " | Место: " + location,
          Formatting::AppendTechnicalRef("", technicalPath)};
}

bool isNumeric(Types type) { return type == Types::Int || type == Types::Float; }

// Membership is tested first, so a type value outside the enum fails here and never reaches the
// parser. The parsed value is thrown away, as callers only need to know whether the text fits the
// type.
bool CanParseByType(const std::string& value, Types type) {
  QD_ScenarioValue parsed;
  return isMember(type) &&
         QD_SwitchCaseFormValidation::TryParseForRuntimeComparison(value, type, parsed);
}

// Returns false for a text that is not a number, so a caller that must tell "not zero" from "not a
// number" has to test the text with CanParseByType first, as validateNumber does. The && also
// matters for safety of reading: `number` has no value until the parse succeeds. Because of
// almostEqual, a value extremely close to zero counts as zero too.
bool isZero(const std::string& constant) {
  float number;
  return QD_ScenarioNumberParse::TryParseFloatConstant(constant, number) &&
         engine::almostEqual(number, 0);
}

// Reports only an id that is given but not on the map. An empty id passes in silence, so a caller
// that requires one has to check that itself, and other sources are ignored.
void validateMapCreature(const ScenarioFacts& facts, const IssuePlace& place,
                         QD_CreatureSelectionSource source, const std::string& id) {
  if (source == QD_CreatureSelectionSource::MapCreature && !id.empty() &&
      !facts.mapCreatureIds.contains(id))
    place.lost(" creature '" + id + "' is not on the map.");
}

// The two values are tested independently, so one condition can get both warnings. Neither stops
// the caller, and validateCountedPlace then simply finds no matching scope if the scope is
// unknown.
void validateCountEnums(const IssuePlace& place, QD_CreatureCountScopes scope,
                        QD_CreatureCountFactionFilters filter) {
  if (!isMember(scope)) place.warning(" has unknown scope value.");
  if (!isMember(filter)) place.warning(" has unknown faction filter value.");
}

// Only the Zone and Group scopes name a place that can be missing; with another scope this reports
// nothing, even if stale ids are still stored.
void validateCountedPlace(const ScenarioFacts& facts, const IssuePlace& place,
                          QD_CreatureCountScopes scope, const std::string& zoneId,
                          const std::string& groupKey) {
  // The trimmed copies serve both the empty test and the lookup. So "  " is reported as empty
  // rather than as not found, and " gate " matches a zone stored as "gate".
  const std::string zone(trimmed(zoneId)), group(trimmed(groupKey));
  if (scope == QD_CreatureCountScopes::Zone && zone.empty())
    place.lost(" Zone has empty zone id.");
  else if (scope == QD_CreatureCountScopes::Zone && !facts.spawnZoneIds.contains(zone))
    place.lost(" Zone id '" + zone + "' was not found.");
  if (scope == QD_CreatureCountScopes::Group && group.empty())
    place.lost(" Group has empty groupKey.");
  else if (scope == QD_CreatureCountScopes::Group && !facts.producerGroupKeys.contains(group))
    place.lost(groupLost.before + group + groupLost.after);
}

// The result tells whether an id was given, not whether the object exists: an unknown id is
// reported and still returns true. The id is compared exactly as stored, without trimming.
bool validateMapObjectId(const ScenarioFacts& facts, const IssuePlace& place,
                         const std::string& id) {
  if (id.empty())
    place.lost(" has empty object id.");
  else if (!facts.mapObjectUniqueIds.contains(id))
    place.lost(objectLost.before + id + objectLost.after);
  return !id.empty();
}

// Handles an object named directly or through a variable. Any source but Variable is read as a
// direct id. For a variable the result is true once it is found, even if its type is wrong, so
// true does not mean that nothing was reported.
bool validateObjectSource(const ScenarioFacts& facts, const IssuePlace& place,
                          QD_ObjectSelectionSource source, QD_VariableScopes scope,
                          const std::string& variableId, const std::string& objectId) {
  if (source != QD_ObjectSelectionSource::Variable)
    return validateMapObjectId(facts, place, objectId);
  // Looked up before the checks because the final return needs the result whichever branch
  // reports. The empty id is tested first below, so that it gets its own message instead of
  // "missing ''".
  const auto* object = facts.TryResolveVariable(scope, variableId);
  if (variableId.empty())
    place.lost(" uses Variable source but no Object variable selected.");
  else if (!object)
    place.error(" references missing Object variable '" + variableId + "'.");
  else if (object->valueType != Types::Object)
    place.error(" variable '" + variableId + "' must be Object type.");
  return object;
}

namespace {

// --- Each type of condition ---

void ValidateVariableCompareCondition(const ScenarioFacts& facts, const std::string& location,
                                      std::string_view technicalPath,
                                      const QD_ConditionData& condition) {
  // Asks for the effective type, while the other checks here compare the stored `type`. A
  // condition that only resolves to VariableCompare is therefore checked as well.
  if (condition.GetEffectiveConditionType() != Conditions::VariableCompare) return;
  // Both sides of the comparison report a missing variable through this lambda, and the last
  // argument is the word for "left" or "right" in the message.
  const auto missing = [&](QD_VariableScopes scope, const std::string& id, const char* side) {
    facts.report.AddError(Formatting::FormatMissingVariable(facts.triggerLabel, location,
                                                            technicalPath, scope, id, side));
  };
  if (condition.variableId.empty())
    return facts.report.AddError(Formatting::FormatVariableCompareEmptyVariable(
        facts.triggerLabel, location, technicalPath));
  // The left variable's type decides which operators, constants and right variables are allowed,
  // so without it nothing further can be checked.
  const auto* left = facts.TryResolveVariable(condition.variableScope, condition.variableId);
  if (!left) return missing(condition.variableScope, condition.variableId, "левая");

  const IssuePlace place =
      facts.atLocation(location, technicalPath).within(" | Условие «Variable Compare»: ");
  // Defined by exclusion, so a compare value outside the enum also counts as asking for an order.
  // On a non-numeric type it is then reported like Less or Greater would be.
  const bool asksForOrder = condition.compareType != QD_CompareTypes::Equal &&
                            condition.compareType != QD_CompareTypes::NotEqual;
  // Does not return, so a wrong operator and an unfit constant or right variable are reported in
  // the same run.
  if (!isNumeric(left->valueType) && asksForOrder)
    place.error("для типа " + enumName(left->valueType) +
                " допустимы только сравнения Equal / NotEqual.");
  // Any source but Variable is taken as a constant, which must parse as the left type. For an Int
  // on the left, for example, a constant that the runtime parser rejects as Int is an error.
  if (condition.compareValueSource != QD_CompareValueSources::Variable) {
    if (!CanParseByType(condition.compareValue, left->valueType))
      place.error("константа «" + condition.compareValue + "» не подходит для типа " +
                  enumName(left->valueType) + ".");
    return;
  }
  const auto* right =
      facts.TryResolveVariable(condition.rightVariableScope, condition.rightVariableId);
  // The types must be identical, not merely both numeric: an Int on the left with a Float on the
  // right is reported as incompatible.
  if (!right)
    missing(condition.rightVariableScope, condition.rightVariableId, "правая");
  else if (right->valueType != left->valueType)
    place.error("несовместимые типы " + enumName(left->valueType) + " и " +
                enumName(right->valueType) + ".");
}

// Checks the creature being examined and then, for SameCreature only, the second creature it is
// compared with. A missing first variable ends the check, so the second one is not looked at until
// the first is mended.
void ValidateCreaturePropertiesCondition(const ScenarioFacts& facts, const IssuePlace& place,
                                         const QD_ConditionData& condition) {
  if (condition.type != Conditions::CreaturePropertiesCompare) return;
  validateMapCreature(facts, place, condition.creatureSource, condition.creatureMapCreatureId);
  if (condition.creatureSource == QD_CreatureSelectionSource::Variable) {
    const std::string& id = condition.creatureVariableId;
    const auto* creature = facts.TryResolveVariable(condition.creatureVariableScope, id);
    if (id.empty())
      return place.error(" CreaturePropertiesCompare has empty creature variable id.");
    if (!creature) return place.error(" references missing creature variable '" + id + "'.");
    // A wrong type does not end the check, unlike the two cases above, so problems with the right
    // variable still appear.
    if (creature->valueType != Types::Creature) place.error(" must use variable of type Creature.");
  }
  // The right variable has a meaning only for SameCreature. For other parameters its stored id is
  // ignored, even if it names nothing.
  if (condition.creatureParam != QD_CreatureConditionParams::SameCreature) return;
  const std::string& id = condition.creatureRightVariableId;
  const auto* other = facts.TryResolveVariable(condition.creatureRightVariableScope, id);
  if (id.empty())
    place.error(" SameCreature has empty right variable id.");
  else if (!other)
    place.error(" SameCreature references missing right variable '" + id + "'.");
  else if (other->valueType != Types::Creature)
    place.error(" SameCreature right variable must be Creature type.");
}

// An unknown scope, filter or operator and a negative count are only warnings. The zone or group
// named by the condition is still checked after them.
void ValidateCreatureCountCondition(const ScenarioFacts& facts, const IssuePlace& at,
                                    const QD_ConditionData& condition) {
  if (condition.type != Conditions::CreatureCountCompare) return;
  const IssuePlace place = at.within(" CreatureCountCompare");
  validateCountEnums(place, condition.creatureCountScope, condition.creatureCountFactionFilter);
  if (!isMember(condition.compareType)) place.warning(" has unknown compare value.");
  if (condition.intParam < 0) place.warning(" has negative count.");
  validateCountedPlace(facts, place, condition.creatureCountScope, condition.creatureCountZoneId,
                       condition.creatureCountGroupKey);
}

// The result of validateObjectSource is dropped on purpose, since no later step here depends on
// having an object.
void ValidateObjectStateCompareCondition(const ScenarioFacts& facts, const IssuePlace& at,
                                         const QD_ConditionData& condition) {
  if (condition.type != Conditions::ObjectStateCompare) return;
  validateObjectSource(facts, at.within(" ObjectStateCompare"), condition.objectStateCompareSource,
                       condition.objectStateCompareVariableScope,
                       condition.objectStateCompareVariableId,
                       condition.objectStateCompareObjectId);
}

void ValidateElapsedTimeCompareCondition(const IssuePlace& place,
                                         const QD_ConditionData& condition) {
  if (condition.type != Conditions::ElapsedTimeCompare) return;
  if (!isMember(condition.compareType))
    place.warning(" ElapsedTimeCompare has unknown compare operator.");
  // Written as a negation so that a NaN would fail as well as zero and negative numbers; with `<=
  // 0` a NaN would slip through.
  if (!(QD_ScenarioElapsedTimeCompareUtility::ResolveTargetSeconds(condition) > 0))
    place.error(" ElapsedTimeCompare target seconds must be > 0.");
}

// `ownerTriggerId` is the trigger that holds the condition, or empty when the caller has none to
// give, as for menu buttons. The id being compared is known to be non-empty by then, so an empty
// owner can never cause the warning about a trigger waiting for itself.
void ValidateTriggerCompletedCondition(const ScenarioFacts& facts, const IssuePlace& at,
                                       const std::string& ownerTriggerId,
                                       const QD_ConditionData& condition) {
  if (condition.type != Conditions::TriggerCompleted) return;
  const IssuePlace place = at.within(" TriggerCompleted");
  const std::string id(trimmed(condition.stringParam));
  if (id.empty())
    place.error(" has empty trigger id.");
  else if (!facts.allTriggerIds.contains(id))
    place.error(" references missing trigger id '" + id + "'.");
  else if (id == ownerTriggerId)
    place.warning(
        " references this trigger's own id; the condition stays false until the trigger completes "
        "at least once.");
}

}  // namespace

// --- Lists of conditions ---

void ValidateConditions(const ScenarioFacts& facts, const std::string& ownerTriggerId,
                        const QD_List<QD_ConditionData>& conditions,
                        const std::function<std::string(int index)>& describe) {
  for (std::size_t i = 0; i < conditions.size(); ++i) {
    if (!conditions[i]) {
      // Uses a plain numbered tag, because `describe` is asked only for conditions that exist. The
      // loop goes on, so one null entry does not hide problems in later ones.
      facts.atTag("condition #" + std::to_string(i)).warning(" is null.");
      continue;
    }
    const QD_ConditionData& condition = *conditions[i];
    const std::string tag = describe(int(i));
    // The tag serves as the location, and the technical path is empty because these lists are not
    // part of a flow tree.
    validateFlowCondition(facts, ownerTriggerId, condition, tag, "");
    ValidateCreatureCountCondition(facts, facts.atTag(tag), condition);
  }
}

// Each check tests the condition's type and returns at once if it is not its own, so they can
// simply be called in turn. Only the variable comparison uses the technical path; the others
// report under the location alone. The creature count check is not among them: ValidateConditions
// calls it itself.
void validateFlowCondition(const ScenarioFacts& facts, const std::string& ownerTriggerId,
                           const QD_ConditionData& condition, const std::string& location,
                           const std::string& technicalPath) {
  const IssuePlace place = facts.atTag(location);
  ValidateVariableCompareCondition(facts, location, technicalPath, condition);
  ValidateCreaturePropertiesCondition(facts, place, condition);
  ValidateObjectStateCompareCondition(facts, place, condition);
  ValidateElapsedTimeCompareCondition(place, condition);
  ValidateTriggerCompletedCondition(facts, place, ownerTriggerId, condition);
}
