// QD_ScenarioRuntime: properties and tasks of spawned creatures.
#include <cmath>

#include "engine/core/maths.h"
#include "engine/core/random.h"
#include "engine/physics/layers.h"
#include "engine/scene/scene.h"
#include "engine/storage/texts.h"
#include "engine/storage/trimmed.h"
#include "engine/ui/text/rich_text.h"
#include "game/combat/creature/creature.h"
#include "game/dungeon/run/game_manager.h"
#include "game/foundation/percent.h"
#include "game/heroes/character.h"
#include "game/heroes/control/player_controller.h"
#include "game/maps/placed/placed_settings.h"
#include "game/maps/placed/side.h"
#include "game/monsters/ai/ai_controller.h"
#include "game/monsters/ai/range_trigger.h"
#include "game/monsters/ai/scenario_tags.h"
#include "game/monsters/chosen_level.h"
#include "game/monsters/companion.h"
#include "game/scenario/model/parse.h"
#include "game/scenario/model/switch_rules.h"
#include "game/scenario/runtime/runtime.h"

using Runtime = QD_ScenarioRuntime;
using engine::Colour;
using engine::Ref;
using engine::texts::trimmed;
using Inactive = engine::SceneObject::Inactive;
using Numbers = QD_ScenarioNumberParse;
using Operations = QD_VariableOperationTypes;
using Parameters = QD_SpawnBehaviorParameters;
using Types = QD_SpawnBehaviorTypes;

// --- Properties ---

void Runtime::ApplyParameterModifyingSpawnBehaviors(const Trigger& trigger,
                                                    const Ref<AIController>& ai,
                                                    const Action& action) {
  if (!action || !ai || action->spawnBehaviors.empty()) return;
  const auto creature = ai->object().getInChildren<Creature>(Inactive::Include);
  if (!creature)
    return DebugTrace("ModifyParameter skipped: AIController has no Creature component.");
  for (const auto& behaviour : action->spawnBehaviors)
    if (behaviour && behaviour->type == Types::ModifyParameter)
      ApplyModifyParameterBehavior(trigger, creature, *behaviour);
}

void Runtime::ApplyModifyParameterBehavior(const Trigger& trigger, const CreatureRef& creature,
                                           const QD_SpawnBehaviorData& behavior) {
  const Parameters parameter = behavior.parameter;
  if (parameter == Parameters::Color) return ApplyModifyColor(creature, behavior);
  if (parameter == Parameters::Faction) return ApplyModifyFaction(creature, behavior);
  const std::string label = engine::enumName(parameter);
  float operand;
  if (!TryResolveSpawnBehaviorOperand(trigger, behavior, operand))
    return DebugTrace("ModifyParameter skipped: failed to resolve right operand for parameter " +
                      label + ".");
  const Operations operation = behavior.parameterOperation;
  const auto change = [=, this](float& value, float least) {
    const float result = ComputeNumericOperation(value, operation, operand, label);
    if (!std::isnan(result)) value = std::max(least, result);
  };
  const auto changeLater = [&](const std::function<void()>& onceItStarted) {
    start(onceStarted(creature, onceItStarted));
  };
  const auto controller = creature->ctrl ? creature->ctrl : creature->get<Controller>();
  switch (parameter) {
    case Parameters::Level:
      return ApplyModifyLevel(creature, operation, operand);
    case Parameters::HP:
      return changeLater([=, this] { ApplyModifyCreatureHp(creature, operation, operand); });
    case Parameters::Damage:
      return changeLater([=] { change(creature->attackDamage, 0); });
    case Parameters::MoveSpeed:
      if (controller) change(controller->speed_move, 0);
      return;
    case Parameters::AttackSpeed: {
      const float before = increaseFactor(creature->fightSpeedMod);
      float speed = before;
      change(speed, 0.01f);
      creature->fightSpeedMod = int(std::lround(100 * speed)) - 100;
      creature->attackCD *= before / speed;  // the pause takes most of the time
      return;
    }
    case Parameters::Size: {
      float size = creature->object().localScale().x;
      change(size, 0.05f);
      creature->object().localScale(size);
      // Otherwise, its size would be reset to fit its level.
      if (const auto mob = engine::as<Mob>(creature)) mob->autoSetScale = false;
      return;
    }
    default:
      return;
  }
}

bool Runtime::TryResolveSpawnBehaviorOperand(const Trigger& trigger,
                                             const QD_SpawnBehaviorData& behavior,
                                             float& operand) const {
  if (behavior.parameterValueSource != QD_CompareValueSources::Variable)
    return Numbers::TryParseFloatConstant(behavior.parameterConstantValue, operand);
  QD_ScenarioValue value;
  return TryGetVariableValue(trigger, behavior.parameterVariableScope, behavior.parameterVariableId,
                             value) &&
         QD_SwitchCaseFormValidation::TryConvertToFloat(value, operand);
}

