/*
 * Turns the value of a variable into text, either in a fixed form for storing and comparing or as
 * shown to the player, where only floats differ.
 */
#include "game/scenario/model/value.h"

#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "game/combat/creature/creature.h"

using CreatureRef = engine::Ref<Creature>;

bool isNothing(const QD_ScenarioValue& value) {
  const auto* creature = std::get_if<CreatureRef>(&value);
  return creature ? !*creature : std::holds_alternative<std::monostate>(value);
}

std::string textOf(const QD_ScenarioValue& value) {
  if (isNothing(value)) return {};
  if (const auto* text = std::get_if<std::string>(&value)) return *text;
  if (const auto* whole = std::get_if<int>(&value)) return std::to_string(*whole);
  if (const auto* number = std::get_if<float>(&value)) return engine::texts::plainNumber(*number);
  if (const auto* flag = std::get_if<bool>(&value)) return *flag ? "True" : "False";
  // Only an existing creature is left here: isNothing has already caught the empty value and the
  // missing creature, so the reference can be followed.
  const Creature& creature = *std::get<CreatureRef>(value);
  return creature.creatureID.empty() ? creature.object().name : creature.creatureID;
}

std::string shownTextOf(const QD_ScenarioValue& value) {
  const auto* number = std::get_if<float>(&value);
  return number ? engine::texts::number(*number) : textOf(value);
}
