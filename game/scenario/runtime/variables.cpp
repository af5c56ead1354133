// QD_ScenarioRuntime: values of variables.
#include <algorithm>
#include <climits>
#include <cmath>

#include "engine/core/log.h"
#include "engine/core/maths.h"
#include "engine/core/random.h"
#include "game/camp/people/quest_manager_ui.h"
#include "game/combat/creature/creature.h"
#include "game/maps/model/map_model.h"
#include "game/scenario/model/parse.h"
#include "game/scenario/model/switch_rules.h"
#include "game/scenario/runtime/runtime.h"
#include "game/scenario/runtime/scenario_objective_tracker.h"

using Runtime = QD_ScenarioRuntime;
using Value = QD_ScenarioValue;
using CreatureRef = engine::Ref<Creature>;
using Numbers = QD_ScenarioNumberParse;
using Rules = QD_SwitchCaseFormValidation;
using Operations = QD_VariableOperationTypes;
using Types = QD_ScenarioVariable::ValueTypes;

namespace {

// Values keep their type: even an empty creature is stored as a creature.
Value ParseDefaultValue(const QD_ScenarioVariable& declaration) {
  // Numbers and flags go through ParseValueByRuntimeType, where the first argument matters for its
  // type and not its value. Zones and objects are kept as text, a creature starts empty whatever
  // the declared text says, and types not named here are read as whole numbers.
  const std::string& text = declaration.defaultValue;
  switch (declaration.valueType) {
    case Types::Float:
      return Runtime::ParseValueByRuntimeType(0.f, text);
    case Types::Bool:
      return Runtime::ParseValueByRuntimeType(false, text);
    case Types::String:
    case Types::CustomZone:
    case Types::Object:
      return text;
    case Types::Creature:
      return CreatureRef();
    default:
      return Runtime::ParseValueByRuntimeType(0, text);
  }
}

// An operand of another type goes through its text form: for an Int variable, the string "12"
// becomes the number 12. This way Set keeps the type of the variable.
Value ParseObjectByRuntimeType(const Value& current, const Value& operand) {
  return operand.index() == current.index()
             ? operand
             : Runtime::ParseValueByRuntimeType(current, textOf(operand));
}

// Zero is false and other numbers are true, but a float within 0.0001 of zero also counts as
// false. Text must be readable as a flag. A creature or an empty value can't be converted, which
// gives false both as result and as return value.
bool TryConvertToBool(const Value& value, bool& result) {
  if (const bool* flag = std::get_if<bool>(&value)) return result = *flag, true;
  if (const int* whole = std::get_if<int>(&value)) return result = *whole != 0, true;
  if (const float* number = std::get_if<float>(&value))
    return result = std::abs(*number) > 0.0001f, true;
  const std::string* text = std::get_if<std::string>(&value);
  result = false;
  return text && Numbers::tryParseBool(*text, result);
}

bool AreValuesEqual(const Value& a, const Value& b) {
  // Two empty values are equal, an empty and a filled one are not. Floats are compared with a
  // tolerance; the rest must match in type as well, so the Int 1 and the Float 1 differ.
  if (isNothing(a) || isNothing(b)) return isNothing(a) == isNothing(b);
  const float *left = std::get_if<float>(&a), *right = std::get_if<float>(&b);
  return left && right ? engine::almostEqual(*left, *right) : a == b;
}

// Both sides lose their fraction first, so a divisor such as 0.5 passes the caller's zero test and
// still becomes 0 here. The dividend is returned then: 7 and 0.5 give 7. The sign follows the
// dividend, so -7 and 3 give -1.
int remainder(float left, float right) {
  const int dividend = engine::toIntTowardZero(left), divisor = engine::toIntTowardZero(right);
  if (divisor == 0) return dividend;
  return divisor == -1 ? 0 : dividend % divisor;  // INT_MIN % -1 would overflow
}

// The type of the left side decides the type of the result. With an Int on the left, sums,
// differences and products are rounded to the nearest whole number, while a quotient is cut toward
// zero: 5 + 2.4 gives 7, and 7 / 2 gives 3.
bool TryApplyNumericOperation(const Value& left, const Value& right, Operations operation,
                              Value& result) {
  float l, r;
  if (!Rules::TryConvertToFloat(left, l) || !Rules::TryConvertToFloat(right, r)) return false;
  const bool isWhole = std::holds_alternative<int>(left), isZero = engine::almostEqual(r, 0);
  const auto rounded = [&](float value) {
    return isWhole ? Value(engine::toIntNearest(value)) : Value(value);
  };
  switch (operation) {
    case Operations::Add:
      result = rounded(l + r);
      return true;
    case Operations::Subtract:
      result = rounded(l - r);
      return true;
    case Operations::Multiply:
      result = rounded(l * r);
      return true;
    case Operations::Divide:
      // A divisor of nearly zero leaves result alone and fails, so the caller keeps the old value
      // of the variable.
      if (!isZero) result = isWhole ? Value(engine::toIntTowardZero(l / r)) : Value(l / r);
      return !isZero;
    case Operations::Modulo:
      if (!isZero) result = isWhole ? Value(remainder(l, r)) : Value(std::fmod(l, r));
      return !isZero;
    default:
      return false;
  }
}

}  // namespace

