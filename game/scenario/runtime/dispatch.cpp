// QD_ScenarioRuntime: starts the triggers that wait for an event.
#include "engine/storage/texts.h"
#include "engine/storage/trimmed.h"
#include "game/maps/model/map_model.h"
#include "game/scenario/model/texts.h"
#include "game/scenario/runtime/debug_sink.h"
#include "game/scenario/runtime/runtime.h"

using Runtime = QD_ScenarioRuntime;
using engine::Routine;
using engine::texts::trimmed;
using Vars = QD_ScenarioEventContextVars;
using enum QD_TriggerExecutionModes;

namespace {

// Events raised by other events use up the stack, so deeper ones wait for the next frame.
constexpr int mostNestedEvents = 100;

std::string named(const QD_TriggerData& trigger) {
  return "'" + trigger.title + "' (" + trigger.id + ")";
}

}  // namespace

// --- Events ---

void Runtime::EmitEvent(const EmittedEvent& event) {
  const auto map = _map;  // keeps the map alive during the runs
  if (!map) return;
  // The first event runs at depth 0, so 100 calls can be nested and the 101st event is stored for
  // startDueWork. This return comes before the depth is raised, so the count stays balanced.
  if (eventDepth_ >= mostNestedEvents) return postponedEvents_.push_back(event);
  ++eventDepth_;
  // Lowers the depth on every way out, also when an exception passes through. Otherwise the count
  // would creep up until all events were postponed.
  const engine::OnExit leave([this] { --eventDepth_; });

  if (isTraced()) {
    std::string summary = QD_ScenarioLogicFormatting::FormatEmittedEventSummary(
        event.eventType, event.stringParam, event.intParam, event.floatParam);
    if (event.eventType == EventTypes::OnPlayerRespawned && _playerRespawnEmitContext)
      summary += " | " + QD_CustomMapRulesRespawnEventValues::FormatTraceContext(
                             *_playerRespawnEmitContext);
    if (_debugSink) _debugSink->SetLastEmittedEventSummary(summary);
    EmitScenarioDebugLine("Event emitted: " + summary);
  }
  const auto& triggers = map->scenarioData.triggers;
  // Goes by index and reads the size anew each round, so the loop stays valid even if a run
  // started here changes the list.
  for (std::size_t i = 0; i < triggers.size(); ++i)
    if (const Trigger trigger = triggers[i])
      engine::guarded("trigger of a scenario", this, [&] { handle(trigger, event); });
}

// Decides what one event does to one trigger: refuse, skip, defer or start. The order matters,
// since the locals are filled before the conditions are tested, and a trigger is deferred only if
// its conditions are met.
void Runtime::handle(const Trigger& trigger, const EmittedEvent& event) {
  const std::string& id = trigger->id;
  const QD_TriggerExecutionModes mode = trigger->executionMode;
  if (!trigger->enabled) return;
  // The in-flight set covers the time from the start of the run to its end, the executed set the
  // time after it. Together they keep a Once trigger from starting twice.
  if (mode == Once && (_onceExecutedTriggers.contains(id) || _onceExecutionInFlight.contains(id)))
    return;
  if (!IsEventMatch(trigger->eventData, event)) return;
  // Comes before the conditions, so that they are tested with the values of this event and not
  // with those of an earlier one.
  ApplyEventContextToTriggerLocals(trigger, event);
  if (!AreConditionsMet(trigger)) {
    if (isTraced())
      EmitScenarioDebugLine("Trigger skipped: conditions failed — " + named(*trigger) + ": " +
                            DescribeFirstFailedCondition(trigger));
    return;
  }
  // While a repeat loop is on, further events are dropped, not deferred.
  if (mode == Repeat && _repeatLoopsActive.contains(id)) return;
  // Only the id is remembered, not the event. Three events during one run therefore lead to a
  // single rerun.
  if (_activeTriggerExecutions.contains(id)) {
    _deferredTriggerRuns.insert(id);
    EmitScenarioDebugLine("Trigger deferred (busy): " + named(*trigger));
    return;
  }
  startRun(trigger, "Trigger matched: ");
}

// Ids are trimmed, because phones add a space after each word.
bool Runtime::IsEventMatch(const QD_EventData& awaited, const EmittedEvent& event) {
  if (awaited.type != event.eventType) return false;
  const std::string_view filter = trimmed(awaited.stringParam), key = trimmed(event.stringParam);
  switch (event.eventType) {
    // An empty filter is no wildcard for these types: it matches only an event whose text is empty
    // too.
    case EventTypes::OnTimerElapsed:
    case EventTypes::OnCustomEvent:
    case EventTypes::OnCustomMenuChoice:
      return filter == key;
    case EventTypes::OnUnitDied:  // the editor shows names of units in capitals
      return filter.empty() || engine::texts::lower(filter) == engine::texts::lower(key);
    // The event can carry two names for the object, and either one is enough.
    case EventTypes::OnObjectDestroyed:
      return filter.empty() || filter == key || filter == event.otherName;
    case EventTypes::OnVariableChanged:
    case EventTypes::OnEnterZone:
      return filter.empty() || filter == key;
    // Here an empty filter matches nothing, unlike in the cases above, where it accepts each event
    // of the type.
    case EventTypes::OnCreatureGroupCleared:
    case EventTypes::OnObjectInteracted:
      return !filter.empty() && filter == key;
    default:
      return true;
  }
}

