#pragma once

#include <memory>
#include <string>
#include <vector>

#include "game/scenario/actions/action_data.h"

// Names and descriptions of spawned creatures' behaviours. Lists are in the order of the enums.
struct SpawnBehaviorUiLabels {
  using Behaviour = std::shared_ptr<QD_SpawnBehaviorData>;  // may be null
  using Texts = std::vector<std::string>;
  using Operations = std::vector<QD_VariableOperationTypes>;

  // Kinds
  static const Texts& GetDropdownValues();
  static std::string GetTypeShortTitle(QD_SpawnBehaviorTypes type);

  // Target characters
  static const Texts& GetCharacterTargetModeLabels();
  static std::string DescribeFollowPlayerSelection(const Behaviour& behavior);

  // Changed parameters
  static Texts GetParameterDropdownValues();
  static std::string GetParameterDisplayName(QD_SpawnBehaviorParameters p);
  static Operations GetParameterOperationValues(bool numericOnly);
  static Texts GetParameterOperationLabels(bool numericOnly);
  static Texts GetFactionDropdownValues();
  static int ResolveFactionConstantIndex(const std::string& raw);  // returns the faction's value

  static constexpr float leastArriveDistance = 0.05f;

  // One-line summaries
  static std::string BuildListSummary(const Behaviour& behavior);
  static std::string BuildModifyParameterPreview(const Behaviour& behavior);
};
