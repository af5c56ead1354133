// QD_ScenarioRuntime: conditions and prices of its menus.
#include "engine/core/log.h"
#include "engine/core/maths.h"
#include "engine/scene/scene.h"
#include "engine/storage/texts.h"
#include "engine/storage/trimmed.h"
#include "game/maps/model/map_model.h"
#include "game/maps/play.h"
#include "game/scenario/model/parse.h"
#include "game/scenario/model/queries.h"
#include "game/scenario/model/switch_rules.h"
#include "game/scenario/model/texts.h"
#include "game/scenario/runtime/menus.h"
#include "game/scenario/runtime/runtime.h"

using Runtime = QD_ScenarioRuntime;
using Menus = QD_ScenarioCustomMenuController;
using Snapshot = QD_ScenarioCustomMenuVariableSnapshot;
using engine::Ref;
using Inactive = engine::SceneObject::Inactive;
using Numbers = QD_SwitchCaseFormValidation;
using Types = QD_ConditionData::ConditionTypes;
using Vars = QD_ScenarioEventContextVars;

namespace {

// Shows at most two decimals and no trailing zeros, so 2.5 stays "2.5" and 3 is "3".
std::string amountOf(double amount) { return engine::texts::number(amount, "0.##"); }

// Prices without a resource are only shown, not paid.
bool isDue(const std::shared_ptr<QD_CustomMenuCostEntryData>& cost) {
  // The check and the payment both use this test, so they skip the same entries. The displayed
  // line does not use it and shows such prices as well.
  return cost && !cost->resourceVariableId.empty();
}

// Returns the picture for an icon known to maps. Other texts are shown as they are.
std::string iconInText(const std::string& id) {
  static const std::map<std::string, const char*, std::less<>> pictures{
      {"gold", "price_gold"},
      {"crystal", "price_crystal"},
      {"skillpoint", "price_skillpoint"},
      {"skill_point", "price_skillpoint"}};
  // Only the search ignores case and outer spaces: " Gold " finds price_gold, while an unknown id
  // is returned exactly as it was given.
  const auto found = pictures.find(engine::texts::lower(std::string(engine::texts::trimmed(id))));
  return found == pictures.end() ? id : std::string("<sprite name=") + found->second + ">";
}

std::string localText(const QD_ScenarioValues& locals, const char* id) {
  // A missing variable and an empty one both give an empty text, which CopyFrom takes as the sign
  // to look at the event instead.
  const auto found = locals.find(id);
  return found == locals.end() ? "" : textOf(found->second);
}

}  // namespace

// --- Opening ---

void Runtime::ExecuteShowCustomButtons(const Trigger& trigger, const Action& action) {
  if (!action) return;
  const std::string& callback = action->showCustomButtonsCallbackEventId;
  // These warnings do not stop the menu. It opens even if no trigger would hear the choice.
  if (callback.empty())
    engine::log::warning("[UI] ShowCustomButtons: callbackEventId is empty.");
  else if (!_map || !QD_ScenarioCustomMenuCallbackQueries::HasListenerForCallbackId(
                        _map->scenarioData, callback))
    engine::log::warning("[UI] ShowCustomButtons: no OnCustomMenuChoice listener for callback '" +
                         callback + "'.");
  if (const auto menus = EnsureCustomMenuController())
    menus->Show(trigger, action);
  else
    engine::log::error("[UI] ShowCustomButtons: menu controller unavailable.");
}

// Looks for the registered controller first, then for one in the scene, even an inactive one, and
// only then creates one. This way a controller placed in the scene is used before a second one
// appears.
Ref<Menus> Runtime::EnsureCustomMenuController() {
  Ref<Menus> menus = Menus::Instance;
  if (!menus) menus = engine::findFirst<Menus>(Inactive::Include);
  if (!menus) {
    const auto host = engine::createObject("QD_ScenarioCustomMenuController");
    CustomMapManager::AttachToScenarioUiParent(host,
                                               CustomMapManager::ResolveScenarioUiParentStatic());
    menus = &host->add<Menus>();
  }
  // Done on each call, because a controller that was found may still be bound to another runtime.
  menus->BindRuntime(this);
  return menus;
}

