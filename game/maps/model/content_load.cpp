// QuarrydeepMap: creates saved content in the scene.
#include <algorithm>

#include "engine/core/log.h"
#include "engine/physics/body.h"
#include "engine/physics/collider.h"
#include "engine/physics/layers.h"
#include "engine/physics/path.h"
#include "engine/render/renderer.h"
#include "engine/scene/scene.h"
#include "game/camp/people/npc.h"
#include "game/dungeon/furnishing/sprite_variants.h"
#include "game/dungeon/objects/container.h"
#include "game/dungeon/usables/doors.h"
#include "game/dungeon/usables/teleports.h"
#include "game/editor/core/console.h"
#include "game/editor/core/editor_manager.h"
#include "game/editor/core/editor_system.h"
#include "game/editor/core/object_setup.h"
#include "game/editor/drawing/markers.h"
#include "game/items/drop.h"
#include "game/items/equipment.h"
#include "game/maps/model/map_model.h"
#include "game/maps/placed/colours.h"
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
using Loot = QD_ContainerGuaranteedLootUtility;

namespace {

constexpr float largestScale = 1000;  // a limit for manipulated files, far above that of real maps

// --- One object ---

Ref<SceneObject> makeDrop(const DungObject& record) {
  // Only the first item of the result is used below, so one piece is requested. finishDrop later
  // restores the stored count.
  DungItem one = record.dropItem;
  one.path = record.path;
  one.count = 1;
  const auto items = DungeonSaving::itemsOf(one);
  // An unknown item gives an empty result here, which InstantiateObject passes on and loadObject
  // reports as a failure.
  const auto object = items.empty() ? Ref<SceneObject>() : items[0]->CreateDrop();
  // The drop must refer to this very item, because finishDrop completes whatever the drop holds.
  if (object) object->get<ItemDrop>()->item = items[0];
  return object;
}

// Completes an item, whose quality must not be rolled again.
void finishDrop(SceneObject& object, const DungObject& record) {
  // Needs an object from makeDrop: the drop component and its item are used without a check.
  const auto drop = object.get<ItemDrop>();
  drop->wasLoaded = true;
  if (const auto stack = engine::as<SO_ItemUsable>(drop->item)) {
    // Keeps a stack between 1 and 999: a stored 0 becomes 1, and 5000 becomes 999.
    stack->count = std::clamp(record.dropItem.count, 1, 999);
    stack->wasCreatedInFortress = false;  // so that it is not put on a shelf there
  }
  // An id of 0 means that the item has none yet; an existing one is kept.
  if (drop->item->uniqueID == 0) drop->item->CreateUniqueID();
  if (const auto sprite = object.getInChildren<engine::Sprite>())
    sprite->picture = drop->item->Icon;
}

void applyLoot(SceneObject& object, const DungObject& record, bool inEditor) {
  const auto container = object.getInChildren<Container>(Inactive::Include);
  // Entries count even if the override is switched off, so that the editor can show them again and
  // they survive the next save.
  const bool hasLoot = record.containerGuaranteedLootEnabled ||
                       !record.containerGuaranteedLootEntries.empty() ||
                       !record.containerGuaranteedLoot.empty();
  if (!container || !hasLoot) return;
  // The record can hold loot in two forms, which become one list here. The scene and the editor's
  // settings both get this list.
  const auto entries = Loot::ResolveSavedEntries(record.containerGuaranteedLootEntries,
                                                 record.containerGuaranteedLoot);
  const auto mode = Loot::PickModeFromDropdownIndex(record.containerGuaranteedLootPickMode);
  Loot::ApplyMapSaveData(container, record.containerGuaranteedLootEnabled, entries, mode,
                         record.containerGuaranteedLootFixedCount);
  if (!inEditor) return;
  // Saving reads the loot from this settings component and not from the container. Without the
  // copy, the next save would lose it.
  const auto settings = Loot::EnsureEditorProperties(&object, container);
  settings->useGuaranteedLootOverride = record.containerGuaranteedLootEnabled;
  settings->guaranteedLootPickMode = mode;
  settings->guaranteedLootFixedCount = record.containerGuaranteedLootFixedCount;
  settings->guaranteedLootEntries = entries;
}

void applyValues(const Ref<SceneObject>& object, const DungObject& record) {
  // If no health was configured, the template's value stays in force, even if that value changes
  // later.
  if (record.containerHpConfigured)
    QD_ObjectScenarioPropertiesSnapshotUtility::ApplyContainerHp(
        object->getInChildren<Container>(Inactive::Include), record.containerHp);
  QD_TrapDamageEditorUtility::ApplyMapSaveData(object, record.trapDamageConfigured,
                                               record.trapDamage, record.trapDamageType);
  QD_TrapAnimationEditorUtility::ApplyMapSaveData(
      object, record.trapAnimationSpeedConfigured, record.trapAnimationSpeed,
      record.trapRotationSpeedConfigured, record.trapRotationSpeed);
}

void applyColours(const Ref<SceneObject>& object, const DungObject& record) {
  engine::Colour colour;
  // A colour is only applied if the record yields one. The variable is shared with the light
  // below, which is why each use stands behind its own successful read.
  if (record.TryGetObjectSpriteColor(colour))
    QD_ObjectSpriteColorEditorUtility::ApplyMapSaveData(object, record.objectSpriteColorConfigured,
                                                        colour);
  if (record.TryGetObjectLightColor(colour))
    QD_ObjectLightColorEditorUtility::ApplyMapSaveData(object, record.objectLightColorConfigured,
                                                       colour);
}

// --- Zones ---

void applyScenarioZone(SceneObject& object, const DungObject& record) {
  if (!record.scenarioSpawnZone) return;
  // Reuses the id component if there is one, so that the object does not end up with two.
  const auto known = object.get<UniqueObjOnScene>();
  UniqueObjOnScene& id = known ? *known : object.add<UniqueObjOnScene>();
  // The zone's own id wins, and the object's id stands in if it is empty. A record with no zone id
  // and the object id "gate" gives the zone "gate".
  const std::string& zoneId =
      record.scenarioSpawnZoneId.empty() ? record.scenarioObjectId : record.scenarioSpawnZoneId;
  // The object only takes over the zone's id if the record has no object id. A stored one must
  // stay, because links and scenarios refer to it.
  if (!zoneId.empty() && record.scenarioObjectId.empty()) id.SetID(zoneId);
  const auto zone = object.get<QD_ScenarioZone>();
  // The id was set before this check, so an object whose template has no zone component still gets
  // it.
  if (!zone) return;
  zone->SetZoneId(zoneId);
  zone->SetTriggerColliderEnabled(record.scenarioSpawnZoneTriggerEnabled);
  if (engine::Colour colour; record.TryGetScenarioSpawnZoneColor(colour))
    zone->SetZoneColor(colour);
}

void applyObstacleZone(SceneObject& object, const DungObject& record) {
  const auto zone = object.get<QD_NotMovementZone>();
  if (!zone) return;
  // A negative mode means that none was stored, and the zone keeps its own. Values above 1 are cut
  // to 1, so a stored 5 gives mode 1.
  if (record.notMovementObstacleMode >= 0)
    zone->SetObstacleMode(QD_NotMovementObstacleMode(std::min(record.notMovementObstacleMode, 1)));
  // Asks the zone and not the record, because the mode may come from the template. The setting for
  // projectiles is only applied to full obstacles.
  if (zone->ObstacleMode() == QD_NotMovementObstacleMode::FullObstacle)
    zone->SetDestroyProjectiles(record.notMovementDestroyProjectiles);
}

// --- The editor ---

void prepareForPicking(const Ref<SceneObject>& object) {
  using Setup = InEditor_MapObjectEditorSetup;
  // Kinematic bodies are not moved by forces, so placed objects stay where the author put them.
  for (const auto& body : object->getAllInChildren<engine::Body>())
    body->kind(engine::Body::Kind::Kinematic);
  // Child colliders are switched off before the root gets its own, so that a click is meant for
  // the whole object and not for one of its parts.
  Setup::DisableChildColliders(object);
  Setup::EnsureRootPickableColliderAndLayer(object);
  Setup::EnsureSpriteRendererLayer(object);
}

void placeInEditor(const Ref<SceneObject>& object, const InEditor_Manager& editor) {
  // The parent decides how an object is saved later: each of the editor's containers is collected
  // with its own kind of record. A creature also needs its settings component, which is added only
  // once.
  if (object->get<Creature>()) {
    if (!object->get<EditorProperties_Creature>())
      object->add<EditorProperties_Creature>().OnAddInScene();
    return object->setParent(editor.CreaturesParent);
  }
  object->setParent(object->get<ItemDrop>() ? editor.ItemsParent : editor.ObjectsParent);
}

// Makes the object selectable, but inactive.
void makeInert(const Ref<SceneObject>& object) {
  // Creatures are left out, and an existing handler is kept, so that one double click does not
  // open the properties twice.
  if (!object->get<Creature>() && !object->get<DoubleClickHandler>())
    object->add<DoubleClickHandler>().OnDoubleClickEvent.add(
        object.get(), std::function<void()>([object] {
          // The editor system is looked up at the time of the click, because it may be gone by
          // then.
          if (InEditor_System::Instance) InEditor_System::Instance->ShowProperties(object);
        }));
  for (const auto& container : object->getAllInChildren<Container>())
    container->EDITOR_OBJECT = true;
  for (const auto& usable : object->getAllInChildren<UsableObject>()) usable->EDITOR_OBJECT = true;
  InEditor_MapObjectEditorSetup::StopClips(object);
  prepareForPicking(object);
}

// Returns false if the object does not exist in this version.
bool loadObject(const DungObject& record, const Ref<InEditor_Manager>& editor) {
  const auto object = QuarrydeepMap::InstantiateObject(record);
  // A failure does not stop the loading of the map. LoadObjects keeps the record among the unknown
  // ones, and saving writes it back.
  if (!object) {
    engine::log::error("Failed to instantiate object " +
                       std::string(record.drop ? "drop" : "template") + " at path '" + record.path +
                       "'");
    return false;
  }
  // The id comes early, because applyScenarioZone may still replace it and LoadConnections
  // searches by it once the objects exist.
  UniqueObjOnScene::EnsureOnRootWithPersistedId(object, record.scenarioObjectId);
  // Items on the ground take a shorter way: they have no loot, trap values or zones to restore.
  // Outside the editor they are finished after the colours.
  if (record.drop) {
    finishDrop(*object, record);
    applyColours(object, record);
    if (!editor) return true;
    object->setParent(editor->ItemsParent);
    makeInert(object);
    return true;
  }
  applyLoot(*object, record, bool(editor));
  applyValues(object, record);
  applyColours(object, record);
  if (editor) placeInEditor(object, *editor);
  // A template can itself carry a drop, which also has to count as loaded.
  if (const auto drop = object->get<ItemDrop>()) drop->wasLoaded = true;
  applyScenarioZone(*object, record);
  applyObstacleZone(*object, record);
  // Comes after the zone settings, because it changes colliders and one of those settings concerns
  // a collider as well.
  if (editor) makeInert(object);
  return true;
}

}  // namespace