// The current value only shows which type is wanted. For a creature the text is an id to look up,
// and types without a branch here keep the text itself.
Value Runtime::ParseValueByRuntimeType(const Value& current, const std::string& text) {
  if (std::holds_alternative<CreatureRef>(current)) return FindCreatureById(text);
  if (std::holds_alternative<bool>(current)) {
    bool flag;
    Numbers::tryParseBool(text, flag);
    return flag;
  }
  if (std::holds_alternative<int>(current)) {
    int whole;
    Numbers::TryParseIntConstant(text, whole);
    return whole;
  }
  if (std::holds_alternative<float>(current)) {
    float number;
    Numbers::TryParseFloatConstant(text, number);
    return number;
  }
  return text;
}

// --- Values ---

void Runtime::initialiseVariables() {
  for (const auto& variable : _map->scenarioData.variables) {
    if (!variable || variable->id.empty()) continue;
    // If an id is declared twice, the later default wins.
    const Value& value = _variables[variable->id] = ParseDefaultValue(*variable);
    DebugTrace("Global var init: " + variable->id + " = " + FormatDebugValue(value));
  }
  for (const Trigger& trigger : _map->scenarioData.triggers) {
    if (!trigger || trigger->id.empty()) continue;
    QD_ScenarioValues values;
    for (const auto& variable : trigger->localVariables)
      if (variable && !variable->id.empty()) values[variable->id] = ParseDefaultValue(*variable);
    if (!values.empty())
      DebugTrace("Local vars init for trigger '" + trigger->id +
                 "': " + std::to_string(values.size()));
    // Stored even when empty, so the trigger is known to TryGetVariableValue. Running this again
    // puts its local variables back to their defaults.
    _localVariablesByTriggerId[trigger->id] = std::move(values);
  }
}

// Any scope other than Global means the local variables of the given trigger. On failure value is
// left untouched, so callers must look at the return value or set value beforehand.
bool Runtime::TryGetVariableValue(const Trigger& trigger, QD_VariableScopes scope,
                                  std::string_view id, Value& value) const {
  const QD_ScenarioValues* store = &_variables;
  if (scope != QD_VariableScopes::Global) {
    const auto locals =
        trigger ? _localVariablesByTriggerId.find(trigger->id) : _localVariablesByTriggerId.end();
    if (locals == _localVariablesByTriggerId.end()) return false;
    store = &locals->second;
  }
  const auto slot = store->find(id);
  if (id.empty() || slot == store->end()) return false;
  value = slot->second;
  return true;
}

bool Runtime::TryGetBoolVariableValue(const Trigger& trigger, QD_VariableScopes scope,
                                      std::string_view id, bool& value) const {
  Value held;
  value = false;
  return TryGetVariableValue(trigger, scope, id, held) && TryConvertToBool(held, value);
}

bool Runtime::SetVariableValue(const Trigger& trigger, QD_VariableScopes scope,
                               const std::string& id, const Value& value) {
  const bool isGlobal = scope == QD_VariableScopes::Global;
  // Local values are stored under the id of their trigger, so without one there is no place for
  // them. In both scopes an unknown variable is created.
  if (id.empty() || (!isGlobal && (!trigger || trigger->id.empty()))) return false;
  QD_ScenarioValues& store = isGlobal ? _variables : _localVariablesByTriggerId[trigger->id];
  const auto [slot, isNew] = store.try_emplace(id, value);
  const bool hasChanged = isNew || !AreValuesEqual(slot->second, value);
  // Written even if it counts as equal, so float steps too small to be reported still add up.
  slot->second = value;
  return hasChanged;
}

