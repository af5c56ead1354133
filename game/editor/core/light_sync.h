#pragma once

// Keeps the editor's light and that of the open map the same.
struct QD_MapEditorLightingSync {
  static void RefreshFromCurrentMap(bool useDelayedShadowRebuild);
  static void WriteApplyToEditorPreviewToCurrentMap(bool applyToEditorPreview);
};
