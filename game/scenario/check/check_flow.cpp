// Goes through all nodes of a trigger's flow.
#include "game/scenario/check/checks.h"
#include "game/scenario/check/formatting.h"
#include "game/scenario/model/switch_rules.h"

using engine::enumName;
using Formatting = QD_ScenarioValidationFormatting;
using Ancestors = QD_ActionFlowAncestorContext;

namespace {

// Checks the nodes of one trigger. Each node gets its path from the root, in words and in short.
struct FlowWalk {
  // Both members are references, so a walk must not outlive the facts or the trigger it was made
  // from. ValidateActionFlow creates it as a temporary and uses it within one statement.
  const ScenarioFacts& facts;
  const std::string& triggerId;

  // Walks one list of sibling nodes and, through ValidateActionNode, the branches below them. The
  // short path grows on the way down: starting from "flow", the first node is "flow[0]", its Then
  // branch "flow[0]/then", and the second step in that branch "flow[0]/then[1]".
  void ValidateActionNodes(const QD_List<QD_ActionNode>& nodes, const std::string& locationPrefix,
                           const std::string& technicalPathPrefix, Ancestors ancestors) const {
    // The report is asked before each node, so once it is full this loop and the enclosing ones
    // further up the recursion stop at their next step.
    for (std::size_t i = 0; i < nodes.size() && !facts.report.isFull(); ++i)
      ValidateActionNode(
          nodes[i],
          Formatting::JoinLocation(locationPrefix,
                                   Formatting::BuildActionFlowStepLabel(nodes[i], int(i))),
          technicalPathPrefix + "[" + std::to_string(i) + "]", ancestors);
  }

 private:
  // `ancestors` tells what encloses the node. A leaf passes it on unchanged, while If, Switch and
  // Loop hand their children a context that includes themselves. It is passed by value, so
  // siblings do not affect each other.
  void ValidateActionNode(const std::shared_ptr<QD_ActionNode>& node, const std::string& location,
                          const std::string& path, Ancestors ancestors) const {
    // Must come before the switch, which reads the node's kind.
    if (!node) return facts.atLocation(location, path).warning(" | Пустой узел в дереве действий.");
    switch (node->kind) {
      case QD_ActionNodeKind::Leaf:
        return ValidateSingleAction(facts, location, *node->leafAction, ancestors);
      case QD_ActionNodeKind::If:
        return validateIf(*node, location, path, ancestors.EnterComposite());
      case QD_ActionNodeKind::Switch:
        return validateSwitch(*node, location, path, ancestors.EnterComposite());
      case QD_ActionNodeKind::Loop:
        return validateLoop(*node, location, path, ancestors.EnterLoop());
    }
  }

  // Conditions are checked before the branches, so messages follow the reading order of the tree.
  // A condition gets a path such as "flow[0]/ifCondition#1", and both branches are walked whether
  // or not the conditions are sound.
  void validateIf(const QD_ActionNode& node, const std::string& location, const std::string& path,
                  Ancestors inside) const {
    validateConditions(node.ifConditions, location, path + "/ifCondition#",
                       Formatting::DescribeIfConditionLocation);
    ValidateActionNodes(node.thenChildren, Formatting::JoinLocation(location, "ветка Then"),
                        path + "/then", inside);
    ValidateActionNodes(node.elseChildren, Formatting::JoinLocation(location, "ветка Else"),
                        path + "/else", inside);
  }

  // The body is walked whatever the mode and whatever was reported about it, so problems inside a
  // loop that would never run still show up.
  void validateLoop(const QD_ActionNode& node, const std::string& location, const std::string& path,
                    Ancestors inside) const {
    const IssuePlace place = facts.atLocation(location, path);
    if (node.loopMode == QD_LoopModes::While) {
      // An empty list is a warning and not an error, and the condition check that follows then has
      // nothing to go through.
      if (node.loopWhileConditions.empty())
        place.warning(" | Loop While: нет условий — тело цикла никогда не выполнится.");
      validateConditions(node.loopWhileConditions, location, path + "/whileCondition#",
                         Formatting::DescribeWhileConditionLocation);
    } else if (node.loopMode == QD_LoopModes::Count && node.loopCount < 0) {
      // Only a negative count is reported; a count of 0 passes without a message.
      place.error(" | Loop ×N: отрицательное число повторений.");
    }
    ValidateActionNodes(node.loopBody, Formatting::JoinLocation(location, "тело цикла"),
                        path + "/body", inside);
  }