// Finds the declaration, not the present value, and gives null if there is none. Local scope reads
// the list of the trigger itself, which therefore needs no id here.
std::shared_ptr<QD_ScenarioVariable> Runtime::ResolveVariableDeclaration(
    const Trigger& trigger, QD_VariableScopes scope, std::string_view id) const {
  const bool isGlobal = scope == QD_VariableScopes::Global;
  if (id.empty() || (isGlobal ? !_map : !trigger)) return {};
  const auto& list = isGlobal ? _map->scenarioData.variables : trigger->localVariables;
  const auto found = std::ranges::find_if(
      list, [&](const auto& variable) { return variable && variable->id == id; });
  return found == list.end() ? nullptr : *found;
}

// --- Variable operations ---

void Runtime::ExecuteVariableOperation(const Trigger& trigger, const Action& action) {
  if (!action) return;
  const QD_VariableScopes scope = action->variableScope;
  const std::string& id = action->variableId;
  Value current, operand, next;
  // The variable must exist already: an operation does not create one.
  if (!TryGetVariableValue(trigger, scope, id, current)) return;
  if (action->valueSource == QD_VariableOperationValueSource::Query &&
      !std::holds_alternative<int>(current) && !std::holds_alternative<float>(current))
    return engine::log::warning("[SCENARIO] VariableOperation Query skipped: target variable '" +
                                id + "' is not Int/Float.");
  if (!TryResolveActionOperand(trigger, *action, current, operand)) return;
  // Only Set converts the operand to the type of the variable; the other operations work on
  // numbers and take the type of current. An Int 10 minus the constant "3" gives the Int 7.
  if (action->variableOperation == Operations::Set)
    next = ParseObjectByRuntimeType(current, operand);
  else if (!TryApplyNumericOperation(current, operand, action->variableOperation, next))
    return;

  const std::string name = "[" + engine::enumName(scope) + "] " + id;
  if (isTraced())
    DebugTrace("Var op: " + name + " " + engine::enumName(action->variableOperation) + " operand=" +
               FormatDebugValue(operand) + " (before=" + FormatDebugValue(current) + ")");
  // An equal value ends the method here, with no event and no update of the display. This also
  // lets triggers that set each other's variables come to rest once the values stop changing.
  if (!SetVariableValue(trigger, scope, id, next)) return DebugTrace("Var unchanged: " + name);
  if (isTraced()) {
    const std::string change = name + " = " + FormatDebugValue(next);
    DebugTrace("Var changed: " + change);
    EmitScenarioDebugLine("Variable changed: " + change + " — trigger '" +
                          FormatTriggerDebugLabel(trigger) + "'");
  }
  // The new value is stored by now, so whatever reacts to the event reads it. The display comes
  // after, and thus also sees changes made while the event is emitted.
  EmitVariableChanged(trigger, scope, id, current, next);
  if (scope == QD_VariableScopes::Global) UpdateScenarioObjectiveHudAfterGlobalChange();
}

bool Runtime::TryResolveActionOperand(const Trigger& trigger, const QD_ActionData& action,
                                      const Value& current, Value& operand) {
  switch (action.valueSource) {
    case QD_VariableOperationValueSource::Query:
      return TryEvaluateVariableOperationQuery(trigger, action, current, operand);
    case QD_VariableOperationValueSource::Variable:
      return TryGetVariableValue(trigger, action.rightVariableScope, action.rightVariableId,
                                 operand);
    default:
      operand = ParseValueByRuntimeType(current, action.value);
      return true;
  }
}

bool Runtime::TryEvaluateVariableOperationQuery(const Trigger& trigger, const QD_ActionData& action,
                                                const Value& current, Value& result) {
  switch (action.variableOperationQueryType) {
    case QD_VariableOperationQueryType::CreatureCount:
      result = GetCreatureCount(
          action.variableOpCreatureCountScope, action.variableOpCreatureCountZoneId,
          action.variableOpCreatureCountGroupKey, action.variableOpCreatureCountFactionFilter);
      return true;
    case QD_VariableOperationQueryType::RandomRange:
      return TryEvaluateRandomRangeQuery(trigger, action, std::holds_alternative<int>(current),
                                         result);
  }
  engine::log::warning("[SCENARIO] VariableOperation Query has unknown query type " +
                       engine::enumName(action.variableOperationQueryType) + ".");
  return false;
}

