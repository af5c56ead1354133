/*
 * Answers questions about a scenario's data: which event, timer, group and pool ids it uses, how
 * numbers compare and which menu prices are complete. The collecting functions walk triggers and
 * their action trees, and gather ids in a set, which makes the returned lists sorted and free of
 * duplicates. Pool functions build on one lookup by trimmed id. Nearly everything only reads; the
 * exceptions are the two functions that sanitise prices, which change the data passed to them.
 */
#include "game/scenario/model/queries.h"

#include <algorithm>

#include "engine/core/maths.h"
#include "engine/storage/texts.h"
#include "engine/storage/trimmed.h"
#include "game/maps/model/map_model.h"
#include "game/scenario/actions/flow_tree.h"
#include "game/scenario/model/spawn_list.h"

using engine::texts::trimmed;

namespace {

using Ids = std::set<std::string>;
using ActionTypes = QD_ActionData::ActionTypes;
using EventTypes = QD_EventData::EventTypes;

void addId(Ids& ids, std::string_view id) {
  // Fields left empty by the author are no ids, so they never reach the lists.
  if (!id.empty()) ids.emplace(id);
}

std::vector<std::string> listed(const Ids& ids) { return {ids.begin(), ids.end()}; }

void forEachNode(const QD_ScenarioData& scenario,
                 const std::function<void(QD_ActionNode&)>& visit) {
  // Disabled triggers are visited too; only null ones are skipped.
  for (const auto& trigger : scenario.triggers)
    if (trigger) forEachFlowNode(trigger->actionFlowRoots, visit);
}

void forEachAction(const QD_ScenarioData& scenario, ActionTypes type,
                   const std::function<void(const QD_ActionData&)>& visit) {
  forEachNode(scenario, [&](QD_ActionNode& node) {
    const QD_ActionData* action = node.leafAction.get();
    // A node's kind decides whether its action counts: a leafAction stored in a node of another
    // kind is ignored.
    if (node.kind == QD_ActionNodeKind::Leaf && action && action->type == type) visit(*action);
  });
}

void addComparedGroups(Ids& keys, const QD_List<QD_ConditionData>& conditions) {
  for (const auto& condition : conditions)
    if (condition && condition->type == QD_ConditionData::ConditionTypes::CreatureCountCompare)
      addId(keys, trimmed(condition->creatureCountGroupKey));
}

bool listensToMenus(const std::shared_ptr<QD_TriggerData>& trigger) {
  // Unlike the general walks, this leaves out disabled triggers, so a menu whose only listener is
  // disabled has no listener.
  return trigger && trigger->enabled && trigger->eventData.type == EventTypes::OnCustomMenuChoice;
}

std::string rowsOf(const QD_CreatureSpawnPoolData& pool) {
  return std::to_string(pool.entries.size()) + " row(s)";
}

}  // namespace

// Joins both ends of an event: the triggers that listen for it, enabled or not, and the actions
// that emit it. Ids are taken untrimmed.
std::vector<std::string> QD_ScenarioCustomEventIdQueries::CollectAllReferencedIds(
    const QD_ScenarioData& data) {
  Ids ids;
  for (const auto& trigger : data.triggers)
    if (trigger && trigger->eventData.type == EventTypes::OnCustomEvent)
      addId(ids, trigger->eventData.stringParam);
  forEachAction(data, ActionTypes::EmitCustomEvent,
                [&](const QD_ActionData& action) { addId(ids, action.stringParam); });
  return listed(ids);
}

std::vector<std::string> QD_ScenarioCustomMenuCallbackQueries::CollectCallbackEventIds(
    const QD_ScenarioData& data) {
  Ids ids;
  for (const auto& trigger : data.triggers)
    if (listensToMenus(trigger)) addId(ids, trigger->eventData.stringParam);
  return listed(ids);
}

bool QD_ScenarioCustomMenuCallbackQueries::HasListenerForCallbackId(
    const QD_ScenarioData& data, std::string_view callbackEventId) {
  // An empty id has no listener, even if a trigger's own parameter is empty.
  return !callbackEventId.empty() && std::ranges::any_of(data.triggers, [&](const auto& trigger) {
    return listensToMenus(trigger) && trigger->eventData.stringParam == callbackEventId;
  });
}

// --- Groups and timers ---

std::string QD_ScenarioCreatureGroupQueries::NormalizeKey(std::string_view rawGroupKey) {
  return std::string(trimmed(rawGroupKey));
}

std::vector<std::string> QD_ScenarioCreatureGroupQueries::BuildSortedGroupKeyList(
    const QuarrydeepMap& map) {
  // Starts from the groups that can get members, then adds those that are only mentioned in
  // conditions.
  Ids keys = CollectProducerGroupKeys(map);
  for (const auto& trigger : map.scenarioData.triggers)
    if (trigger) addComparedGroups(keys, trigger->conditions);
  // Both condition lists are read for each node without looking at its kind.
  forEachNode(map.scenarioData, [&](QD_ActionNode& node) {
    addComparedGroups(keys, node.ifConditions);
    addComparedGroups(keys, node.loopWhileConditions);
  });
  return listed(keys);
}

