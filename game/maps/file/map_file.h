#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "game/persistence/object_settings.h"
#include "game/scenario/model/forward.h"

struct DungItem;
struct QD_ScenarioData;

// The file format of maps. Each class is a kind of JSON object, with members of the same names.
// Empty members are not written; missing ones keep their defaults. Positions and sizes are in
// hundredths of a unit, rotations in degrees.

using QDMapText = std::optional<std::string>;

// Data for lists of maps.
struct QDMapManifest {
  QDMapText mapId;  // 32 hexadecimal digits that never change
  QDMapText title;
  QDMapText description;
  QDMapText author;
  QDMapText createdAtUtc;  // "2024-05-01T09:30:15.1234567Z"
  QDMapText updatedAtUtc;
  QDMapText editorVersion;
  int width = 0;  // in cells, like the grid
  int height = 0;
  int layersCount = 0;  // number of floors; the grid also has a layer of walls
  QDMapText baseLanguage;
  std::optional<std::vector<std::string>> tags;
  QDMapText difficulty;
  std::optional<int> estimatedMinutes;
};

struct QDMapGridData {
  using Row = std::optional<std::vector<int>>;  // indices in the palette; -1: empty
  using Layer = std::optional<std::vector<Row>>;

  int width = 0;
  int height = 0;
  std::optional<std::vector<Layer>> layers{std::in_place};  // walls first
};

// A floor layer.
struct QDMapLayerData {
  QDMapText layerId;
  int layerIndex = 0;
  int iconId = 0;
  bool canMove = true;
  int layerType = 0;
  float speedModifier = 1;
};

// Guaranteed loot of a container or creature.
struct QDMapContainerLootEntryData {
  std::string ItemName;
  int Weight = 1;
  int UsableStackCount = 1;
  int EquipQuality = -1;  // -1: any
};
using QDMapLoot = std::optional<std::vector<QDMapContainerLootEntryData>>;

struct QDMapPlacement {
  int x = 0;
  int y = 0;
  int rot = 0;
  int sx = 0;
  int sy = 0;
  QDMapText path;  // path of the template or item
};

// A placed object; the fields are explained in DungObject.
struct QDMapObjectData : QDMapPlacement, PlacedObjectSettings {
  std::shared_ptr<DungItem> dropItem;
  QDMapText scenarioSpawnZoneId;
  std::optional<std::vector<std::string>> containerGuaranteedLoot;  // older files: names only
  QDMapLoot containerGuaranteedLootEntries;
  QDMapText uniqueId;
  QDMapText scenarioObjectId = "";
  QDMapText scenarioDisplayLabel = "";
  std::optional<std::vector<std::string>> tags;
};

// A placed creature. See DungMob.
struct QDMapCreatureData : QDMapPlacement {
  int lvl = 0;
  float hpCur = 0;
  bool mercenary = false;
  int mobUpgrade = 0;
  bool autoSize = true;
  int levelingType = 0;
  int levelingVar1 = 0;
  int levelingVar2 = 0;
  int mobPriority = 0;
  int cR = 100;
  int cG = 100;
  int cB = 100;
  int cA = 100;
  int faction = 255;
  QDMapText scenarioCreatureGroupKey = "";
  QDMapText scenarioMapCreatureId = "";
  bool creatureGuaranteedLootEnabled = false;
  int creatureGuaranteedLootPickMode = 0;
  int creatureGuaranteedLootFixedCount = 1;
  QDMapLoot creatureGuaranteedLootEntries;
};

// A freely placed template, by its index in PrefabsDatabase.
struct QDMapPrefabPlacementData {
  int x = 0;
  int y = 0;
  int rot = 0;
  int prefabId = 0;
};

struct QDMapConnectionData {
  QDMapText obj1;
  QDMapText obj2;
  bool twoWay = false;
};

struct QDMapSpawnPointData {
  int x = 0;
  int y = 0;
  int rot = 0;
  bool random = false;
};

struct QDMapPayload {
  std::optional<QDMapGridData> grid{std::in_place};
  std::optional<QD_List<QDMapLayerData>> layers{std::in_place};
  QD_List<QDMapObjectData> objects;
  QD_List<QDMapCreatureData> creatures;
  QD_List<QDMapPrefabPlacementData> prefabs;
  QD_List<QDMapConnectionData> connections;
  std::shared_ptr<QD_ScenarioData> scenario;
  QD_List<QDMapSpawnPointData> spawnPoints;
};

struct QDMapFile {
  static constexpr const char* MagicValue = "QDM";
  static constexpr int CurrentFormatVersion = 2;

  QDMapText magic = MagicValue;
  int formatVersion = CurrentFormatVersion;
  std::optional<QDMapManifest> manifest{std::in_place};
  std::optional<QDMapPayload> payload{std::in_place};
};
