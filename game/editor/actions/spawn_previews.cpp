/*
 * Lets the creature or the container of a spawn entry be edited in the ordinary properties
 * windows, by way of a temporary copy of its prefab. TryOpen closes the other sessions, spawns the
 * copy, fills it from the entry and records how things stood at that moment. SyncFromPreview
 * writes the copy back into the entry and reports the change, and DisposePreview destroys the
 * copy. Syncing has to come first, because disposing also forgets the entry. The sessions are
 * file-wide globals, one for creatures and one for objects.
 */
#include "game/editor/actions/spawn_previews.h"

#include <optional>
#include <utility>

#include "engine/core/log.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/trimmed.h"
#include "game/dungeon/objects/container.h"
#include "game/editor/actions/previews.h"
#include "game/editor/core/editor_system.h"
#include "game/editor/properties/creature_window.h"
#include "game/editor/properties/object_window.h"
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
using Window = Ref<InEditor_UI_DynamicEditorFormWindow>;

namespace {

// One open preview. A default Session means that nothing is open, and IsActive tests only the
// host.
template <class Row, class AtOpen>
struct Session {
  Ref<SceneObject> host;  // of the hidden copy
  Row entry;
  std::function<void()> onChanged;
  // Taken in TryOpen and needed again at the sync, to compare with the state before the user's
  // edits.
  AtOpen atOpen;

  // The copy is the host's first child. Null without a session or before the spawn, so callers
  // must test it.
  Ref<SceneObject> preview() const { return host && host->childCount() ? host->child(0) : nullptr; }
};

Session<Creatures::Row, CreatureOverrides::AtOpen> creature;
Session<Objects::Row, ObjectOverrides::AtOpen> object;

// A null entry and a blank path both give "", which TryOpen refuses.
std::string pathOf(const auto& entry) {
  return entry ? std::string(engine::texts::trimmed(entry->prefabPath)) : "";
}

void changed(const auto& session) {
  if (session.onChanged) session.onChanged();
}

// Its close button then writes the preview back before it closes.
template <class Preview>
void intercept(const Window& window) {
  window->SetCloseInterceptor([] {
    Preview::SyncFromPreview();
    Preview::DisposePreview();
    return true;
  });
}

// Ends a session from code instead of from the window's close button. The interceptor is removed
// as well, or it would stay on the window and run at a later close. Without a window the entry is
// still written back.
template <class Preview>
void close(const Window& window) {
  if (!Preview::IsActive()) return;
  Preview::SyncFromPreview();
  Preview::DisposePreview();
  if (window) window->ClearCloseInterceptor();
}

Window creatureWindow() {
  if (!InEditor_System::Instance) return {};
  return InEditor_System::Instance->CreaturePreferences;
}
Window objectWindow() {
  if (!InEditor_System::Instance) return {};
  return InEditor_System::Instance->Window_ObjectPreferences;
}

}  // namespace

// --- Creatures ---

bool Creatures::IsActive() { return bool(creature.host); }
Creatures::Row Creatures::BoundEntry() { return creature.entry; }
void Creatures::NotifyBoundEntryChanged() { changed(creature); }

// Path and component are checked before anything is closed, so a refused prefab leaves an open
// session untouched. A failure further down comes too late for that: the earlier sessions are
// closed by then.
bool Creatures::TryOpen(const Row& entry, const std::function<void()>& onChanged) {
  const std::string path = pathOf(entry);
  if (path.empty()) return false;
  if (!Loot::PrefabHasCreature(path)) {
    engine::log::warning("[SpawnCreature] Prefab has no Creature component: " + path);
    return false;
  }
  // Must precede the assignment to the global below, which would otherwise drop the old host
  // without a sync and without destroying it.
  CloseAndSync();
  Objects::CloseAndSync();
  QD_ScenarioEditCreaturePropertiesPreviewSession::CloseAndSync();
  QD_ScenarioEditObjectPropertiesPreviewSession::CloseAndSync();

  creature = {engine::createObject("QD_SpawnCreatureEntryPreview"), entry, onChanged, {}};
  // Inactive before the spawn, so the copy never becomes active under it. Lookups in the copy
  // therefore have to include inactive objects.
  creature.host->setActive(false);
  const auto preview = engine::spawn(SavingObject::LoadPrefabFromStoredPath(path), creature.host);
  preview->localPosition({});
  QD_EditorCreaturePreviewUtility::PrepareInstance(preview);
  Loot::ApplyEntryToPreview(preview, *entry);
  const auto settings = Properties::PreparePreviewEditorProperties(preview, *entry);
  const Window window = creatureWindow();
  // Nothing has been synced and no interceptor is set yet, so disposing is enough to leave the
  // entry as it was.
  if (!settings || !window) {
    DisposePreview();
    return false;
  }
  settings->EnsureCreatureResolved();
  creature.atOpen.propertiesConfigured = entry->creaturePropertiesConfigured;
  // Read after the entry has been applied and before the window opens, so that only the user's
  // edits can differ from it.
  creature.atOpen.propertyBaseline = CreatureOverrides::ReadPropertyBaseline(settings);
  intercept<Creatures>(window);
  InEditor_System::Instance->ShowProperties(settings);
  return true;
}