// Collects keys from group definitions, spawn actions and the mobs saved on the map. Keys found
// only in conditions are left out.
std::set<std::string> QD_ScenarioCreatureGroupQueries::CollectProducerGroupKeys(
    const QuarrydeepMap& map) {
  Ids keys;
  for (const auto& group : map.scenarioData.creatureGroupDefinitions)
    if (group) addId(keys, trimmed(group->groupKey));
  forEachAction(map.scenarioData, ActionTypes::SpawnCreature, [&](const QD_ActionData& action) {
    addId(keys, trimmed(action.spawnCreatureGroupKey));
  });
  for (const DungMob& mob : map.savingMobs) addId(keys, trimmed(mob.scenarioCreatureGroupKey));
  return keys;
}

std::vector<std::string> QD_ScenarioTimerIdQueries::CollectStartTimerIds(
    const QD_ScenarioData& data, std::string_view includeExtraId) {
  Ids ids;
  // Puts the extra id in the list even if no action starts that timer.
  addId(ids, trimmed(includeExtraId));
  forEachAction(data, ActionTypes::StartTimer,
                [&](const QD_ActionData& action) { addId(ids, trimmed(action.stringParam)); });
  return listed(ids);
}

// --- Spawn pools ---

QD_ScenarioCreatureSpawnPoolQueries::Pool QD_ScenarioCreatureSpawnPoolQueries::TryFindPool(
    const QD_ScenarioData& scenario, std::string_view poolId) {
  // Both sides are trimmed, so " rats " finds "rats". A blank id finds nothing, and with duplicate
  // ids the first pool wins.
  const std::string_view wanted = trimmed(poolId);
  for (const Pool& pool : scenario.creatureSpawnPools)
    if (pool && !wanted.empty() && trimmed(pool->poolId) == wanted) return pool;
  return nullptr;
}

const QD_List<QD_SpawnCreatureEntryData>* QD_ScenarioCreatureSpawnPoolQueries::TryGetPoolEntries(
    const QD_ScenarioData& scenario, std::string_view poolId) {
  const Pool pool = TryFindPool(scenario, poolId);
  // Points into the pool's own record, so it is valid only while that pool exists. Null means
  // there is no such pool, while an empty list means a pool without rows.
  return pool ? &pool->entries : nullptr;
}

std::vector<std::string> QD_ScenarioCreatureSpawnPoolQueries::BuildSortedPoolIdList(
    const QD_ScenarioData& scenario, std::string_view includeExtraId) {
  Ids ids;
  addId(ids, trimmed(includeExtraId));
  for (const Pool& pool : scenario.creatureSpawnPools)
    if (pool) addId(ids, trimmed(pool->poolId));
  return listed(ids);
}

std::string QD_ScenarioCreatureSpawnPoolQueries::GetPoolDisplayLabel(const Pool& pool) {
  if (!pool) return "<null>";
  // The display name comes first, then the id; a label of blanks counts as absent.
  for (const std::string_view label : {trimmed(pool->displayName), trimmed(pool->poolId)})
    if (!label.empty()) return std::string(label);
  return "<unnamed pool>";
}

std::string QD_ScenarioCreatureSpawnPoolQueries::BuildPoolSummary(const Pool& pool) {
  if (!pool) return "<null>";
  const std::string label = GetPoolDisplayLabel(pool), id(trimmed(pool->poolId));
  // The id is added only if it says more than the label. Name "Rats" with id "pool_2" gives "Rats
  // (pool_2)", while a pool without a name shows its id once.
  const bool showsId = !id.empty() && id != label;
  return label + (showsId ? " (" + id + ")" : "") + " — " + rowsOf(*pool);
}

std::string QD_ScenarioCreatureSpawnPoolQueries::BuildMapPoolsCountSummary(
    const QD_ScenarioData& scenario) {
  const auto count = std::ranges::count_if(scenario.creatureSpawnPools, [](const Pool& pool) {
    // Pools with a blank id are not counted, in line with TryFindPool, which cannot find them.
    return pool && !trimmed(pool->poolId).empty();
  });
  return count == 1 ? "1 pool" : std::to_string(count) + " pools";
}

std::string QD_ScenarioCreatureSpawnPoolQueries::BuildActionPoolPreviewSummary(
    const QD_ScenarioData& scenario, const std::string& poolId) {
  const Pool pool = TryFindPool(scenario, poolId);
  if (!pool) return "Pool '" + poolId + "' not found";
  // The mode is fixed to All, so the preview lists the pool's rows without regard to an action's
  // own entry mode.
  return GetPoolDisplayLabel(pool) + " — " + rowsOf(*pool) + ": " +
         QD_ScenarioSpawnCreatureDataUtility::BuildEntriesSummaryFromList(
             pool->entries, QD_SpawnCreatureEntryModes::All);
}

