#include "game/editor/properties/editors_hub.h"

#include <algorithm>

#include "engine/core/log.h"
#include "game/editor/conditions/pools_window.h"
#include "game/editor/conditions/variables_window.h"
#include "game/editor/core/editor_system.h"
#include "game/editor/events/scenario_window.h"
#include "game/maps/model/map_model.h"

using Hub = QD_MapEditorsHub;
using Scenario = InEditor_UI_ScenarioWindow;

namespace {

constexpr char noScenarioWindow[] =
    "Scenario window is not available — cannot open Global Variables from Map Properties.";

engine::Ref<Scenario> GetScenarioWindow() {
  const auto system = InEditor_System::Instance;
  return system ? system->Window_Scenario : nullptr;
}

void open(bool (Scenario::*tryOpen)(std::string& failureReason)) {
  const auto window = GetScenarioWindow();
  std::string reason = window ? "" : noScenarioWindow;
  const bool isOpen = window && ((*window).*tryOpen)(reason);
  if (!isOpen && !reason.empty()) engine::log::warning("[MapProperties] " + reason);
}

}  // namespace

bool Hub::isEditorOpen() {
  const auto isOpen = [](const auto& editor) {
    return editor && editor->object().isActiveInHierarchy();
  };
  const auto window = GetScenarioWindow();
  return window &&
         (isOpen(window->window_scenarioVariables) || isOpen(window->window_creatureSpawnPools));
}

std::string Hub::BuildGlobalVariablesSummary(const QuarrydeepMap* map) {
  const auto isNamed = [](const auto& variable) { return variable && !variable->id.empty(); };
  const auto count = map ? std::ranges::count_if(map->scenarioData.variables, isNamed) : 0;
  return std::to_string(count) + (count == 1 ? " global variable" : " global variables");
}

bool Hub::CanOpenGlobalVariablesEditor() {
  const auto window = GetScenarioWindow();
  return window && window->CanOpenScenarioVariablesEditorFromHub();
}

std::string Hub::BuildGlobalVariablesUnavailableMessage() {
  const auto window = GetScenarioWindow();
  if (!window) return noScenarioWindow;
  if (window->HasScenarioVariablesEditorReference())
    return "Create or load a map to open Global Variables from Map Properties.";
  return "Global Variables editor is not wired (assign window_scenarioVariables on the Scenario "
         "window).";
}

void Hub::TryOpenGlobalVariablesEditor() { open(&Scenario::TryOpenScenarioVariablesEditor); }

bool Hub::CanOpenCreatureSpawnPoolsEditor() {
  const auto window = GetScenarioWindow();
  return window && window->CanOpenCreatureSpawnPoolsEditorFromHub();
}

std::string Hub::BuildCreatureSpawnPoolsUnavailableMessage() {
  const auto window = GetScenarioWindow();
  if (!window) return noScenarioWindow;
  std::string reason;
  window->TryGetCreatureSpawnPoolsUnavailableReason(reason);
  return reason.empty() ? "Create or load a map to open Creature Spawn Pools from Map Properties."
                        : reason;
}

void Hub::TryOpenCreatureSpawnPoolsEditor() { open(&Scenario::TryOpenCreatureSpawnPoolsEditor); }
