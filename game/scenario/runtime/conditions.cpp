// QD_ScenarioRuntime: evaluates conditions.
#include "engine/core/log.h"
#include "engine/core/maths.h"
#include "engine/physics/collider.h"
#include "engine/render/renderer.h"
#include "engine/scene/scene.h"
#include "engine/storage/texts.h"
#include "game/combat/controller/controller.h"
#include "game/combat/creature/creature.h"
#include "game/combat/effects/effect_asset.h"
#include "game/dungeon/objects/container.h"
#include "game/dungeon/run/local_hero.h"
#include "game/dungeon/usables/usable_object.h"
#include "game/foundation/lists.h"
#include "game/heroes/character.h"
#include "game/heroes/control/player_controller.h"
#include "game/maps/placed/object_id.h"
#include "game/monsters/companion.h"
#include "game/scenario/model/creature_tags.h"
#include "game/scenario/model/parse.h"
#include "game/scenario/model/queries.h"
#include "game/scenario/model/switch_rules.h"
#include "game/scenario/model/texts.h"
#include "game/scenario/runtime/runtime.h"
#include "game/scenario/runtime/zone.h"

using Runtime = QD_ScenarioRuntime;
using engine::Rect;
using engine::Ref;
using engine::SceneObject;
using CreatureRef = Ref<Creature>;
using Inactive = SceneObject::Inactive;
using Types = QD_ConditionData::ConditionTypes;
using Compare = QD_CompareTypes;
using Params = QD_CreatureConditionParams;

namespace {

// --- Comparisons ---

template <class Value>
bool compareValues(const Value& left, const Value& right, Compare type) {
  return (type == Compare::Equal && left == right) || (type == Compare::NotEqual && left != right);
}

bool invertIfNotEqual(bool holds, const QD_ConditionData& condition) {
  return holds != (condition.compareType == Compare::NotEqual);
}

bool CompareCreatureNumeric(float value, const QD_ConditionData& condition) {
  float right;
  return QD_ScenarioNumberParse::TryParseFloatConstant(condition.compareValue, right) &&
         QD_ScenarioCompareUtility::CompareFloat(value, right, condition.compareType);
}

// --- Creatures ---

bool isFollower(const Creature& creature) {
  const auto hero = soleHero();
  return hero && hero->ctrl && contains(hero->ctrl->Pets, Ref(&creature.object()));
}

bool IsCreatureKindMatch(const CreatureRef& creature, QD_CreatureConditionKinds kind) {
  const auto isOfHero = [&](bool wanted) {
    const auto hero = soleHero();
    return hero && (creature->faction == hero->faction) == wanted;
  };
  switch (kind) {
    case QD_CreatureConditionKinds::Player:
      return engine::is<Character>(creature) || engine::is<PlayerController>(creature->ctrl);
    case QD_CreatureConditionKinds::Ally:
      return isOfHero(true);
    case QD_CreatureConditionKinds::Enemy:
      return isOfHero(false);
    case QD_CreatureConditionKinds::Pet:
      return engine::is<MobPet>(creature) || isFollower(*creature);
    default:
      return true;
  }
}

bool CreatureHasEffectByName(const Creature& creature, const std::string& name) {
  if (engine::texts::isBlank(name)) return false;
  const auto buff = parseMember(engine::enumTable<BuffTypes>(), name);
  const auto debuff = parseMember(engine::enumTable<DebuffTypes>(), name);  // name may be in both
  return (buff && creature.BuffsContainsType(BuffTypes(*buff))) ||
         (debuff && creature.BuffsContainsType(DebuffTypes(*debuff)));
}

bool compareFaction(const Creature& creature, const QD_ConditionData& condition) {
  float right;
  if (!QD_ScenarioNumberParse::TryParseFloatConstant(condition.compareValue, right)) {
    const auto faction = parseMember(engine::enumTable<c::Factions>(), condition.compareValue);
    if (!faction) return false;
    right = float(*faction);
  }
  return QD_ScenarioCompareUtility::CompareFloat(float(creature.faction), right,
                                                 condition.compareType);
}

// Compares the class or rank of a monster by name. Other creatures have an empty name.
template <class Kind>
bool compareMobKind(const CreatureRef& creature, Kind Mob::*kind,
                    const QD_ConditionData& condition) {
  const auto mob = engine::as<Mob>(creature);
  const std::string name = mob ? engine::texts::lower(engine::enumName(mob.get()->*kind)) : "";
  return compareValues(name, engine::texts::lower(condition.compareValue), condition.compareType);
}

}  // namespace

