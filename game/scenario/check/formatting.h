#pragma once

#include <string>
#include <string_view>

#include "game/scenario/model/records.h"

// Where in a scenario an issue lies, in words. The editor searches messages for these words, so
// they are the same in every language. Indices count from 0, what people read from 1.
struct QD_ScenarioValidationFormatting {
  static constexpr const char* ActionFlowRootLabel = "Дерево действий";

  // Names that stand in many messages: a few hundred long ones would fill the memory.
  static std::string shortened(const std::string& name);
  static std::string JoinLocation(const std::string& parent, const std::string& segment);
  // The technical path is for programmers; often there is none.
  static std::string AppendTechnicalRef(const std::string& message, std::string_view technicalPath);

  // Conditions
  static std::string DescribeTriggerConditionLocation(int conditionIndex);
  static std::string DescribeIfConditionLocation(const std::string& parentLocation,
                                                 int conditionIndex, int conditionCount);
  static std::string DescribeWhileConditionLocation(const std::string& parentLocation,
                                                    int conditionIndex, int conditionCount);
  static constexpr const char *showCondition = "условие показа",
                              *enableCondition = "условие доступности";
  static std::string describeButtonConditionLocation(const std::string& menuLocation,
                                                     const std::string& buttonId,
                                                     const std::string& kind, int conditionIndex);

  // Nodes. A leaf without an action receives one, as in play.
  static std::string BuildActionFlowStepLabel(const std::shared_ptr<QD_ActionNode>& node,
                                              int zeroBasedIndex);
  static std::string DescribeLeafAction(const std::shared_ptr<QD_ActionNode>& node);

  // Whole messages
  static std::string FormatVariableCompareEmptyVariable(const std::string& triggerLabel,
                                                        const std::string& location,
                                                        std::string_view technicalPath);
  static std::string FormatMissingVariable(const std::string& triggerLabel,
                                           const std::string& location,
                                           std::string_view technicalPath, QD_VariableScopes scope,
                                           const std::string& variableId,
                                           const std::string& sideLabel);
};
