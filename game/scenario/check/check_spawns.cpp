// Checks of spawn pools, and of actions that spawn creatures and objects.
#include <algorithm>
#include <set>

#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "engine/storage/trimmed.h"
#include "game/dungeon/objects/container.h"
#include "game/foundation/constants.h"
#include "game/monsters/mob.h"
#include "game/monsters/saveable.h"
#include "game/scenario/check/checks.h"
#include "game/scenario/model/parse.h"
#include "game/scenario/model/spawn_list.h"
#include "game/scenario/runtime/runtime.h"

using engine::enumName;
using engine::texts::isBlank;
using engine::texts::trimmed;
using Creatures = QD_ScenarioSpawnCreatureDataUtility;
using Objects = QD_ScenarioSpawnObjectDataUtility;
using Inactive = engine::SceneObject::Inactive;
using Sources = QD_CompareValueSources;
using Targets = QD_SpawnCreatureTargetTypes;
using Types = QD_ScenarioVariable::ValueTypes;

namespace {

// Inactive parts of the template are searched as well, so a component on a switched-off child is
// still found.
template <class Component>
bool has(const engine::Ref<engine::SceneObject>& model) {
  return bool(model->getInChildren<Component>(Inactive::Include));
}

// The text starts with a space because it is joined to a field's name: " count" + rangeError(1,
// 99) gives " count must be in range [1..99].".
std::string rangeError(int from, int to) {
  return " must be in range [" + std::to_string(from) + ".." + std::to_string(to) + "].";
}

// Returns the path of a row's template, or an empty text if it has none.
std::string checkedPath(const IssuePlace& place, const auto& row) {
  // The comma runs the warning first and then returns the empty text, which callers take as "stop
  // checking this row".
  if (!row) return place.warning(" is null."), "";
  const std::string path(trimmed(row->prefabPath));
  if (path.empty())
    place.error(" has empty prefab path.");
  else if (row->count != Creatures::NormalizeCount(row->count))
    place.error(" count" + rangeError(1, 99));
  // A count out of range is reported but the path is still returned, so the caller goes on to
  // check the template and the loot.
  return path;
}

// --- Creature rows ---

// Limits the work: longer lists are invalid anyway, and a thousand actions could use one pool.
constexpr std::size_t mostRowsChecked = 100;

// Returns whether the row will spawn anything.
bool validateCreatureRow(const IssuePlace& place, const Creatures::Row& row) {
  const std::string path = checkedPath(place, row);
  if (path.empty()) return false;
  // The template itself is loaded, not just looked for, because the checks below have to search
  // its components.
  const auto model = SavingObject::LoadPrefabFromStoredPath(path);
  if (!model) {
    place.warning(" names no known template: '" + path + "'.");
    return false;
  }
  // From here on the findings are only warnings and leave the result alone: a row with odd loot
  // settings still counts as one that spawns.
  if (row->creatureGuaranteedDeathLootEnabled && !row->hasLoot())
    place.warning(" has guaranteed death loot enabled but no items configured.");
  if (row->hasLoot() && !has<Mob>(model))
    place.warning(" has death loot configured but prefab has no Mob component.");
  // Either a map creature id or a variable ties the row to one particular creature. That needs a
  // single copy and a template with a Creature component, and both are tested, so a row can get
  // both warnings.
  if (!isBlank(row->scenarioSpawnMapCreatureId) || !isBlank(row->savedCreatureVariableId)) {
    if (row->count > 1)
      place.warning(
          " has a saved map creature ID/variable but count > 1; only one runtime instance can own "
          "that ID.");
    if (!has<Creature>(model))
      place.warning(
          " has scenario identity / variable binding but prefab has no Creature component.");
  }
  // A row with a count of 0 or less has had its checks but does not count as valid. A count above
  // the range, say 150, was reported and still counts.
  return row->count > 0;
}

// Works on the rows that passed, not on the length of the list. With three rows of which two lack
// a template, a random mode is warned about, because `validRows` is 1 and there is nothing to
// choose from.
void validateSelection(const IssuePlace& place, QD_SpawnCreatureEntryModes storedMode,
                       int validRows, bool anyWeighs) {
  using Modes = QD_SpawnCreatureEntryModes;
  // Has to look at the stored value, since normalizing replaces an unknown mode and would hide the
  // problem.
  if (!isMember(storedMode)) place.warning(" has unknown entry selection mode (runtime uses All).");
  const Modes mode = Creatures::NormalizeSpawnEntryMode(storedMode);
  if (mode != Modes::All && validRows < 2)
    place.warning(" mode '" + enumName(mode) +
                  "' needs at least two valid rows (prefabPath, count > 0, Resources prefab) for "
                  "random choice.");
  // `anyWeighs` comes from valid rows only, so a weight on a broken row does not help. Two valid
  // rows that both weigh 0 pass the check above and fail here.
  if (mode == Modes::RandomWeightedOne && !anyWeighs)
    place.error(
        " RandomWeightedOne: no valid row with weight > 0 — random pick will fail at runtime.");
}

// `mode` is null for pools.
void ValidateSpawnCreatureEntryList(const IssuePlace& at, const Creatures::Rows& entries,
                                    const QD_SpawnCreatureEntryModes* mode) {
  // Used for an action's own list and for pools. Too many rows is an error but does not end the
  // check, so the rows up to the limit are still examined.
  constexpr int most = Creatures::MaxCreatureEntriesPerAction;
  const IssuePlace place = at.within(" SpawnCreature");
  if (entries.empty()) return place.error(" has no creatures in the list.");
  if (entries.size() > most)
    place.error(" has too many creature rows (max " + std::to_string(most) + ").");
  int validRows = 0;
  bool anyWeighs = false;
  for (std::size_t i = 0; i < std::min(entries.size(), mostRowsChecked); ++i) {
    // The index goes into the tag before the row is judged, so the numbers match the stored list
    // even when earlier rows are skipped.
    if (!validateCreatureRow(place.within(" row #" + std::to_string(i)), entries[i])) continue;
    ++validRows;
    // Reading the entry is fine here because validateCreatureRow returns false for a null row, and
    // the loop has then already moved on.
    anyWeighs |= entries[i]->weight > 0;
  }
  if (!validRows) place.error(" has no valid Resources prefab paths.");
  // Pools are checked without a mode, as the choice between rows belongs to the action that uses
  // the pool.
  if (mode) validateSelection(place, *mode, validRows, anyWeighs);
}

void ValidateSpawnCreatureEntries(const ScenarioFacts& facts, const IssuePlace& place,
                                  const QD_ActionData& action) {
  // The result is the action's own list, the list of a pool, or null. Comparing its address with
  // the action's list tells the first two apart, so the code need not repeat the rule for choosing
  // between them.
  const Creatures::Rows* rows = Creatures::ResolveSpawnEntriesForAction(action, facts.scenario);
  const std::string pool(trimmed(action.spawnCreaturePoolId));
  if (rows == &action.spawnCreatureEntries)
    ValidateSpawnCreatureEntryList(place, *rows, &action.spawnEntryMode);
  else if (pool.empty())
    place.error(" SpawnCreature uses CreaturePool but pool id is empty.");
  else if (!rows)
    place.error(" SpawnCreature references missing creature pool '" + pool + "'.");
  else
    ValidateSpawnCreatureEntryList(place.within(" [pool '" + pool + "']"), *rows,
                                   &action.spawnEntryMode);
}

// --- Zones ---

// The zone used by an action, given by id or by a variable.
struct ZoneChoice {
  Sources source;
  QD_VariableScopes scope;
  // Both ids are references into the action, so a choice must not be kept longer than the action.
  // It is built directly in the call to validateZone.
  const std::string& variableId;
  const std::string& zoneId;
};
// Holds the wording, so that one function can check both the place to spawn in and the place to
// look at. Three of the texts, `missingVariable`, `variable` and `zone`, end with an opening
// quote: validateZone adds the id and the closing quote.
struct ZoneTexts {
  const char *unknownSource, *noVariable, *missingVariable, *variable, *noZone, *zone;
};
// The texts are matched to the fields by order alone, so a new field needs its text at the same
// position in both tables. These do not name SpawnCreature, because spawning objects uses them
// too.
constexpr ZoneTexts spawnZoneTexts = {
    " has unknown custom zone source.",
    " InCustomZone uses variable source but no variable selected.",
    " references missing Custom Zone variable '",
    " spawn zone variable '",
    " InCustomZone has empty zone id (will fallback at runtime).",
    " zone '"};
// These name SpawnCreature themselves, since only the rotation of creatures uses them and the
// place handed in does not say so.
constexpr ZoneTexts lookAtZoneTexts = {
    " SpawnCreature look-at zone has unknown source.",
    " SpawnCreature look-at zone uses variable source but no variable selected.",
    " SpawnCreature look-at references missing Custom Zone variable '",
    " SpawnCreature look-at zone variable '",
    " SpawnCreature look-at InCustomZone has empty zone id (will fallback at runtime).",
    " SpawnCreature look-at zone '"};

// An unknown source is warned about and then treated as a direct zone id, so that id is checked as
// well.
void validateZone(const ScenarioFacts& facts, const IssuePlace& place, const ZoneChoice& choice,
                  const ZoneTexts& texts) {
  if (!isMember(choice.source)) place.warning(texts.unknownSource);
  if (choice.source == Sources::Variable) {
    const auto* variable = facts.TryResolveVariable(choice.scope, choice.variableId);
    // Something not filled in is a warning, here and for the zone id below, while a variable that
    // is missing or of the wrong type is an error.
    if (choice.variableId.empty())
      place.warning(texts.noVariable);
    else if (!variable)
      place.error(texts.missingVariable + choice.variableId + "'.");
    else if (variable->valueType != Types::CustomZone)
      place.error(texts.variable + choice.variableId + "' must be Custom Zone type.");
  } else if (choice.zoneId.empty()) {
    place.warning(texts.noZone);
  } else if (!facts.spawnZoneIds.contains(choice.zoneId)) {
    // A zone that is named but not on the map is reported as lost, the same way the conditions and
    // MoveToZone report it.
    place.lost(texts.zone + choice.zoneId + "' not found among map zones.");
  }
}

// Called for both creatures and objects, which keep their target zone in the same fields of the
// action. Other targets use no zone, so leftover zone ids are ignored.
void ValidateSpawnCustomZoneTarget(const ScenarioFacts& facts, const IssuePlace& place,
                                   const QD_ActionData& action) {
  if (action.spawnTarget == Targets::InCustomZone)
    validateZone(facts, place,
                 {action.spawnCustomZoneSource, action.spawnCustomZoneVariableScope,
                  action.spawnCustomZoneVariableId, action.spawnCustomZoneId},
                 spawnZoneTexts);
}

void ValidateSpawnCreatureRotation(const ScenarioFacts& facts, const IssuePlace& place,
                                   const QD_ActionData& action) {
  using Modes = QD_SpawnCreatureRotationModes;
  const float angle = action.spawnRotationFixedAngle;
  if (!isMember(action.spawnRotationMode))
    place.warning(" SpawnCreature rotation has unknown mode.");
  // Both ends are allowed, so 0 and 360 pass and 360.5 is reported. The negation also catches a
  // NaN, which `angle < 0 || angle > 360` would let through.
  if (action.spawnRotationMode == Modes::Fixed && !(angle >= 0 && angle <= 360))
    place.warning(" SpawnCreature fixed rotation should be in range [0..360].");
  // The look-at fields matter only for ToOtherPoint, so they are not checked for other modes, even
  // if values are stored there.
  if (action.spawnRotationMode != Modes::ToOtherPoint) return;
  if (!isMember(action.spawnRotationLookAtTarget))
    place.warning(" SpawnCreature look-at target has unknown value.");
  if (action.spawnRotationLookAtTarget == Targets::InCustomZone)
    validateZone(
        facts, place,
        {action.spawnRotationLookAtCustomZoneSource,
         action.spawnRotationLookAtCustomZoneVariableScope,
         action.spawnRotationLookAtCustomZoneVariableId, action.spawnRotationLookAtCustomZoneId},
        lookAtZoneTexts);
}

// --- Behaviours ---

void validateFactionConstant(const IssuePlace& place, const std::string& text) {
  // Parsing can succeed with a number that belongs to no faction, so membership is tested
  // separately. Text that cannot be read is an error, while a readable number outside the enum is
  // only a warning.
  const std::optional<int> faction = parseMember(engine::enumTable<c::Factions>(), text);
  if (!faction)
    place.error(" faction constant '" + text + "' is invalid.");
  else if (!isMember(c::Factions(*faction)))
    place.warning(" faction index '" + text +
                  "' is outside enum range; runtime may fallback to _NoFaction.");
}

// Serves Color and Faction, and whatever is not Faction is read as a colour. A wrong operation or
// source does not end the check, because the runtime ignores both, as the messages say, and the
// constant is still what counts.
void validateConstantOnly(const IssuePlace& place, const QD_SpawnBehaviorData& behavior) {
  const std::string& text = behavior.parameterConstantValue;
  if (behavior.parameterOperation != QD_VariableOperationTypes::Set)
    place.warning(" supports only Set operation; runtime will ignore '" +
                  enumName(behavior.parameterOperation) + "'.");
  if (behavior.parameterValueSource != Sources::Constant)
    place.warning(" supports only Constant source; runtime will ignore '" +
                  enumName(behavior.parameterValueSource) + "'.");
  if (behavior.parameter == QD_SpawnBehaviorParameters::Faction)
    return validateFactionConstant(place, text);
  // `read` only receives the parsed colour; the check needs nothing but the success of the call.
  if (engine::Colour read; !QD_ScenarioRuntime::TryResolveColorConstant(text, read))
    place.error(" color constant '" + text + "' must be #RRGGBB/#RRGGBBAA or R,G,B[,A].");
}

// Returns false if the value cannot be a number.
bool validateNumber(const ScenarioFacts& facts, const IssuePlace& place,
                    const QD_SpawnBehaviorData& behavior) {
  // Any source but Variable is taken as a constant and must parse as a Float, so whole numbers and
  // fractions are judged alike.
  if (behavior.parameterValueSource != Sources::Variable) {
    const std::string& text = behavior.parameterConstantValue;
    if (!CanParseByType(text, Types::Float))
      return place.error(" constant value '" + text + "' is not a valid number."), false;
    // Comes after the parse test, as isZero also returns false for text that is no number.
    // Dividing by zero is an error, yet the function returns true, because its result only tells
    // whether the value is a number.
    if (behavior.parameterOperation == QD_VariableOperationTypes::Divide && isZero(text))
      place.error(" divide by zero (constant value).");
    return true;
  }
  const std::string& id = behavior.parameterVariableId;
  // Only the variable's existence and type can be checked. Its value is not looked at, so there is
  // no test for division by zero on this path.
  const auto* variable = facts.TryResolveVariable(behavior.parameterVariableScope, id);
  if (!variable)
    place.error(" references missing right variable '" + id + "'.");
  else if (!isNumeric(variable->valueType))
    place.error(" right variable '" + id + "' must be Int or Float, got " +
                enumName(variable->valueType) + ".");
  return variable && isNumeric(variable->valueType);
}

// Chooses the check by parameter: Color and Faction take a constant, the other known parameters
// take a number.
void ValidateModifyParameterBehavior(const ScenarioFacts& facts, const IssuePlace& at,
                                     const QD_SpawnBehaviorData& behavior) {
  using Parameters = QD_SpawnBehaviorParameters;
  const IssuePlace place = at.within(" ModifyParameter " + enumName(behavior.parameter));
  if (behavior.parameter == Parameters::Color || behavior.parameter == Parameters::Faction)
    validateConstantOnly(place, behavior);
  else if (isMember(behavior.parameter) && !validateNumber(facts, place, behavior))
    return;
  // Also reached by Color and Faction, so Modulo on one of those gives two warnings: this one and
  // the one that only Set is supported.
  if (behavior.parameterOperation == QD_VariableOperationTypes::Modulo)
    place.warning(
        " uses Modulo which is not supported for spawn parameter modification — will be ignored at "
        "runtime.");
}

void validateMoveToZone(const ScenarioFacts& facts, const IssuePlace& place,
                        const QD_SpawnBehaviorData& behavior) {
  // Returns so that an empty id is not reported a second time as "not found". The arrive distance
  // is then not checked either, whereas an unknown zone still lets that check run.
  if (behavior.zoneId.empty()) return place.lost(" MoveToZone has empty zone id.");
  if (!facts.spawnZoneIds.contains(behavior.zoneId))
    place.lost(" zone '" + behavior.zoneId + "' not found among map zones.");
  if (behavior.arriveDistance < 0) place.error(" arrive distance must be >= 0.");
}

void ValidateSpawnBehaviors(const ScenarioFacts& facts, const IssuePlace& at,
                            const QD_List<QD_SpawnBehaviorData>& behaviors) {
  using Behaviors = QD_SpawnBehaviorTypes;
  // A null behavior is reported and skipped, and later ones keep their own index.
  for (std::size_t i = 0; i < behaviors.size(); ++i) {
    const std::string number = " behavior #" + std::to_string(i);
    if (!behaviors[i]) {
      at.warning(" SpawnCreature" + number + " is null.");
      continue;
    }
    const QD_SpawnBehaviorData& behavior = *behaviors[i];
    const IssuePlace place = at.within(number);
    // Both of these types follow a player chosen by index, so they share one check. Index 0 is
    // valid, and only a negative one is warned about.
    const bool goesToHero =
        behavior.type == Behaviors::MoveToCharacter || behavior.type == Behaviors::SetAsFollower;
    if (behavior.type == Behaviors::MoveToZone) validateMoveToZone(facts, place, behavior);
    if (goesToHero && behavior.characterTargetPlayerIndex < 0)
      place.warning(" " + enumName(behavior.type) +
                    " index is negative; runtime will fallback to 0.");
    if (behavior.type == Behaviors::ModifyParameter)
      ValidateModifyParameterBehavior(facts, place, behavior);
  }
}

// --- Object rows ---

// Returns whether the row's template exists.
bool validateObjectRow(const IssuePlace& place, const Objects::Row& row) {
  const std::string path = checkedPath(place, row);
  if (path.empty()) return false;
  const auto model = SavingObject::LoadPrefabFromStoredPath(path);
  if (!model) return place.warning(" names no known template: '" + path + "'."), false;
  if (row->containerGuaranteedLootEnabled && !row->hasLoot())
    place.warning(" has guaranteed loot enabled but no items configured.");
  if (row->hasLoot() && !has<Container>(model))
    place.warning(" has container loot configured but prefab has no Container.");
  // An id or variable can stand for one object only, so three copies of a chest with a saved id
  // get this warning. Without an id or variable any number of copies is fine here.
  if (row->count > 1 &&
      (!isBlank(row->scenarioSpawnObjectId) || !isBlank(row->savedObjectVariableId)))
    place.warning(
        " has a saved scenario object ID/variable but count > 1; only one runtime instance can own "
        "that ID.");
  return true;
}

void ValidateSpawnObjectEntries(const IssuePlace& at, const QD_ActionData& action) {
  constexpr int most = Objects::MaxObjectEntriesPerAction;
  const IssuePlace place = at.within(" SpawnObject");
  const auto& entries = action.spawnObjectEntries;
  // The hint depends on the action's other list: if that one holds creatures, the wrong action
  // type was probably chosen, and the text says to change it. Starting from a std::string is what
  // allows the pieces to be joined with +.
  if (entries.empty())
    return place.error(
        std::string(" has no objects in the list.") +
        (action.spawnCreatureEntries.empty()
             ? " Удалите этот шаг из дерева действий, если он не нужен. Для NPC/мобов используйте "
               "«Spawn Creature»; для сундуков и декора — «Spawn Objects» с кнопкой «+»."
             : " Тип действия — Spawn Objects, но заполнен список существ. Смените тип на «Spawn "
               "Creature»."));
  if (entries.size() > most)
    place.error(" has too many object rows (max " + std::to_string(most) + ").");
  bool anyIsValid = false;
  // The |= always evaluates its right side, so each row is checked and reported. Writing
  // `anyIsValid = anyIsValid || ...` would stop checking at the first valid row.
  for (std::size_t i = 0; i < entries.size(); ++i)
    anyIsValid |= validateObjectRow(place.within(" row #" + std::to_string(i)), entries[i]);
  if (!anyIsValid) place.error(" has no valid Resources prefab paths.");
}

// Shared by both spawn actions, which keep the spread in `floatParam`. The ends 0 and 10 are
// allowed, and the negated test turns down a NaN too.
void validateSpread(const IssuePlace& place, const QD_ActionData& action) {
  if (!(action.floatParam >= 0 && action.floatParam <= 10))
    place.error(" spread" + rangeError(0, 10));
  if (action.spawnDelaySeconds < 0) place.error(" spawn delay must be >= 0.");
}

}  // namespace