// --- Any condition ---

bool Runtime::AreConditionsMet(const Trigger& trigger) {
  return areAllMet(trigger, trigger->conditions);
}

bool Runtime::areAllMet(const Trigger& trigger, const Conditions& conditions) {
  return std::ranges::all_of(conditions, [&](const auto& condition) {
    return !condition || IsConditionMet(trigger, *condition);
  });
}

bool Runtime::IsConditionMet(const Trigger& trigger, const QD_ConditionData& condition) {
  switch (condition.GetEffectiveConditionType()) {
    case Types::AlwaysTrue:
      return true;
    case Types::VariableCompare:
      return EvaluateVariableCompare(
          condition, [&](QD_VariableScopes scope, const std::string& id, QD_ScenarioValue& value) {
            return TryGetVariableValue(trigger, scope, id, value);
          });
    case Types::CreaturePropertiesCompare:
      return EvaluateCreaturePropertiesCompare(trigger, condition);
    case Types::CreatureCountCompare:
      return QD_ScenarioCompareUtility::CompareFloat(
          float(GetCreatureCount(condition.creatureCountScope, condition.creatureCountZoneId,
                                 condition.creatureCountGroupKey,
                                 condition.creatureCountFactionFilter)),
          float(condition.intParam), condition.compareType);
    case Types::ElapsedTimeCompare: {
      using Elapsed = QD_ScenarioElapsedTimeCompareUtility;
      const bool holds = Elapsed::Evaluate(_scenarioElapsedSeconds, condition);
      if (_debugLogsEnabled)
        EmitScenarioDebugLine(Elapsed::FormatTraceLine(_scenarioElapsedSeconds, condition, holds));
      return holds;
    }
    case Types::TriggerCompleted:
      return !condition.stringParam.empty() && _completedTriggers.contains(condition.stringParam);
    case Types::ObjectStateCompare:
      return EvaluateObjectStateCompare(trigger, condition);
  }
  if (_debugLogsEnabled)
    DebugTrace("Condition type not implemented at runtime: " + engine::enumName(condition.type) +
               " — treated as false.");
  return false;
}

std::string Runtime::DescribeFirstFailedCondition(const Trigger& trigger) {
  if (!trigger) return "(null trigger)";
  if (trigger->conditions.empty()) return "(no conditions?)";
  for (const auto& condition : trigger->conditions)
    if (condition && !IsConditionMet(trigger, *condition))
      return QD_ScenarioLogicFormatting::withoutTags(
          QD_ScenarioLogicFormatting::ConditionSummary(condition, nullptr));
  return "(no failing condition found)";
}

// --- Variables ---

bool Runtime::EvaluateVariableCompare(const QD_ConditionData& condition,
                                      const VariableLookup& find) {
  using Rules = QD_SwitchCaseFormValidation;
  const Compare type = condition.compareType;
  QD_ScenarioValue left, right;
  if (!find(condition.variableScope, condition.variableId, left)) return false;
  if (condition.compareValueSource != QD_CompareValueSources::Variable)
    right = ParseValueByRuntimeType(left, condition.compareValue);
  else if (!find(condition.rightVariableScope, condition.rightVariableId, right))
    return false;

  const bool sameKind = left.index() == right.index();
  if (sameKind && (std::holds_alternative<bool>(left) || std::holds_alternative<std::string>(left)))
    return compareValues(left, right, type);
  float a, b;
  if (Rules::TryConvertToFloat(left, a) && Rules::TryConvertToFloat(right, b))
    return QD_ScenarioCompareUtility::CompareFloat(a, b, type);
  return compareValues(left, right, type);
}

