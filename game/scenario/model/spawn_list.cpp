/*
 * Turns the spawn rows of an action into what is to be spawned, and writes short texts about such
 * rows and about Switch decisions. Creature rows come from the action itself or from a pool in the
 * scenario; rows that cannot spawn are dropped first, then the mode keeps all the others or draws
 * one. Each kept row yields a result entry and a log line, while a run without entries carries a
 * reason instead. The summaries use a looser check that leaves out the prefab, so they can list a
 * row that the spawn drops. No state is kept here between calls.
 */
#include "game/scenario/model/spawn_list.h"

#include <algorithm>

#include "engine/core/random.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "engine/storage/trimmed.h"
#include "game/maps/lists/catalogues.h"
#include "game/monsters/saveable.h"
#include "game/scenario/model/queries.h"

using engine::texts::isBlank;
using engine::texts::trimmed;

namespace {

using Creatures = QD_ScenarioSpawnCreatureDataUtility;
using Modes = QD_SpawnCreatureEntryModes;
using Sources = QD_SpawnCreatureListSource;
using Result = Creatures::SpawnCreatureResolveResult;

constexpr std::size_t rowsInSummary = 4;

// A row that passed the check. The index is the position in the unfiltered list, so log lines
// still point to the stored row after others were dropped. The prefab found by the check is kept,
// so that it need not be loaded again.
struct ValidSpawnRow {
  int rowIndex;
  Creatures::Row data;
  Creatures::Template prefab;
  std::string prefabPath;
};

// Keeps the order of the rows. The reason is only written if no row is valid, which lets the
// caller pass the field of its result directly.
std::vector<ValidSpawnRow> CollectValidSpawnRows(const Creatures::Rows& entries,
                                                 std::string& failureReason) {
  std::vector<ValidSpawnRow> valid;
  int null = 0, withoutPath = 0, withoutCount = 0, withoutTemplate = 0;
  for (int i = 0; i < int(entries.size()); ++i) {
    std::string path;
    // The check also fills the path, which the branch below needs to tell an empty path from a
    // prefab that was not found.
    if (const Creatures::Template found = Creatures::IsRuntimeValidSpawnRow(entries[i], path))
      valid.push_back({i, entries[i], found, path});
    else
      ++(!entries[i]              ? null
         : path.empty()           ? withoutPath
         : entries[i]->count <= 0 ? withoutCount
                                  : withoutTemplate);
  }
  if (!valid.empty()) return valid;
  // Counters at zero are left out. One null row and two rows with a count of 0 give "1 null
  // row(s), 2 row(s) with count <= 0".
  for (const auto& [count, what] : {std::pair(null, " null row(s)"),
                                    {withoutPath, " row(s) with empty prefabPath"},
                                    {withoutCount, " row(s) with count <= 0"},
                                    {withoutTemplate, " row(s) with missing Resources prefab"}})
    if (count) failureReason += (failureReason.empty() ? "" : ", ") + std::to_string(count) + what;
  return valid;
}

// Uses the stored weights, so that rows with a weight of 0 are excluded.
const ValidSpawnRow* TryPickWeightedRow(const std::vector<ValidSpawnRow>& rows) {
  // The sum has 64 bits because stored weights are not clamped here and could overflow an int
  // together. Negative weights add nothing.
  std::int64_t total = 0;
  for (const ValidSpawnRow& row : rows) total += std::max(row.data->weight, 0);
  if (total < 1) return nullptr;
  const int most = int(std::min<std::int64_t>(total, std::numeric_limits<int>::max()));
  std::int64_t left = engine::random().range(0, most);
  const ValidSpawnRow* last = nullptr;
  // Walks through the rows until the drawn number is used up. With weights 0, 3 and 1, a draw of 2
  // goes to -1 at the second row and picks it; a draw of 3 goes to 0 there and to -1 at the third.
  for (const ValidSpawnRow& row : rows) {
    if (row.data->weight <= 0) continue;
    // Remembered before the test, so that a draw which never falls below 0 still ends at the last
    // row with a weight. The result points into the given vector and must not outlive it.
    last = &row;
    left -= row.data->weight;
    if (left < 0) break;
  }
  return last;
}

// Adds to both lists at once, so that an entry and its log line share the same index. The limits
// apply only now: a stored count of 150 spawns 99, while a count of 0 was already rejected by the
// check.
void AppendResolved(Result& result, const ValidSpawnRow& row, Modes mode) {
  const int count = Creatures::NormalizeCount(row.data->count);
  result.entries.push_back({row.prefab, row.data, count});
  result.selectionLog.push_back(
      {mode, row.rowIndex, row.prefabPath, count, Creatures::NormalizeWeight(row.data->weight)});
}

Result failure(const std::string& reason) { return {.failureReason = reason}; }

std::string modePrefix(Modes mode) {
  return mode == Modes::All ? "" : "[" + Creatures::GetSpawnEntryModeDisplayName(mode) + "] ";
}

// Lists the first rows for which `describe` returns a text, and adds "…" if there are more.
std::string summaryOf(const auto& rows, auto describe) {
  std::string text;
  // Looks at the first four positions only; a row without a text is not replaced by a later one.
  // The "…" depends on the length of the list, not on how many rows gave a text.
  for (std::size_t i = 0; i < std::min(rows.size(), rowsInSummary); ++i)
    if (const std::optional<std::string> part = describe(rows[i]))
      text += (text.empty() ? "" : ", ") + *part;
  return text.empty() || rows.size() <= rowsInSummary ? text : text + "…";
}

}  // namespace

