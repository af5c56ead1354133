#pragma once

#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "game/scenario/model/records.h"

class QuarrydeepMap;

// Queries about a scenario. Lists of ids are sorted and contain no duplicates.

struct QD_ScenarioCustomEventIdQueries {
  // Returns the ids of all events that are expected or emitted.
  static std::vector<std::string> CollectAllReferencedIds(const QD_ScenarioData& data);
};

// Disabled triggers do not count as listeners.
struct QD_ScenarioCustomMenuCallbackQueries {
  static std::vector<std::string> CollectCallbackEventIds(const QD_ScenarioData& data);
  static bool HasListenerForCallbackId(const QD_ScenarioData& data,
                                       std::string_view callbackEventId);
};

struct QD_ScenarioCreatureGroupQueries {
  static std::string NormalizeKey(std::string_view rawGroupKey);
  static std::vector<std::string> BuildSortedGroupKeyList(const QuarrydeepMap& map);
  // Only groups that can ever contain a creature, unlike groups that conditions merely ask about.
  static std::set<std::string> CollectProducerGroupKeys(const QuarrydeepMap& map);
};

struct QD_ScenarioTimerIdQueries {
  static constexpr const char* NewTimerOptionLabel = "— new timer id —";
  // `includeExtraId` is added, so that a list can show the current choice.
  static std::vector<std::string> CollectStartTimerIds(const QD_ScenarioData& data,
                                                       std::string_view includeExtraId = {});
};

struct QD_ScenarioCreatureSpawnPoolQueries {
  using Pool = std::shared_ptr<QD_CreatureSpawnPoolData>;

  static Pool TryFindPool(const QD_ScenarioData& scenario, std::string_view poolId);  // or null
  static const QD_List<QD_SpawnCreatureEntryData>* TryGetPoolEntries(
      const QD_ScenarioData& scenario, std::string_view poolId);  // or null
  static std::vector<std::string> BuildSortedPoolIdList(const QD_ScenarioData& scenario,
                                                        std::string_view includeExtraId = {});

  static std::string GetPoolDisplayLabel(const Pool& pool);
  static std::string BuildPoolSummary(const Pool& pool);
  static std::string BuildMapPoolsCountSummary(const QD_ScenarioData& scenario);
  static std::string BuildActionPoolPreviewSummary(const QD_ScenarioData& scenario,
                                                   const std::string& poolId);

  static Pool ClonePool(const Pool& source);
  static Pool CreateDefaultPool(const std::string& suggestedId);
  static std::string GenerateUniquePoolId(const QD_ScenarioData& scenario, std::string_view prefix);
};

struct QD_ScenarioCompareUtility {
  static bool CompareFloat(float left, float right, QD_CompareTypes compareType);
  static std::string CompareTypeToSymbol(QD_CompareTypes compareType);
};

// While editing, incomplete prices are kept; the game drops them.
enum class QD_CustomMenuCostUse : int { Editing, Play };

struct QD_CustomMenuButtonDataUtility {
  using Costs = QD_List<QD_CustomMenuCostEntryData>;

  static bool IsMeaningfulCost(const std::shared_ptr<QD_CustomMenuCostEntryData>& cost);
  static bool HasCostEnabled(const Costs& costs);
  static void SanitizeCostList(Costs& costs, QD_CustomMenuCostUse use);
  static void SanitizeShowCustomButtonsAction(QD_ActionData& action, QD_CustomMenuCostUse use);
};