void Snapshot::CopyFrom(const Ref<QD_ScenarioRuntime>& runtime,
                        const std::shared_ptr<QD_TriggerData>& sourceTrigger) {
  *this = {};
  // The snapshot has just been emptied, so nothing of an earlier menu remains. Without a runtime
  // it stays empty, and without a trigger it has only the global variables.
  if (!runtime) return;
  runtime->CopyGlobalVariablesTo(GlobalVariables);
  if (!sourceTrigger) return;
  SourceTriggerId = sourceTrigger->id;
  // Must come before the zone and object are looked up, since both are read from this copy.
  runtime->CopyTriggerLocalVariablesTo(SourceTriggerId, LocalVariables);
  const QD_EventData& event = sourceTrigger->eventData;
  // The trigger's local variable has priority. The event's stringParam is only used if the event
  // is of the fitting type, because the same field holds an object's id for other events.
  SourceZoneId = localText(LocalVariables, Vars::EnteredZoneId);
  if (SourceZoneId.empty() && event.type == QD_EventData::EventTypes::OnEnterZone)
    SourceZoneId = event.stringParam;
  // Works like the zone: a destroyed object named in the local variables comes first, then the
  // object of an interaction event.
  SourceObjectId = localText(LocalVariables, Vars::DestroyedObjectId);
  if (SourceObjectId.empty() && event.type == QD_EventData::EventTypes::OnObjectInteracted)
    SourceObjectId = event.stringParam;
}

void Runtime::CopyTriggerLocalVariablesTo(const std::string& triggerId,
                                          QD_ScenarioValues& target) const {
  const auto locals = _localVariablesByTriggerId.find(triggerId);
  // A trigger without stored variables empties the target, so old values cannot survive in it.
  target = locals == _localVariablesByTriggerId.end() ? QD_ScenarioValues() : locals->second;
}

// --- Variables and texts ---

bool Runtime::TryGetMenuVariableValue(const MenuSnapshot& snapshot, QD_VariableScopes scope,
                                      const std::string& variableId, QD_ScenarioValue& value) {
  // Every scope other than Global is looked up in the local variables.
  const QD_ScenarioValues& store =
      scope == QD_VariableScopes::Global ? snapshot.GlobalVariables : snapshot.LocalVariables;
  const auto found = store.find(variableId);
  // On failure `value` keeps what it held before, so callers must look at the result first.
  if (variableId.empty() || found == store.end()) return false;
  value = found->second;
  return true;
}

std::string Runtime::FormatMenuTemplate(const MenuSnapshot& snapshot,
                                        const std::string& raw) const {
  using Tokens = QD_ScenarioMessageTokens;
  // The order matters. The raw text is translated with its tokens still in it, then the tokens are
  // replaced, and escapes are resolved last, which also affects escapes inside inserted values.
  return Tokens::UnescapeDisplayText(Tokens::replaceAll(
      translatedText(raw), [&](std::string_view token) -> std::optional<std::string> {
        const std::string id(token);
        QD_ScenarioValue value;
        // A global variable hides a local one with the same id. An unknown token gives no value at
        // all, which differs from a variable with an empty text.
        if (!TryGetMenuVariableValue(snapshot, QD_VariableScopes::Global, id, value) &&
            !TryGetMenuVariableValue(snapshot, QD_VariableScopes::Local, id, value))
          return {};
        return shownTextOf(value);
      }));
}

// --- Conditions ---

bool Runtime::AreAllConditionsMetForMenu(const MenuSnapshot& snapshot,
                                         const Conditions& conditions) {
  // The reason for a failure is not needed here and is dropped.
  std::string summary;
  return TryEvaluateAllConditionsForMenu(snapshot, conditions, summary);
}

bool Runtime::TryEvaluateAllConditionsForMenu(const MenuSnapshot& snapshot,
                                              const Conditions& conditions,
                                              std::string& firstFailedSummary) {
  firstFailedSummary.clear();
  // Stops at the first condition that fails, so later ones are not evaluated. Null entries count
  // as met, and an empty list passes. The found entry is never null, which lets the summary below
  // use it directly.
  const auto failed = std::ranges::find_if(conditions, [&](const auto& condition) {
    return condition && !IsConditionMetForMenu(snapshot, *condition);
  });
  if (failed == conditions.end()) return true;
  firstFailedSummary = QD_ScenarioLogicFormatting::withoutTags(
      QD_ScenarioLogicFormatting::ConditionSummary(*failed, nullptr));
  return false;
}

bool Runtime::IsConditionMetForMenu(const MenuSnapshot& snapshot,
                                    const QD_ConditionData& condition) {
  // Comparisons of variables use the values stored in the snapshot. The other conditions go to the
  // runtime's normal check, with the trigger found again by its id, so they depend on the state at
  // the time of the call.
  switch (condition.type) {
    case Types::AlwaysTrue:
      return true;
    case Types::VariableCompare:
      return EvaluateVariableCompare(
          condition, [&](QD_VariableScopes scope, const std::string& id, QD_ScenarioValue& value) {
            return TryGetMenuVariableValue(snapshot, scope, id, value);
          });
    default:
      return IsConditionMet(FindTriggerById(snapshot.SourceTriggerId), condition);
  }
}

