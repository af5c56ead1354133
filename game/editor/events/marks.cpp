/*
 * Finds the marked issues of a validation report that concern one trigger, by comparing texts. The
 * trigger's label is built anew and searched for in the messages; counting, the first error and
 * the check of a condition all use the resulting list. The wording of labels and messages
 * therefore must stay in step with the patterns here.
 */
#include "game/editor/events/marks.h"

#include <algorithm>
#include <cctype>

#include "game/scenario/check/formatting.h"

using Marks = QD_ScenarioEditorValidationUi;

// Errors shared by several events are only reported once. The message contains the labels of all
// these events, but does not begin with one.
static bool isSharedError(const std::string& message, const std::string& label) {
  return message.starts_with("Duplicate ") && message.find(label) != message.npos;
}

// Keeps the order of the report, which decides what GetFirstErrorForTrigger returns. Without a
// trigger the list is empty, so it counts as having no errors.
static std::vector<std::string> errorsOf(const Marks::Report& report, int index,
                                         const QD_TriggerData* trigger) {
  std::vector<std::string> errors;
  if (!trigger) return errors;
  const std::string label = Marks::BuildTriggerLabel(index, trigger);
  for (const auto& issue : report.issues)
    if (issue.isMarked() && (Marks::IssueBelongsToTrigger(issue.message, label + ":") ||
                             isSharedError(issue.message, label)))
      errors.push_back(issue.message);
  return errors;
}

bool Marks::IssueBelongsToTrigger(const std::string& message, const std::string& triggerPrefix) {
  if (message.empty() || triggerPrefix.empty()) return false;
  if (message.starts_with(triggerPrefix)) return true;
  // A label can also be followed by more details: the prefix "A:" accepts "A | rest" as well as
  // "A: rest".
  return triggerPrefix.ends_with(":") &&
         message.starts_with(triggerPrefix.substr(0, triggerPrefix.size() - 1) + " |");
}

int Marks::CountErrorsForTrigger(const Report& report, int triggerIndex,
                                 const QD_TriggerData* trigger) {
  return int(errorsOf(report, triggerIndex, trigger).size());
}

bool Marks::HasErrorForTriggerCondition(const Report& report, int triggerIndex,
                                        const QD_TriggerData* trigger, int conditionIndex) {
  if (conditionIndex < 0) return false;
  const std::string place =
      QD_ScenarioValidationFormatting::DescribeTriggerConditionLocation(conditionIndex);
  const auto isThere = [&](const std::string& error) {
    const std::size_t at = error.find(place);
    const std::size_t end = at + place.size();  // "#1" is not "#12"
    // The place may end the message, so the end is checked before the next character is read. The
    // cast is needed because std::isdigit does not accept negative values, which bytes of
    // non-ASCII text can have.
    return at != error.npos && (end == error.size() || !std::isdigit((unsigned char)error[end]));
  };
  return std::ranges::any_of(errorsOf(report, triggerIndex, trigger), isThere);
}

std::string Marks::GetFirstErrorForTrigger(const Report& report, int triggerIndex,
                                           const QD_TriggerData* trigger) {
  const auto errors = errorsOf(report, triggerIndex, trigger);
  return errors.empty() ? "" : errors.front();
}