void ValidateCreatureSpawnPools(const ScenarioFacts& facts) {
  // Filled with trimmed ids, so "wolves" and "wolves " count as duplicates. The first pool with an
  // id is accepted and later ones are reported.
  std::set<std::string> earlierIds;
  const auto& pools = facts.scenario.creatureSpawnPools;
  for (std::size_t i = 0; i < pools.size(); ++i) {
    const std::string number = "Creature spawn pool #" + std::to_string(i);
    const IssuePlace place(facts.report, number);
    // Has to come before the id is read, and skips only this pool.
    if (!pools[i]) {
      place.warning(" is null.");
      continue;
    }
    // `named` is built from `id`, which works because declarators in one statement are initialized
    // from left to right. The quoted id is then part of the messages below, and is '' for a pool
    // without one.
    const std::string id(trimmed(pools[i]->poolId)), named = " '" + id + "'";
    if (id.empty())
      place.error(": poolId is empty.");
    else if (!earlierIds.insert(id).second)
      place.error(": duplicate poolId" + named + ".");
    if (isBlank(pools[i]->displayName))
      place.warning(named + ": displayName is empty (UI will use poolId).");
    // An empty pool is only a warning here and skips the list check, which would call it an error.
    // An action that draws on the pool still gets that error through ValidateSpawnCreatureEntries.
    if (pools[i]->entries.empty())
      place.warning(named + ": pool has no creature entries.");
    else
      ValidateSpawnCreatureEntryList({facts.report, "Map: " + number + named}, pools[i]->entries,
                                     nullptr);
  }
}