// --- Rows ---

Creatures::Row Creatures::CloneEntry(const Row& source) {
  if (!source) return CreateDefaultEntry();
  // A new object, so that changing the fields of the copy leaves the source row as it was. The
  // copy can differ from its source: a count or weight of 0 becomes 1, and a color with no alpha
  // becomes opaque white.
  const Row copy = std::make_shared<QD_SpawnCreatureEntryData>(*source);
  copy->count = NormalizeCount(copy->count);
  copy->weight = NormalizeWeight(copy->weight);
  if (copy->creatureCustomColor.a <= 0) copy->creatureCustomColor = {1, 1, 1, 1};
  return copy;
}

int Creatures::NormalizeCount(int count) { return std::clamp(count, 1, 99); }
int Creatures::NormalizeWeight(int weight) { return std::clamp(weight, 1, 9999); }

// The trimmed path is handed out even if the row is rejected. A null row gives an empty path,
// which ends the check before the row is read.
Creatures::Template Creatures::IsRuntimeValidSpawnRow(const Row& row, std::string& prefabPath) {
  prefabPath = row ? trimmed(row->prefabPath) : "";
  if (prefabPath.empty() || row->count <= 0) return {};
  return SavingObject::LoadPrefabFromStoredPath(prefabPath);
}

// The result can point into the action, so it is only usable while the action lives and its list
// stays in place.
const Creatures::Rows* Creatures::ResolveSpawnEntriesForAction(const QD_ActionData& action,
                                                               const QD_ScenarioData& scenario) {
  if (NormalizeSpawnListSource(action.spawnListSource) == Sources::InlineEntries)
    return &action.spawnCreatureEntries;
  return QD_ScenarioCreatureSpawnPoolQueries::TryGetPoolEntries(scenario,
                                                                action.spawnCreaturePoolId);
}

int Creatures::CountRuntimeValidSpawnRows(const Rows& entries) {
  std::string path;
  return int(std::ranges::count_if(
      entries, [&](const Row& row) { return bool(IsRuntimeValidSpawnRow(row, path)); }));
}

int Creatures::CountRuntimeValidSpawnRows(const QD_ActionData& action,
                                          const QD_ScenarioData& scenario) {
  const Rows* rows = ResolveSpawnEntriesForAction(action, scenario);
  return rows ? CountRuntimeValidSpawnRows(*rows) : 0;
}

// --- Lists in the editor ---

