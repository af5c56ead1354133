// The flow of a trigger, and when its runs start and end.
#include "tests/scenario/played.h"

namespace {

using ScenarioFlow = PlayedScenario;
using ScenarioRuns = PlayedScenario;
using enum QD_TriggerExecutionModes;
using enum QD_VariableScopes;

}  // namespace

TEST_F(ScenarioFlow, signalsEndWhatTheyAreMeantFor) {
  const auto out = [] { return act(Actions::Break); };
  const auto again = [] { return act(Actions::Continue); };
  const auto stop = [] { return act(Actions::StopExecution); };
  // The null case is skipped. The other case runs for the Int variable although its value is not a
  // number.
  const auto choice = [&](Flow children) {
    QD_ActionNode node{.kind = QD_ActionNodeKind::Switch, .switchVariableId = "zero"};
    node.switchCases = {nullptr, std::make_shared<QD_SwitchCaseBlock>(
                                     QD_SwitchCaseBlock{"no number", std::move(children)})};
    return block(std::move(node));
  };
  const auto A = [] { return say("A"); };
  const auto B = [] { return say("B"); };
  const auto C = [] { return say("C"); };
  const auto D = [] { return say("D"); };
  struct Case {
    const char* said;
    Flow flow;
  };
  // Break leaves the innermost block, be it an If, a switch case or a loop: in row four it ends
  // just the If, so C still follows in both rounds. Continue passes through an If to the loop
  // around it, and StopExecution ends the whole run. At the root Break has no effect, nor has
  // Continue without a loop. A count of 0 or -1 gives no rounds.
  const Case cases[] = {
      {"ABD", {A(), ifTrue({B(), out(), C()}), D()}},
      {"ABD", {A(), choice({B(), out(), C()}), D()}},
      {"AC", {loop(5, {A(), out(), B()}), C()}},
      {"ABCABCD", {loop(2, {A(), ifTrue({B(), out()}), C()}), D()}},
      {"AAAC", {loop(3, {A(), again(), B()}), C()}},
      {"AAAC", {loop(3, {A(), ifTrue({again()}), B()}), C()}},
      {"ABABC", {loop(2, {A(), loop(3, {B(), out()})}), C()}},
      {"A", {A(), stop(), B()}},
      {"A", {loop(2, {ifTrue({A(), stop()}), B()}), C()}},
      {"AB", {A(), out(), again(), ifTrue({again(), B()})}},  // ignored
      {"A", {loop(0, {B()}), loop(-1, {C()}), A()}},
  };
  declare("zero", QD_ScenarioVariable::ValueTypes::Int);
  begin();  // the validator would reject some of the flows
  for (std::size_t i = 0; i < std::size(cases); ++i)
    when(Events::OnCustomEvent, std::to_string(i).c_str(), cases[i].flow);
  for (std::size_t i = 0; i < std::size(cases); ++i) {
    const std::string event = std::to_string(i);
    // Drops what was collected before. The event's own name then leads the output, which is why
    // the expectation starts with it.
    said();
    runtime.EmitCustomEvent(event);
    EXPECT_EQ(said(), event + cases[i].said) << i;  // everything runs inside the call
  }
}

TEST_F(ScenarioFlow, blocksNestEightDeep) {
  Flow inner = {say("X")};
  // Builds from the inside out: X lies in the innermost block, and each digit follows its block
  // one level further out. Odd levels are Ifs and even ones loops of a single round, so both kinds
  // count towards the depth.
  for (int depth = 1; depth <= 8; ++depth)
    inner = {depth % 2 ? ifTrue(inner) : loop(1, inner), say(std::to_string(depth).c_str())};
  when(Events::OnCustomEvent, "go", inner);
  begin();
  said();
  runtime.EmitCustomEvent("go");
  EXPECT_EQ(said(), "goX12345678");

  // One more If around everything makes the innermost block the ninth. Only that block is dropped,
  // so X is missing while the digits are still said.
  scenario.triggers[0]->actionFlowRoots = {ifTrue(inner)};  // the validator would reject it
  runtime.EmitCustomEvent("go");
  EXPECT_EQ(countLines("(ancestors=9). Ветка If прервана."), 1);
  EXPECT_EQ(said(), "go12345678");
}

TEST_F(ScenarioFlow, aNodeInsideItselfIsLeftOut) {
  begin();
  const Node node = ifTrue({say("A")});
  node->thenChildren.push_back(node);
  node->thenChildren.push_back(say("B"));
  when(Events::OnCustomEvent, "go", {node, say("C")});
  runtime.EmitCustomEvent("go");
  EXPECT_EQ(countLines("Обнаружен цикл в дереве действий"), 1);
  EXPECT_EQ(said(), "goABC");
  // Takes away the node's reference to itself, which would otherwise keep it alive after the test.
  node->thenChildren.clear();
}

