// QuarrydeepMap: saves the content of the editor's scene.
#include <algorithm>
#include <set>

#include "engine/core/log.h"
#include "engine/scene/scene.h"
#include "game/camp/people/npc.h"
#include "game/dungeon/objects/container.h"
#include "game/dungeon/usables/doors.h"
#include "game/dungeon/usables/teleports.h"
#include "game/editor/core/editor_manager.h"
#include "game/editor/drawing/markers.h"
#include "game/items/drop.h"
#include "game/maps/model/map_model.h"
#include "game/maps/placed/colours.h"
#include "game/maps/placed/death_loot.h"
#include "game/maps/placed/object_id.h"
#include "game/maps/placed/object_override.h"
#include "game/maps/placed/obstacle_zone.h"
#include "game/maps/placed/placed_settings.h"
#include "game/maps/placed/trap_values.h"
#include "game/monsters/saveable.h"
#include "game/persistence/dungeon_saving.h"
#include "game/scenario/model/creature_tags.h"
#include "game/scenario/runtime/zone.h"

using engine::Ref;
using engine::SceneObject;
using Inactive = SceneObject::Inactive;

namespace {

std::string idOf(const SceneObject& object) {
  // Only reads: unlike ensureId, this neither adds a component nor creates an id, so most plain
  // decorations stay without one in the file.
  const auto id = object.get<UniqueObjOnScene>();
  return id ? id->GetID() : "";
}

std::string ensureId(SceneObject& object) {
  const auto known = object.get<UniqueObjOnScene>();
  UniqueObjOnScene& id = known ? *known : object.add<UniqueObjOnScene>();
  // An existing id is never replaced, because scenarios and links may already use it.
  if (id.uniqueID().empty()) id.GenerateID();
  return id.GetID();
}

// Records of creatures only contain the id that scenarios use.
std::string idOfMaster(const NPC& master) {
  std::string id;
  // The id for scenarios is preferred, as it is the one in the creature's record. Only a master
  // without it gets an id as an object.
  const auto identity = master.get<QD_ScenarioMapCreatureIdentity>();
  return identity && identity->TryGetScenarioMapCreatureId(id) ? id : ensureId(master.object());
}

// Links refer to objects by id, so these need one before they are recorded.
void nameLinkedObjects() {
  // Both ends of a teleport link need an id. The second end is often a teleport with no target of
  // its own, which this loop would otherwise not name.
  for (const auto& teleport : engine::findAll<UO_ManualTeleport>())
    if (teleport->targetTeleport) {
      ensureId(teleport->object());
      ensureId(teleport->targetTeleport->object());
    }
  for (const auto& door : engine::findAll<UO_Door>())
    if (!door->keyID.empty()) ensureId(door->object());
  // Only the container gets its id here; that of its master is settled by idOfMaster when the
  // links are written.
  for (const auto& container : engine::findAll<Container>())
    if (container->Master) ensureId(container->object());
}

// --- Objects ---

void noteZones(const SceneObject& object, DungObject& record) {
  // The flag marks the record as a zone, and applyScenarioZone ignores all other zone values
  // without it.
  if (const auto zone = object.get<QD_ScenarioZone>()) {
    record.scenarioSpawnZone = true;
    record.scenarioSpawnZoneId = zone->GetZoneId();
    record.scenarioSpawnZoneTriggerEnabled = zone->IsTriggerColliderEnabled();
    record.SetScenarioSpawnZoneColor(zone->GetZoneColor());
  }
  if (const auto zone = object.get<QD_NotMovementZone>()) {
    // Objects without such a zone leave the mode untouched. Loading takes a negative mode as "not
    // stored".
    record.notMovementObstacleMode = int(zone->ObstacleMode());
    record.notMovementDestroyProjectiles = zone->DestroyProjectiles();
  }
}

void noteLoot(const SceneObject& object, DungObject& record) {
  const auto settings = object.get<EditorProperties_Container>();
  // Without the settings component nothing is recorded, and the container keeps the loot of its
  // template.
  if (!settings) return;
  // The settings are put in order first, so that the mode and count copied below are the corrected
  // ones.
  QD_ContainerGuaranteedLootUtility::SanitizePickSettings(settings);
  record.containerGuaranteedLootEnabled = settings->useGuaranteedLootOverride;
  record.containerGuaranteedLootPickMode = int(settings->guaranteedLootPickMode);
  record.containerGuaranteedLootFixedCount = settings->guaranteedLootFixedCount;
  record.containerGuaranteedLootEntries = settings->guaranteedLootEntries;
}

// The following values are only stored if they differ from the template.

void noteHealth(const SceneObject& object, DungObject& record) {
  using Health = QD_ObjectScenarioPropertiesSnapshotUtility;
  const auto own = object.getInChildren<Container>(Inactive::Include);
  const auto model = SavingObject::LoadPrefabFromStoredPath(record.path);
  const auto usual = model ? model->getInChildren<Container>(Inactive::Include) : Ref<Container>();
  // Without a container on both sides there is no difference to measure, so the record says
  // nothing about health.
  if (!own || !usual) return;
  const int hp = Health::ReadContainerHp(own);
  // With 50 in the template, a container with 80 is stored as configured with 80. One with 50 is
  // stored as not configured with 0, and so follows later changes of the template.
  record.containerHpConfigured = hp != Health::ReadContainerHp(usual);
  record.containerHp = record.containerHpConfigured ? hp : 0;
}

void noteTrap(const Ref<SceneObject>& object, DungObject& record) {
  using Harm = QD_TrapDamageEditorUtility;
  using Motion = QD_TrapAnimationEditorUtility;
  const auto harm = Harm::ReadValues(object);
  // Damage and its type are stored together: if one of them differs from the template, both are
  // fixed in the record.
  if (!Harm::ValuesMatchBaseline(harm, Harm::ReadPrefabBaseline(record.path))) {
    record.trapDamageConfigured = true;
    record.trapDamage = harm.damage;
    record.trapDamageType = int(harm.damageType);
  }
  const auto motion = Motion::ReadValues(object), usual = Motion::ReadPrefabBaseline(record.path);
  // The two speeds are compared separately, so changing one does not also fix the other at its
  // present value.
  if (!Motion::PlaybackSpeedMatchesBaseline(motion, usual)) {
    record.trapAnimationSpeedConfigured = true;
    record.trapAnimationSpeed = motion.playbackSpeed;
  }
  if (!Motion::RotationSpeedMatchesBaseline(motion, usual)) {
    record.trapRotationSpeedConfigured = true;
    record.trapRotationSpeed = motion.rotationSpeed;
  }
}

// `model` is needed, because an item's record has the path of the item, not of its template.
void noteColours(const Ref<SceneObject>& object, const std::string& model, DungObject& record) {
  using Tint = QD_ObjectSpriteColorEditorUtility;
  using Glow = QD_ObjectLightColorEditorUtility;
  // Objects with nothing to colour are passed over, so no colour is recorded for them.
  if (Tint::HasEditableSpriteRenderers(object)) {
    const auto tint = Tint::ReadValues(object);
    // The flag is set in both cases, but the colour itself is only written if it differs from the
    // template's.
    record.objectSpriteColorConfigured =
        !Tint::ValuesMatchBaseline(tint, Tint::ReadPrefabBaseline(model));
    if (record.objectSpriteColorConfigured) record.SetObjectSpriteColor(tint.color);
  }
  if (Glow::HasEditableLightColor(object)) {
    const auto light = Glow::ReadValues(object);
    record.objectLightColorConfigured =
        !Glow::ValuesMatchBaseline(light, Glow::ReadPrefabBaseline(model));
    if (record.objectLightColorConfigured) record.SetObjectLightColor(light.color);
  }
}

DungObject recordOf(const Ref<SceneObject>& object, const SavingObject& saving) {
  // The record must have its path before the steps below, because noteHealth and noteTrap load the
  // template from it for their comparisons.
  DungObject record(*object, saving.path);
  noteZones(*object, record);
  // This reads the id without creating one, which is why nameLinkedObjects has to run before the
  // records are made.
  record.SetScenarioObjectId(idOf(*object));
  record.SetScenarioDisplayLabel(DungObject::CaptureScenarioDisplayLabel(object));
  noteLoot(*object, record);
  noteHealth(*object, record);
  noteTrap(object, record);
  noteColours(object, saving.path, record);
  return record;
}

DungObject recordOfItem(const Ref<SceneObject>& object, const SavingObject& saving) {
  const auto drop = object->get<ItemDrop>();
  // With an item, the record is made from the item's own data and marked as a drop. A drop without
  // one is saved like an ordinary object by its template path.
  DungObject record = drop && drop->item
                          ? DungObject(*object, DungeonSaving::wornRecord(drop->item), true)
                          : DungObject(*object, saving.path);
  // The colours are compared with the template of the drop. If no path was stored, "_DropItem"
  // names that template.
  noteColours(object, saving.path.empty() ? "_DropItem" : saving.path, record);
  record.SetScenarioObjectId(idOf(*object));
  record.SetScenarioDisplayLabel(DungObject::CaptureScenarioDisplayLabel(object));
  return record;
}

// --- Creatures ---

void noteLevel(const EditorProperties_Creature& settings, DungMob& record) {
  using Levels = EditorProperties_Creature::LevelingTypes;
  // The type is stored one higher than its value in the enum, so a type with the value 0 is stored
  // as 1. Whoever reads the record has to subtract it again.
  record.levelingType = int(settings.levelingType) + 1;
  if (settings.levelingType == Levels::Auto) record.leveling_var_1 = settings.level_variable_auto;
  if (settings.levelingType == Levels::Fixed) record.leveling_var_1 = settings.level_variable_fixed;
  // Only a random range uses both variables. The other types leave the second as the constructor
  // set it.
  if (settings.levelingType == Levels::RandomRange) {
    record.leveling_var_1 = settings.level_variable_random_1;
    record.leveling_var_2 = settings.level_variable_random_2;
  }
}

DungMob recordOfCreature(const Ref<SceneObject>& object, const SavingObject& saving) {
  DungMob record(*object, saving.path, 0, 0, false, 0, 0, 0);
  // A creature that was placed without settings gets them now, so saving can add a component to
  // the scene. The rest of the method relies on its presence.
  if (!object->get<EditorProperties_Creature>())
    object->add<EditorProperties_Creature>().OnAddInScene();
  const auto settings = object->get<EditorProperties_Creature>();
  QD_CreatureGuaranteedLootUtility::SanitizePickSettings(settings);
  noteLevel(*settings, record);
  record.autoSize = settings->useAutoSize;
  record.mobPriority = int(settings->mobPriority);
  record.mobUpgrade = int(settings->customUpper);
  record.SetColor(settings->customColor);
  record.faction = std::uint8_t(settings->faction);
  record.scenarioCreatureGroupKey = settings->scenarioCreatureGroupKey;
  const auto marker = object->get<QD_ScenarioCreatureGroupMarker>();
  // The key in the settings wins; the marker only helps out if that is empty.
  if (record.scenarioCreatureGroupKey.empty() && marker)
    record.scenarioCreatureGroupKey = marker->GroupKey();
  // This id is created here at the latest. idOfMaster reads the same one for links, so the
  // creatures have to be recorded before the links are, or a master without an id would be linked
  // by another.
  const auto identity = QD_ScenarioMapCreatureIdentity::GetOrCreate(object);
  identity->EnsureScenarioMapCreatureId();
  record.scenarioMapCreatureId = identity->scenarioMapCreatureId;
  record.creatureGuaranteedLootEnabled = settings->useGuaranteedDeathLootOverride;
  record.creatureGuaranteedLootPickMode = int(settings->guaranteedDeathLootPickMode);
  record.creatureGuaranteedLootFixedCount = settings->guaranteedDeathLootFixedCount;
  record.creatureGuaranteedLootEntries = settings->guaranteedDeathLootEntries;
  return record;
}

// --- Collecting all records ---

template <class Record>
void collect(const Ref<SceneObject>& parent, int from,
             Record (*make)(const Ref<SceneObject>&, const SavingObject&),
             std::vector<Record>& into) {
  // A missing parent counts as an empty one. Children before `from` are left out, as are inactive
  // ones and those without a SavingObject, which have no path to be loaded from.
  for (int i = from; parent && i < parent->childCount(); ++i) {
    const auto child = parent->child(i);
    const auto saving = child->isActive() ? child->get<SavingObject>() : Ref<SavingObject>();
    if (saving) into.push_back(make(child, *saving));
  }
}

// Saves resized decorations as objects, because their own records have no size.
void collectResized(const Ref<SceneObject>& decorations, std::vector<DungObject>& into) {
  for (int i = 0; decorations && i < decorations->childCount(); ++i) {
    const auto child = decorations->child(i);
    const auto saving = child->isActive() ? child->get<SavingObject>() : Ref<SavingObject>();
    // GetPrefabsData leaves out resized children by the same test, so a decoration is not saved in
    // both forms.
    if (saving && isResized(*child)) into.push_back(recordOf(child, *saving));
  }
}

}  // namespace