Sources Creatures::NormalizeSpawnListSource(Sources source) {
  // Values outside the known ones, such as a bad stored number or dropdown index, fall back to the
  // inline list.
  return source == Sources::CreaturePool ? source : Sources::InlineEntries;
}

Modes Creatures::NormalizeSpawnEntryMode(Modes mode) {
  return mode == Modes::RandomOne || mode == Modes::RandomWeightedOne ? mode : Modes::All;
}

std::vector<std::string> Creatures::GetSpawnListSourceDropdownLabels() {
  return {"Inline Entries", "Creature Pool"};
}

Sources Creatures::SpawnListSourceFromDropdownIndex(int index) {
  return NormalizeSpawnListSource(Sources(index));
}

int Creatures::GetSpawnListSourceDropdownIndex(Sources source) {
  return int(NormalizeSpawnListSource(source));
}

std::string Creatures::GetSpawnEntryModeDisplayName(Modes mode) {
  // The normalized mode serves as the index, so the order of the labels must follow the numbers of
  // the enum values.
  return GetSpawnEntryModeDropdownLabels()[GetSpawnEntryModeDropdownIndex(mode)];
}

std::vector<std::string> Creatures::GetSpawnEntryModeDropdownLabels() {
  return {"Все строки", "Случайная одна", "Случайная по весу"};
}

Modes Creatures::SpawnEntryModeFromDropdownIndex(int index) {
  return NormalizeSpawnEntryMode(Modes(index));
}

int Creatures::GetSpawnEntryModeDropdownIndex(Modes mode) {
  return int(NormalizeSpawnEntryMode(mode));
}

// --- What to spawn ---

Result Creatures::BuildResolvedSpawnList(const QD_ActionData& action,
                                         const QD_ScenarioData& scenario) {
  // The trimmed id is only for the message; the lookup gets the id as stored. Inline rows always
  // resolve, so a failure here concerns a pool.
  const std::string pool(trimmed(action.spawnCreaturePoolId));
  const Rows* rows = ResolveSpawnEntriesForAction(action, scenario);
  if (rows) return BuildResolvedSpawnList(*rows, action.spawnEntryMode);
  return failure(pool.empty() ? "creature pool id is empty"
                              : "creature pool '" + pool + "' not found");
}

Result Creatures::BuildResolvedSpawnList(const Rows& entries, Modes storedMode) {
  if (entries.empty()) return failure("creature list is empty");
  const Modes mode = NormalizeSpawnEntryMode(storedMode);
  Result result;
  const std::vector<ValidSpawnRow> rows = CollectValidSpawnRows(entries, result.failureReason);
  // The reason was already filled in above. Leaving here also means that the random modes never
  // draw from an empty list.
  if (rows.empty()) return result;
  if (mode == Modes::All) {
    for (const ValidSpawnRow& row : rows) AppendResolved(result, row, mode);
  } else if (mode == Modes::RandomOne) {
    AppendResolved(result, engine::random().pick(rows), mode);
  } else if (const ValidSpawnRow* row = TryPickWeightedRow(rows)) {
    AppendResolved(result, *row, mode);
  } else {
    return failure("RandomWeightedOne: no rows with weight > 0");
  }
  return result;
}

std::string Creatures::FormatSelectionLogLine(const SpawnCreatureSelectionLogLine& line) {
  return "mode=" + engine::enumName(line.mode) + " row=" + std::to_string(line.rowIndex) +
         " prefabPath='" + line.prefabPath + "' count=" + std::to_string(line.count) +
         " weight=" + std::to_string(line.weight);
}

// --- Summaries ---