void Runtime::ApplyEventContextToTriggerLocals(const Trigger& trigger, const EmittedEvent& event) {
  // Locals are stored by trigger id, so a trigger without an id has no place for them.
  if (trigger->id.empty()) return;
  QD_ScenarioValues& locals = _localVariablesByTriggerId[trigger->id];
  // Runs before the switch, so that it can't remove what this event is about to write.
  QD_ScenarioEventContext::PurgeStaleManagedRuntimeLocals(locals, event.eventType);
  const std::string &key = event.stringParam, awaited(trimmed(trigger->eventData.stringParam));
  switch (event.eventType) {
    case EventTypes::OnTimerElapsed:
      locals[Vars::TimerId] = key;
      break;
    case EventTypes::OnUnitDied:
      locals[Vars::DeadCreature] = event.eventCreaturePrimary;
      locals[Vars::KillerCreature] = event.eventCreatureSecondary;
      break;
    case EventTypes::OnObjectDestroyed:
      // Prefers the id the trigger waits for, because the event may have matched by its other
      // name. Example: with the filter "gate", the text "door7" and the other name "gate", the
      // local becomes "gate".
      locals[Vars::DestroyedObjectId] = awaited.empty() ? key : awaited;
      break;
    case EventTypes::OnCreatureGroupCleared:
      locals[Vars::CreatureGroupKey] = key;
      break;
    case EventTypes::OnVariableChanged:
      locals[Vars::ChangedVariableId] = key;
      locals[Vars::ChangedVariableScope] = event.variableChangedScopeLabel;
      locals[Vars::OldValue] = event.variableChangedOldDisplay;
      locals[Vars::NewValue] = event.variableChangedNewDisplay;
      break;
    case EventTypes::OnEnterZone:
      locals[Vars::EnteredCreature] = event.eventCreaturePrimary;
      locals[Vars::EnteredZoneId] = key;
      break;
    case EventTypes::OnCustomEvent:
      locals[Vars::CustomEventName] = key;
      break;
    case EventTypes::OnCustomMenuChoice:
      ApplyCustomMenuChoiceEventContext(locals);
      break;
    case EventTypes::OnPlayerRespawned:
      if (_playerRespawnEmitContext)
        QD_ScenarioEventContext::ApplyPlayerRespawnContextToLocals(locals,
                                                                   *_playerRespawnEmitContext);
      break;
    default:
      break;
  }
}

void Runtime::ApplyCustomMenuChoiceEventContext(QD_ScenarioValues& locals) const {
  // Without a menu context the locals are left as they are after the purge.
  if (!_menuChoiceEmitContext) return;
  locals[Vars::PanelId] = _menuChoiceEmitContext->PanelId;
  locals[Vars::ButtonId] = _menuChoiceEmitContext->ButtonId;
  locals[Vars::ButtonIndex] = _menuChoiceEmitContext->ButtonIndex;
  locals[Vars::ButtonText] = _menuChoiceEmitContext->ButtonText;
  locals[Vars::SourceZoneId] = _menuChoiceEmitContext->SourceZoneId;
  locals[Vars::SourceObjectId] = _menuChoiceEmitContext->SourceObjectId;
}

// --- Runs ---

void Runtime::startRun(const Trigger& trigger, const char* reason) {
  const std::string& id = trigger->id;
  // For Repeat, the insertion is both the test and the claim: if the id is already there, a loop
  // is on and nothing starts.
  if (trigger->executionMode == Repeat && !_repeatLoopsActive.insert(id).second) return;
  if (trigger->executionMode == Once) _onceExecutionInFlight.insert(id);
  // The marks are set before the routine is started, because its actions can raise events that
  // come back to this trigger. handle must then find it busy.
  _activeTriggerExecutions.insert(id);
  EmitScenarioDebugLine(reason + named(*trigger));
  start(RunTriggerFromEventCoroutine(trigger));
}