QD_ScenarioCreatureSpawnPoolQueries::Pool QD_ScenarioCreatureSpawnPoolQueries::ClonePool(
    const Pool& source) {
  if (!source) return CreateDefaultPool("pool");
  const Pool copy = std::make_shared<QD_CreatureSpawnPoolData>(*source);
  // Copying the pool copies only the pointers to its rows. Without this step, editing a row of the
  // copy would change the source as well. The copy keeps the source's poolId, so the caller has to
  // assign a new one before adding it to the same scenario.
  for (auto& entry : copy->entries) entry = QD_ScenarioSpawnCreatureDataUtility::CloneEntry(entry);
  return copy;
}

QD_ScenarioCreatureSpawnPoolQueries::Pool QD_ScenarioCreatureSpawnPoolQueries::CreateDefaultPool(
    const std::string& suggestedId) {
  return std::make_shared<QD_CreatureSpawnPoolData>(
      QD_CreatureSpawnPoolData{.poolId = suggestedId});
}

std::string QD_ScenarioCreatureSpawnPoolQueries::GenerateUniquePoolId(
    const QD_ScenarioData& scenario, std::string_view prefix) {
  // A blank prefix becomes "pool".
  const std::string base(trimmed(prefix).empty() ? "pool" : trimmed(prefix));
  if (!TryFindPool(scenario, base)) return base;
  // Numbering starts at 2 because the bare name counts as the first: if "pool" and "pool_2" are
  // taken, the result is "pool_3". After 999 it falls back on part of a GUID.
  for (int n = 2; n <= 999; ++n)
    if (std::string id = base + "_" + std::to_string(n); !TryFindPool(scenario, id)) return id;
  return base + "_" + engine::newGuid().substr(0, 6);
}

// --- Comparisons ---

bool QD_ScenarioCompareUtility::CompareFloat(float left, float right, QD_CompareTypes compareType) {
  // Only Equal and NotEqual allow for rounding; the four ordering comparisons are exact.
  switch (compareType) {
    case QD_CompareTypes::Equal:
      return engine::almostEqual(left, right);
    case QD_CompareTypes::NotEqual:
      return !engine::almostEqual(left, right);
    case QD_CompareTypes::Greater:
      return left > right;
    case QD_CompareTypes::GreaterOrEqual:
      return left >= right;
    case QD_CompareTypes::Less:
      return left < right;
    case QD_CompareTypes::LessOrEqual:
      return left <= right;
  }
  // Reached for a number outside the enum, which then never holds.
  return false;
}

std::string QD_ScenarioCompareUtility::CompareTypeToSymbol(QD_CompareTypes compareType) {
  // The order must follow the numbers of QD_CompareTypes: Greater is 2, and index 2 is ">".
  constexpr const char* symbols[] = {"==", "!=", ">", ">=", "<", "<="};
  // A negative value becomes huge when unsigned, so the single check against the size covers both
  // ends.
  const auto index = std::size_t(compareType);
  return index < std::size(symbols) ? symbols[index] : engine::enumName(compareType);
}

// --- Prices ---

bool QD_CustomMenuButtonDataUtility::IsMeaningfulCost(
    const std::shared_ptr<QD_CustomMenuCostEntryData>& cost) {
  return cost && !engine::texts::isBlank(cost->resourceVariableId);
}

bool QD_CustomMenuButtonDataUtility::HasCostEnabled(const Costs& costs) {
  // A row with an amount but no resource counts as enabled too, although it is not a meaningful
  // cost.
  return std::ranges::any_of(
      costs, [](const auto& cost) { return IsMeaningfulCost(cost) || (cost && cost->amount > 0); });
}

// Null rows always go. A row with amount 5 and no resource stays while editing, so that the author
// can still pick the resource, but is removed for any other use. A row with a resource stays
// whatever its amount.
void QD_CustomMenuButtonDataUtility::SanitizeCostList(Costs& costs, QD_CustomMenuCostUse use) {
  std::erase_if(costs, [&](const auto& cost) {
    const bool isBeingFilledIn = use == QD_CustomMenuCostUse::Editing && cost && cost->amount > 0;
    return !IsMeaningfulCost(cost) && !isBeingFilledIn;
  });
}

void QD_CustomMenuButtonDataUtility::SanitizeShowCustomButtonsAction(QD_ActionData& action,
                                                                     QD_CustomMenuCostUse use) {
  // The buttons are shared records, so copies of the action that share them see the change too.
  for (const auto& button : action.showCustomButtonsEntries)
    if (button) SanitizeCostList(button->costs, use);
}