// --- Prices ---

std::string Runtime::nameOfCost(const MenuSnapshot& snapshot,
                                const QD_CustomMenuCostEntryData& cost) const {
  // A price without a label is named by the id of its variable.
  return cost.labelRaw.empty() ? cost.resourceVariableId
                               : FormatMenuTemplate(snapshot, cost.labelRaw);
}

bool Runtime::TryCanAffordMenuCosts(const MenuSnapshot& snapshot, const MenuCosts& costs,
                                    std::string& failReason) {
  failReason.clear();
  // Stops at the first price that cannot be paid and describes only that one. A missing variable
  // gives "id missing", and too small an amount gives a text such as "Gold < 50". On success
  // failReason stays empty.
  for (const auto& cost : costs) {
    if (!isDue(cost)) continue;
    const std::string& id = cost->resourceVariableId;
    QD_ScenarioValue value;
    float held = 0;
    if (!TryGetMenuVariableValue(snapshot, cost->resourceVariableScope, id, value)) {
      failReason = id + " missing";
      EmitScenarioMenuDebugLine("[UI] cost failed: " + id + " (variable not found)");
      return false;
    }
    // Holding exactly the price is enough: 50 pays for 50. A value that cannot be converted to a
    // number counts as not enough.
    if (Numbers::TryConvertToFloat(value, held) && held >= cost->amount) continue;
    failReason = nameOfCost(snapshot, *cost) + " < " + amountOf(cost->amount);
    EmitScenarioMenuDebugLine("[UI] cost failed: " + id + " need " + amountOf(cost->amount) +
                              " have " + amountOf(held));
    return false;
  }
  return true;
}

// Subtracts the prices from the values in the menu's snapshot, and stores the results both there
// and in the variables. This raises no event, but updates the objectives.
void Runtime::TrySpendMenuCosts(MenuSnapshot& snapshot, const MenuCosts& costs) {
  // The snapshot stores only the trigger's id, and SetVariableValue needs the trigger itself.
  const Trigger trigger = FindTriggerById(snapshot.SourceTriggerId);
  for (const auto& cost : costs) {
    QD_ScenarioValue value;
    float held = 0;
    // Entries that are not due, have no variable or hold no number are passed over without a
    // message, and the remaining ones are still paid.
    if (!isDue(cost) ||
        !TryGetMenuVariableValue(snapshot, cost->resourceVariableScope, cost->resourceVariableId,
                                 value) ||
        !Numbers::TryConvertToFloat(value, held))
      continue;
    // The result never goes below zero: holding 3 with a price of 5 leaves 0.
    const float left = std::max(0.f, held - cost->amount);
    // Keeps the variable's type. An int of 10 with a price of 2.6 gives 7.4 and is stored as the
    // int 7, while a float stays 7.4.
    const QD_ScenarioValue next = std::holds_alternative<int>(value)
                                      ? QD_ScenarioValue(engine::toIntNearest(left))
                                      : QD_ScenarioValue(left);
    const bool isGlobal = cost->resourceVariableScope == QD_VariableScopes::Global;
    // The snapshot must change too, because the next entry reads its amount there. With 10 held
    // and two prices of 3 and 4 for the same variable, the first stores 7 and the second 3.
    // Otherwise the second would start from 10 again.
    SetVariableValue(trigger, cost->resourceVariableScope, cost->resourceVariableId, next);
    (isGlobal ? snapshot.GlobalVariables : snapshot.LocalVariables)[cost->resourceVariableId] =
        next;
    EmitScenarioMenuDebugLine("[UI] Paid cost: " + cost->resourceVariableId + " -" +
                              amountOf(cost->amount));
  }
  // Called once after the loop, so that several prices cause one update.
  UpdateScenarioObjectiveHudAfterGlobalChange();
}

std::string Runtime::BuildMenuCostsDisplay(const MenuSnapshot& snapshot,
                                           const MenuCosts& costs) const {
  std::string line;
  for (const auto& cost : costs) {
    // Only null entries are left out here. A price without a resource still appears.
    if (!cost) continue;
    // Two spaces separate the entries and none come first, as in "Gold: 50  Wood: 3".
    if (!line.empty()) line += "  ";
    if (!cost->iconId.empty()) line += iconInText(cost->iconId) + " ";
    line += nameOfCost(snapshot, *cost) + ": " + amountOf(cost->amount);
  }
  return line;
}