// --- Objects ---

Ref<SceneObject> QuarrydeepMap::InstantiateObject(const DungObject& record) {
  // Places are stored in hundredths of a unit: (250, -40) becomes (2.5, -0.4).
  const engine::Vec2 at = engine::Vec2(float(record.posInt.x), float(record.posInt.y)) * 0.01f;
  // The path of a dropped item names the item and not a template, so no template is loaded for it.
  const auto model =
      record.drop ? Ref<SceneObject>() : SavingObject::LoadPrefabFromStoredPath(record.path);
  Ref<SceneObject> object;
  if (record.drop)
    object = makeDrop(record);
  else if (model)
    object = engine::spawn(model, {engine::Vec3(at), float(record.rotZ)});
  if (!object) return {};
  // Repeats the place and angle for spawned templates, but a drop gets them only here, since
  // CreateDrop was told neither.
  object->position(at);
  object->angle(float(record.rotZ));
  // The stored angle is final, so the component must not roll another one when the object starts.
  if (const auto chance = object->get<RandomRotationOnStart>()) chance->setEnabled(false);
  // Without a stored label, the object gets its template's name, or keeps its own if it is a drop.
  object->name = record.ResolveScenarioDisplayName(model ? model->name : object->name);
  // Both sides must be positive, or the whole size is ignored: (150, 200) gives 1.5 by 2, while
  // (150, 0) gives 0.1 by 0.1. A stored 200000 would be 2000 and is cut to 1000.
  const bool hasSize = record.szInt.x > 0 && record.szInt.y > 0;
  const auto scale = [=](int stored) {
    return hasSize ? std::min(float(stored) * 0.01f, largestScale) : 0.1f;
  };
  object->localScale({scale(record.szInt.x), scale(record.szInt.y)});
  return object;
}

