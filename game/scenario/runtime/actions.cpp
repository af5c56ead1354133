// QD_ScenarioRuntime: executes single actions of a flow.
#include "engine/core/log.h"
#include "engine/core/maths.h"
#include "game/camp/people/quest_manager_ui.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/run/local_hero.h"
#include "game/heroes/character.h"
#include "game/scenario/model/parse.h"
#include "game/scenario/model/switch_rules.h"
#include "game/scenario/model/texts.h"
#include "game/scenario/runtime/runtime.h"
#include "game/scenario/runtime/scenario_objective_tracker.h"

using Runtime = QD_ScenarioRuntime;
using engine::Routine;
using Control = QD_ActionFlowControl;
using Types = QD_ActionData::ActionTypes;

Routine Runtime::ExecuteAction(Trigger trigger, Action action,
                               QD_ActionFlowAncestorContext ancestors,
                               QD_ActionFlowExecutionState* flowState) {
  if (!action) co_return;
  const auto trace = [&](const std::string& what, const char* end = ".") {
    if (isTraced())
      EmitScenarioDebugLine(what + " — trigger '" + FormatTriggerDebugLabel(trigger) + "'" + end);
  };
  if (isTraced())
    trace("Action executed: " + QD_ScenarioLogicFormatting::withoutTags(
                                    QD_ScenarioLogicFormatting::ActionSummary(action, nullptr)),
          "");
  const auto signal = [&](Control control) {
    if (flowState) flowState->Control = control;
  };
  switch (action->type) {
    case Types::Wait:
      if (action->floatParam > 0) co_await engine::seconds(action->floatParam);
      co_return;
    case Types::StartTimer:
      start(TimerCoroutine(action->stringParam,
                           action->floatParam > 0 ? action->floatParam : float(action->intParam)));
      co_return;
    case Types::SpawnCreature:
      start(SpawnCreatureCoroutine(trigger, action));
      co_return;
    case Types::VariableOperation:
      ExecuteVariableOperation(trigger, action);
      co_return;
    case Types::Victory:
      HandleVictory(trigger);
      co_return;
    case Types::Defeat:
      HandleDefeat();
      co_return;
    case Types::EmitCustomEvent:
      EmitEvent({.eventType = EventTypes::OnCustomEvent, .stringParam = action->stringParam});
      co_return;
    case Types::ShowMessage:
      ShowScenarioMessage(trigger, action);
      co_return;
    case Types::ShowNotification:
      ShowScenarioNotification(trigger, action->stringParam,
                               action->floatParam > 0 ? action->floatParam : 2);
      co_return;
    case Types::EditCreature:
      ExecuteEditCreatureAction(trigger, action);
      co_return;
    case Types::AddPerkProgress:
      ExecuteAddPerkProgressAction(trigger, action);
      co_return;
    case Types::SpawnObject:
      start(SpawnObjectCoroutine(trigger, action));
      co_return;
    case Types::EditObject:
      ExecuteEditObjectAction(trigger, action);
      co_return;
    case Types::ScenarioObjectiveOperation:
      ExecuteScenarioObjectiveAction(action);
      co_return;
    case Types::ShowCustomButtons:
      ExecuteShowCustomButtons(trigger, action);
      co_return;
    case Types::StopExecution:
      HaltActionFlowForTrigger(trigger);
      signal(Control::StopTrigger);
      trace("Stop execution");
      co_return;
    case Types::Break:
      if (ancestors.InsideCompositeBlock) {
        signal(Control::BreakBlock);
        trace("Break");
      } else {
        WarnIgnoredFlowControlAction(
            trigger,
            "Break must be inside If, Switch, or Loop (use Stop Execution for root-level stop)");
      }
      co_return;
    case Types::Continue:
      if (ancestors.InsideLoop) {
        signal(Control::ContinueLoop);
        trace("Continue");
      } else {
        WarnIgnoredFlowControlAction(trigger, "Continue must be inside a Loop");
      }
      co_return;
  }
  engine::log::info("[SCENARIO] Action skipped (not implemented yet): " +
                    engine::enumName(action->type));
}

// --- Objectives ---

void Runtime::ExecuteScenarioObjectiveAction(const Action& action) {
  using Tracker = QD_ScenarioObjectiveTracker;
  using Operations = QD_ScenarioObjectiveOperationType;
  constexpr int last = Tracker::SlotCount - 1;
  if (!QuestManagerUI::Instance)
    return engine::log::warning(
        "[SCENARIO] ScenarioObjectiveOperation skipped: QuestManagerUI.Instance is null.");
  const int slot = std::clamp(action->scenarioObjectiveSlot, 0, last);
  if (slot != action->scenarioObjectiveSlot)
    engine::log::warning("[SCENARIO] ScenarioObjectiveOperation: slot index " +
                         std::to_string(action->scenarioObjectiveSlot) + " is out of range [0.." +
                         std::to_string(last) + "], clamped.");
  switch (action->scenarioObjectiveOperation) {
    case Operations::SetObjective:
      return Tracker::SetObjective(slot, action->scenarioObjectiveText,
                                   action->scenarioObjectiveCompleted);
    case Operations::SetCompleted:
      return Tracker::SetCompleted(slot, action->scenarioObjectiveCompleted);
    case Operations::ClearObjective:
      return Tracker::ClearObjective(slot);
    case Operations::ClearAllObjectives:
      return Tracker::ClearAllObjectives();
    case Operations::SetVisible:
      return Tracker::SetVisible(slot, action->scenarioObjectiveVisible);
  }
  engine::log::warning("[SCENARIO] ScenarioObjectiveOperation: unsupported operation " +
                       engine::enumName(action->scenarioObjectiveOperation) + ".");
}

// --- Perks ---

void Runtime::ExecuteAddPerkProgressAction(const Trigger& trigger, const Action& action) {
  const auto run = GameManager::Instance;
  const auto hero = soleHero();
  if (!hero) return;
  int amount = 0;
  if (!action || action->addPerkProgressFullUpgrade) {
    amount = std::max(1, hero->ClearCounterNextPerk());
  } else if (action->addPerkProgressValueSource == QD_CompareValueSources::Variable) {
    QD_ScenarioValue value;
    float number;
    if (TryGetVariableValue(trigger, action->addPerkProgressVariableScope,
                            action->addPerkProgressVariableId, value) &&
        QD_SwitchCaseFormValidation::TryConvertToFloat(value, number))
      amount = engine::toIntNearest(number);
  } else {
    QD_ScenarioNumberParse::TryParseIntConstant(action->addPerkProgressValue, amount);
  }
  if (amount > 0) run->ClearProgressIncrement(amount);
}