TEST_F(ScenarioFlow, aWaitHoldsOnlyItsOwnRun) {
  when(Events::OnMapStart, "", {loop(2, {ifTrue({say("A"), wait(1)})}), say("B")});
  when(Events::OnMapStart, "", {say("x"), wait(0), say("y")});
  begin();
  // A wait of 0 lets its run go on at once, so y is said during the start. The first trigger
  // resumes inside its If and loop: the second A comes after one second, B after the second wait.
  EXPECT_EQ(said(), "Axy");
  play(0.9f);
  EXPECT_EQ(said(), "");
  play(0.2f);
  EXPECT_EQ(said(), "A");
  play(1.2f);
  EXPECT_EQ(said(), "B");
}

TEST_F(ScenarioFlow, endlessLoopsLeaveTheFramesAlone) {
  QD_ActionNode always{.kind = QD_ActionNodeKind::Loop, .loopMode = QD_LoopModes::While};
  always.loopWhileConditions = {std::make_shared<QD_ConditionData>()};
  // The While loop and the inner counted loop below have empty bodies, so rounds without any child
  // must use up this budget too; otherwise C would not be reached in the first frame.
  runtime.mostNodesInFrame = 50'000;
  when(Events::OnMapStart, "", {block(always), say("A")});
  when(Events::OnMapStart, "", {loop(2'000'000'000, {loop(2'000'000'000, {})}), say("B")});
  when(Events::OnMapStart, "", {say("C")});
  begin();
  EXPECT_EQ(said(), "C");
  steps(3);
  EXPECT_EQ(countLines("Loop While exceeded safety iteration limit."), 1);
  EXPECT_EQ(said(), "A");  // stopped after 100,000 rounds
}

TEST_F(ScenarioFlow, endlessDeedsFillNoMemory) {
  when(Events::OnMapStart, "",
       {loop(2'000'000'000, {act({.type = Actions::StartTimer, .stringParam = "t", .intParam = 1}),
                             act({.type = Actions::ShowMessage, .stringParam = "x"})})});
  when(Events::OnTimerElapsed, "t",
       {act({.type = Actions::VariableOperation,
             .variableId = "ended",
             .variableOperation = QD_VariableOperationTypes::Add,
             .value = "1"})});
  declare("ended", QD_ScenarioVariable::ValueTypes::Int, "0");
  runtime.mostTimers = 5;
  begin();
  // The loop asks for far more than five timers, and the surplus is not started. Timers that start
  // once the first five have elapsed need another full second, which 1.1 seconds of play do not
  // give them.
  play(1.1f);
  EXPECT_EQ(valueOf("ended"), "5");
}

// --- Runs ---

TEST_F(ScenarioRuns, eachModeAnswersEventsWhileItRuns) {
  when(Events::OnCustomEvent, "go", {say("O"), wait(1)}, Once);
  when(Events::OnCustomEvent, "go", {say("E"), wait(1)});
  QD_TriggerData& repeated = when(Events::OnCustomEvent, "go", {say("R")}, Repeat);
  repeated.repeatForever = false;
  // Counts the repetitions after the first run: R is said once for the event, once within 1.1
  // seconds and twice in the next 5, four times in all.
  repeated.repeatCount = 3;
  repeated.repeatIntervalSeconds = 1;
  begin();
  said();
  runtime.EmitCustomEvent("go");
  EXPECT_EQ(said(), "goOER");
  runtime.EmitCustomEvent("go");
  runtime.EmitCustomEvent("go");
  EXPECT_EQ(said(), "gogo");
  play(1.1f);
  EXPECT_EQ(said(), "RE");  // only one delayed run, although several events were missed
  play(5);
  EXPECT_EQ(said(), "RR");
  runtime.EmitCustomEvent("go");
  EXPECT_EQ(said(), "goER");
}

TEST_F(ScenarioRuns, conditionsAreAskedBeforeEachRun) {
  declare("open", QD_ScenarioVariable::ValueTypes::Bool, "true");
  QD_TriggerData& busy = when(Events::OnCustomEvent, "go", {say("E"), wait(1)});
  QD_TriggerData& repeated = when(Events::OnCustomEvent, "go", {say("R")}, Repeat);
  QD_TriggerData& closed = when(Events::OnCustomEvent, "go", {say("never")});
  closed.conditions = {std::make_shared<QD_ConditionData>(
      QD_ConditionData{.variableId = "open", .compareValue = "false"})};
  repeated.repeatForever = false;
  repeated.repeatCount = 1;
  repeated.repeatIntervalSeconds = 1;
  busy.conditions = repeated.conditions = {std::make_shared<QD_ConditionData>(
      QD_ConditionData{.variableId = "open", .compareValue = "true"})};
  begin();
  said();
  runtime.EmitCustomEvent("go");
  runtime.EmitCustomEvent("go");
  EXPECT_EQ(said(), "goERgo");
  EXPECT_EQ(valueOf("event_customEventName", &closed), "go");  // its variables are set anyway
  runtime.SetVariableValue(nullptr, Global, "open", false);
  // Conditions are asked anew when delayed work is due. The missed event is then dropped for good,
  // while the repetition is held back until its condition is met.
  play(3);
  EXPECT_EQ(said(), "");  // neither the missed event nor the repetition
  runtime.SetVariableValue(nullptr, Global, "open", true);
  play(3);
  EXPECT_EQ(said(), "R");  // the postponed run still happens
}

