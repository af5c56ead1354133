#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "game/persistence/object_settings.h"
#include "game/scenario/model/forward.h"

struct DungItem;
struct QD_ScenarioData;

// A map's file, as players exchange it: one class for each kind of JSON object, its members under
// their names there. What is none is left out of the file; what a file leaves out keeps its
// default. Positions and sizes are in hundredths of a unit, rotations in degrees.

using QDMapText = std::optional<std::string>;

// What lists of maps tell about one.
struct QDMapManifest {
  QDMapText mapId;  // 32 hexadecimal digits, for the map's whole life
  QDMapText title;
  QDMapText description;
  QDMapText author;
  QDMapText createdAtUtc;  // "2024-05-01T09:30:15.1234567Z"
  QDMapText updatedAtUtc;
  QDMapText editorVersion;
  int width = 0;  // in cells, as in the grid
  int height = 0;
  int layersCount = 0;  // floors; the grid has one layer more, for the walls
  QDMapText baseLanguage;
  std::optional<std::vector<std::string>> tags;
  QDMapText difficulty;
  std::optional<int> estimatedMinutes;
};

struct QDMapGridData {
  using Row = std::optional<std::vector<int>>;  // places in the palette; -1: an empty cell
  using Layer = std::optional<std::vector<Row>>;

  int width = 0;
  int height = 0;
  std::optional<std::vector<Layer>> layers{std::in_place};  // the walls first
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

// An item that a container or a creature of a map holds for certain.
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
  QDMapText path;  // of the template or item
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

// A placed creature; the fields are explained in DungMob.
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

// A free template, by its place in PrefabsDatabase.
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
