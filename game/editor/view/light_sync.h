#pragma once

class MapPropertiesValidationResult;
struct QD_MapEnvironmentSettings;

// Keeps the editor's lighting consistent with the open map's settings.
struct QD_MapEditorLightingSync {
  static void RefreshFromCurrentMap(bool useDelayedShadowRebuild);
  // The first is for applied settings, the second for a preview of a draft. `result` may be null.
  static void TryApplyEnvironmentPreview(QD_MapEnvironmentSettings& environment,
                                         MapPropertiesValidationResult* result);
  static void TryApplyDraftPreview(QD_MapEnvironmentSettings& environment) {
    TryApplyEnvironmentPreview(environment, nullptr);
  }
  static void WriteApplyToEditorPreviewToCurrentMap(bool applyToEditorPreview);
};