float Runtime::ComputeNumericOperation(float baseline, Operations operation, float operand,
                                       const std::string& parameterLabel) {
  switch (operation) {
    case Operations::Set:
      return operand;
    case Operations::Add:
      return baseline + operand;
    case Operations::Subtract:
      return baseline - operand;
    case Operations::Multiply:
      return baseline * operand;
    case Operations::Divide:
      if (!engine::almostEqual(operand, 0)) return baseline / operand;
      DebugTrace("ModifyParameter " + parameterLabel + " Divide skipped: divisor is zero.");
      return NAN;
    default:
      DebugTrace("ModifyParameter " + parameterLabel + ": operation " +
                 engine::enumName(operation) + " not supported, ignored.");
      return NAN;
  }
}

void Runtime::ApplyModifyLevel(const CreatureRef& creature, Operations operation, float operand) {
  const int baseline = creature->lvl < 1 ? std::max(1, creature->normalLvl) : creature->lvl;
  const float result = ComputeNumericOperation(float(baseline), operation, operand, "Level");
  if (std::isnan(result)) return;
  creature->lvl = std::max(1, engine::toIntTowardZero(std::ceil(result)));
  if (const auto mob = engine::as<Mob>(creature)) ChosenLevel::keep(*mob);
  DebugTrace("ModifyParameter Level: baseline=" + std::to_string(baseline) + ", op=" +
             engine::enumName(operation) + ", operand=" + engine::texts::plainNumber(operand) +
             " → lvl=" + std::to_string(creature->lvl) + ".");
}

void Runtime::ApplyModifyCreatureHp(const CreatureRef& creature, Operations operation,
                                    float operand) {
  const float highest = creature->HP_max();
  const float result = ComputeNumericOperation(highest, operation, operand, "HP");
  if (std::isnan(result)) return;
  // `hpMax` is without bonuses, which HP_max() adds again.
  const float own = operation == Operations::Set ? 0 : creature->hpMax - highest;
  creature->hpMax = std::max(1.f, result + own);
  creature->HP = creature->HP_max();
}

engine::Routine Runtime::onceStarted(CreatureRef creature, std::function<void()> change) {
  while (creature && !creature->initialed) co_await engine::nextFrame();
  if (creature) change();
}

// --- Colour and faction ---

namespace {

// Accepts "1, 0, 0" or "255, 0, 0", with or without alpha.
bool parseChannels(std::string_view text, Colour& colour) {
  float* const channels[] = {&colour.r, &colour.g, &colour.b, &colour.a};
  std::size_t count = 0;
  for (std::size_t comma = 0; comma != text.npos; ++count) {
    comma = text.find(',');
    if (count == 4 || !Numbers::TryParseFloatConstant(text.substr(0, comma), *channels[count]))
      return false;
    text.remove_prefix(comma == text.npos ? 0 : comma + 1);
  }
  if (count < 3) return false;
  const bool areBytes = std::ranges::any_of(channels, [](const float* c) { return *c > 1; });
  if (areBytes && count == 3) colour.a = 255;  // nobody wants an invisible creature
  for (float* const channel : channels)
    *channel = std::clamp(areBytes ? *channel / 255 : *channel, 0.f, 1.f);
  return true;
}

}  // namespace

bool Runtime::TryResolveColorConstant(const std::string& raw, Colour& colour) {
  const std::string text(trimmed(raw));
  for (const std::string& code : {text, "#" + text})
    if (const auto known = engine::colourOfTag(code)) return colour = *known, true;
  colour = {};
  return parseChannels(text, colour);
}

void Runtime::ApplyModifyColor(const CreatureRef& creature, const QD_SpawnBehaviorData& behavior) {
  Colour colour;
  if (TryResolveColorConstant(behavior.parameterConstantValue, colour))
    EditorProperties_Creature::UpdateColor(creature, colour);
  else
    DebugTrace("ModifyParameter Color skipped: invalid color constant '" +
               behavior.parameterConstantValue + "'.");
}

void Runtime::ApplyModifyFaction(const CreatureRef& creature,
                                 const QD_SpawnBehaviorData& behavior) {
  const auto faction =
      parseMember(engine::enumTable<c::Factions>(), trimmed(behavior.parameterConstantValue));
  if (faction)
    takeSide(*creature, c::Factions(*faction));
  else
    DebugTrace("ModifyParameter Faction skipped: invalid faction constant '" +
               behavior.parameterConstantValue + "'.");
}