// Runs the checks one after another without stopping, so problems with rows, spread, zone,
// rotation and behaviors are reported together. Some of them add " SpawnCreature" themselves, so
// `place` is passed to those without it.
void validateSpawnCreatureAction(const ScenarioFacts& facts, const IssuePlace& place,
                                 const QD_ActionData& action) {
  ValidateSpawnCreatureEntries(facts, place, action);
  validateSpread(place.within(" SpawnCreature"), action);
  // An empty group key means that no group is used and is fine. A key such as "  " is an error,
  // because it looks empty but is not, and lookups by trimmed key, as in validateCountedPlace,
  // would never match it.
  if (!action.spawnCreatureGroupKey.empty() && isBlank(action.spawnCreatureGroupKey))
    place.error(" SpawnCreature group key must not be whitespace.");
  ValidateSpawnCustomZoneTarget(facts, place, action);
  ValidateSpawnCreatureRotation(facts, place, action);
  ValidateSpawnBehaviors(facts, place, action.spawnBehaviors);
}

// Objects share the spread and zone checks with creatures, but this action has no checks of
// rotation or behaviors.
void validateSpawnObjectAction(const ScenarioFacts& facts, const IssuePlace& place,
                               const QD_ActionData& action) {
  ValidateSpawnObjectEntries(place, action);
  validateSpread(place.within(" SpawnObject"), action);
  ValidateSpawnCustomZoneTarget(facts, place, action);
}
