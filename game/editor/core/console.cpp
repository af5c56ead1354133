#include "game/editor/core/console.h"

#include "engine/core/type.h"
#include "engine/core/unbuilt.h"

COMPONENT(InEditor_Console)
COMPONENT(InEditorConsole_HistoryButton)

engine::Ref<InEditor_Console> InEditor_Console::Instance;

void InEditor_Console::started() { UNBUILT(); }
void InEditor_Console::DebugLine(const std::string& line, bool addToConsole) { UNBUILT(); }
void InEditor_Console::ClearConsole() { UNBUILT(); }
void InEditor_Console::ChangeConsoleMod(int index) { UNBUILT(); }
void InEditor_Console::ChangeConsoleSize(bool up) { UNBUILT(); }
void InEditor_Console::AddHistoryItem(const ICommand& command) { UNBUILT(); }
void InEditor_Console::RemoveHistoryItem(int index) { UNBUILT(); }
void InEditor_Console::UpdateHistoryState() { UNBUILT(); }
void InEditor_Console::RebuildHistoryFromManager() { UNBUILT(); }
void InEditorConsole_HistoryButton::Initialize(const std::string& description, int index) {
  UNBUILT();
}
void InEditorConsole_HistoryButton::UpdateState(ButtonState state) { UNBUILT(); }
void InEditorConsole_HistoryButton::ButtonAction_SelectThisStep() { UNBUILT(); }