bool Runtime::TryEvaluateRandomRangeQuery(const Trigger& trigger, const QD_ActionData& action,
                                          bool asInteger, Value& result) const {
  const auto resolve = [&](QD_CompareValueSources source, const std::string& constant,
                           QD_VariableScopes scope, const std::string& id, const char* name,
                           float& bound) {
    Value value;
    int whole;
    // A constant for an Int target is tried as a whole number first and as a float if that fails.
    // Bounds from variables can have any type that converts to a float.
    const bool isResolved = source == QD_CompareValueSources::Variable
                                ? TryGetVariableValue(trigger, scope, id, value) &&
                                      Rules::TryConvertToFloat(value, bound)
                            : asInteger && Numbers::TryParseIntConstant(constant, whole)
                                ? (bound = float(whole), true)
                                : Numbers::TryParseFloatConstant(constant, bound);
    if (!isResolved)
      engine::log::warning(
          std::string("[SCENARIO] VariableOperation Random Range: failed to resolve ") + name +
          " bound.");
    return isResolved;
  };
  float least, most;
  // If the minimum fails, the maximum is not resolved, so there is one warning and not two.
  if (!resolve(action.variableOpRandomRangeMinSource, action.variableOpRandomRangeMinConstant,
               action.variableOpRandomRangeMinVariableScope,
               action.variableOpRandomRangeMinVariableId, "min", least) ||
      !resolve(action.variableOpRandomRangeMaxSource, action.variableOpRandomRangeMaxConstant,
               action.variableOpRandomRangeMaxVariableScope,
               action.variableOpRandomRangeMaxVariableId, "max", most))
    return false;
  // Bounds in the wrong order are accepted: 10 and 3 draw from 3 to 10.
  if (least > most) std::swap(least, most);
  engine::Random& dice = engine::random();
  // Fractional bounds are rounded, not cut: 1.2 and 3.7 draw from 1 to 4, both included.
  if (asInteger) {
    const auto whole = [](float bound) {  // INT_MAX rounded to float is too large by one
      return bound >= float(INT_MAX) ? INT_MAX : engine::toIntNearest(bound);
    };
    result = dice.rangeInclusive(whole(least), whole(most));
  } else {
    result = dice.range(least, most);
  }
  return true;
}

// --- Change events ---

void Runtime::EmitVariableChanged(const Trigger& trigger, QD_VariableScopes scope,
                                  const std::string& id, const Value& oldValue,
                                  const Value& newValue) {
  constexpr int deepest = 65;  // changes nested in other changes
  if (!_initialized || id.empty()) return;
  // Cuts off triggers that keep changing variables in answer to each other. 65 nested events pass;
  // the next one is dropped with a warning, though its value has already been stored.
  if (_variableChangedEventDepth >= deepest)
    return engine::log::warning("[SCENARIO] VariableChanged recursion guard hit for variable '" +
                                id + "'.");
  ++_variableChangedEventDepth;
  const engine::OnExit leave([this] { --_variableChangedEventDepth; });
  if (isTraced())
    DebugTrace("Emit OnVariableChanged for '" + id +
               "'. depth=" + std::to_string(_variableChangedEventDepth));
  const auto declaration = ResolveVariableDeclaration(trigger, scope, id);
  // Values of undeclared variables are formatted as strings.
  const Types type = declaration ? declaration->valueType : Types::String;
  const auto text = [&](const Value& value) {
    return QD_ScenarioEventContext::FormatValueForContextString(type, value);
  };
  EmitEvent({.eventType = EventTypes::OnVariableChanged,
             .stringParam = id,
             .variableChangedScopeLabel = engine::enumName(scope),
             .variableChangedOldDisplay = text(oldValue),
             .variableChangedNewDisplay = text(newValue)});
}

void Runtime::UpdateScenarioObjectiveHudAfterGlobalChange() {
  // Objective texts may contain global variables, so the display is updated without checking
  // whether the changed one occurs in them.
  if (QD_ScenarioObjectiveTracker::ScenarioObjectiveMode() && QuestManagerUI::Instance)
    QuestManagerUI::Instance->UpdateFollowedQuests();
}