// --- Tasks ---

namespace {

// Returns the creature's tag, or adds a new one.
template <class Tag>
Tag& ensureTag(AIController& ai) {
  const auto own = ai.get<Tag>();
  Tag& tag = own ? *own : ai.object().add<Tag>();
  if (!own) ai.aiComponents.emplace_back(&tag);
  tag.Initialize(&ai);
  return tag;
}

}  // namespace

void Runtime::ApplySpawnBehaviors(const Ref<AIController>& ai, const Action& action) {
  if (!action || !ai) return;
  for (const auto& behaviour : action->spawnBehaviors) {
    if (!behaviour) continue;
    switch (behaviour->type) {
      case Types::SetAsFollower:
        if (const auto mob = ai->get<Mob>()) countAsEnemy(*mob, false);
        start(ApplySetAsFollowerAfterInitCoroutine(ai, behaviour));
        break;
      case Types::MoveToCharacter:
        ensureTag<AI_Tag_ScenarioMoveToCharacter>(*ai).Configure(
            behaviour->characterTargetMode, behaviour->characterTargetPlayerIndex);
        break;
      case Types::MoveToZone:
        if (behaviour->zoneId.empty())
          DebugTrace("Spawn behavior MoveToZone skipped: empty zone id.");
        else
          ensureTag<AI_Tag_ScenarioMoveToZone>(*ai).Configure(
              behaviour->zoneId, behaviour->arriveDistance, !behaviour->ignoreAggro);
        break;
      default:
        break;
    }
  }
}

// Waits, so that the creature is initialised first.
engine::Routine Runtime::ApplySetAsFollowerAfterInitCoroutine(
    Ref<AIController> ai, std::shared_ptr<QD_SpawnBehaviorData> behavior) {
  co_await engine::nextFrame();
  if (ai && ai->object().isActiveInHierarchy()) ApplySetAsFollowerBehavior(ai, *behavior);
}

void Runtime::ApplySetAsFollowerBehavior(const Ref<AIController>& ai,
                                         const QD_SpawnBehaviorData& behavior) {
  const auto skip = [&](const char* reason) {
    DebugTrace(std::string("Spawn behavior SetAsFollower skipped: ") + reason + ".");
  };
  engine::SceneObject& object = ai->object();
  const CreatureRef creature =
      ai->_creature ? ai->_creature : object.getInChildren<Creature>(Inactive::Include);
  if (!creature) return skip("no Creature on AI");
  takeSide(*creature, c::Factions::Human);
  if (ai->trigger) ai->trigger->faction = c::Factions::Human;
  const auto hero = ResolveSpawnBehaviorPlayerCharacter(behavior, object.position());
  const auto master = hero ? hero->get<PlayerController>() : nullptr;
  if (!master) return skip("player controller not found");
  if (std::ranges::count(master->Pets, Ref(&object))) return skip("already registered as pet");
  if (const auto tag = ai->get<AI_Tag_ScenarioMoveToCharacter>()) engine::destroy(tag);
  master->AddPet(&object, false, false);
  object.layer = engine::layers::number("Pets");            // does not get in anyone's way
  engine::scenes::move(&object, engine::scenes::active());  // leaves with the map
  if (const auto pet = object.get<MobPet>()) pet->SetCompanionType(MobPet::companionTypes::summon);
  DebugTrace("SetAsFollower applied for '" + object.name + "' → player '" + master->object().name +
             "'.");
}

Ref<Character> Runtime::ResolveSpawnBehaviorPlayerCharacter(const QD_SpawnBehaviorData& behavior,
                                                            engine::Vec2 nearestFromWorld) {
  using enum QD_SpawnBehaviorCharacterTargetModes;
  const auto heroes = GameManager::Instance ? GameManager::Instance->Players_Alived()
                                            : std::vector<Ref<Character>>();
  if (heroes.empty()) return {};
  if (behavior.characterTargetMode == RandomPlayerCharacter) return engine::random().pick(heroes);
  if (behavior.characterTargetMode == PlayerCharacterByIndex) {
    const int index = behavior.characterTargetPlayerIndex;
    return heroes[index >= 0 && index < int(heroes.size()) ? std::size_t(index) : 0];
  }
  return *std::ranges::min_element(heroes, {}, [&](const Ref<Character>& hero) {
    const bool isThere = hero->object().isActiveInHierarchy() && hero->alive;
    const engine::Vec2 there = hero->object().position();
    return isThere ? (there - nearestFromWorld).squaredLength() : engine::infinity;
  });
}