  // Checks the variable first because the cases are judged by its type. Whatever is wrong with it,
  // the cases and the default branch are still walked.
  void validateSwitch(const QD_ActionNode& node, const std::string& location,
                      const std::string& path, Ancestors inside) const {
    using Rules = QD_SwitchCaseFormValidation;
    const IssuePlace place = facts.atLocation(location, path).within(" | Switch: ");
    const auto* variable =
        facts.TryResolveVariable(node.switchVariableScope, node.switchVariableId);
    // No chosen variable is only a warning, since the default branch then runs, as the message
    // says. A named but missing variable is an error. In both cases `variable` is normally null,
    // which makes validateCase skip its checks of values.
    if (node.switchVariableId.empty())
      place.warning("не выбрана переменная (в рантайме всегда сработает default).");
    else if (!variable)
      place.error("переменная [" + enumName(node.switchVariableScope) + "] «" +
                  node.switchVariableId + "» не найдена.");
    else if (!Rules::IsSupportedSwitchVariableType(variable->valueType))
      place.error(Rules::FormatUnsupportedSwitchVariableTypeMessage(variable->valueType));

    // Cases are numbered by position, for example "flow[2]/case[0]", so two cases with the same
    // constant can still be told apart by their paths.
    for (std::size_t k = 0; k < node.switchCases.size(); ++k)
      validateCase(node.switchCases[k].get(), variable, location,
                   path + "/case[" + std::to_string(k) + "]", inside);
    ValidateActionNodes(node.switchDefaultChildren,
                        Formatting::JoinLocation(location, "ветка default"), path + "/default",
                        inside);
  }

  void validateCase(const QD_SwitchCaseBlock* block, const QD_ScenarioVariable* variable,
                    const std::string& switchLocation, const std::string& path,
                    Ancestors inside) const {
    // A null block is read as an empty value, so the location can be built as "case «<empty>»"
    // before the block itself is reported.
    const std::string value = block ? block->matchConstant : "";
    // The constant is shortened only in the location, which is repeated for each nested step. The
    // message about an unfit value quotes it in full.
    const std::string location = Formatting::JoinLocation(
        switchLocation,
        "case «" + (value.empty() ? "<empty>" : Formatting::shortened(value)) + "»");
    const IssuePlace place = facts.atLocation(location, path);
    // Comes after the location is built, as the warning needs it, and before the first plain use
    // of `block` below.
    if (!block) return place.warning(" | Пустой блок case.");
    // Without a variable there is no type to judge by, so neither message is given. An empty
    // constant gets its own message and is not tried by the parser.
    if (variable && value.empty())
      place.error(" | Case не задан (<empty>) — укажите значение для типа " +
                  enumName(variable->valueType) + ".");
    else if (variable && !CanParseByType(value, variable->valueType))
      place.error(" | Значение case «" + value + "» не подходит для типа " +
                  enumName(variable->valueType) + ".");
    // Children are walked even if the constant is unfit. No name is added to the path, so the
    // first step of a case is "flow[2]/case[0][0]".
    ValidateActionNodes(block->children, location, path, inside);
  }

  // Shared by If and While, which differ only in the path and in the function that words the
  // location. That function also gets the number of conditions. A null entry is passed over but
  // still uses up its index, so the numbers match the stored list.
  void validateConditions(const QD_List<QD_ConditionData>& conditions, const std::string& location,
                          const std::string& pathPrefix, auto describe) const {
    for (std::size_t j = 0; j < conditions.size(); ++j)
      if (conditions[j])
        validateFlowCondition(facts, triggerId, *conditions[j],
                              describe(location, int(j), int(conditions.size())),
                              pathPrefix + std::to_string(j));
  }
};

}  // namespace

void ValidateActionFlow(const ScenarioFacts& facts, const QD_TriggerData& trigger) {
  // Tested before the walk because the walk recurses once per level: a tree that is too deep is
  // reported once and not entered. The whole text goes into the tag, which is why the message
  // itself is empty.
  if (QD_ActionFlowQueries::FlowExceedsMaxNesting(trigger.actionFlowRoots))
    return facts
        .atTag("вложенность If/Switch/Loop слишком большая (максимум " +
               std::to_string(QD_ActionFlowLimits::MaxCompositeAncestorDepth) +
               " уровней). Упрости дерево действий.")
        .error("");
  // The trigger's id goes along so that a condition waiting for this same trigger can be
  // recognised deep in the tree.
  FlowWalk{facts, trigger.id}.ValidateActionNodes(
      trigger.actionFlowRoots, Formatting::ActionFlowRootLabel, "flow", Ancestors::Root());
}
