#pragma once

#include <optional>

#include "game/combat/forward.h"
#include "game/scenario/actions/action_data.h"

class EditorProperties_Creature;
class Mob;

// Changes to a creature by a map's scenario, in the editor and when playing.
struct QD_CreatureScenarioPropertiesSnapshotUtility {
  using Snapshot = QD_CreatureScenarioPropertiesSnapshot;
  using Entry = QD_SpawnCreatureEntryData;
  using Root = engine::Ref<engine::SceneObject>;
  using Props = engine::Ref<EditorProperties_Creature>;

  // Settings at a certain time, to detect later changes by the author.
  struct CreaturePropertyBaseline {
    int levelingType = 0;
    int levelVar1 = 0;
    int levelVar2 = 0;
    bool useAutoSize = false;
    int mobPriority = 0;
    int mobUpper = 0;
    int faction = 0;
    engine::Colour customColor{0, 0, 0, 0};
  };
  // The state when a preview was opened.
  struct AtOpen {
    bool propertiesConfigured = false;
    std::optional<CreaturePropertyBaseline> propertyBaseline;
    std::optional<Snapshot> mapBaseline;  // of the placed creature, if it shows one
    bool lootConfigured = false;
  };

  // Replaces fully transparent colours by white.
  static engine::Colour NormalizeCreatureCustomColor(engine::Colour colour);
  static Snapshot CloneSnapshot(const Snapshot& source);
  static void CopyLootFields(const Snapshot& source, Snapshot& target);
  static void ClearLootFields(Snapshot& snapshot) { CopyLootFields({}, snapshot); }
  static void CopyFromEntry(const Entry& entry, Snapshot& snapshot);
  static void CopyToEntry(const Snapshot& snapshot, Entry& entry);

  // From the editor's settings to a snapshot
  static int ReadLevelVar1(const EditorProperties_Creature& props);
  // All 0 if `props` is empty.
  static CreaturePropertyBaseline ReadPropertyBaseline(const Props& props);
  static bool PropertiesMatchBaseline(const Props& props, const CreaturePropertyBaseline& baseline);
  static bool LootMatchesBaseline(const Props& props, const Snapshot& baseline);
  static bool LootMatchesBaseline(const engine::Ref<Mob>& mob, const Snapshot& baseline);
  static void CaptureLootFromEditorProperties(const Props& props, Snapshot& snapshot);
  static void CapturePropertiesFromEditorProperties(const Props& props, Snapshot& snapshot);
  static void CaptureSnapshotFromEditorProperties(const Props& props, Snapshot& snapshot);
  static void CaptureLootFromMob(const engine::Ref<Mob>& mob, Snapshot& snapshot);
  static void CopyFromMapHost(const Root& mapHost, Snapshot& snapshot);

  // From a snapshot to the editor's settings
  static void ApplyToEditorProperties(const Snapshot& snapshot, const Props& props);
  static void ApplySnapshotToEditorProperties(const Props& props, const Snapshot& snapshot);
  static void ApplyLootToMob(const engine::Ref<Mob>& mob, const Snapshot& snapshot);

  // Previews: creatures that only exist to show their settings in the editor
  static Props ResolveEditorProperties(const Root& root);  // empty if it is no monster
  static Props PreparePreviewEditorProperties(const Root& previewRoot, const Snapshot& snapshot);
  static void ApplyLootToPreview(const Root& previewRoot, const Snapshot& snapshot);
  static void ApplyToPreview(const Root& previewRoot, const Snapshot& snapshot);
  // Settings that the author did not change remain unconfigured.
  static void CaptureLootFromPreview(const Root& previewRoot, Snapshot& snapshot,
                                     const AtOpen& atOpen);
  static void CaptureFromPreview(const Root& previewRoot, Snapshot& snapshot, const AtOpen& atOpen);

  // In the game. ApplyToSpawnedCreature does nothing if no properties are configured.
  static void ApplyToSpawnedCreature(const Root& spawnedRoot, const Snapshot& snapshot);
  static void ApplyLevelToCreature(Creature& creature, const Snapshot& snapshot);
  // Applies everything except the level.
  static void ApplyTraitsToCreature(Creature& creature, const Snapshot& snapshot);
  static void ApplyLootToMobAtRuntime(const engine::Ref<Mob>& mob, const Snapshot& snapshot);
};

// Makes a creature inactive, so that it can be shown as a preview.
struct QD_EditorCreaturePreviewUtility {
  using Root = engine::Ref<engine::SceneObject>;

  static void PrepareInstance(const Root& root);
  static void StripPathfinding(const Root& root);
  static void TeardownInstance(const Root& root) { StripPathfinding(root); }
};