void QuarrydeepMap::LoadObjects(bool inEditor) {
  // If the editor is requested but does not exist, the reference is empty and the objects are
  // loaded as for play.
  const auto editor = inEditor ? InEditor_Manager::Instance : Ref<InEditor_Manager>();
  // Emptied first, so that loading again does not collect the same records twice.
  unknown.objects.clear();
  for (const DungObject& record : savingObjects)
    if (!loadObject(record, editor)) unknown.objects.push_back(record);
}

void QuarrydeepMap::LoadPrefabs(bool isEditor) {
  unknown.prefabs.clear();
  if (prefabsData.objects.empty()) return;
  const auto editor = isEditor ? InEditor_Manager::Instance : Ref<InEditor_Manager>();
  const auto made = prefabsData.LoadObjects(PrefabsDatabase::Instance(),
                                            editor ? editor->PrefabsParent : Ref<SceneObject>());
  // Outside the editor nothing is saved back, so neither the unknown placements nor colliders for
  // the copies are needed.
  if (!editor) return;
  // LoadObjects only skips placements without a template. They are gathered here so that saving
  // can append them again.
  std::ranges::copy_if(prefabsData.objects, std::back_inserter(unknown.prefabs),
                       [](const ObjectData& placement) { return !placement.model(); });
  for (const auto& object : made) {
    object->layer = engine::layers::number("Mobs");
    if (!object->get<engine::Collider>()) object->add<engine::BoxCollider>();
  }
}

