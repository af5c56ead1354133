// InEditor_Manager: undo and redo.
#include <algorithm>

#include "engine/core/log.h"
#include "game/editor/core/console.h"
#include "game/editor/core/editor_manager.h"

namespace {

// Calls a function of the console, if there is one.
template <class... Arguments>
void tellConsole(void (InEditor_Console::*what)(Arguments...),
                 std::type_identity_t<Arguments>... with) {
  if (const auto console = InEditor_Console::Instance) (*console.*what)(with...);
}

void trace(const std::string& text) { engine::log::info("[UNDO-DEBUG][Manager] " + text); }

std::string text(std::size_t number) { return std::to_string(number); }
std::string text(int number) { return std::to_string(number); }

}  // namespace

// --- New steps ---

void InEditor_Manager::Command_Push(std::unique_ptr<ICommand> step) {
  _commandsList.push_back(std::move(step));
  Command_ExecuteLast();
  Command_ListLast();
}

void InEditor_Manager::Command_Open(std::unique_ptr<ICommand> step) {
  Command_CleanHistoryAfterIndex();
  _commandsList.push_back(std::move(step));
  _commandIndex = int(_commandsList.size()) - 1;
}

ICommand* InEditor_Manager::Command_Current() const {
  const bool known = _commandIndex >= 0 && _commandIndex < std::ssize(_commandsList);
  return known ? _commandsList[std::size_t(_commandIndex)].get() : nullptr;
}

void InEditor_Manager::Command_ExecuteLast() {
  if (_commandsList.empty()) return;
  const int last = int(_commandsList.size()) - 1;
  dropSteps(std::clamp(_commandIndex, -1, last) + 1, last);
  _commandIndex = int(_commandsList.size()) - 1;
  _commandsList.back()->Execute();
}

void InEditor_Manager::Command_ListLast() {
  if (!_commandsList.empty()) tellConsole(&InEditor_Console::AddHistoryItem, *_commandsList.back());
}

void InEditor_Manager::Command_CleanHistoryAfterIndex() {
  const int count = int(_commandsList.size());
  _commandIndex = std::clamp(_commandIndex, -1, count - 1);
  dropSteps(_commandIndex + 1, count);
}

// Removes the steps from `first` to before `end`, newest first.
void InEditor_Manager::dropSteps(int first, int end) {
  for (int i = end - 1; i >= first; --i) {
    _commandsList[std::size_t(i)]->OnRemove();
    _commandsList.erase(_commandsList.begin() + i);
    tellConsole(&InEditor_Console::RemoveHistoryItem, i);
  }
}

// --- Undo and redo ---

void InEditor_Manager::Command_Undo() {
  if (_commandsList.empty() || _commandIndex < 0) return;
  _commandIndex = std::min(_commandIndex, int(_commandsList.size()) - 1);
  trace("Undo from index=" + text(_commandIndex) + " / count=" + text(_commandsList.size()));
  _commandsList[std::size_t(_commandIndex--)]->Undo();
  trace("Undo result index=" + text(_commandIndex));
  tellConsole(&InEditor_Console::UpdateHistoryState);
  CheckSelectedObjects();
}

void InEditor_Manager::Command_Redo() {
  if (_commandIndex >= std::ssize(_commandsList) - 1) return;
  ++_commandIndex;
  trace("Redo -> index=" + text(_commandIndex) + " / count=" + text(_commandsList.size()));
  _commandsList[std::size_t(_commandIndex)]->Redo();
  tellConsole(&InEditor_Console::UpdateHistoryState);
  CheckSelectedObjects();
}

void InEditor_Manager::Command_ForcedMoveTo(int target) {
  const int count = int(_commandsList.size());
  trace("ForcedMoveTo target=" + text(target) + " current=" + text(_commandIndex) +
        " count=" + text(count));
  if (target == _commandIndex || target < -1 || target >= count) return;
  while (target < _commandIndex) Command_Undo();
  while (target > _commandIndex) Command_Redo();
  tellConsole(&InEditor_Console::UpdateHistoryState);
  trace("ForcedMoveTo done current=" + text(_commandIndex));
}

void InEditor_Manager::Command_Execute() {
  if (_commandsList.empty()) return;
  _commandIndex = std::clamp(_commandIndex, 0, int(_commandsList.size()) - 1);
  _commandsList[std::size_t(_commandIndex)]->Execute();
}

void InEditor_Manager::ResetCommandHistory() {
  for (auto step = _commandsList.rbegin(); step != _commandsList.rend(); ++step)
    (*step)->OnRemove();
  _commandsList.clear();
  _commandIndex = -1;
  tellConsole(&InEditor_Console::RebuildHistoryFromManager);
}
