#include "game/maps/file/map_file.h"

#include "engine/storage/json_members.h"
#include "game/persistence/records.h"
#include "game/scenario/model/records.h"

namespace json = engine::json;

// Names and order are part of the file format.
RECORD(QDMapFile, magic, formatVersion, manifest, payload)
RECORD(QDMapManifest, mapId, title, description, author, createdAtUtc, updatedAtUtc, editorVersion,
       width, height, layersCount, baseLanguage, tags, difficulty, estimatedMinutes)
RECORD(QDMapPayload, grid, layers, objects, creatures, prefabs, connections, scenario, spawnPoints)
RECORD(QDMapGridData, width, height, layers)
RECORD(QDMapLayerData, layerId, layerIndex, iconId, canMove, layerType, speedModifier)
RECORD(QDMapPlacement, x, y, rot, sx, sy, path)
RECORD(QDMapObjectData, drop, dropItem, activeAltar, wallAsParent, scenarioSpawnZone,
       scenarioSpawnZoneId, scenarioSpawnZoneTriggerEnabled, scenarioSpawnZoneColorR,
       scenarioSpawnZoneColorG, scenarioSpawnZoneColorB, scenarioSpawnZoneColorA,
       notMovementObstacleMode, notMovementDestroyProjectiles, containerGuaranteedLootEnabled,
       containerGuaranteedLootPickMode, containerGuaranteedLootFixedCount, containerGuaranteedLoot,
       containerGuaranteedLootEntries, containerHpConfigured, containerHp, trapDamageConfigured,
       trapDamage, trapDamageType, trapAnimationSpeedConfigured, trapAnimationSpeed,
       trapRotationSpeedConfigured, trapRotationSpeed, objectSpriteColorConfigured,
       objectSpriteColorR, objectSpriteColorG, objectSpriteColorB, objectSpriteColorA,
       objectLightColorConfigured, objectLightColorR, objectLightColorG, objectLightColorB,
       objectLightColorA, uniqueId, scenarioObjectId, scenarioDisplayLabel, tags)
RECORD(QDMapCreatureData, lvl, hpCur, mercenary, mobUpgrade, autoSize, levelingType, levelingVar1,
       levelingVar2, mobPriority, cR, cG, cB, cA, faction, scenarioCreatureGroupKey,
       scenarioMapCreatureId, creatureGuaranteedLootEnabled, creatureGuaranteedLootPickMode,
       creatureGuaranteedLootFixedCount, creatureGuaranteedLootEntries)
RECORD(QDMapPrefabPlacementData, x, y, rot, prefabId)
RECORD(QDMapConnectionData, obj1, obj2, twoWay)
RECORD(QDMapSpawnPointData, x, y, rot, random)

static const bool lootDescribed = json::describeRecord<QDMapContainerLootEntryData>(
    "QDMapContainerLootEntryData",
    {json::member<&QDMapContainerLootEntryData::ItemName>("itemName"),
     json::member<&QDMapContainerLootEntryData::Weight>("weight"),
     json::member<&QDMapContainerLootEntryData::UsableStackCount>("usableStackCount"),
     json::member<&QDMapContainerLootEntryData::EquipQuality>("equipQuality")});