void QuarrydeepMap::PrepareToSaveObjects() {
  // The lists are rebuilt from the scene and emptied before the check for an editor. Without an
  // editor they therefore stay empty.
  savingObjects.clear();
  savingMobs.clear();
  prefabsData = {};
  const auto editor = InEditor_Manager::Instance;
  if (!editor) return;
  if (const auto& free = editor->PrefabsParent)
    if (const auto manager = free->get<EditorPrefabsLoadManager>())
      prefabsData = manager->GetPrefabsData();
  // Children with a SavingObject are left to the collection below, or they would be saved twice.
  // The result of Add is ignored, because other things, such as start markers, also lie here and
  // are no copies of templates.
  if (const auto& placed = editor->ObjectsParent)  // copies of free templates are placed here
    for (const SceneObject* child : placed->children())
      if (child->isActive() && !child->get<SavingObject>()) prefabsData.Add(*child);
  // Must come before the collection, since the records only copy ids that exist by then. Otherwise
  // a link could name an id that no record has.
  nameLinkedObjects();
  collect(editor->ObjectsParent, 0, recordOf, savingObjects);
  collectResized(editor->PrefabsParent, savingObjects);
  collect(editor->CreaturesParent, 0, recordOfCreature, savingMobs);
  // Starts at 1, so the first child of this container is not saved.
  collect(editor->ItemsParent, 1, recordOfItem, savingObjects);
  // Only reports; the records are kept and saved as they are.
  ReportDuplicateScenarioObjectIds();
}

