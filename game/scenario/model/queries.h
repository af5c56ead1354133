#pragma once

#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "game/scenario/model/records.h"

class QuarrydeepMap;

// Questions about a scenario. Every list of ids is sorted and names each once.

struct QD_ScenarioCustomEventIdQueries {
  // Waited for or emitted.
  static std::vector<std::string> CollectAllReferencedIds(const QD_ScenarioData& data);
};

// Disabled triggers hear no menu.
struct QD_ScenarioCustomMenuCallbackQueries {
  static std::vector<std::string> CollectCallbackEventIds(const QD_ScenarioData& data);
  static bool HasListenerForCallbackId(const QD_ScenarioData& data,
                                       std::string_view callbackEventId);
};

struct QD_ScenarioCreatureGroupQueries {
  static std::string NormalizeKey(std::string_view rawGroupKey);
  static std::vector<std::string> BuildSortedGroupKeyList(const QuarrydeepMap& map);
  // Those that can ever have a creature: conditions only ask for them.
  static std::set<std::string> CollectProducerGroupKeys(const QuarrydeepMap& map);
};

struct QD_ScenarioTimerIdQueries {
  static constexpr const char* NewTimerOptionLabel = "— new timer id —";
  // With the extra id, a list keeps showing the current choice.
  static std::vector<std::string> CollectStartTimerIds(const QD_ScenarioData& data,
                                                       std::string_view includeExtraId = {});
};

struct QD_ScenarioCreatureSpawnPoolQueries {
  using Pool = std::shared_ptr<QD_CreatureSpawnPoolData>;

  static Pool TryFindPool(const QD_ScenarioData& scenario, std::string_view poolId);  // or none
  static const QD_List<QD_SpawnCreatureEntryData>* TryGetPoolEntries(
      const QD_ScenarioData& scenario, std::string_view poolId);  // or none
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

// The editor keeps a price that is still being filled in; play drops it.
enum class QD_CustomMenuCostUse : int { Editing, Play };

struct QD_CustomMenuButtonDataUtility {
  using Costs = QD_List<QD_CustomMenuCostEntryData>;

  static bool IsMeaningfulCost(const std::shared_ptr<QD_CustomMenuCostEntryData>& cost);
  static bool HasCostEnabled(const Costs& costs);
  static void SanitizeCostList(Costs& costs, QD_CustomMenuCostUse use);
  static void SanitizeShowCustomButtonsAction(QD_ActionData& action, QD_CustomMenuCostUse use);
};
