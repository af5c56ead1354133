#pragma once

#include <string>
#include <string_view>

#include "game/scenario/model/records.h"

// Describes where in a scenario an issue is. The editor searches messages for these words, so they
// are not translated. Indices start at 0 in parameters, but at 1 in texts.
struct QD_ScenarioValidationFormatting {
  static constexpr const char* ActionFlowRootLabel = "Дерево действий";

  // Shortens names, because hundreds of messages with long ones would use too much memory.
  static std::string shortened(const std::string& name);
  static std::string JoinLocation(const std::string& parent, const std::string& segment);
  // The technical path is for programmers and often empty.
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

  // Nodes of an action flow. A leaf without an action gets the default one, as in the game.
  static std::string BuildActionFlowStepLabel(const std::shared_ptr<QD_ActionNode>& node,
                                              int zeroBasedIndex);
  static std::string DescribeLeafAction(const std::shared_ptr<QD_ActionNode>& node);

  // Complete messages
  static std::string FormatVariableCompareEmptyVariable(const std::string& triggerLabel,
                                                        const std::string& location,
                                                        std::string_view technicalPath);
  static std::string FormatMissingVariable(const std::string& triggerLabel,
                                           const std::string& location,
                                           std::string_view technicalPath, QD_VariableScopes scope,
                                           const std::string& variableId,
                                           const std::string& sideLabel);
};