std::string Creatures::BuildEntriesSummary(const QD_ActionData& action,
                                           const QD_ScenarioData* scenario) {
  const Modes mode = NormalizeSpawnEntryMode(action.spawnEntryMode);
  if (NormalizeSpawnListSource(action.spawnListSource) == Sources::InlineEntries)
    return BuildEntriesSummaryFromList(action.spawnCreatureEntries, mode);
  const std::string pool(trimmed(action.spawnCreaturePoolId));
  // A missing scenario and an unknown pool end the same way, as an empty list: for mode All and
  // the id "a", the text is "pool:a <empty>".
  const Rows* rows = scenario ? ResolveSpawnEntriesForAction(action, *scenario) : nullptr;
  return modePrefix(mode) + (pool.empty() ? "<no pool>" : "pool:" + pool) + " " +
         BuildEntriesSummaryFromList(rows ? *rows : Rows(), mode);
}

std::string Creatures::BuildEntriesSummaryFromList(const Rows& entries, Modes mode) {
  const std::string text =
      summaryOf(entries, [&](const Row& row) { return TryDescribeEntryForSummary(row, mode); });
  return text.empty() ? "<empty>" : modePrefix(mode) + text;
}

std::optional<std::string> Creatures::TryDescribeEntryForSummary(const Row& entry, Modes mode) {
  // Rows that are skipped here return nothing, and the summary then adds no separator for them.
  if (!entry || isBlank(entry->prefabPath) || entry->count <= 0) return {};
  std::string text =
      readableNameAt(entry->prefabPath) + "×" + std::to_string(NormalizeCount(entry->count));
  if (mode == Modes::RandomWeightedOne)
    text += " w" + std::to_string(NormalizeWeight(entry->weight));
  if (entry->hasLoot()) text += " [loot]";
  if (!isBlank(entry->savedCreatureVariableId)) text += " [var]";
  return text;
}

// --- Objects ---

QD_ScenarioSpawnObjectDataUtility::Row QD_ScenarioSpawnObjectDataUtility::CloneEntry(
    const Row& source) {
  // Unlike the creature rows, the values are copied without clamping; a null source gives a row
  // with the defaults.
  return source ? std::make_shared<QD_SpawnObjectEntryData>(*source)
                : std::make_shared<QD_SpawnObjectEntryData>();
}

std::string QD_ScenarioSpawnObjectDataUtility::BuildEntriesSummary(const QD_ActionData& action) {
  const auto describe = [](const Row& row) -> std::optional<std::string> {
    // The count does not decide whether an object row is listed: a stored 0 is shown as ×1.
    if (!row || isBlank(row->prefabPath)) return {};
    return readableNameAt(row->prefabPath) + (row->hasLoot() ? " [loot]" : "") +
           (isBlank(row->savedObjectVariableId) ? "" : " [var]") + "×" +
           std::to_string(Creatures::NormalizeCount(row->count));
  };
  const std::string text = summaryOf(action.spawnObjectEntries, describe);
  return text.empty() ? "<empty>" : text;
}

// --- Switch ---

std::string QD_ScenarioSwitchTraceUtility::FormatMatchedCaseTrace(
    QD_VariableScopes scope, const std::string& variableId, const QD_ScenarioValue& resolvedValue,
    const std::string& matchConstant) {
  return "Switch: variable " + engine::enumName(scope) + "." + variableId + " = " +
         FormatResolvedValue(resolvedValue) + " → matched case \"" + matchConstant + "\"";
}

std::string QD_ScenarioSwitchTraceUtility::FormatDefaultBranchTrace(
    QD_VariableScopes scope, const std::string& variableId, const QD_ScenarioValue& resolvedValue,
    const std::string& reason) {
  return "Switch: variable " + engine::enumName(scope) + "." + variableId +
         (isNothing(resolvedValue) ? "" : " = " + FormatResolvedValue(resolvedValue)) +
         " → default branch (" + reason + ")";
}

std::string QD_ScenarioSwitchTraceUtility::FormatResolvedValue(const QD_ScenarioValue& value) {
  // Must come first, so that a missing value reads as "null" and the tests below only meet real
  // values.
  if (isNothing(value)) return "null";
  if (const float* number = std::get_if<float>(&value))
    return engine::texts::plainNumber(*number, "0.###");
  if (const bool* flag = std::get_if<bool>(&value)) return *flag ? "true" : "false";
  return textOf(value);
}