// Takes the trigger by value, because the routine can outlive the call that started it and a
// reference could dangle.
Routine Runtime::RunTriggerFromEventCoroutine(Trigger trigger) {
  const std::string id = trigger->id;
  if (id.empty()) co_return;
  const QD_TriggerExecutionModes mode = trigger->executionMode;
  bool isRepeating = false;
  // Runs however the routine ends, also if it is cut short, so the trigger can't stay busy. A Once
  // trigger is then used up even if its actions didn't finish. The id and mode are copies, so the
  // same marks are cleared that this run works with.
  const engine::OnExit leave([&] {
    if (mode == Repeat && !isRepeating) _repeatLoopsActive.erase(id);
    _activeTriggerExecutions.erase(id);
    if (mode == Once) {
      _onceExecutedTriggers.insert(id);
      _onceExecutionInFlight.erase(id);
    }
    // Waits for the next frame: otherwise, a trigger that raises its own event would never end.
    if (_deferredTriggerRuns.contains(id)) dueReruns_.push_back(id);
  });
  // Forgets a halt from an earlier run, which would otherwise still be reported for this one.
  _haltedActionFlowTriggerIds.erase(id);
  co_await ExecuteActionsSequential(trigger);
  _completedTriggers.insert(id);
  if (mode != Repeat) co_return;
  // Hands the mark in _repeatLoopsActive over to the loop, which clears it itself. Without this,
  // leave would clear it and a second loop could start.
  isRepeating = true;
  start(RepeatTriggerCoroutine(id));
}

// Both lists are emptied before they are worked through, so whatever is added meanwhile goes into
// a fresh list. Events come first: a rerun that falls due while they are emitted is still handled
// in the same call.
void Runtime::startDueWork() {
  for (const EmittedEvent& event : std::exchange(postponedEvents_, {})) EmitEvent(event);
  for (const std::string& id : std::exchange(dueReruns_, {}))
    engine::guarded("trigger of a scenario", this, [&] { TryRunDeferredTriggerRerun(id); });
}

// Erasing the id both tests and uses up the request. The checks of handle are then repeated,
// because the trigger, its conditions or its marks may have changed since the event.
void Runtime::TryRunDeferredTriggerRerun(const std::string& triggerId) {
  if (!_deferredTriggerRuns.erase(triggerId)) return;
  const Trigger trigger = FindTriggerById(triggerId);
  const auto skip = [&](const std::string& reason) {
    EmitScenarioDebugLine("Trigger deferred rerun skipped: " + reason);
  };
  if (!trigger || !trigger->enabled) return skip("trigger missing or disabled — " + triggerId);
  if (trigger->executionMode == Once && _onceExecutedTriggers.contains(triggerId))
    return skip("Once already consumed — " + named(*trigger));
  if (trigger->executionMode == Repeat && _repeatLoopsActive.contains(triggerId))
    return skip("Repeat loop active — " + named(*trigger));
  if (!AreConditionsMet(trigger)) return skip("conditions failed — " + named(*trigger));
  // Another event may have started the trigger in the meantime. The request is put back, and the
  // end of that run makes it due again.
  if (_activeTriggerExecutions.contains(triggerId))
    _deferredTriggerRuns.insert(triggerId);
  else
    startRun(trigger, "Trigger deferred rerun: ");
}

// Keeps only the id and looks the trigger up again around each wait, so that disabling it,
// removing it or changing its mode ends the loop.
Routine Runtime::RepeatTriggerCoroutine(std::string triggerId) {
  const engine::OnExit leave([&] { _repeatLoopsActive.erase(triggerId); });
  const auto find = [&] {
    const Trigger trigger = FindTriggerById(triggerId);
    return trigger && trigger->enabled && trigger->executionMode == Repeat ? trigger : Trigger();
  };
  const Trigger first = FindTriggerById(triggerId);
  // Counts the rounds of this loop, not the run that led to it. With a count of 3 the actions run
  // four times in all.
  int remaining = first ? std::max(first->repeatCount, 0) : 0;
  while (_initialized) {
    const Trigger waiting = find();
    if (!waiting) co_return;
    co_await engine::seconds(std::max(waiting->repeatIntervalSeconds, 0.f));
    const Trigger trigger = find();
    if (!trigger) co_return;
    // A round whose conditions fail waits for the next interval and doesn't use up the count.
    if (!AreConditionsMet(trigger)) continue;
    co_await ExecuteActionsSequential(trigger);
    _completedTriggers.insert(triggerId);
    if (!trigger->repeatForever && --remaining < 1) co_return;
  }
}

// --- Halting ---

void Runtime::HaltActionFlowForTrigger(const Trigger& trigger) {
  // Triggers without an id are left out, because they would all share one entry.
  if (trigger && !trigger->id.empty()) _haltedActionFlowTriggerIds.insert(trigger->id);
}

bool Runtime::IsActionFlowHaltedForTrigger(const Trigger& trigger) const {
  return trigger && _haltedActionFlowTriggerIds.contains(trigger->id);
}
