// QD_ScenarioRuntime: data for the debug console.
#include <algorithm>

#include "engine/assets/resources.h"
#include "engine/scene/scene.h"
#include "engine/ui/text/label.h"
#include "game/maps/model/map_model.h"
#include "game/scenario/model/texts.h"
#include "game/scenario/runtime/runtime.h"

using Runtime = QD_ScenarioRuntime;

// Without a map the trigger count is 0, while the other numbers still come from the runtime's own
// state. Locals are counted by trigger: two triggers with three locals each give 2, not 6.
Runtime::DebugOverview Runtime::GetDebugOverviewSnapshot() const {
  return {.initialized = _initialized,
          .triggerCount = _map ? int(_map->scenarioData.triggers.size()) : 0,
          .globalVariableCount = int(_variables.size()),
          .localVariableGroupCount = int(_localVariablesByTriggerId.size()),
          .completedTriggersCount = int(_completedTriggers.size()),
          .onceExecutedTriggersCount = int(_onceExecutedTriggers.size()),
          .activeRepeatLoopsCount = int(_repeatLoopsActive.size())};
}

std::vector<Runtime::DebugVariable> Runtime::GetDebugGlobalVariableRows() const {
  std::vector<DebugVariable> rows;
  for (const auto& [id, value] : _variables) {
    // No trigger is passed, because a global variable belongs to none. A value without a
    // declaration still gets its row, with "unknown" as its type.
    const auto declared = ResolveVariableDeclaration({}, QD_VariableScopes::Global, id);
    rows.push_back({id, declared ? engine::enumName(declared->valueType) : "unknown",
                    FormatDebugValue(value)});
  }
  return rows;
}

std::vector<Runtime::DebugGroup> Runtime::GetDebugCreatureGroupRows() const {
  std::vector<DebugGroup> rows;
  for (const auto& [key, group] : _creatureGroups) {
    if (!group) continue;
    // Has to come before the row is built: the call may shorten the member list, and membersCount
    // below must be read afterwards. The method is const, but the groups are reached through
    // pointers and can still change.
    const int alive = PruneDeadMembersAndCountAlive(group);
    // The group's own key wins. The key of the map entry stands in only when the group has none.
    rows.push_back({.groupKey = group->groupKey.empty() ? key : group->groupKey,
                    .membersCount = int(group->members.size()),
                    .aliveCount = alive,
                    .hasEverHadMembers = group->hasEverHadMembers,
                    .activeSpawnOperations = group->activeSpawnOperations,
                    .clearedEmitted = group->clearedEmitted});
  }
  return rows;
}

// Passes a null pointer while there is no map, so the formatter has to accept one.
std::string Runtime::ResolveTriggerDisplayLabel(const std::string& triggerId) const {
  return QD_ScenarioLogicFormatting::ResolveTriggerDisplayLabel(
      _map ? &_map->scenarioData : nullptr, triggerId);
}

// --- Legacy view ---

std::string Runtime::legacyOverlayText() const {
  // Uses the same snapshot as the overview, so both views show the same counts.
  const auto now = GetDebugOverviewSnapshot();
  std::string text = "Legacy runtime debug view: switch it off in the runtime's settings\n";
  // The mark carries the indent as well, so one helper writes globals at the margin and locals
  // below their trigger.
  const auto list = [&](const char* mark, const QD_ScenarioValues& values) {
    for (const auto& [id, value] : values)
      text += mark + id + " = " + FormatDebugValue(value) + "\n";
  };
  text += std::string("Initialized: ") + (now.initialized ? "True" : "False") +
          " | Triggers: " + std::to_string(now.triggerCount) +
          "\nGlobals: " + std::to_string(now.globalVariableCount) +
          " | Local groups: " + std::to_string(now.localVariableGroupCount) +
          " | Completed triggers: " + std::to_string(now.completedTriggersCount) +
          "\n\nGlobal variables:\n";
  list("- ", _variables);
  text += "\nLocal variables by trigger:\n";
  for (const auto& [trigger, values] : _localVariablesByTriggerId) {
    text += "- " + trigger + "\n";
    list("    * ", values);
  }
  text += "\nRecent debug events:\n";
  for (const std::string& line : _debugRecentLines) text += line + "\n";
  return text;
}

// Spawns the overlay the first time it is called with the setting on, and then keeps it. Switching
// the setting off only hides the object, and switching it on again reuses it. If the setting was
// never on, nothing is created.
void Runtime::showLegacyOverlay() {
  if (_legacyOnGuiScenarioDebugOverlay && !legacyOverlay_)
    legacyOverlay_ = engine::spawn(
        engine::resources::find<engine::SceneObject>("ui/scenario/runtime_view"), &object());
  if (!legacyOverlay_) return;
  legacyOverlay_->setActive(_legacyOnGuiScenarioDebugOverlay);
  // The label is searched among inactive objects too, because the line above may just have
  // switched the overlay off. The text is set in both states.
  legacyOverlay_->getInChildren<engine::Label>(engine::SceneObject::Inactive::Include)
      ->text(legacyOverlayText());
}
