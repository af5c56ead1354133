#pragma once

#include <string>

#include "game/scenario/actions/action_data.h"

class Container;
class EditorProperties_Creature;
class Mob;

// What a row of a spawn list changes in the creatures that it makes.
struct QD_ScenarioSpawnCreatureEntryPropertiesUtility {
  using Entry = QD_SpawnCreatureEntryData;
  using Root = engine::Ref<engine::SceneObject>;

  static void CopyPropertiesFields(const Entry& source, Entry& target);
  static void ApplyEntryToSpawnedCreature(const Root& spawnedRoot, const Entry& entry);

  // The editor's previews
  static void ApplyEntryToPreview(const Root& previewRoot, const Entry& entry);
  static engine::Ref<EditorProperties_Creature> PreparePreviewEditorProperties(
      const Root& previewRoot, const Entry& entry);
  static void CaptureEntryFromPreview(const Root& previewRoot, Entry& entry);
};

// What those creatures leave when they die.
struct QD_ScenarioSpawnCreatureEntryLootUtility {
  using Entry = QD_SpawnCreatureEntryData;
  using Root = engine::Ref<engine::SceneObject>;

  static void CopyLootFields(const Entry& source, Entry& target);
  static bool PrefabHasMob(const std::string& prefabPath);
  static bool PrefabHasCreature(const std::string& prefabPath);
  static void ApplyEntryToMob(const engine::Ref<Mob>& mob, const Entry& entry);

  // The editor's previews
  static void ApplyEntryToPreview(const Root& previewRoot, const Entry& entry);
  static void CaptureEntryFromPreview(const Root& previewRoot, Entry& entry);
};

// What the containers of a row of objects hold. The rest is in the object's own utility.
struct QD_ScenarioSpawnObjectEntryLootUtility {
  using Entry = QD_SpawnObjectEntryData;

  static void CopyLootFields(const Entry& source, Entry& target);  // and their health
  static bool PrefabHasContainer(const std::string& prefabPath);
  static void ApplyLootEntryToContainer(const engine::Ref<Container>& container,
                                        const Entry& entry);
};
