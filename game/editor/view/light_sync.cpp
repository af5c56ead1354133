/*
 * Carries the light settings of the open map, or of a draft, into the editor's system, and the
 * state of the light button back into the map. In the first direction the settings are sanitised,
 * shown, and followed by a shadow rebuild if the light is on, either at once or after the next
 * physics step.
 */
#include "game/editor/view/light_sync.h"

#include "game/editor/core/editor_manager.h"
#include "game/editor/core/editor_system.h"
#include "game/editor/view/editor_camera.h"
#include "game/maps/file/sanitise.h"
#include "game/maps/model/map_model.h"

// The pointer leads into the open map's own data, so it must not be kept once another map is
// opened.
static QD_MapEnvironmentSettings* environment() {
  const auto manager = InEditor_Manager::Instance;
  if (!manager || !manager->CurrentMap) return nullptr;
  return &manager->CurrentMap->scenarioData.MapSettings().environmentSettings;
}

// Returns true if the light is on and needs shadows.
static bool show(QD_MapEnvironmentSettings& settings) {
  InEditor_System& system = *InEditor_System::Instance;
  // The colour comes first because GenerateShadow reads it later. Passing false below leaves the
  // time of the rebuild to the caller.
  system.customLightColor = settings.GetNormalizedAmbientColor();
  system.SetGenerateLight(settings.applyToEditorPreview, false);
  if (!settings.applyToEditorPreview) system.RemoveShadow();
  return settings.applyToEditorPreview;
}

void QD_MapEditorLightingSync::RefreshFromCurrentMap(bool useDelayedShadowRebuild) {
  const auto system = InEditor_System::Instance;
  QD_MapEnvironmentSettings* const settings = environment();
  if (!system || !settings) return;
  QD_MapEnvironmentSettingsSanitizer::Sanitize(*settings, nullptr, QD_MapAutoFixes::On);
  if (!show(*settings)) return;
  if (useDelayedShadowRebuild)
    system->ScheduleGenerateShadowAfterUpdateCC();
  else
    system->GenerateShadow();
}

void QD_MapEditorLightingSync::TryApplyEnvironmentPreview(QD_MapEnvironmentSettings& environment,
                                                          MapPropertiesValidationResult* result) {
  // Sanitising comes before showing, so the preview uses the settings as they are after the
  // automatic fixes.
  QD_MapEnvironmentSettingsSanitizer::Sanitize(environment, result, QD_MapAutoFixes::On);
  if (!InEditor_System::Instance || !show(environment)) return;
  if (InEditor_CameraController::Instance)
    InEditor_System::Instance->ScheduleGenerateShadowAfterUpdateCC();
  else if (result)
    result->Add(MapPropertiesValidationSeverity::Warning,
                "Editor camera controller not found — ambient preview was not applied.");
}

void QD_MapEditorLightingSync::WriteApplyToEditorPreviewToCurrentMap(bool applyToEditorPreview) {
  QD_MapEnvironmentSettings* const settings = environment();
  // An equal value returns early, so the map is marked as changed only by a real change.
  if (!settings || settings->applyToEditorPreview == applyToEditorPreview) return;
  settings->applyToEditorPreview = applyToEditorPreview;
  // No null check is needed here, since environment() has already found both the manager and the
  // map.
  InEditor_Manager::Instance->CurrentMap->MarkEditorSessionDirty();
}
