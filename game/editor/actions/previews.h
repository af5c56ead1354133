#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/core/ref.h"
#include "game/scenario/actions/action_data.h"

class EditorProperties_Creature;

// Edits the properties that an action changes in a creature, in the same window as for creatures on
// the map. The window shows a hidden copy; closing it writes the changes to the snapshot. `mapHost`
// is the creature on the map that the action selects, or empty. `asSpawned` gives the copy of a
// spawned creature the properties that it will have by then.
struct QD_ScenarioEditCreaturePropertiesPreviewSession {
  using Snapshot = std::shared_ptr<QD_CreatureScenarioPropertiesSnapshot>;
  using Prepare = std::function<void(const engine::Ref<engine::SceneObject>& copy)>;

  static bool IsActive();
  static bool TryOpen(const std::string& prefabPath, const Snapshot& snapshot,
                      const std::function<void()>& onChanged,
                      const engine::Ref<engine::SceneObject>& mapHost,
                      const Prepare& asSpawned = {});
  static void CloseAndSync();
  static void CloseAndSyncIfNotTarget(const engine::Ref<EditorProperties_Creature>& target);
  static void SyncFromPreview();
  static void DisposePreview();
};

// The same for objects.
struct QD_ScenarioEditObjectPropertiesPreviewSession {
  using Snapshot = std::shared_ptr<QD_ObjectScenarioPropertiesSnapshot>;

  static bool IsActive();
  static bool TryOpen(const std::string& prefabPath, const Snapshot& snapshot,
                      const std::function<void()>& onChanged,
                      const engine::Ref<engine::SceneObject>& mapHost);
  static void CloseAndSync();
  static void CloseAndSyncIfNotTarget(const engine::Ref<engine::SceneObject>& target);
  static void SyncFromPreview();
  static void DisposePreview();
};