void Creatures::SyncFromPreview() {
  const auto preview = creature.preview();
  if (!preview || !creature.entry) return;
  Loot::CaptureEntryFromPreview(preview, *creature.entry);
  const auto settings = preview->getInChildren<EditorProperties_Creature>(Inactive::Include);
  const CreatureOverrides::AtOpen& atOpen = creature.atOpen;
  // An entry that already had its own properties keeps having them. Otherwise they are captured
  // only if they differ from the baseline: whoever opens an unconfigured creature and changes only
  // its loot leaves creaturePropertiesConfigured false.
  if (atOpen.propertiesConfigured ||
      (settings && !CreatureOverrides::PropertiesMatchBaseline(settings, *atOpen.propertyBaseline)))
    Properties::CaptureEntryFromPreview(preview, *creature.entry);
  else
    creature.entry->creaturePropertiesConfigured = false;
  // Runs while the session still exists, so the listener can still ask for BoundEntry.
  changed(creature);
}

void Creatures::DisposePreview() {
  // The global is emptied before the teardown, so IsActive is already false during it. Without a
  // session the host is null and nothing is destroyed.
  const auto host = std::exchange(creature, {}).host;
  QD_EditorCreaturePreviewUtility::TeardownInstance(host);
  if (host) engine::destroy(host);
}

void Creatures::CloseAndSync() { close<Creatures>(creatureWindow()); }

// Only the copy itself as the target keeps the session open; a null target closes it too.
void Creatures::CloseAndSyncIfNotTarget(const Ref<EditorProperties_Creature>& target) {
  const auto preview = creature.preview();
  if (!target || !preview || preview != &target->object()) CloseAndSync();
}

// --- Objects ---

bool Objects::IsActive() { return bool(object.host); }
Objects::Row Objects::BoundEntry() { return object.entry; }
void Objects::NotifyBoundEntryChanged() { changed(object); }

bool Objects::TryOpen(const Row& entry, const std::function<void()>& onChanged) {
  const std::string path = pathOf(entry);
  if (path.empty()) return false;
  if (!QD_ScenarioSpawnObjectEntryLootUtility::PrefabHasContainer(path)) {
    engine::log::warning("[SpawnObject] Prefab has no Container component: " + path);
    return false;
  }
  CloseAndSync();
  Creatures::CloseAndSync();
  QD_ScenarioEditCreaturePropertiesPreviewSession::CloseAndSync();
  QD_ScenarioEditObjectPropertiesPreviewSession::CloseAndSync();

  object = {engine::createObject("QD_SpawnObjectEntryPreview"), entry, onChanged, {}};
  const auto preview = engine::spawn(SavingObject::LoadPrefabFromStoredPath(path), object.host);
  preview->localPosition({});
  ObjectOverrides::ApplyEntryToPreview(preview, *entry);
  object.atOpen.containerHpConfigured = entry->containerHpConfigured;
  // The baseline stays unset if the copy has no container.
  if (const auto container = preview->getInChildren<Container>(Inactive::Include))
    object.atOpen.propertyBaseline = ObjectOverrides::ReadPropertyBaseline(container);
  const Window window = objectWindow();
  if (!window) {
    DisposePreview();
    return false;
  }
  intercept<Objects>(window);
  InEditor_System::Instance->ShowProperties(preview);
  return true;
}

void Objects::SyncFromPreview() {
  const auto preview = object.preview();
  if (!preview || !object.entry) return;
  ObjectOverrides::CaptureEntryFromPreview(preview, *object.entry, object.atOpen);
  changed(object);
}

void Objects::DisposePreview() {
  if (const auto host = std::exchange(object, {}).host) engine::destroy(host);
}

void Objects::CloseAndSync() { close<Objects>(objectWindow()); }

// Here the target is the copy itself, not a component on it as for creatures.
void Objects::CloseAndSyncIfNotTarget(const Ref<SceneObject>& target) {
  if (!target || object.preview() != target) CloseAndSync();
}