TEST_F(ScenarioRuns, aStoppedTriggerRunsAgainAtItsNextEvent) {
  when(Events::OnCustomEvent, "go", {say("A"), act(Actions::StopExecution), say("B")});
  when(Events::OnCustomEvent, "end", {say("C"), act(Actions::Victory), say("D")});
  begin();
  said();
  for (const char* event : {"go", "go", "end"}) runtime.EmitCustomEvent(event);
  EXPECT_EQ(countLines("[SCENARIO] VICTORY"), 1);
  EXPECT_EQ(said(), "goAgoAendC");
  runtime.EmitCustomEvent("end");  // the map is already won, so the rest also runs
  EXPECT_EQ(countLines("[SCENARIO] VICTORY"), 0);
  EXPECT_EQ(said(), "endCD");
}

TEST_F(ScenarioRuns, eventsInsideEventsStartAtOnce) {
  when(Events::OnCustomEvent, "a", {say("1"), raise("b"), say("2")});
  when(Events::OnCustomEvent, "b", {say("3")});
  when(Events::OnCustomEvent, "a", {say("4")});
  begin();
  said();
  runtime.EmitCustomEvent("a");
  // The trigger on b runs to its end inside the raise, before 2 is said; the other trigger on a
  // follows after the first has finished.
  EXPECT_EQ(said(), "a1b324");
}

TEST_F(ScenarioRuns, aTriggerThatRaisesItselfGoesOnFrameByFrame) {
  when(Events::OnCustomEvent, "a", {raise("a")});
  for (int i = 0; i < 800; ++i)  // each raises the event of the next one
    when(Events::OnCustomEvent, std::to_string(i).c_str(), {raise(std::to_string(i + 1).c_str())});
  begin();
  said();
  runtime.EmitCustomEvent("a");
  // The raised event finds its own trigger still running, so the next run is put off to the
  // following frame: one more a for each step.
  EXPECT_EQ(said(), "aa");
  steps(3);
  EXPECT_EQ(said(), "aaa");

  // Silences the trigger that raises itself before the chain starts. It has index 0, so the 800
  // others end at index 800, and the completion of that one shows that the chain got through.
  scenario.triggers[0]->enabled = false;
  runtime._debugLogsEnabled = false;
  runtime.EmitCustomEvent("0");
  steps(8);
  EXPECT_TRUE(runtime.IsConditionMet(
      nullptr,
      {.type = QD_ConditionData::ConditionTypes::TriggerCompleted, .stringParam = "trigger 800"}));
}

TEST_F(ScenarioRuns, timersRunSideBySide) {
  const auto timer = [] {
    return act({.type = Actions::StartTimer, .stringParam = "t", .intParam = 1});
  };
  when(Events::OnMapStart, "", {timer(), timer(), say("A")});
  when(Events::OnTimerElapsed, "t", {say("T")});
  when(Events::OnTimerElapsed, "", {say("never")});
  begin();
  EXPECT_EQ(said(), "A");
  play(1.1f);
  // The second timer does not replace the first of the same name, and an empty timer name does not
  // stand for all timers.
  EXPECT_EQ(said(), "TT");
}

TEST_F(ScenarioRuns, nothingHappensWhereTheAuthorHasSwitchedItsEventsOff) {
  when(Events::OnMapStart, "", {say("A")});
  scenario.enabled = false;
  runtime.Initialize(map);
  EXPECT_FALSE(runtime.IsScenarioInitialized());
  EXPECT_EQ(said(), "");
}

TEST_F(ScenarioRuns, mistakesKeepTheScenarioFromStarting) {
  when(Events::OnMapStart, "", {say("A")});
  begin();
  EXPECT_EQ(said(), "A");

  scenario.triggers.push_back(nullptr);
  engine::log::forget();
  runtime.Initialize(map);
  EXPECT_FALSE(runtime.IsScenarioInitialized());
  EXPECT_EQ(countLines("Initialization stopped. Validation failed: 1 errors, 0 warnings."), 1);
  // The first start had succeeded; the failed second one leaves the runtime stopped, so not even
  // the event's name is recorded.
  runtime.EmitCustomEvent("late");
  EXPECT_EQ(said(), "");
}
