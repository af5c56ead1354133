#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/core/ref.h"
#include "game/scenario/model/records.h"
#include "game/scenario/model/value.h"

namespace engine {
class SceneObject;
}

// Finds out what to spawn for the rows of a spawn list.
struct QD_ScenarioSpawnCreatureDataUtility {
  using Row = std::shared_ptr<QD_SpawnCreatureEntryData>;
  using Rows = QD_List<QD_SpawnCreatureEntryData>;
  using Template = engine::Ref<engine::SceneObject>;

  static constexpr int MaxCreatureEntriesPerAction = 16;

  struct ResolvedSpawnEntry {
    Template prefab;
    Row entry;
    int count = 1;
  };
  struct SpawnCreatureSelectionLogLine {
    QD_SpawnCreatureEntryModes mode = QD_SpawnCreatureEntryModes::All;
    int rowIndex = 0;
    std::string prefabPath;
    int count = 1;
    int weight = 1;
  };
  struct SpawnCreatureResolveResult {
    std::vector<ResolvedSpawnEntry> entries;
    std::vector<SpawnCreatureSelectionLogLine> selectionLog;  // one per entry
    std::string failureReason;                                // only set if there are no entries
  };

  // Rows
  static Row CreateDefaultEntry() { return std::make_shared<QD_SpawnCreatureEntryData>(); }
  static Row CloneEntry(const Row& source);
  static int NormalizeCount(int count);    // 1 to 99
  static int NormalizeWeight(int weight);  // 1 to 9999
  // Returns an empty reference for rows that spawn nothing.
  static Template IsRuntimeValidSpawnRow(const Row& row, std::string& prefabPath);
  // Returns null if the action uses a pool that does not exist.
  static const Rows* ResolveSpawnEntriesForAction(const QD_ActionData& action,
                                                  const QD_ScenarioData& scenario);
  static int CountRuntimeValidSpawnRows(const Rows& entries);
  static int CountRuntimeValidSpawnRows(const QD_ActionData& action,
                                        const QD_ScenarioData& scenario);

  // Lists of sources and modes in the editor
  static QD_SpawnCreatureListSource NormalizeSpawnListSource(QD_SpawnCreatureListSource source);
  static QD_SpawnCreatureEntryModes NormalizeSpawnEntryMode(QD_SpawnCreatureEntryModes mode);
  static std::vector<std::string> GetSpawnListSourceDropdownLabels();
  static QD_SpawnCreatureListSource SpawnListSourceFromDropdownIndex(int index);
  static int GetSpawnListSourceDropdownIndex(QD_SpawnCreatureListSource source);
  static std::string GetSpawnEntryModeDisplayName(QD_SpawnCreatureEntryModes mode);
  static std::vector<std::string> GetSpawnEntryModeDropdownLabels();
  static QD_SpawnCreatureEntryModes SpawnEntryModeFromDropdownIndex(int index);
  static int GetSpawnEntryModeDropdownIndex(QD_SpawnCreatureEntryModes mode);

  // What to spawn now: all valid rows or a random one
  static SpawnCreatureResolveResult BuildResolvedSpawnList(const QD_ActionData& action,
                                                           const QD_ScenarioData& scenario);
  static SpawnCreatureResolveResult BuildResolvedSpawnList(const Rows& entries,
                                                           QD_SpawnCreatureEntryModes mode);
  static std::string FormatSelectionLogLine(const SpawnCreatureSelectionLogLine& line);

  // Summaries. Without a scenario, pools count as empty.
  static std::string BuildEntriesSummary(const QD_ActionData& action,
                                         const QD_ScenarioData* scenario);
  static std::string BuildEntriesSummaryFromList(const Rows& entries,
                                                 QD_SpawnCreatureEntryModes mode);
  static std::optional<std::string> TryDescribeEntryForSummary(const Row& entry,
                                                               QD_SpawnCreatureEntryModes mode);
};

struct QD_ScenarioSpawnObjectDataUtility {
  using Row = std::shared_ptr<QD_SpawnObjectEntryData>;

  static constexpr int MaxObjectEntriesPerAction = 16;

  static Row CloneEntry(const Row& source);
  static std::string BuildEntriesSummary(const QD_ActionData& action);
};

// Describes the decision of a Switch.
struct QD_ScenarioSwitchTraceUtility {
  static std::string FormatMatchedCaseTrace(QD_VariableScopes scope, const std::string& variableId,
                                            const QD_ScenarioValue& resolvedValue,
                                            const std::string& matchConstant);
  // If there is no value, the text leaves it out.
  static std::string FormatDefaultBranchTrace(QD_VariableScopes scope,
                                              const std::string& variableId,
                                              const QD_ScenarioValue& resolvedValue,
                                              const std::string& reason);
  static std::string FormatResolvedValue(const QD_ScenarioValue& value);
};
