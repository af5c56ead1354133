// QD_ScenarioRuntime: runs the action tree of a trigger.
#include "engine/core/log.h"
#include "engine/core/time.h"
#include "game/scenario/model/spawn_list.h"
#include "game/scenario/model/switch_rules.h"
#include "game/scenario/runtime/runtime.h"

using Runtime = QD_ScenarioRuntime;
using engine::Routine;
using Control = QD_ActionFlowControl;
using Context = QD_ActionFlowAncestorContext;

namespace {

// Caps the passes of a While loop only. A counted loop runs as often as its own count says,
// however large that is.
constexpr int mostWhileRuns = 100'000;

bool isTooDeep(int ancestors, const char* ending) {
  // `ancestors` is the number of If, Switch and Loop nodes around this one, so a node at the root
  // has 0. The message adds 1 to count the refused node itself. Each kind of composite asks this
  // before it evaluates conditions or picks a branch.
  if (ancestors < QD_ActionFlowLimits::MaxCompositeAncestorDepth) return false;
  engine::log::warning(
      "[SCENARIO] Превышена максимальная вложенность If/Switch/Loop при выполнении (ancestors=" +
      std::to_string(ancestors + 1) + "). " + ending);
  return true;
}

// Returns whether there was a Break. It only ends this block.
bool TryConsumeBreakFromComposite(QD_ActionFlowExecutionState& state) {
  // Any other control stays in the state, so the enclosing lists see it and stop as well.
  if (state.Control != Control::BreakBlock) return false;
  state.Reset();
  return true;
}

}  // namespace

void Runtime::countNode(ActionFlowRun& run) {
  // The first node of a run in a new frame sets the starting point for that frame. If work_ is 700
  // then, workBefore becomes 700 and work_ 701, which is 1 node of work. Storing workBefore after
  // the increment would lose that node.
  if (run.frame != engine::time::frameNumber()) {
    run.frame = engine::time::frameNumber();
    run.workBefore = work_;
  }
  ++work_;
}

// Without a limit, a single number in a stranger's map could block the game. Work started by the
// run counts too.
bool Runtime::hasWorkedEnough(const ActionFlowRun& run) const {
  // work_ belongs to the whole runtime, so the difference also grows by what other triggers do
  // since the run's first node in this frame.
  return work_ - run.workBefore > mostNodesInFrame;
}

// Returns the additional cost of an action, in nodes. Changing the scene takes thousands of times
// as long as a calculation.
int Runtime::costOf(const QD_ActionData& action) {
  using Types = QD_ActionData::ActionTypes;
  // The result comes on top of the 1 that countNode adds for each node. A leaf that spawns a
  // creature therefore weighs 5001, and one that changes a variable weighs 1.
  switch (action.type) {
    case Types::StartTimer:
    case Types::SpawnCreature:
    case Types::ShowMessage:
    case Types::ShowNotification:
    case Types::EditCreature:
    case Types::AddPerkProgress:
    case Types::SpawnObject:
    case Types::EditObject:
    case Types::ScenarioObjectiveOperation:
    case Types::ShowCustomButtons:
      return 5000;
    case Types::Wait:
    case Types::VariableOperation:
    case Types::Victory:
    case Types::Defeat:
    case Types::EmitCustomEvent:
    case Types::StopExecution:
    case Types::Break:
    case Types::Continue:
      return 0;
  }
  return 0;  // damaged maps contain other numbers
}

Routine Runtime::ExecuteActionsSequential(Trigger trigger) {
  ActionFlowRun run;
  // `run` and this copy of `trigger` live in the coroutine until the whole tree is done, so the
  // nested routines can hold references to them across frames.
  co_await ExecuteActionNodes(trigger, trigger->actionFlowRoots, 0, Context::Root(), run);
}