void QuarrydeepMap::ReportDuplicateScenarioObjectIds() const {
  // An insertion fails if the id was seen before, so three records with one id give two errors.
  // Records without an id are not compared.
  std::set<std::string> seen;
  for (const DungObject& record : savingObjects)
    if (!record.scenarioObjectId.empty() && !seen.insert(record.scenarioObjectId).second)
      engine::log::error(
          "[QuarrydeepMap] Duplicate DungObject.scenarioObjectId in map save data: '" +
          record.scenarioObjectId + "'. Fix before shipping.");
}

void QuarrydeepMap::PrepareToSaveSpawnPositions() {
  SpawnPosition.clear();
  SpawnRotation.clear();
  SpawnRandom.clear();
  // Markers that no longer exist must be removed first, because the loop below uses each one
  // without a check.
  InEditor_SpawnPosition::PurgeNullInstances();
  const auto& markers = InEditor_SpawnPosition::InstanceS;
  // Markers A, B, C are stored as C, B, A. Loading begins at the end of the lists and so creates
  // them as A, B, C again.
  for (auto marker = markers.rbegin(); marker != markers.rend(); ++marker) {
    const auto start = (*marker)->get<InEditor_SpawnPosition>();
    if (!start || !(*marker)->isActiveInHierarchy()) continue;
    // The three lists must grow together, since one index stands for the same marker in all of
    // them.
    SpawnPosition.push_back((*marker)->position());
    SpawnRotation.push_back((*marker)->angle());
    SpawnRandom.push_back(start->RandomSpawnPosition);
  }
}

