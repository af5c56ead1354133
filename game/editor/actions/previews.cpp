#include "game/editor/actions/previews.h"

#include "engine/core/log.h"
#include "engine/storage/trimmed.h"
#include "game/dungeon/objects/container.h"
#include "game/editor/actions/preview_session.h"
#include "game/editor/core/editor_system.h"
#include "game/editor/properties/creature_window.h"
#include "game/editor/properties/object_window.h"
#include "game/editor/spawns/spawn_previews.h"
#include "game/maps/placed/creature_override.h"
#include "game/maps/placed/death_loot.h"
#include "game/maps/placed/loot_values.h"
#include "game/maps/placed/object_override.h"
#include "game/maps/placed/placed_settings.h"
#include "game/maps/placed/spawn_entry.h"
#include "game/monsters/mob.h"
#include "game/monsters/saveable.h"

using engine::Ref;
using engine::SceneObject;
using Inactive = SceneObject::Inactive;
using Creatures = QD_ScenarioEditCreaturePropertiesPreviewSession;
using Objects = QD_ScenarioEditObjectPropertiesPreviewSession;
using CreatureOverrides = QD_CreatureScenarioPropertiesSnapshotUtility;
using ObjectOverrides = QD_ObjectScenarioPropertiesSnapshotUtility;
using Settings = Ref<EditorProperties_Creature>;

// --- Shared ---

previews::Window previews::creatureWindow() {
  if (!InEditor_System::Instance) return {};
  return InEditor_System::Instance->CreaturePreferences;
}

previews::Window previews::objectWindow() {
  if (!InEditor_System::Instance) return {};
  return InEditor_System::Instance->Window_ObjectPreferences;
}

Ref<SceneObject> previews::makeHost(const char* name) {
  const auto host = engine::createObject(name);
  host->setIsolated(true);
  return host;
}

void previews::closeAll() {
  Creatures::CloseAndSync();
  QD_ScenarioSpawnCreatureEntryPreviewSession::CloseAndSync();
  QD_ScenarioSpawnObjectEntryPreviewSession::CloseAndSync();
  Objects::CloseAndSync();
}

void previews::dropAll() {
  Creatures::DisposePreview();
  QD_ScenarioSpawnCreatureEntryPreviewSession::DisposePreview();
  QD_ScenarioSpawnObjectEntryPreviewSession::DisposePreview();
  Objects::DisposePreview();
}

bool previews::isCreature(const std::string& path, const char* tag) {
  if (path.empty()) return false;
  if (QD_ScenarioSpawnCreatureEntryLootUtility::PrefabHasCreature(path)) return true;
  engine::log::warning(std::string(tag) + " Prefab has no Creature component: " + path);
  return false;
}

Ref<SceneObject> previews::copyCreature(const std::string& path, const Ref<SceneObject>& host) {
  host->setActive(false);
  const auto copy = engine::spawn(SavingObject::LoadPrefabFromStoredPath(path), host);
  copy->localPosition({});
  QD_EditorCreaturePreviewUtility::PrepareInstance(copy);
  return copy;
}

namespace {

previews::Session<Creatures::Snapshot, CreatureOverrides::AtOpen> creature;
previews::Session<Objects::Snapshot, ObjectOverrides::AtOpen> object;

Settings settingsOf(const Ref<SceneObject>& root) {
  if (const auto own = root->get<EditorProperties_Creature>()) return own;
  const auto mob = root->getInChildren<Mob>(Inactive::Include);
  return mob ? QD_CreatureGuaranteedLootUtility::EnsureEditorProperties(root, mob) : Settings();
}

// Makes the preview look like the creature on the map, including the action's earlier changes.
Settings prepareLike(const Ref<SceneObject>& mapHost, const Ref<SceneObject>& preview) {
  const auto& snapshot = *creature.bound;
  auto& placed = creature.atOpen.mapBaseline.emplace();
  CreatureOverrides::CopyFromMapHost(mapHost, placed);
  if (const Settings settings = settingsOf(mapHost))
    creature.atOpen.propertyBaseline = CreatureOverrides::ReadPropertyBaseline(settings);
  auto shown = snapshot.creaturePropertiesConfigured ? snapshot : placed;
  CreatureOverrides::CopyLootFields(snapshot.hasLoot() ? snapshot : placed, shown);
  CreatureOverrides::ApplyToPreview(preview, shown);
  return settingsOf(preview);
}

Settings prepareAlone(const Ref<SceneObject>& preview) {
  const Settings settings =
      CreatureOverrides::PreparePreviewEditorProperties(preview, *creature.bound);
  if (settings)
    creature.atOpen.propertyBaseline = CreatureOverrides::ReadPropertyBaseline(settings);
  return settings;
}

void readContainerBaseline(const Ref<SceneObject>& root) {
  if (const auto container = root->getInChildren<Container>(Inactive::Include))
    object.atOpen.propertyBaseline = ObjectOverrides::ReadPropertyBaseline(container);
}

}  // namespace

