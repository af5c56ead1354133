// InEditor_System: shows the open map with the game's lighting.
#include "engine/render/camera.h"
#include "game/editor/core/editor_manager.h"
#include "game/editor/core/editor_system.h"
#include "game/editor/view/light_sync.h"
#include "game/maps/model/map_model.h"

// The shadows change first, then the choice is written to the open map's settings.
void InEditor_System::Btn_SwitchLight() {
  SetGenerateLight(!generateLight, true);
  QD_MapEditorLightingSync::WriteApplyToEditorPreviewToCurrentMap(generateLight);
}

// With refreshShadow false only the flag and the button change, and the caller must see to the
// shadows itself.
void InEditor_System::SetGenerateLight(bool enabled, bool refreshShadow) {
  generateLight = enabled;
  UpdateLightButtonVisual();
  if (refreshShadow) enabled ? GenerateShadow() : RemoveShadow();
}

void InEditor_System::UpdateLightButtonVisual() { showToggle(btn_Light, generateLight); }

// Uses customLightColor as it stands, so a new colour has to be set before this call. Without an
// open map nothing happens.
void InEditor_System::GenerateShadow() {
  const auto manager = InEditor_Manager::Instance;
  if (!manager || !manager->CurrentMap) return;
  manager->CurrentMap->GenerateShadowPolygons(manager->tilemap_Walls, shadowsContainer,
                                              customLightColor);
}

void InEditor_System::RemoveShadow() {
  InEditor_Manager::DestroyChildsAfter(shadowsContainer, 0);
  if (const auto camera = engine::CameraView::main()) camera->ambient = defaultLightColor;
}

void InEditor_System::ScheduleGenerateShadowAfterUpdateCC() {
  // Dropping the waiting routine turns several requests within one physics step into a single
  // rebuild.
  stop(lightRoutine);
  lightRoutine = start(GenerateShadow_AfterUpdateCC());
}

engine::Routine InEditor_System::GenerateShadow_AfterUpdateCC() {
  co_await engine::nextPhysicsStep();
  // The light may have been switched off during the wait.
  if (generateLight) GenerateShadow();
}

void InEditor_System::RefreshEditorLightingFromMap(bool useDelayedShadow) {
  QD_MapEditorLightingSync::RefreshFromCurrentMap(useDelayedShadow);
}