void QuarrydeepMap::PrepareToSaveNormalizeObjects() {
  // Only records from the scene are prepared. The unknown ones are appended afterwards, so this
  // step cannot alter them.
  for (DungObject& record : savingObjects) record.PrepareToSave();
  for (DungMob& record : savingMobs) record.PrepareToSave();
  // Unknown content is written back as it was read.
  std::ranges::copy(unknown.objects, std::back_inserter(savingObjects));
  std::ranges::copy(unknown.creatures, std::back_inserter(savingMobs));
  // Has to follow PrepareToSaveObjects, which replaces all three lists. Calling this twice in
  // between would append the unknown content twice.
  std::ranges::copy(unknown.prefabs, std::back_inserter(prefabsData.objects));
}

// --- Links ---

void QuarrydeepMap::ConnectionsData::PrepareToSave() {
  connections = unknown;  // put first, because later ones replace them
  auto all = engine::findAll<UniqueObjOnScene>();
  // Ignores the editor's brush, which is not saved.
  if (const auto editor = InEditor_Manager::Instance)
    std::erase_if(all, [&](const auto& one) {
      // This also removes creatures and items, so only objects and free decorations can begin a
      // link. A master is still reached through its container.
      const SceneObject& object = one->object();
      return !object.isBelow(*editor->ObjectsParent) && !object.isBelow(*editor->PrefabsParent);
    });
  std::ranges::sort(all, {}, &UniqueObjOnScene::GetID);  // for stable files
  std::set<std::string> returned;  // other ends of two-way links that were already added
  for (const auto& one : all) {
    const std::string id = one->GetID();
    const auto teleport = one->get<UO_ManualTeleport>();
    const auto door = one->get<UO_Door>();
    const auto container = one->get<Container>();
    if (teleport && teleport->targetTeleport) {
      // For a pair A and B, A comes first by id: it is stored as A, B, two-way, and B is noted as
      // returned. When B's turn comes, it is skipped, since loading sets both directions from the
      // one link.
      if (returned.contains(id)) continue;
      const std::string target = ensureId(teleport->targetTeleport->object());
      // In a chain from A to B and from B to C, B does not lead back to A. Both links are then
      // stored, each one-way.
      const bool isTwoWay = teleport->targetTeleport->targetTeleport == teleport;
      if (isTwoWay) returned.insert(target);
      connections.push_back({id, target, isTwoWay});
    } else if (door && !door->keyID.empty()) {
      // The second value is the name of the key and not the id of an object, which is how
      // LoadConnections treats it for doors. It does not use the two-way flag there.
      connections.push_back({id, door->keyID, true});
    } else if (container && container->Master &&
               container->Master->object().isActiveInHierarchy()) {
      // The container comes first and the owner second, because loading looks for the container at
      // the first end. An inactive owner is left out, like inactive creatures in the records.
      connections.push_back({id, idOfMaster(*container->Master), true});
    }
  }
}