// --- Properties of a creature ---

bool Runtime::EvaluateCreaturePropertiesCompare(const Trigger& trigger,
                                                const QD_ConditionData& condition) const {
  const CreatureRef creature =
      ResolveCreatureBySource(trigger, condition.creatureSource, condition.creatureVariableScope,
                              condition.creatureVariableId, condition.creatureMapCreatureId);
  if (!creature) return false;
  // Creatures only get their level's values and full health when they are initialised.
  const bool isNewborn = !creature->initialed && creature->HP <= 0;
  const Creature::StatsAtLvl full = creature->GetMobStatsAtLvl(creature->lvl);
  switch (condition.creatureParam) {
    case Params::SameCreature: {
      const CreatureRef other = ResolveCreatureBySource(
          trigger, QD_CreatureSelectionSource::Variable, condition.creatureRightVariableScope,
          condition.creatureRightVariableId, "");
      return other && invertIfNotEqual(creature == other, condition);
    }
    case Params::Type:
      return invertIfNotEqual(IsCreatureKindMatch(creature, condition.creatureKind), condition);
    case Params::HealthValue:
      return CompareCreatureNumeric(isNewborn ? full.hpMax : creature->HP, condition);
    case Params::HealthPercent:
      return CompareCreatureNumeric(isNewborn ? 100 : creature->HP_persent(), condition);
    case Params::ManaValue:
      return CompareCreatureNumeric(isNewborn ? full.stMax : creature->ST, condition);
    case Params::ManaPercent:
      return CompareCreatureNumeric(isNewborn ? 100 : creature->ST_persent(), condition);
    case Params::Faction:
      return compareFaction(*creature, condition);
    case Params::SpecialProperty: {
      using enum QD_CreatureSpecialProperties;
      const bool isShadow = condition.creatureSpecialProperty == IsShadow;
      return invertIfNotEqual(isShadow ? creature->isShadow : creature->isSummoned, condition);
    }
    case Params::HasEffect:
      return invertIfNotEqual(CreatureHasEffectByName(*creature, condition.compareValue),
                              condition);
    case Params::MobClass:
      return compareMobKind(creature, &Mob::mobClass, condition);
    case Params::MobPriority:
      return compareMobKind(creature, &Mob::mobPriority, condition);
  }
  return false;
}

CreatureRef Runtime::ResolveCreatureBySource(const Trigger& trigger,
                                             QD_CreatureSelectionSource source,
                                             QD_VariableScopes scope, const std::string& variableId,
                                             const std::string& mapCreatureId) const {
  switch (source) {
    case QD_CreatureSelectionSource::PlayerCharacter:
      return soleHero();
    case QD_CreatureSelectionSource::PlayerPet:
      return TryResolvePlayerPetCreature();
    case QD_CreatureSelectionSource::MapCreature:
      return FindCreatureById(mapCreatureId);
    default: {
      QD_ScenarioValue value;
      TryGetVariableValue(trigger, scope, variableId, value);
      const auto* creature = std::get_if<CreatureRef>(&value);
      return creature ? *creature : CreatureRef();
    }
  }
}

CreatureRef Runtime::TryResolvePlayerPetCreature() {
  const auto hero = soleHero();
  if (!hero || !engine::is<PlayerController>(hero->ctrl)) return {};
  for (const Ref<SceneObject>& pet : hero->ctrl->Pets)
    if (pet && pet->isActiveInHierarchy())
      if (const auto creature = pet->get<Creature>()) return creature;
  return {};
}

