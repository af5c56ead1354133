/*
 * Selects the debug settings that apply to the current kind of play and passes them to the
 * scenario runtime, the map manager and the zones. The choice is made in one place, Resolve; the
 * other methods work with its result and accept null, on which they change nothing or return the
 * caller's default.
 */
#include "game/maps/play/test_debug.h"

#include "engine/scene/scene.h"
#include "game/dungeon/run/run_end.h"
#include "game/maps/model/map_model.h"
#include "game/maps/placed/obstacle_zone.h"
#include "game/maps/play.h"
#include "game/scenario/runtime/runtime.h"
#include "game/scenario/runtime/zone.h"

using engine::Ref;
using Debug = QD_MapTestModeDebugRuntime;

const QD_MapDebugSettings* Debug::Resolve(QuarrydeepMap* map) {
  // Static because its address is returned and has to outlive the call. Members not named here
  // keep their defaults.
  static const QD_MapDebugSettings ofPlayers{.showDebugConsoleButtonInTestMode = false};
  if (!map) return nullptr;
  return run_end::isTestPlay() ? &map->scenarioData.MapSettings().debugSettings : &ofPlayers;
}

bool Debug::ShouldEnableDebugConsole(const QD_MapDebugSettings* debug, bool editorDefault) {
  return debug ? debug->showDebugConsoleButtonInTestMode : editorDefault;
}

void Debug::ApplyFromMap(QuarrydeepMap* map, const Ref<CustomMapManager>& manager,
                         const Ref<QD_ScenarioRuntime>& scenarioRuntime) {
  const QD_MapDebugSettings* debug = Resolve(map);
  if (!debug) return;
  if (scenarioRuntime) scenarioRuntime->ApplyTestModeDebugSettings(debug);
  if (!manager) return;
  manager->ApplyTestModeZoneOverlays(debug);
  manager->ApplyScenarioDebugConsoleFromMapSettings(debug);
}

template <class Zone>
static void showAll(bool on) {
  // Inactive zones are included, so a zone that is switched on later has been told as well.
  for (const auto& zone : engine::findAll<Zone>(engine::SceneObject::Inactive::Include))
    zone->SetZoneOverlayVisible(on);
}

void Debug::ApplyZoneOverlayVisibility(const QD_MapDebugSettings* debug) {
  if (!debug) return;
  showAll<QD_ScenarioZone>(debug->showCustomZonesInTestMode);
  showAll<QD_NotMovementZone>(debug->showCustomZonesInTestMode);
}