// The caller must keep the owner of `nodes` alive.
Routine Runtime::ExecuteActionNodes(Trigger trigger, const QD_List<QD_ActionNode>& nodes,
                                    int ancestors, Context context, ActionFlowRun& run) {
  if (IsActionFlowHaltedForTrigger(trigger)) co_return;
  for (std::size_t i = 0; i < nodes.size(); ++i) {
    co_await ExecuteActionNode(trigger, nodes[i], ancestors, context, run);
    // A node can take many frames, and the trigger may be halted meanwhile, so this is asked again
    // after each one. A control left by the node skips its remaining siblings, and the caller
    // decides whether it ends there or goes further up.
    if (IsActionFlowHaltedForTrigger(trigger) || run.state.Control != Control::None) co_return;
  }
}

Routine Runtime::ExecuteActionNode(Trigger trigger, Node node, int ancestors, Context context,
                                   ActionFlowRun& run) {
  if (!node || IsActionFlowHaltedForTrigger(trigger)) co_return;
  // `visiting` holds only the path from the root to this node. A node may therefore run again in
  // the next pass of a loop, but not inside itself.
  if (std::ranges::find(run.visiting, node.get()) != run.visiting.end()) {
    engine::log::error(
        "[SCENARIO] Обнаружен цикл в дереве действий (повторный вход в один узел на пути "
        "выполнения). Выполнение прервано.");
    co_return;
  }
  countNode(run);
  // The wait needs no reset of the counter: the next countNode sees a new frame number and starts
  // afresh.
  if (hasWorkedEnough(run)) co_await engine::nextFrame();
  // Every case below must leave with `break`, so that the node is popped again. A `co_return` in a
  // case would leave it on the path, and the next pass of an enclosing loop would take it for a
  // cycle.
  run.visiting.push_back(node.get());
  switch (node->kind) {
    case QD_ActionNodeKind::Leaf:
      if (!node->leafAction) break;
      // The cost is added after the check above, so an expensive action still runs in this frame
      // and the next counted node does the waiting.
      work_ += costOf(*node->leafAction);
      co_await ExecuteAction(trigger, node->leafAction, context, &run.state);
      break;
    case QD_ActionNodeKind::If: {
      if (isTooDeep(ancestors, "Ветка If прервана.")) break;
      const bool holds = areAllMet(trigger, node->ifConditions);
      // ExecuteActionNodes stops after the first node that leaves a control set, so a leftover
      // would cut the branch short.
      run.state.Reset();
      co_await ExecuteActionNodes(trigger, holds ? node->thenChildren : node->elseChildren,
                                  ancestors + 1, context.EnterComposite(), run);
      // A BreakBlock from the branch ends here, even if the If is inside a loop. The siblings
      // after the If then run as usual.
      TryConsumeBreakFromComposite(run.state);
      break;
    }
    case QD_ActionNodeKind::Switch:
      co_await ExecuteSwitchNode(trigger, node, ancestors, context, run);
      break;
    case QD_ActionNodeKind::Loop:
      co_await ExecuteLoopNode(trigger, node, ancestors, context, run);
      break;
  }
  run.visiting.pop_back();
}

// --- Switch ---

const QD_List<QD_ActionNode>& Runtime::chooseCase(const Trigger& trigger,
                                                  const QD_ActionNode& node) {
  using Trace = QD_ScenarioSwitchTraceUtility;
  const QD_VariableScopes scope = node.switchVariableScope;
  const std::string& id = node.switchVariableId;
  const std::string unreadable = "variable missing or unreadable";
  std::string reason = "no case matched";
  QD_ScenarioValue value;
  // Without a readable value no case is tried, and the default branch runs.
  if (!TryGetVariableValue(trigger, scope, id, value)) {
    EmitScenarioDebugLine(Trace::FormatDefaultBranchTrace(
        scope, id, {}, id.empty() ? "empty variable id" : unreadable));
    reason = unreadable;
  } else {
    // The cases are tried in order and the first match wins, so a later duplicate never runs. Null
    // cases are skipped. Each constant is text, which is parsed with the variable's current value
    // as the guide before both are compared.
    for (const auto& one : node.switchCases) {
      if (!one || !QD_SwitchCaseFormValidation::AreDiscriminantValuesEqual(
                      value, ParseValueByRuntimeType(value, one->matchConstant)))
        continue;
      EmitScenarioDebugLine(Trace::FormatMatchedCaseTrace(scope, id, value, one->matchConstant));
      return one->children;
    }
  }
  EmitScenarioDebugLine(Trace::FormatDefaultBranchTrace(scope, id, value, reason));
  return node.switchDefaultChildren;
}

