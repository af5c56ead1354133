/*
 * Sends editor messages to the engine's log and to the console panel if there is one, provided
 * that a manager exists and its DebugMessages is on.
 */
#include "game/editor/core/editor_log.h"

#include "engine/core/log.h"
#include "game/editor/core/console.h"
#include "game/editor/core/editor_manager.h"

namespace {

bool isOn() { return InEditor_Manager::Instance && InEditor_Manager::Instance->DebugMessages; }

void show(const std::string& line) {
  if (InEditor_Console::Instance) InEditor_Console::Instance->DebugLine(line, true);
}

}  // namespace

void QD_Editor::Log(const std::string& message) {
  if (!isOn()) return;
  engine::log::info("[EDITOR]: " + message);
  show(message);
}

void QD_Editor::LogWarning(const std::string& message) {
  if (!isOn()) return;
  engine::log::error("[EDITOR WARNING]: " + message);
  // The colour tags are only for the panel; the engine's log gets the plain text.
  show("<Color=red>" + message + "</Color>");
}
