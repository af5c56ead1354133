// Checks of menus with custom buttons.
#include <algorithm>
#include <set>

#include "game/scenario/check/checks.h"
#include "game/scenario/check/formatting.h"

using Formatting = QD_ScenarioValidationFormatting;

namespace {

// Each cost must name an existing Int or Float variable.
void ValidateCustomMenuCosts(const ScenarioFacts& facts, const IssuePlace& place,
                             const QD_List<QD_CustomMenuCostEntryData>& costs) {
  for (std::size_t i = 0; i < costs.size(); ++i) {
    // Rows turned down here are skipped without a message, but they keep their index, so "cost[2]"
    // is still the third stored row.
    if (!QD_CustomMenuButtonDataUtility::IsMeaningfulCost(costs[i])) continue;
    const IssuePlace at = place.within(" cost[" + std::to_string(i) + "]");
    const std::string& id = costs[i]->resourceVariableId;
    const auto* variable = facts.TryResolveVariable(costs[i]->resourceVariableScope, id);
    if (!variable)
      at.error(" references missing variable '" + id + "'.");
    else if (!isNumeric(variable->valueType))
      at.error(" variable must be Int/Float, got " + engine::enumName(variable->valueType) + ".");
  }
}

// `earlierIds` is shared by the buttons of one action and filled as they are checked. For the ids
// "a", "b", "a" only the third button is reported as a duplicate. Empty ids are never added, so
// two of them give two "empty" errors and no duplicate.
void validateButton(const ScenarioFacts& facts, const std::string& menuLocation,
                    const IssuePlace& place, const QD_CustomMenuButtonData& button,
                    std::set<std::string>& earlierIds) {
  if (button.buttonId.empty())
    place.error(" has empty buttonId.");
  else if (!earlierIds.insert(button.buttonId).second)
    place.error(" duplicate buttonId '" + button.buttonId + "'.");
  if (button.textRaw.empty()) place.warning(" has empty text.");
  // Passes an empty owner id, so the warning about a trigger waiting for itself does not arise for
  // button conditions. `kind` only changes the wording of the location.
  const auto check = [&](const QD_List<QD_ConditionData>& conditions, const char* kind) {
    ValidateConditions(facts, "", conditions, [&](int index) {
      return Formatting::describeButtonConditionLocation(menuLocation, button.buttonId, kind,
                                                         index);
    });
  };
  check(button.showConditions, Formatting::showCondition);
  check(button.enableConditions, Formatting::enableCondition);
  ValidateCustomMenuCosts(facts, place, button.costs);
  if (!button.enableConditions.empty() && button.disabledReasonRaw.empty())
    place.warning(" has enableConditions but disabledReasonRaw is empty.");
}

}  // namespace

// Takes the action by non-const reference because sanitizing may change it. This has to come
// before the checks, so that they judge the sanitized data.
void ValidateShowCustomButtonsAction(const ScenarioFacts& facts, const std::string& location,
                                     QD_ActionData& action) {
  const IssuePlace at = facts.atTag(location);
  QD_CustomMenuButtonDataUtility::SanitizeShowCustomButtonsAction(action, facts.costUse);
  const IssuePlace place = at.within(" ShowCustomButtons");
  const std::string& callback = action.showCustomButtonsCallbackEventId;
  if (action.showCustomButtonsPanelId.empty()) place.error(" has empty panelId.");
  if (callback.empty())
    place.error(" has empty callbackEventId.");
  else if (!QD_ScenarioCustomMenuCallbackQueries::HasListenerForCallbackId(facts.scenario,
                                                                           callback))
    place.error(" callback '" + callback + "' has no enabled OnCustomMenuChoice listener.");

  const auto& buttons = action.showCustomButtonsEntries;
  // Returns here because the last check would hold for an empty list too and would wrongly speak
  // of "every button".
  if (buttons.empty()) return place.error(" has no buttons.");
  std::set<std::string> ids;
  for (std::size_t i = 0; i < buttons.size(); ++i) {
    // Built from `at` and not from `place`, so the text reads "button[0]" right after the
    // location, without "ShowCustomButtons" in between.
    const IssuePlace button = at.within(" button[" + std::to_string(i) + "]");
    if (buttons[i])
      validateButton(facts, location, button, *buttons[i], ids);
    else
      button.warning(" is null.");
  }
  // One existing button without show conditions is enough to avoid the warning. Null entries do
  // not count as such a button, so a list holding nothing but nulls is warned about too.
  if (std::ranges::none_of(
          buttons, [](const auto& button) { return button && button->showConditions.empty(); }))
    place.warning(": every button has showConditions — menu may open with no buttons.");
}