Routine Runtime::ExecuteSwitchNode(Trigger trigger, Node node, int ancestors, Context context,
                                   ActionFlowRun& run) {
  if (isTooDeep(ancestors, "Switch прерван.")) co_return;
  // The reference points into `node`, which this coroutine holds until the branch ends. The choice
  // is made once, so changing the variable within the branch does not switch to another case.
  const QD_List<QD_ActionNode>& branch = chooseCase(trigger, *node);
  run.state.Reset();
  co_await ExecuteActionNodes(trigger, branch, ancestors + 1, context.EnterComposite(), run);
  TryConsumeBreakFromComposite(run.state);
}

// --- Loop ---

Routine Runtime::ExecuteLoopNode(Trigger trigger, Node node, int ancestors, Context context,
                                 ActionFlowRun& run) {
  if (isTooDeep(ancestors, "Цикл прерван.")) co_return;
  const bool isCounted = node->loopMode == QD_LoopModes::Count;
  // A count of zero or less gives no pass at all.
  const int most = isCounted ? node->loopCount : mostWhileRuns;
  int done = 0;
  // A pass need not wait for anything, so the halt is checked before each one, and each one is
  // counted against the frame's limit.
  for (; done < most && !IsActionFlowHaltedForTrigger(trigger); ++done) {
    countNode(run);  // the body may be empty
    if (hasWorkedEnough(run)) co_await engine::nextFrame();
    // A While loop without conditions ends at once instead of running forever. The conditions are
    // read after the possible wait above, so they see the values of the current frame.
    if (!isCounted &&
        (node->loopWhileConditions.empty() || !areAllMet(trigger, node->loopWhileConditions)))
      break;
    run.state.Reset();
    co_await ExecuteActionNodes(trigger, node->loopBody, ancestors + 1, context.EnterLoop(), run);
    // A Break is used up here, while StopTrigger stays in the state so that the lists around the
    // loop stop too. Any other control is cleared by the reset below and so ends just this pass.
    if (TryConsumeBreakFromComposite(run.state) || run.state.Control == Control::StopTrigger) break;
    run.state.Reset();
  }
  if (!isCounted && done >= mostWhileRuns - 1)
    engine::log::warning("[SCENARIO] Loop While exceeded safety iteration limit.");
}

// --- Timers and warnings ---

Routine Runtime::TimerCoroutine(std::string timerId, float duration) {
  // This is checked before the timer is counted, so a skipped timer neither raises timers_ nor
  // lowers it. It also sends no event.
  if (timers_ >= mostTimers) {
    engine::log::warning("[SCENARIO] StartTimer skipped: too many timers run.");
    co_return;
  }
  ++timers_;
  // Lowers the count when the coroutine goes away, whether it reached its end or was stopped
  // during the wait. Otherwise stopped timers would use up the limit for good.
  const engine::OnExit finish([&] { --timers_; });
  // A negative duration counts as 0.
  co_await engine::seconds(std::max(duration, 0.f));
  EmitEvent({.eventType = EventTypes::OnTimerElapsed, .stringParam = timerId});
}

// Without debug logs the message is dropped, and otherwise it goes to both the engine's log and
// the scenario's debug output.
void Runtime::WarnIgnoredFlowControlAction(const Trigger& trigger, const std::string& message) {
  if (!_debugLogsEnabled) return;
  const std::string text =
      "Flow control ignored: " + message + " — trigger '" + FormatTriggerDebugLabel(trigger) + "'.";
  engine::log::warning("[SCENARIO] " + text);
  EmitScenarioDebugLine(text);
}
