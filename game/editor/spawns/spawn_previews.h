#pragma once

#include <functional>
#include <memory>

#include "engine/core/ref.h"
#include "game/scenario/actions/action_data.h"

class EditorProperties_Creature;

// Edits a row of a spawn list in the same window as things on the map. The window shows a hidden
// copy of the row's template; closing it writes the changes to the row. Only one preview can be
// open at a time.
struct QD_ScenarioSpawnCreatureEntryPreviewSession {
  using Row = std::shared_ptr<QD_SpawnCreatureEntryData>;

  static bool IsActive();
  static bool TryOpen(const Row& entry, const std::function<void()>& onChanged);
  static Row BoundEntry();  // null: closed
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
  static Row BoundEntry();  // null: closed
  static void NotifyBoundEntryChanged();
  static void CloseAndSync();
  static void CloseAndSyncIfNotTarget(const engine::Ref<engine::SceneObject>& target);
  static void SyncFromPreview();
  static void DisposePreview();
};
