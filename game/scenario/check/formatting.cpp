/*
 * Builds the texts that tell a scenario author where an issue is and how to reach it in the
 * editor. Location parts are joined with an arrow, from the outer step to the condition inside it,
 * and wayTo() later cuts the same string at its last arrow to choose the instructions. The first
 * words of a condition's part are therefore shared between the methods that write it and wayTo(),
 * and have to change together. No state is kept here, but describing a leaf can fill in its
 * action.
 */
#include "game/scenario/check/formatting.h"

#include <algorithm>

#include "engine/storage/texts.h"
#include "game/scenario/actions/flow_texts.h"
#include "game/scenario/model/texts.h"

using Formatting = QD_ScenarioValidationFormatting;

namespace {

// A single condition gets a text without a number: index 0 of 1 gives "условие If", while index 1
// of 3 gives "условие If #2". An index above 0 is numbered whatever the count says.
std::string conditionLocation(const std::string& parent, const std::string& only,
                              const std::string& oneOfMany, int index, int count) {
  const bool isOnly = index == 0 && count <= 1;
  return Formatting::JoinLocation(parent,
                                  isOnly ? only : oneOfMany + " #" + std::to_string(index + 1));
}

// wayTo() searches for exactly this text, spaces included, so locations have to be joined with
// JoinLocation().
constexpr std::string_view arrow = " → ";

// Tells the author how to get to the condition in the editor. Only the end of the location says
// what it belongs to, because an If can be in a loop and a menu in an If.
std::string wayTo(const std::string& location) {
  // For "шаг 1: If → условие If #2" this leaves "условие If #2". Without an arrow the whole
  // location is the owner, as for a trigger's own condition, which matches none of the prefixes
  // below and gets the last return. The view points into `location` and copies nothing.
  const std::size_t last = location.rfind(arrow);
  const std::string_view owner =
      last == location.npos ? location : std::string_view(location).substr(last + arrow.size());
  const std::string tree = "«Дерево действий» → ";
  if (owner.starts_with("условие If"))
    return tree + "дважды щёлкните узел «If» → задайте переменную в окне условия";
  // Both wordings are needed: DescribeWhileConditionLocation() writes the first for a single
  // condition and the second for numbered ones.
  if (owner.starts_with("условие цикла While") || owner.starts_with("условие While"))
    return tree + "дважды щёлкните узел «Loop While» → задайте переменную в окне условия";
  if (owner.starts_with(Formatting::showCondition) ||
      owner.starts_with(Formatting::enableCondition))
    return tree + "откройте меню и его кнопку → задайте переменную в окне условия";
  return "«Условия» → откройте условие и выберите переменную слева";
}

std::string describe(const std::shared_ptr<QD_ActionNode>& node) {
  if (!node) return "<пустой узел>";
  switch (node->kind) {
    case QD_ActionNodeKind::Leaf:
      return Formatting::DescribeLeafAction(node);
    case QD_ActionNodeKind::Switch:
      return "Switch [" + engine::enumName(node->switchVariableScope) + "] " +
             (node->switchVariableId.empty() ? "?" : Formatting::shortened(node->switchVariableId));
    case QD_ActionNodeKind::Loop:
      if (node->loopMode == QD_LoopModes::While)
        return "Loop While (" +
               Formatting::shortened(QD_ActionFlowTexts::SummarizeConditionsShort(
                   node->loopWhileConditions, "never", nullptr)) +
               ")";
      // A negative count is shown as ×0.
      return "Loop ×" + std::to_string(std::max(node->loopCount, 0));
    default:
      return engine::enumName(node->kind);
  }
}

}  // namespace

std::string Formatting::shortened(const std::string& name) {
  // A UTF-8 character takes at most 4 bytes, so 400 bytes hold at least the first 100 characters
  // whole, and a character split by the cut lies beyond them. Names of up to 400 bytes stay
  // unchanged: 300 Latin letters are kept, but 401 become 100 and an ellipsis.
  constexpr std::size_t most = 100, bytes = 4 * most;
  if (name.size() <= bytes) return name;
  const std::u32string beginning = engine::texts::characters(name.substr(0, bytes));
  return engine::texts::fromCharacters(beginning.substr(0, most)) + "…";
}

std::string Formatting::JoinLocation(const std::string& parent, const std::string& segment) {
  // The arrow is left out if either side is empty, so that wayTo() does not find an empty last
  // part.
  return parent + (parent.empty() || segment.empty() ? "" : std::string(arrow)) + segment;
}

std::string Formatting::AppendTechnicalRef(const std::string& message,
                                           std::string_view technicalPath) {
  return technicalPath.empty() ? message : message + " [ref: " + std::string(technicalPath) + "]";
}

std::string Formatting::DescribeTriggerConditionLocation(int conditionIndex) {
  return "условие срабатывания события #" + std::to_string(conditionIndex + 1);
}

std::string Formatting::DescribeIfConditionLocation(const std::string& parentLocation,
                                                    int conditionIndex, int conditionCount) {
  return conditionLocation(parentLocation, "условие If", "условие If", conditionIndex,
                           conditionCount);
}

std::string Formatting::DescribeWhileConditionLocation(const std::string& parentLocation,
                                                       int conditionIndex, int conditionCount) {
  return conditionLocation(parentLocation, "условие цикла While", "условие While", conditionIndex,
                           conditionCount);
}

std::string Formatting::describeButtonConditionLocation(const std::string& menuLocation,
                                                        const std::string& buttonId,
                                                        const std::string& kind,
                                                        int conditionIndex) {
  // The kind has to open the last part, because wayTo() recognises showCondition and
  // enableCondition by how that part starts. Unlike for If and While, a single condition is
  // numbered too.
  return JoinLocation(JoinLocation(menuLocation, "кнопка «" + shortened(buttonId) + "»"),
                      kind + " #" + std::to_string(conditionIndex + 1));
}

std::string Formatting::BuildActionFlowStepLabel(const std::shared_ptr<QD_ActionNode>& node,
                                                 int zeroBasedIndex) {
  return "шаг " + std::to_string(zeroBasedIndex + 1) + ": " + describe(node);
}

std::string Formatting::DescribeLeafAction(const std::shared_ptr<QD_ActionNode>& node) {
  if (!node) return "действие";
  // This can write to the node, and has to come before leafAction is dereferenced.
  QD_ActionFlowTexts::EnsureLeafPayload(*node);
  return QD_ScenarioLogicFormatting::ActionTypeDisplayName(node->leafAction->type);
}

std::string Formatting::FormatVariableCompareEmptyVariable(const std::string& triggerLabel,
                                                           const std::string& location,
                                                           std::string_view technicalPath) {
  return AppendTechnicalRef(triggerLabel + " | Место: " + location +
                                " | Условие «Variable Compare»: не выбрана переменная слева. В "
                                "редакторе сценария откройте это событие → " +
                                wayTo(location) + ".",
                            technicalPath);
}

std::string Formatting::FormatMissingVariable(
    const std::string& triggerLabel, const std::string& location, std::string_view technicalPath,
    QD_VariableScopes scope, const std::string& variableId, const std::string& sideLabel) {
  return AppendTechnicalRef(triggerLabel + " | Место: " + location +
                                " | Условие «Variable Compare»: " + sideLabel + " переменная [" +
                                engine::enumName(scope) + "] «" + variableId +
                                "» не найдена в сценарии.",
                            technicalPath);
}
