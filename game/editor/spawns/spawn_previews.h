#pragma once

#include <functional>
#include <memory>

#include "engine/core/ref.h"
#include "game/scenario/actions/action_data.h"

class EditorProperties_Creature;

// Lets an author edit a row of a spawn list in the window that placed things have: it shows a
// hidden copy of the row's template, and closing it writes the changes into the row. Only one
// preview is open at a time.
struct QD_ScenarioSpawnCreatureEntryPreviewSession {
  using Row = std::shared_ptr<QD_SpawnCreatureEntryData>;

  static bool IsActive();
  static bool TryOpen(const Row& entry, const std::function<void()>& onChanged);
  static Row BoundEntry();  // none: closed
  static void NotifyBoundEntryChanged();
  static void CloseAndSync();
  static void CloseAndSyncIfNotTarget(const engine::Ref<EditorProperties_Creature>& target);
  static void SyncFromPreview();
  static void DisposePreview();
};

struct QD_ScenarioSpawnObjectEntryPreviewSession {
  using Row = std::shared_ptr<QD_SpawnObjectEntryData>;

  static bool IsActive();
  static bool TryOpen(const Row& entry, const std::function<void()>& onChanged);
  static Row BoundEntry();  // none: closed
  static void NotifyBoundEntryChanged();
  static void CloseAndSync();
  static void CloseAndSyncIfNotTarget(const engine::Ref<engine::SceneObject>& target);
  static void SyncFromPreview();
  static void DisposePreview();
};
