/*
 * Implements undoable steps that edit the conditions or the action flow of one trigger. A step
 * keeps the trigger's id and its own copies of the data; undo and redo look the trigger up again,
 * edit it if it is found, and then call tell. Conditions are found by id, with the stored index as
 * a fallback. changeHistory applies a change to the copies inside the steps, so that a later undo
 * or redo does not bring back outdated data.
 */
#include "game/editor/action_flow/scenario_commands.h"

#include <algorithm>

#include "game/editor/core/editor_manager.h"
#include "game/maps/model/map_model.h"
#include "game/scenario/actions/flow_copy.h"
#include "game/scenario/model/find_trigger.h"

ScenarioCommand::ScenarioCommand(Map map, std::string triggerId, Changed onChanged)
    : _map(std::move(map)), _triggerId(std::move(triggerId)), _onChanged(std::move(onChanged)) {}

bool ScenarioCommand::isLastStep() const {
  const auto manager = InEditor_Manager::Instance;
  return manager && manager->Command_Current() == this;
}

// The change runs on a temporary trigger that holds just one condition or just one flow, and twice
// for steps with a before and an after state. It must cope with such a partial trigger.
void ScenarioCommand::changeHistory(const std::string& triggerId, const Change& change) {
  const auto manager = InEditor_Manager::Instance;
  if (!manager) return;
  for (const auto& step : manager->HistoryCommands())
    if (const auto own = dynamic_cast<ScenarioCommand*>(step.get());
        own && (triggerId.empty() || own->_triggerId == triggerId))
      own->changeMemory(change);
}

// The change must leave the condition in place, because the first entry is read back afterwards.
QD_ConditionData ScenarioCommand::changed(const QD_ConditionData& condition, const Change& change) {
  QD_TriggerData event;
  event.conditions = {std::make_shared<QD_ConditionData>(condition)};
  change(event);
  return *event.conditions[0];
}

std::shared_ptr<QD_TriggerData> ScenarioCommand::trigger() const {
  return _map ? findTrigger(_map->scenarioData, _triggerId) : nullptr;
}

void ScenarioCommand::tell() const {
  // Steps call this even if the trigger was not found, so the callback cannot rely on a change.
  if (_onChanged) _onChanged();
}

// --- Conditions ---

namespace {

using Conditions = QD_List<QD_ConditionData>;

void insertCopy(Conditions& conditions, int index, const QD_ConditionData& condition) {
  // An index of 7 in a list of 3 appends, and -1 inserts at the front. The list gets its own copy,
  // so later edits there do not reach the step's memory.
  const auto place = std::clamp(index, 0, int(conditions.size()));
  conditions.insert(conditions.begin() + place, std::make_shared<QD_ConditionData>(condition));
}

void removeCondition(Conditions& conditions, const std::string& id, int fallbackIndex) {
  const int index = FindConditionIndex(conditions, id, fallbackIndex);
  if (index >= 0) conditions.erase(conditions.begin() + index);
}

}  // namespace

void CmdEnsureConditionId(QD_ConditionData& condition, const std::string& forcedId) {
  if (!forcedId.empty())
    condition.id = forcedId;
  else if (condition.id.empty())
    condition.id = engine::newGuid();
}

int FindConditionIndex(const Conditions& conditions, const std::string& id, int fallbackIndex) {
  // Without the test for an empty id, the first condition that has no id would match.
  const auto found = std::ranges::find_if(conditions, [&](const auto& condition) {
    return condition && !id.empty() && condition->id == id;
  });
  if (found != conditions.end()) return int(found - conditions.begin());
  // With 3 conditions, a fallback of 5 gives 2 and -1 gives 0.
  return conditions.empty() ? -1 : std::clamp(fallbackIndex, 0, int(conditions.size()) - 1);
}

ScenarioCmd_AddCondition::ScenarioCmd_AddCondition(Map map, std::string triggerId, int insertIndex,
                                                   const QD_ConditionData& conditionTemplate,
                                                   Changed onChanged)
    : ScenarioCommand(std::move(map), std::move(triggerId), std::move(onChanged)),
      _insertIndex(insertIndex),
      _conditionTemplate(conditionTemplate) {
  // Set once here, so that each redo inserts the same id and Undo can find it.
  CmdEnsureConditionId(_conditionTemplate);
}

void ScenarioCmd_AddCondition::Execute() {
  if (const auto owner = trigger()) insertCopy(owner->conditions, _insertIndex, _conditionTemplate);
  tell();
}

