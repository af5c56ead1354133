/*
 * Moves creature settings, loot and object settings between the rows of a spawn list, editor
 * previews and spawned objects. For creatures, each row is first turned into a Snapshot, and the
 * shared snapshot utility does the work on it. Properties and loot travel in the same snapshot, so
 * a method that changes one half first fills in the other from the row that is to be overwritten.
 */
#include "game/maps/placed/spawn_entry.h"

#include "engine/scene/scene_object.h"
#include "engine/storage/trimmed.h"
#include "game/dungeon/objects/container.h"
#include "game/maps/placed/creature_override.h"
#include "game/maps/placed/object_override.h"
#include "game/monsters/mob.h"
#include "game/monsters/saveable.h"

using engine::Ref;
using Inactive = engine::SceneObject::Inactive;
using Creatures = QD_CreatureScenarioPropertiesSnapshotUtility;
using Snapshot = Creatures::Snapshot;
using Properties = QD_ScenarioSpawnCreatureEntryPropertiesUtility;
using Loot = QD_ScenarioSpawnCreatureEntryLootUtility;
using Objects = QD_ScenarioSpawnObjectEntryLootUtility;

namespace {

Snapshot snapshotOf(const QD_SpawnCreatureEntryData& entry) {
  Snapshot snapshot;
  Creatures::CopyFromEntry(entry, snapshot);
  return snapshot;
}

template <class Part>
bool prefabHas(const std::string& prefabPath) {
  // The stored path is trimmed before loading, and a prefab that cannot be loaded counts as
  // lacking the part. Inactive children are searched too, so a part that is switched off in the
  // prefab is still found.
  const auto model =
      SavingObject::LoadPrefabFromStoredPath(std::string(engine::texts::trimmed(prefabPath)));
  return model && model->getInChildren<Part>(Inactive::Include);
}

}  // namespace

// --- Properties of creatures ---

void Properties::CopyPropertiesFields(const Entry& source, Entry& target) {
  // Everything starts from the source, then the target's own loot is laid over it. Without that
  // step, writing the snapshot back would replace the target's loot with the source's.
  Snapshot snapshot = snapshotOf(source);
  Creatures::CopyLootFields(snapshotOf(target), snapshot);
  Creatures::CopyToEntry(snapshot, target);
}

void Properties::ApplyEntryToSpawnedCreature(const Root& spawnedRoot, const Entry& entry) {
  Creatures::ApplyToSpawnedCreature(spawnedRoot, snapshotOf(entry));
}

void Properties::ApplyEntryToPreview(const Root& previewRoot, const Entry& entry) {
  // A preview is left as it is until the row's properties have been configured, whereas a spawned
  // creature gets the row's snapshot without this check.
  if (entry.creaturePropertiesConfigured) Creatures::ApplyToPreview(previewRoot, snapshotOf(entry));
}

Ref<EditorProperties_Creature> Properties::PreparePreviewEditorProperties(const Root& previewRoot,
                                                                          const Entry& entry) {
  return Creatures::PreparePreviewEditorProperties(previewRoot, snapshotOf(entry));
}

void Properties::CaptureEntryFromPreview(const Root& previewRoot, Entry& entry) {
  if (!previewRoot) return;
  Snapshot snapshot;
  Creatures::CaptureFromPreview(previewRoot, snapshot, {.propertiesConfigured = true});
  // The loot comes from the row, not from the preview, because CopyToEntry writes the whole
  // snapshot and would otherwise overwrite the loot already stored there.
  Creatures::CopyLootFields(snapshotOf(entry), snapshot);
  Creatures::CopyToEntry(snapshot, entry);
}

// --- Loot of creatures ---

void Loot::CopyLootFields(const Entry& source, Entry& target) {
  // The mirror image of CopyPropertiesFields: the target's snapshot is the base, and just the loot
  // is taken from the source.
  Snapshot snapshot = snapshotOf(target);
  Creatures::CopyLootFields(snapshotOf(source), snapshot);
  Creatures::CopyToEntry(snapshot, target);
}

bool Loot::PrefabHasMob(const std::string& prefabPath) { return prefabHas<Mob>(prefabPath); }

bool Loot::PrefabHasCreature(const std::string& prefabPath) {
  return prefabHas<Creature>(prefabPath);
}

void Loot::ApplyEntryToMob(const Ref<Mob>& mob, const Entry& entry) {
  Creatures::ApplyLootToMob(mob, snapshotOf(entry));
}

void Loot::ApplyEntryToPreview(const Root& previewRoot, const Entry& entry) {
  Creatures::ApplyLootToPreview(previewRoot, snapshotOf(entry));
}

void Loot::CaptureEntryFromPreview(const Root& previewRoot, Entry& entry) {
  // Begins with the row's present values instead of an empty snapshot, so that what the loot
  // capture does not touch is written back unchanged.
  Snapshot snapshot = snapshotOf(entry);
  Creatures::CaptureLootFromPreview(previewRoot, snapshot, {});
  Creatures::CopyToEntry(snapshot, entry);
}

// --- Objects ---

void Objects::CopyLootFields(const Entry& source, Entry& target) {
  QD_ObjectScenarioPropertiesSnapshot snapshot;
  QD_ObjectScenarioPropertiesSnapshotUtility::CopyFromEntry(source, snapshot);
  QD_ObjectScenarioPropertiesSnapshotUtility::CopyToEntry(snapshot, target);
}

bool Objects::PrefabHasContainer(const std::string& prefabPath) {
  return prefabHas<Container>(prefabPath);
}

void Objects::ApplyLootEntryToContainer(const Ref<Container>& container, const Entry& entry) {
  QD_ContainerGuaranteedLootUtility::ApplyMapSaveData(
      container, entry.containerGuaranteedLootEnabled, entry.containerGuaranteedLootEntries,
      entry.containerGuaranteedLootPickMode, entry.containerGuaranteedLootFixedCount);
}
