#pragma once

#include <string>

#include "game/scenario/actions/action_data.h"

class Container;
class EditorProperties_Creature;
class Mob;

// Applies the settings of a spawn list's row to the creatures that it creates.
struct QD_ScenarioSpawnCreatureEntryPropertiesUtility {
  using Entry = QD_SpawnCreatureEntryData;
  using Root = engine::Ref<engine::SceneObject>;

  static void CopyPropertiesFields(const Entry& source, Entry& target);
  static void ApplyEntryToSpawnedCreature(const Root& spawnedRoot, const Entry& entry);

  // For previews in the editor
  static void ApplyEntryToPreview(const Root& previewRoot, const Entry& entry);
  static engine::Ref<EditorProperties_Creature> PreparePreviewEditorProperties(
      const Root& previewRoot, const Entry& entry);
  static void CaptureEntryFromPreview(const Root& previewRoot, Entry& entry);
};

// Guaranteed loot of these creatures.
struct QD_ScenarioSpawnCreatureEntryLootUtility {
  using Entry = QD_SpawnCreatureEntryData;
  using Root = engine::Ref<engine::SceneObject>;

  static void CopyLootFields(const Entry& source, Entry& target);
  static bool PrefabHasMob(const std::string& prefabPath);
  static bool PrefabHasCreature(const std::string& prefabPath);
  static void ApplyEntryToMob(const engine::Ref<Mob>& mob, const Entry& entry);

  // For previews in the editor
  static void ApplyEntryToPreview(const Root& previewRoot, const Entry& entry);
  static void CaptureEntryFromPreview(const Root& previewRoot, Entry& entry);
};

// Guaranteed loot of containers in a row of objects. Other settings are in object_override.h.
struct QD_ScenarioSpawnObjectEntryLootUtility {
  using Entry = QD_SpawnObjectEntryData;

  static void CopyLootFields(const Entry& source, Entry& target);  // also their health
  static bool PrefabHasContainer(const std::string& prefabPath);
  static void ApplyLootEntryToContainer(const engine::Ref<Container>& container,
                                        const Entry& entry);
};
