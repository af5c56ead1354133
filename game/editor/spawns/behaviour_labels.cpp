/*
 * Turns the settings of a spawned creature's behaviour into text for dropdowns and list rows.
 * BuildListSummary chooses the wording by behaviour type: both character types share
 * DescribeFollowPlayerSelection, while parameter changes go to BuildModifyParameterPreview, which
 * joins a name, an operation sign and a value. Nothing is kept between calls except two constant
 * lists of titles. Behaviours are read and not changed, so limits applied here affect the text
 * alone.
 */
#include "game/editor/spawns/behaviour_labels.h"

#include <algorithm>

#include "engine/storage/texts.h"
#include "game/foundation/constants.h"
#include "game/scenario/model/parse.h"

using Labels = SpawnBehaviorUiLabels;
using Texts = Labels::Texts;
using Types = QD_SpawnBehaviorTypes;
using Modes = QD_SpawnBehaviorCharacterTargetModes;
using Parameters = QD_SpawnBehaviorParameters;
using Operation = QD_VariableOperationTypes;

namespace {

template <class Enum>
std::string labelIn(const Texts& labels, Enum value) {
  // A negative value turns into a huge index, so one comparison covers both ends of the list. A
  // value without a label falls back to its enum name.
  const auto index = std::size_t(value);
  return index < labels.size() ? labels[index] : engine::enumName(value);
}

const char* signOf(Operation operation) {
  switch (operation) {
    case Operation::Set:
      return " = ";
    case Operation::Add:
      return " += ";
    case Operation::Subtract:
      return " -= ";
    case Operation::Multiply:
      return " *= ";
    case Operation::Divide:
      return " /= ";
    default:
      return " ? ";
  }
}

std::string rightSideOf(const QD_SpawnBehaviorData& behaviour) {
  const auto orElse = [](const std::string& text, const char* other) {
    return text.empty() ? other : text;
  };
  if (behaviour.parameterValueSource != QD_CompareValueSources::Variable)
    return orElse(behaviour.parameterConstantValue, "0");
  return "[" + engine::enumName(behaviour.parameterVariableScope) + "] " +
         orElse(behaviour.parameterVariableId, "<unset>");
}

}  // namespace

const Texts& Labels::GetDropdownValues() {
  // GetTypeShortTitle indexes this list with the enum value, so the order of titles must follow
  // the enum's values.
  static const Texts titles{"Move to Zone", "Move to Character", "Set as Follower",
                            "Modify Parameter"};
  return titles;
}

std::string Labels::GetTypeShortTitle(Types type) { return labelIn(GetDropdownValues(), type); }

const Texts& Labels::GetCharacterTargetModeLabels() {
  static const Texts labels{"Nearest player", "Random player", "Player by index"};
  return labels;
}

std::string Labels::DescribeFollowPlayerSelection(const Behaviour& behavior) {
  if (!behavior) return "player";
  if (behavior->characterTargetMode == Modes::RandomPlayerCharacter) return "random player";
  // Every mode except the random and the indexed one reads as the nearest player, even a value
  // outside the enum.
  if (behavior->characterTargetMode != Modes::PlayerCharacterByIndex) return "nearest player";
  // A negative index is shown as 0: -3 gives "player index 0".
  return "player index " + std::to_string(std::max(behavior->characterTargetPlayerIndex, 0));
}

Texts Labels::GetParameterDropdownValues() {
  Texts names;
  for (const auto& member : engine::enumTable<Parameters>().members)
    names.push_back(GetParameterDisplayName(Parameters(member.value)));
  return names;
}

std::string Labels::GetParameterDisplayName(Parameters p) {
  if (p == Parameters::MoveSpeed) return "Move Speed";
  if (p == Parameters::AttackSpeed) return "Attack Speed";
  return engine::enumName(p);
}

Labels::Operations Labels::GetParameterOperationValues(bool numericOnly) {
  if (!numericOnly) return {Operation::Set};
  return {Operation::Set, Operation::Add, Operation::Subtract, Operation::Multiply,
          Operation::Divide};
}

Texts Labels::GetParameterOperationLabels(bool numericOnly) {
  Texts names;
  for (const Operation operation : GetParameterOperationValues(numericOnly))
    names.push_back(engine::enumName(operation));
  return names;
}

Texts Labels::GetFactionDropdownValues() {
  Texts names;
  for (const auto& member : engine::enumTable<c::Factions>().members) names.push_back(member.name);
  return names;
}

int Labels::ResolveFactionConstantIndex(const std::string& raw) {
  // Text that can't be parsed gives 0, the same result as for a faction whose value is 0.
  return parseMember(engine::enumTable<c::Factions>(), raw).value_or(0);
}

std::string Labels::BuildListSummary(const Behaviour& behavior) {
  if (!behavior) return {};
  switch (behavior->type) {
    case Types::MoveToZone: {
      // A blank zone, a distance of 0.01 and ignoreAggro give "zone «no zone», arrive 0.05, ignore
      // aggro".
      const bool isUnset = engine::texts::isBlank(behavior->zoneId);
      return "zone «" + (isUnset ? "no zone" : behavior->zoneId) + "», arrive " +
             engine::texts::number(std::max(behavior->arriveDistance, leastArriveDistance),
                                   "0.##") +
             (behavior->ignoreAggro ? ", ignore aggro" : "");
    }
    case Types::MoveToCharacter:
      return "move to " + DescribeFollowPlayerSelection(behavior);
    case Types::SetAsFollower:
      return "pet of " + DescribeFollowPlayerSelection(behavior);
    case Types::ModifyParameter:
      return BuildModifyParameterPreview(behavior);
  }
  // Reached only by a type outside the cases above, since each of them returns.
  return engine::enumName(behavior->type);
}

std::string Labels::BuildModifyParameterPreview(const Behaviour& behavior) {
  if (!behavior) return {};
  const std::string name = GetParameterDisplayName(behavior->parameter);
  const std::string& constant = behavior->parameterConstantValue;
  // For a colour or a faction the sign is fixed to "=", and the stored operation and value source
  // are ignored.
  if (behavior->parameter == Parameters::Color)
    return name + " = " + (constant.empty() ? "#FFFFFFFF" : constant);
  // Move speed with Multiply and the constant "1.5" gives "Move Speed *= 1.5". An empty constant
  // reads as 0.
  if (behavior->parameter != Parameters::Faction)
    return name + signOf(behavior->parameterOperation) + rightSideOf(*behavior);
  const int value = ResolveFactionConstantIndex(constant);
  // Null when no faction has this value; the number is then shown instead, such as "#7".
  const std::string* const faction = engine::enumTable<c::Factions>().name(value);
  return name + " = " + (faction ? *faction : "#" + std::to_string(value));
}
