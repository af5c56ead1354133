#include "game/editor/spawns/spawn_previews.h"

#include <optional>
#include <utility>

#include "engine/core/log.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/trimmed.h"
#include "game/dungeon/objects/container.h"
#include "game/editor/actions/preview_session.h"
#include "game/editor/core/editor_system.h"
#include "game/maps/placed/creature_override.h"
#include "game/maps/placed/object_override.h"
#include "game/maps/placed/placed_settings.h"
#include "game/maps/placed/spawn_entry.h"
#include "game/monsters/saveable.h"

using engine::Ref;
using engine::SceneObject;
using Inactive = SceneObject::Inactive;
using Creatures = QD_ScenarioSpawnCreatureEntryPreviewSession;
using Objects = QD_ScenarioSpawnObjectEntryPreviewSession;
using CreatureOverrides = QD_CreatureScenarioPropertiesSnapshotUtility;
using ObjectOverrides = QD_ObjectScenarioPropertiesSnapshotUtility;
using Properties = QD_ScenarioSpawnCreatureEntryPropertiesUtility;
using Loot = QD_ScenarioSpawnCreatureEntryLootUtility;

namespace {

previews::Session<Creatures::Row, CreatureOverrides::AtOpen> creature;
previews::Session<Objects::Row, ObjectOverrides::AtOpen> object;

std::string pathOf(const auto& entry) {
  return entry ? std::string(engine::texts::trimmed(entry->prefabPath)) : "";
}

}  // namespace

// --- Creatures ---

bool Creatures::IsActive() { return bool(creature.host); }
Creatures::Row Creatures::BoundEntry() { return creature.bound; }
void Creatures::NotifyBoundEntryChanged() { creature.changed(); }

bool Creatures::TryOpen(const Row& entry, const std::function<void()>& onChanged) {
  const std::string path = pathOf(entry);
  if (!previews::isCreature(path, "[SpawnCreature]")) return false;
  previews::closeAll();

  creature = {previews::makeHost("QD_SpawnCreatureEntryPreview"), entry, onChanged, {}};
  const auto preview = previews::copyCreature(path, creature.host);
  Loot::ApplyEntryToPreview(preview, *entry);
  const auto settings = Properties::PreparePreviewEditorProperties(preview, *entry);
  creature.atOpen.propertiesConfigured = entry->creaturePropertiesConfigured;
  creature.atOpen.propertyBaseline = CreatureOverrides::ReadPropertyBaseline(settings);
  return previews::showCreature<Creatures>(settings);
}

void Creatures::SyncFromPreview() {
  const auto preview = creature.preview();
  if (!preview || !creature.bound) return;
  Loot::CaptureEntryFromPreview(preview, *creature.bound);
  const auto settings = preview->getInChildren<EditorProperties_Creature>(Inactive::Include);
  const CreatureOverrides::AtOpen& atOpen = creature.atOpen;
  if (atOpen.propertiesConfigured ||
      (settings && !CreatureOverrides::PropertiesMatchBaseline(settings, *atOpen.propertyBaseline)))
    Properties::CaptureEntryFromPreview(preview, *creature.bound);
  else
    creature.bound->creaturePropertiesConfigured = false;
  creature.changed();
}

void Creatures::DisposePreview() {
  QD_EditorCreaturePreviewUtility::TeardownInstance(creature.host);
  creature.end();
}

void Creatures::CloseAndSync() { previews::close<Creatures>(previews::creatureWindow()); }

void Creatures::CloseAndSyncIfNotTarget(const Ref<EditorProperties_Creature>& target) {
  if (!creature.shows(target)) CloseAndSync();
}

// --- Objects ---

bool Objects::IsActive() { return bool(object.host); }
Objects::Row Objects::BoundEntry() { return object.bound; }
void Objects::NotifyBoundEntryChanged() { object.changed(); }

bool Objects::TryOpen(const Row& entry, const std::function<void()>& onChanged) {
  const std::string path = pathOf(entry);
  if (path.empty()) return false;
  if (!QD_ScenarioSpawnObjectEntryLootUtility::PrefabHasContainer(path)) {
    engine::log::warning("[SpawnObject] Prefab has no Container component: " + path);
    return false;
  }
  previews::closeAll();

  object = {previews::makeHost("QD_SpawnObjectEntryPreview"), entry, onChanged, {}};
  const auto preview = engine::spawn(SavingObject::LoadPrefabFromStoredPath(path), object.host);
  preview->localPosition({});
  ObjectOverrides::ApplyEntryToPreview(preview, *entry);
  object.atOpen.containerHpConfigured = entry->containerHpConfigured;
  if (const auto container = preview->getInChildren<Container>(Inactive::Include))
    object.atOpen.propertyBaseline = ObjectOverrides::ReadPropertyBaseline(container);
  return previews::showObject<Objects>(preview);
}

void Objects::SyncFromPreview() {
  const auto preview = object.preview();
  if (!preview || !object.bound) return;
  ObjectOverrides::CaptureEntryFromPreview(preview, *object.bound, object.atOpen);
  object.changed();
}

void Objects::DisposePreview() { object.end(); }

void Objects::CloseAndSync() { previews::close<Objects>(previews::objectWindow()); }

void Objects::CloseAndSyncIfNotTarget(const Ref<SceneObject>& target) {
  if (!object.shows(target)) CloseAndSync();
}
