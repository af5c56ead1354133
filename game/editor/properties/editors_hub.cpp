#include "game/editor/properties/editors_hub.h"

#include <algorithm>

#include "game/editor/core/editor_system.h"
#include "game/editor/events/scenario_window.h"
#include "game/maps/model/map_model.h"

using Hub = QD_MapEditorsHub;

static constexpr char noScenarioWindow[] =
    "Scenario window is not available — cannot open Global Variables from Map Properties.";

static bool hasScenarioWindow() {
  return InEditor_System::Instance && InEditor_System::Instance->Window_Scenario;
}

std::string Hub::BuildGlobalVariablesSummary(const QuarrydeepMap* map) {
  const auto isNamed = [](const auto& variable) { return variable && !variable->id.empty(); };
  const auto count = map ? std::ranges::count_if(map->scenarioData.variables, isNamed) : 0;
  return std::to_string(count) + (count == 1 ? " global variable" : " global variables");
}

std::string Hub::BuildGlobalVariablesUnavailableMessage() {
  if (!hasScenarioWindow()) return noScenarioWindow;
  return "Global Variables editor is not wired (assign window_scenarioVariables on the Scenario "
         "window).";
}

std::string Hub::BuildCreatureSpawnPoolsUnavailableMessage() {
  if (!hasScenarioWindow()) return noScenarioWindow;
  return "Create or load a map to open Creature Spawn Pools from Map Properties.";
}
