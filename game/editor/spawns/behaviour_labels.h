#pragma once

#include <memory>
#include <string>
#include <vector>

#include "game/scenario/actions/action_data.h"

// What the editor calls the behaviours that an action gives to the creatures it spawns. Lists hold
// the members of an enum by value.
struct SpawnBehaviorUiLabels {
  using Behaviour = std::shared_ptr<QD_SpawnBehaviorData>;  // or none
  using Texts = std::vector<std::string>;
  using Operations = std::vector<QD_VariableOperationTypes>;

  // Kinds
  static const Texts& GetDropdownValues();
  static std::string GetTypeShortTitle(QD_SpawnBehaviorTypes type);

  // Whom it goes to
  static const Texts& GetCharacterTargetModeLabels();
  static std::string DescribeFollowPlayerSelection(const Behaviour& behavior);

  // What it changes, and how
  static Texts GetParameterDropdownValues();
  static std::string GetParameterDisplayName(QD_SpawnBehaviorParameters p);
  static Operations GetParameterOperationValues(bool numericOnly);
  static Texts GetParameterOperationLabels(bool numericOnly);
  static Texts GetFactionDropdownValues();
  static int ResolveFactionConstantIndex(const std::string& raw);  // the faction's value

  static constexpr float leastArriveDistance = 0.05f;

  // The whole of it in a line
  static std::string BuildListSummary(const Behaviour& behavior);
  static std::string BuildModifyParameterPreview(const Behaviour& behavior);
};
