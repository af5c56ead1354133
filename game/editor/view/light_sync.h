#pragma once

class MapPropertiesValidationResult;
struct QD_MapEnvironmentSettings;

// Keeps the editor's light and that of the open map the same.
struct QD_MapEditorLightingSync {
  static void RefreshFromCurrentMap(bool useDelayedShadowRebuild);
  // Settings that were applied, and those that an author only tries out. The result may be none.
  static void TryApplyEnvironmentPreview(QD_MapEnvironmentSettings& environment,
                                         MapPropertiesValidationResult* result);
  static void TryApplyDraftPreview(QD_MapEnvironmentSettings& environment) {
    TryApplyEnvironmentPreview(environment, nullptr);
  }
  static void WriteApplyToEditorPreviewToCurrentMap(bool applyToEditorPreview);
};