// --- Creatures ---

bool Creatures::IsActive() { return bool(creature.host); }

bool Creatures::TryOpen(const std::string& prefabPath, const Snapshot& snapshot,
                        const std::function<void()>& onChanged, const Ref<SceneObject>& mapHost,
                        const Prepare& asSpawned) {
  const std::string path(engine::texts::trimmed(prefabPath));
  if (!snapshot || !previews::isCreature(path, "[EditCreature]")) return false;
  previews::closeAll();

  creature = {previews::makeHost("QD_EditCreaturePropertiesPreview"), snapshot, onChanged, {}};
  creature.atOpen.propertiesConfigured = snapshot->creaturePropertiesConfigured;
  creature.atOpen.lootConfigured = snapshot->hasLoot();
  const auto preview = previews::copyCreature(path, creature.host);
  if (asSpawned) asSpawned(preview);
  const auto& known = asSpawned ? preview : mapHost;
  return previews::showCreature<Creatures>(known ? prepareLike(known, preview)
                                                 : prepareAlone(preview));
}

void Creatures::SyncFromPreview() {
  const auto preview = creature.preview();
  if (!preview || !creature.bound) return;
  CreatureOverrides::CaptureFromPreview(preview, *creature.bound, creature.atOpen);
  creature.changed();
}

void Creatures::DisposePreview() {
  QD_EditorCreaturePreviewUtility::TeardownInstance(creature.host);
  creature.end();
}

void Creatures::CloseAndSync() { previews::close<Creatures>(previews::creatureWindow()); }

void Creatures::CloseAndSyncIfNotTarget(const Settings& target) {
  if (!creature.shows(target)) CloseAndSync();
}

// --- Objects ---

bool Objects::IsActive() { return bool(object.host); }

bool Objects::TryOpen(const std::string& prefabPath, const Snapshot& snapshot,
                      const std::function<void()>& onChanged, const Ref<SceneObject>& mapHost) {
  const std::string path(engine::texts::trimmed(prefabPath));
  if (!snapshot || path.empty()) return false;
  previews::closeAll();
  const auto model = SavingObject::LoadPrefabFromStoredPath(path);
  if (!model) {
    engine::log::warning("[EditObject] Prefab not found in Resources: " + path);
    return false;
  }

  object = {previews::makeHost("QD_EditObjectPropertiesPreview"), snapshot, onChanged, {}};
  object.atOpen.containerHpConfigured = snapshot->containerHpConfigured;
  object.atOpen.lootConfigured = snapshot->hasLoot();
  object.atOpen.spriteColorConfigured = snapshot->objectSpriteColorConfigured;
  object.atOpen.lightColorConfigured = snapshot->objectLightColorConfigured;
  const auto preview = engine::spawn(model, object.host);
  preview->localPosition({});
  if (mapHost) {
    ObjectOverrides::CopyFromMapHost(mapHost, object.atOpen.mapBaseline.emplace());
    ObjectOverrides::ApplyMapHostBaselineToPreview(preview, mapHost);
    readContainerBaseline(mapHost);
  }
  ObjectOverrides::CaptureTrapDamageToSnapshot(preview, object.atOpen.trap);
  ObjectOverrides::CaptureTrapAnimationToSnapshot(preview, object.atOpen.trap);
  const auto looks = ObjectOverrides::ReadVisualPropertyBaseline(preview);
  if (looks.hasSpriteColor || looks.hasLightColor) object.atOpen.visualBaseline = looks;
  if (snapshot->HasAnyConfigured()) {
    auto shown = *snapshot;
    if (mapHost && !snapshot->hasLoot()) lootOf(shown) = lootOf(*object.atOpen.mapBaseline);
    ObjectOverrides::ApplyToPreview(preview, shown);
  }
  if (!mapHost) readContainerBaseline(preview);
  return previews::showObject<Objects>(preview);
}

void Objects::SyncFromPreview() {
  const auto preview = object.preview();
  if (!preview || !object.bound) return;
  ObjectOverrides::CaptureFromPreview(preview, *object.bound, object.atOpen);
  object.changed();
}

void Objects::DisposePreview() { object.end(); }

void Objects::CloseAndSync() { previews::close<Objects>(previews::objectWindow()); }

void Objects::CloseAndSyncIfNotTarget(const Ref<SceneObject>& target) {
  if (!object.shows(target)) CloseAndSync();
}