void ScenarioCmd_AddCondition::Undo() {
  if (const auto owner = trigger())
    removeCondition(owner->conditions, _conditionTemplate.id, _insertIndex);
  tell();
}

ScenarioCmd_DeleteCondition::ScenarioCmd_DeleteCondition(Map map, std::string triggerId, int index,
                                                         Changed onChanged)
    : ScenarioCommand(std::move(map), std::move(triggerId), std::move(onChanged)),
      _index(std::max(0, index)) {}

void ScenarioCmd_DeleteCondition::Execute() {
  if (const auto owner = trigger()) {
    auto& conditions = owner->conditions;
    // The list may have been sorted since the first time.
    if (_removedSnapshot) _index = FindConditionIndex(conditions, _removedSnapshot->id, _index);
    // Needed because the first run uses the caller's index, which may be past the end, and
    // FindConditionIndex gives -1 for an empty list.
    if (_index >= 0 && _index < int(conditions.size()) && conditions[std::size_t(_index)]) {
      // The id must exist before the snapshot is kept, since a redo searches by it.
      CmdEnsureConditionId(*conditions[std::size_t(_index)]);
      _removedSnapshot = conditions[std::size_t(_index)];
      conditions.erase(conditions.begin() + _index);
    }
  }
  tell();
}

void ScenarioCmd_DeleteCondition::changeMemory(const Change& change) {
  if (_removedSnapshot)
    _removedSnapshot = std::make_shared<const QD_ConditionData>(changed(*_removedSnapshot, change));
}

void ScenarioCmd_DeleteCondition::Undo() {
  const auto owner = trigger();
  if (owner && _removedSnapshot) insertCopy(owner->conditions, _index, *_removedSnapshot);
  tell();
}

ScenarioCmd_UpdateCondition::ScenarioCmd_UpdateCondition(Map map, std::string triggerId, int index,
                                                         const QD_ConditionData& beforeSnapshot,
                                                         const QD_ConditionData& afterSnapshot,
                                                         Changed onChanged)
    : ScenarioCommand(std::move(map), std::move(triggerId), std::move(onChanged)),
      _index(std::max(0, index)),
      _beforeSnapshot(beforeSnapshot) {
  // Comes before UpdateAfterSnapshot, which copies this id. If the id is new, the first apply
  // falls back to the index and writes the id with the snapshot; later ones find the condition by
  // id.
  CmdEnsureConditionId(_beforeSnapshot);
  UpdateAfterSnapshot(afterSnapshot);
}

void ScenarioCmd_UpdateCondition::UpdateAfterSnapshot(const QD_ConditionData& latest) {
  _afterSnapshot = latest;
  // Both states need the same id, or undo and redo could pick different conditions.
  _afterSnapshot.id = _beforeSnapshot.id;
}

// Changes the condition in place, so that an open editor can continue with it.
void ScenarioCmd_UpdateCondition::apply(const QD_ConditionData& snapshot) const {
  if (const auto owner = trigger()) {
    const int index = FindConditionIndex(owner->conditions, snapshot.id, _index);
    if (index >= 0) {
      auto& condition = owner->conditions[std::size_t(index)];
      if (!condition) condition = std::make_shared<QD_ConditionData>();
      *condition = snapshot;
    }
  }
  tell();
}

// --- Flows ---

ScenarioCmd_ApplyActionFlowSnapshot::ScenarioCmd_ApplyActionFlowSnapshot(Map map,
                                                                         std::string triggerId,
                                                                         std::string beforeJson,
                                                                         std::string afterJson,
                                                                         Changed onChanged)
    : ScenarioCommand(std::move(map), std::move(triggerId), std::move(onChanged)),
      _beforeJson(std::move(beforeJson)),
      _afterJson(std::move(afterJson)) {}

void ScenarioCmd_ApplyActionFlowSnapshot::apply(const std::string& json) const {
  // Invalid text leaves the flow unchanged.
  if (const auto owner = trigger())
    QD_ActionFlowSerialization::TryDeserializeRoots(json, owner->actionFlowRoots);
  tell();
}

void ScenarioCmd_ApplyActionFlowSnapshot::changeMemory(const Change& change) {
  for (std::string* json : {&_beforeJson, &_afterJson}) {
    // A fresh trigger for each text keeps the two states apart. Unreadable text is left as it is,
    // and the other one is still processed.
    QD_TriggerData event;
    if (!QD_ActionFlowSerialization::TryDeserializeRoots(*json, event.actionFlowRoots)) continue;
    change(event);
    *json = QD_ActionFlowSerialization::SerializeRoots(event.actionFlowRoots);
  }
}
