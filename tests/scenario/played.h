/*
 * Lets a test build a scenario in code, run it and read what happened. A test first fills the
 * scenario with when() and declare(), whose flows come from the small builders such as act() and
 * loop(). Then begin() starts the runtime on that map, and play() or steps() let time pass.
 * Results come back by two ways: custom events through the log, and variables through the runtime.
 * The log is shared state, and begin() and said() both empty it.
 */
#pragma once

#include "engine/core/log.h"
#include "game/maps/model/map_model.h"
#include "game/scenario/runtime/runtime.h"
#include "tests/fight.h"

// A running scenario in an arena without content.
class PlayedScenario : public Fight {
 protected:
  using Runtime = QD_ScenarioRuntime;
  using Flow = QD_List<QD_ActionNode>;
  using Node = std::shared_ptr<QD_ActionNode>;
  using Actions = QD_ActionData::ActionTypes;
  using Events = QD_EventData::EventTypes;

  // Must stay above scenario, which refers into it, because members are set up in the order of
  // their declaration.
  std::shared_ptr<QuarrydeepMap> map = std::make_shared<QuarrydeepMap>();
  QD_ScenarioData& scenario = map->scenarioData;
  Runtime& runtime = engine::createObject("map")->add<Runtime>();

  // --- Flows ---

  static Node act(QD_ActionData action) {
    return std::make_shared<QD_ActionNode>(
        QD_ActionNode{.leafAction = std::make_shared<QD_ActionData>(std::move(action))});
  }
  // The amount goes into floatParam, where wait() puts its seconds.
  static Node act(Actions type, float amount = 0) {
    return act({.type = type, .floatParam = amount});
  }
  // Raises an event without any trigger, which said() then lists.
  static Node say(const char* word) {
    // Words usually end with a space of their own, since said() joins them without one.
    return act({.type = Actions::EmitCustomEvent, .stringParam = word});
  }
  static Node raise(const char* event) { return say(event); }
  static Node wait(float seconds) { return act(Actions::Wait, seconds); }
  static Node block(QD_ActionNode node) { return std::make_shared<QD_ActionNode>(std::move(node)); }
  static Node ifTrue(Flow children) {
    return block({.kind = QD_ActionNodeKind::If, .thenChildren = std::move(children)});
  }
  static Node loop(int times, Flow body) {
    return block(
        {.kind = QD_ActionNodeKind::Loop, .loopCount = times, .loopBody = std::move(body)});
  }

  // --- Triggers and variables ---

  QD_TriggerData& when(Events event, const char* filter, Flow flow,
                       QD_TriggerExecutionModes mode = QD_TriggerExecutionModes::EveryTime) {
    // The count of triggers makes the name unique, which valueOf() relies on when it looks a
    // trigger up by its id.
    const std::string name = "trigger " + std::to_string(scenario.triggers.size());
    scenario.triggers.push_back(std::make_shared<QD_TriggerData>(
        QD_TriggerData{.id = name,
                       .title = name,
                       .executionMode = mode,
                       .eventData = {.type = event, .stringParam = filter},
                       .actionFlowRoots = std::move(flow)}));
    // The list holds pointers, so this reference stays valid when more triggers are added.
    return *scenario.triggers.back();
  }
  void declare(const char* id, QD_ScenarioVariable::ValueTypes type, const char* value = "") {
    scenario.variables.push_back(std::make_shared<QD_ScenarioVariable>(
        QD_ScenarioVariable{.id = id, .valueType = type, .defaultValue = value}));
  }
  // With a trigger it reads that trigger's local variable, otherwise a global one. The runtime is
  // asked for its own trigger of that id, and a variable it does not know gives "missing".
  std::string valueOf(const char* id, const QD_TriggerData* local = nullptr) {
    QD_ScenarioValue value;
    const bool isThere = runtime.TryGetVariableValue(
        local ? runtime.FindTriggerById(local->id) : nullptr,
        local ? QD_VariableScopes::Local : QD_VariableScopes::Global, id, value);
    return isThere ? Runtime::FormatDebugValue(value) : "missing";
  }

  // --- Playing ---

  void begin() {
    // The log is emptied before the start and not after it, so that events and warnings from the
    // start itself can still be read.
    engine::log::forget();
    runtime.Initialize(map);
    // A failed ASSERT only leaves begin(), and the test itself goes on.
    ASSERT_TRUE(runtime.IsScenarioInitialized());
  }
  // A step lasts 0.02 seconds. The added half rounds to the nearest step, so that a quotient like
  // 14.9999 gives 15 steps and not 14.
  void play(float seconds) { steps(int(seconds / 0.02f + 0.5f)); }

  // Returns the custom events since the last call, in order.
  static std::string said() {
    // What follows this start in a line is the event's id and a closing quote, which is cut off
    // below.
    constexpr std::string_view start =
        "[SCENARIO][TRACE] Event emitted: On Custom Event — Custom Event ID: '";
    std::string words;
    for (const engine::log::Line& line : engine::log::recent())
      if (line.text.starts_with(start))
        words += line.text.substr(start.size(), line.text.size() - start.size() - 1);
    // Forgets the other lines as well, so countLines() has to be called before said().
    engine::log::forget();
    return words;
  }
  static int countLines(std::string_view part) {
    return int(std::ranges::count_if(engine::log::recent(), [&](const engine::log::Line& line) {
      return line.text.find(part) != line.text.npos;
    }));
  }
};