CreatureRef Runtime::FindCreatureById(const std::string& mapCreatureId) {
  if (mapCreatureId.empty()) return {};
  Ref<SceneObject> host;
  if (QD_ScenarioMapCreatureIdentity::TryFindHostByMapCreatureId(mapCreatureId, host,
                                                                 Inactive::Skip))
    if (const auto creature = host->get<Creature>()) return creature;
  for (const CreatureRef& creature : engine::findAll<Creature>())
    if (creature->creatureID == mapCreatureId || creature->object().name == mapCreatureId)
      return creature;
  return {};
}

// --- Zones ---

namespace {

bool PointInsideBoundsXY(const Rect& bounds, engine::Vec2 point) {
  const engine::Vec2 min = bounds.min(), max = bounds.max();
  return point.x >= min.x && point.x <= max.x && point.y >= min.y && point.y <= max.y;
}

template <class Part>
bool isInsideAnyBelow(const SceneObject& object, engine::Vec2 point) {
  return std::ranges::any_of(
      object.getAllInChildren<Part>(Inactive::Include),
      [&](const Ref<Part>& part) { return PointInsideBoundsXY(part->bounds(), point); });
}

}  // namespace

bool Runtime::IsCreatureInsideZone(const Ref<QD_ScenarioZone>& zone, engine::Vec2 position) {
  if (!zone) return false;
  Rect bounds;
  if (zone->TryGetZoneQueryBounds(bounds)) return PointInsideBoundsXY(bounds, position);
  if (const auto own = zone->get<engine::Collider>())
    return PointInsideBoundsXY(own->bounds(), position);
  return isInsideAnyBelow<engine::Collider>(zone->object(), position) ||
         isInsideAnyBelow<engine::Renderer>(zone->object(), position);
}

// --- Objects ---

bool Runtime::EvaluateObjectStateCompare(const Trigger& trigger,
                                         const QD_ConditionData& condition) {
  const bool expected = condition.objectStateCompareExpectTrue;
  std::string id = condition.objectStateCompareObjectId;
  if (condition.objectStateCompareSource == QD_ObjectSelectionSource::Variable) {
    QD_ScenarioValue value;
    if (!TryGetVariableValue(trigger, condition.objectStateCompareVariableScope,
                             condition.objectStateCompareVariableId, value))
      return !expected;
    id = textOf(value);
  }
  return EvaluateObjectStateCompareActual(id, condition.objectStateCompareKind) == expected;
}

bool Runtime::EvaluateObjectStateCompareActual(const std::string& objectId,
                                               QD_ObjectStateCompareKind kind) {
  using enum QD_ObjectStateCompareKind;
  const std::string start = "[SCENARIO] ObjectStateCompare";
  if (objectId.empty() && (kind == UsableObjectEnabled || kind == ContainerAlive))
    engine::log::warning(start + ": empty object id (kind " + engine::enumName(kind) + ").");
  Ref<UniqueObjOnScene> found;
  if (!TryGetUniqueObjectForScenario(objectId, found)) return false;
  const SceneObject& host = found->object();
  const auto warn = [&](const std::string& part) {
    engine::log::warning(start + " " + engine::enumName(kind) + ": no " + part + " on '" +
                         host.name + "' (id '" + objectId + "').");
    return false;
  };
  switch (kind) {
    case Exists:
      return true;
    case Active:
      return host.isActive();
    case UsableObjectEnabled: {
      const auto usable = host.getInChildren<UsableObject>(Inactive::Include);
      return usable ? usable->scenarioInteractionEnabled : warn("UsableObject");
    }
    case HasContainer:
      return bool(host.getInChildren<Container>(Inactive::Include));
    case ContainerAlive: {
      const auto container = host.getInChildren<Container>(Inactive::Include);
      return container ? container->hp > 0 : warn("Container");
    }
  }
  return false;
}