// --- Where players start ---

void QuarrydeepMap::LoadSpawnPositions() {
  // Old markers are removed first, or loading a second map would add its markers to those of the
  // first.
  InEditor_SpawnPosition::ClearEditorInstances();
  const auto editor = InEditor_Manager::Instance;
  // In reverse, because saving reverses the order again.
  for (std::size_t i = std::min(SpawnPosition.size(), SpawnRotation.size()); i-- > 0;) {
    // Without a stored flag, a point counts as random if the map has more than one position, and
    // as fixed if it is the only one. The loop ends at the shorter list: with 4 positions and 3
    // angles it begins at index 2.
    const bool isRandom = i < SpawnRandom.size() ? SpawnRandom[i] : SpawnPosition.size() > 1;
    const auto model = InEditor_SpawnPosition::GetSpawnPrefab(isRandom);
    if (!model) continue;
    const auto object = engine::spawn(model, {engine::Vec3(SpawnPosition[i]), SpawnRotation[i]},
                                      editor->ObjectsParent);
    if (const auto marker = object->get<InEditor_SpawnPosition>()) marker->RegisterFromMapLoad();
  }
}

bool QuarrydeepMap::IsPlayerSpawnPoint(const QuarrydeepMap* map, int index) {
  if (!map || index < 0 || index >= std::ssize(map->SpawnPosition)) return false;
  // A point without a stored flag counts as a player's own, so a map with no flags has only such
  // points.
  return index >= std::ssize(map->SpawnRandom) || !map->SpawnRandom[std::size_t(index)];
}

void QuarrydeepMap::CollectValidPlayerSpawnIndices(const QuarrydeepMap* map,
                                                   std::vector<int>& indices) {
  indices.clear();
  if (!map) return;
  // Random points are kept apart, because they only serve if no fixed point lies on the map.
  std::vector<int> ofChance;
  const auto lies = [](float place, int size) { return place >= 0 && place <= float(size); };
  for (int i = 0; i < std::ssize(map->SpawnPosition); ++i) {
    const engine::Vec2 at = map->SpawnPosition[std::size_t(i)];
    // The edges belong to the map: with a width of 50, both 0 and 50 pass, but 50.5 does not. A
    // map that is not initialised has no size to test against, so all its points pass.
    if (!map->isInitialized() || (lies(at.x, map->SizeX()) && lies(at.y, map->SizeY())))
      (IsPlayerSpawnPoint(map, i) ? indices : ofChance).push_back(i);
  }
  // With the fixed point 0 off the map and the random points 1 and 2 on it, the result is 1 and 2.
  // It is empty only if no point passed at all.
  if (indices.empty()) indices = ofChance;
}

