/*
 * Makes the texts for the editor's list of steps. A label is derived from the step's class name at
 * run time, so renaming a class changes its text, and the names compared in label() must be
 * renamed with it.
 */
#include "game/editor/drawing/command.h"

#include <cxxabi.h>

#include <cstdlib>
#include <typeinfo>

#include "engine/core/date.h"

namespace {

// Returns the step's actual class without its scope: "a::b::Step" becomes "Step".
std::string className(const ICommand& step) {
  int status = 0;
  char* text = abi::__cxa_demangle(typeid(step).name(), nullptr, nullptr, &status);
  const std::string name = text ? text : typeid(step).name();
  // __cxa_demangle allocates the text with malloc, so it must be freed here. On failure it is
  // null, which free accepts.
  std::free(text);
  const std::size_t scope = name.rfind(':');
  return scope == name.npos ? name : name.substr(scope + 1);
}

}  // namespace

std::string ICommand::label() const {
  const std::string name = className(*this);
  if (name == "ScenarioCmd_AddCondition") return "<Scenario> Add Condition";
  if (name == "ScenarioCmd_DeleteCondition") return "<Scenario> Delete Condition";
  if (name == "ScenarioCmd_UpdateCondition") return "<Scenario> Update Condition";
  if (name == "ScenarioCmd_ApplyActionFlowSnapshot") return "<Scenario> Action flow tree";
  return "<Command> " + name;
}

std::string historyLabel(int position, const ICommand* step) {
  const engine::Date now = engine::Date::local();
  const auto number = [](int value) { return std::to_string(value); };
  // Numbers are not padded: step 2 at five past nine starts with "[9:5:0] [2] ".
  const std::string start = "[" + number(now.hour()) + ":" + number(now.minute()) + ":" +
                            number(now.second()) + "] [" + number(position) + "] ";
  // Checked first, so the initial state needs no step. At other positions, null gives the text for
  // an unknown command.
  if (position == -1) return start + "<Initial State>";
  return start + (step ? step->label() : "<Command> UnknownCommand");
}