// --- Unknown content ---

int QuarrydeepMap::UnknownContent::count() const {
  // Tiles are already a number, while the other kinds are counted by their kept records.
  return int(objects.size() + creatures.size() + prefabs.size()) + tiles;
}

std::set<std::string> QuarrydeepMap::UnknownContent::ids() const {
  std::set<std::string> all;
  // Placements of free templates are missing here, because their records have no id and no link
  // can refer to them.
  for (const DungObject& record : objects) all.insert(record.scenarioObjectId);
  for (const DungMob& record : creatures) all.insert(record.scenarioMapCreatureId);
  all.erase("");
  return all;
}

// --- Links ---

static void report(const char* line) {
  if (InEditor_Console::Instance) InEditor_Console::Instance->DebugLine(line, true);
}

// Creatures are found by the id that scenarios use.
static Ref<SceneObject> findEnd(const std::vector<Ref<UniqueObjOnScene>>& all,
                                const std::string& id) {
  // Objects come first, so if an object and a creature share an id, the link goes to the object.
  // Inactive creatures are not found.
  if (const auto found = QuarrydeepMap::ConnectionsData::GetObject(all, id))
    return &found->object();
  Ref<SceneObject> creature;
  QD_ScenarioMapCreatureIdentity::TryFindHostByMapCreatureId(id, creature, Inactive::Skip);
  return creature;
}

void QuarrydeepMap::ConnectionsData::LoadConnections(const std::set<std::string>& unknownIds) {
  // Emptied before the early return, or links of an earlier load could be written into this map.
  unknown.clear();
  if (connections.empty()) return;
  // The scene is searched once for all links, so the objects must have been created and given
  // their ids before.
  const auto all = engine::findAll<UniqueObjOnScene>();
  for (const Connection& link : connections) {
    if (link.obj_1.empty() || link.obj_2.empty()) {
      report("Error on load: connection ID is lost!");
      continue;
    }
    // A link to unknown content is kept for saving and not reported. This has to precede the
    // searches, which would find nothing and drop the link as an error.
    if (unknownIds.contains(link.obj_1) || unknownIds.contains(link.obj_2)) {
      unknown.push_back(link);
      continue;
    }
    const auto from = GetObject(all, link.obj_1);
    // Doors are handled before the second end is looked up, because theirs is a key and not an
    // object. The search would fail and the door would stay without its lock.
    if (const auto door = from ? from->get<UO_Door>() : nullptr) {
      door->needKey = true;
      door->keyID = link.obj_2;  // name of an item
      continue;
    }
    const Ref<SceneObject> to = findEnd(all, link.obj_2);
    if (!from || !to) {
      report("Error on load: connection not found!");
      continue;
    }
    if (const auto teleport = from->get<UO_ManualTeleport>()) {
      // For a two-way link from A to B, A gets B as its target and then B gets A. If the other end
      // is no teleport, the target stays empty.
      teleport->targetTeleport = to->get<UO_ManualTeleport>();
      if (link.two_way && teleport->targetTeleport)
        teleport->targetTeleport->targetTeleport = teleport;
    } else if (const auto container = from->get<Container>()) {
      // The owner is empty if the other end is not an NPC.
      container->Master = to->get<NPC>();
    }
  }
}

Ref<UniqueObjOnScene> QuarrydeepMap::ConnectionsData::GetObject(
    const std::vector<Ref<UniqueObjOnScene>>& allObjects, const std::string& uniqueID) {
  // If several objects share an id, the first one in the list wins. Empty references are passed
  // over.
  const auto found = std::ranges::find_if(
      allObjects, [&](const auto& one) { return one && one->uniqueID() == uniqueID; });
  return found == allObjects.end() ? Ref<UniqueObjOnScene>() : *found;
}
