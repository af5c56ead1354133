/*
 * Supplies the maps that the tests read. fullMap is a fixed text for checks of the format itself,
 * while roomMap() builds a small map around the members that a test passes in. readMap() turns
 * such a text into the model, and smallPalette() gives the tiles that the numbers in the grids
 * refer to; the tests of map files hand it to LoadMapFromWrapper() after reading. The functions
 * share no state, so their order does not matter.
 */
#include "tests/maps/fixtures.h"

#include <gtest/gtest.h>

#include "game/maps/file/map_io.h"

// The layout must be exactly that of the writer, including the indents, the grid rows on one line
// and the decimals of -30.0, because mapsAreWrittenExactlyAsTheyWereRead compares its output with
// this text byte for byte. The two objects complement each other: `uniqueId` and `tags` stand only
// in the first, `dropItem` and `containerGuaranteedLoot` only in the second. The tests of faults
// also count on the sizes here. The grid has two layers but layersCount is 1, since the first grid
// layer holds the walls and is not counted.
const char* const fullMap = R"({
  "magic": "QDM",
  "formatVersion": 2,
  "manifest": {
    "mapId": "0123456789abcdef0123456789abcdef",
    "title": "Старый \"колодец\"",
    "description": "Two rooms\nand a well",
    "author": "Jana",
    "createdAtUtc": "2024-05-01T09:30:15.1234567Z",
    "updatedAtUtc": "2024-06-02T10:00:00.0000000Z",
    "editorVersion": "1.4",
    "width": 5,
    "height": 6,
    "layersCount": 1,
    "baseLanguage": "en",
    "tags": [
      "short",
      "dark"
    ],
    "difficulty": "Hard",
    "estimatedMinutes": 15
  },
  "payload": {
    "grid": {
      "width": 5,
      "height": 6,
      "layers": [
        [
          [-1,-1,-1,-1,-1],
          [-1,1,1,1,1],
          [-1,1,-1,-1,1],
          [-1,1,-1,-1,1],
          [-1,1,-1,1,1],
          [-1,1,1,1,1]
        ],
        [
          [-1,-1,-1,-1,-1],
          [-1,0,0,0,0],
          [-1,0,0,2,0],
          [-1,0,0,0,0],
          [-1,0,2,0,0],
          [-1,0,0,0,0]
        ]
      ]
    },
    "layers": [
      {
        "layerId": "Layer [0] - Base",
        "layerIndex": 0,
        "iconId": 3,
        "canMove": false,
        "layerType": 4,
        "speedModifier": 0.75
      }
    ],
    "objects": [
      {
        "x": 250,
        "y": -375,
        "rot": 90,
        "sx": 100,
        "sy": 150,
        "path": "Objects/Barrel",
        "drop": false,
        "activeAltar": false,
        "wallAsParent": true,
        "scenarioSpawnZone": true,
        "scenarioSpawnZoneId": "gate",
        "scenarioSpawnZoneTriggerEnabled": true,
        "scenarioSpawnZoneColorR": 10,
        "scenarioSpawnZoneColorG": 20,
        "scenarioSpawnZoneColorB": 30,
        "scenarioSpawnZoneColorA": 40,
        "notMovementObstacleMode": 1,
        "notMovementDestroyProjectiles": false,
        "containerGuaranteedLootEnabled": true,
        "containerGuaranteedLootPickMode": 2,
        "containerGuaranteedLootFixedCount": 3,
        "containerGuaranteedLootEntries": [
          {
            "itemName": "Key",
            "weight": 7,
            "usableStackCount": 2,
            "equipQuality": 4
          }
        ],
        "containerHpConfigured": true,
        "containerHp": 60,
        "trapDamageConfigured": true,
        "trapDamage": 12.5,
        "trapDamageType": 3,
        "trapAnimationSpeedConfigured": true,
        "trapAnimationSpeed": 1.5,
        "trapRotationSpeedConfigured": true,
        "trapRotationSpeed": -30.0,
        "objectSpriteColorConfigured": true,
        "objectSpriteColorR": 1,
        "objectSpriteColorG": 2,
        "objectSpriteColorB": 3,
        "objectSpriteColorA": 4,
        "objectLightColorConfigured": true,
        "objectLightColorR": 5,
        "objectLightColorG": 6,
        "objectLightColorB": 7,
        "objectLightColorA": 8,
        "uniqueId": "kept",
        "scenarioObjectId": "barrel-1",
        "scenarioDisplayLabel": "The barrel",
        "tags": [
          "CrsAlt"
        ]
      },
      {
        "x": 300,
        "y": 300,
        "rot": 0,
        "sx": 100,
        "sy": 100,
        "path": "Items/Weapons/winSword",
        "drop": true,
        "dropItem": {
          "path": "Items/Weapons/winSword",
          "effects": [
            "Fire:3"
          ],
          "count": 1,
          "quality": 2,
          "upgradeProgress": 5,
          "emptySlots": 1,
          "removedEffectsCount": 2,
          "wasCreatedInFortress": true,
          "curses": [],
          "isLocked": true,
          "uniqueID": 123456
        },
        "activeAltar": true,
        "wallAsParent": false,
        "scenarioSpawnZone": false,
        "scenarioSpawnZoneTriggerEnabled": false,
        "scenarioSpawnZoneColorR": -1,
        "scenarioSpawnZoneColorG": -1,
        "scenarioSpawnZoneColorB": -1,
        "scenarioSpawnZoneColorA": -1,
        "notMovementObstacleMode": -1,
        "notMovementDestroyProjectiles": true,
        "containerGuaranteedLootEnabled": false,
        "containerGuaranteedLootPickMode": 0,
        "containerGuaranteedLootFixedCount": 1,
        "containerGuaranteedLoot": [
          "Potion"
        ],
        "containerHpConfigured": false,
        "containerHp": 0,
        "trapDamageConfigured": false,
        "trapDamage": 0.0,
        "trapDamageType": 0,
        "trapAnimationSpeedConfigured": false,
        "trapAnimationSpeed": 1.0,
        "trapRotationSpeedConfigured": false,
        "trapRotationSpeed": 0.0,
        "objectSpriteColorConfigured": false,
        "objectSpriteColorR": -1,
        "objectSpriteColorG": -1,
        "objectSpriteColorB": -1,
        "objectSpriteColorA": -1,
        "objectLightColorConfigured": false,
        "objectLightColorR": -1,
        "objectLightColorG": -1,
        "objectLightColorB": -1,
        "objectLightColorA": -1,
        "scenarioObjectId": "",
        "scenarioDisplayLabel": ""
      }
    ],
    "creatures": [
      {
        "x": 200,
        "y": 300,
        "rot": 180,
        "sx": 120,
        "sy": 120,
        "path": "Mobs/Rat",
        "lvl": 1,
        "hpCur": 2.5,
        "mercenary": true,
        "mobUpgrade": 4,
        "autoSize": false,
        "levelingType": 3,
        "levelingVar1": 5,
        "levelingVar2": 6,
        "mobPriority": 2,
        "cR": 10,
        "cG": 20,
        "cB": 30,
        "cA": 40,
        "faction": 1,
        "scenarioCreatureGroupKey": "rats",
        "scenarioMapCreatureId": "rat-1",
        "creatureGuaranteedLootEnabled": true,
        "creatureGuaranteedLootPickMode": 1,
        "creatureGuaranteedLootFixedCount": 2,
        "creatureGuaranteedLootEntries": [
          {
            "itemName": "Cheese",
            "weight": 1,
            "usableStackCount": 1,
            "equipQuality": -1
          }
        ]
      }
    ],
    "prefabs": [
      {
        "x": 100,
        "y": 200,
        "rot": 45,
        "prefabId": 6
      }
    ],
    "connections": [
      {
        "obj1": "barrel-1",
        "obj2": "chest-2",
        "twoWay": true
      }
    ],
    "scenario": {
      "enabled": false,
      "variables": [],
      "creatureGroupDefinitions": [
        {
          "groupKey": "rats",
          "displayName": "The rats"
        }
      ],
      "creatureSpawnPools": [],
      "triggers": [],
      "mapSettings": {
        "startSettings": {
          "startCharacterMode": "FixedClass",
          "fixedClass": "WIZARD",
          "allowedClasses": ["ARCHER","WIZARD"]
        },
        "environmentSettings": {
          "ambientLightColorR": 0.25,
          "ambientLightColorG": 0.5,
          "ambientLightColorB": 0.75,
          "ambientLightColorA": 1.0,
          "applyToEditorPreview": false
        },
        "rulesSettings": {
          "onPlayerDeath": "Respawn",
          "respawnLocation": "CustomZone",
          "respawnCustomZoneId": "gate",
          "defeatAfterDeaths": 4,
          "inventoryOnDeath": "Keep",
          "artifactsOnDeath": "MoveToCorpse",
          "leaveRecoverableCorpse": false,
          "replacePreviousCorpse": false,
          "equippedItemsOnDeath": "Lose"
        },
        "debugSettings": {
          "showDebugConsoleButtonInTestMode": false,
          "enableEventTrace": true,
          "showVariablesPanelInTestMode": true,
          "showCustomZonesInTestMode": true
        }
      },
      "eventTree": []
    },
    "spawnPoints": [
      {
        "x": 250,
        "y": 350,
        "rot": 270,
        "random": false
      },
      {
        "x": 123,
        "y": 200,
        "rot": 0,
        "random": true
      }
    ]
  }
})";

// The index of a tile equals its place in the list, because the size is read before the tile is
// added: 0, 1 and 2. The grids of the test maps use these numbers, and -1 for a cell without a
// tile. A new type therefore belongs at the end; at the front it would change the meaning of the
// existing grids.
std::vector<QuarrydeepMap::TileRef> smallPalette() {
  using Type = QD_Tile::QD_TileType;
  std::vector<QuarrydeepMap::TileRef> palette;
  for (const Type type : {Type::floorLayer, Type::wall, Type::topFloor}) {
    QD_Tile tile;
    tile.type = type;
    tile.index = std::uint8_t(palette.size());
    // Makes a separate copy, as the local tile ends with this round of the loop.
    palette.push_back(std::make_shared<QD_Tile>(tile));
  }
  return palette;
}

// A refused text fails the calling test and shows the reader's own message, but the function goes
// on. ASSERT_TRUE cannot be used here, because it returns without a value and this function has to
// return a map.
std::shared_ptr<QuarrydeepMap> readMap(const std::string& text) {
  std::shared_ptr<QDMapFile> file;
  std::string error;
  EXPECT_TRUE(QDMapFileSerialization::TryDeserializeFromJson(text, file, error)) << error;
  return QDMapFileSerialization::LoadQuarrydeepMapFromQdmFile(file.get(), text);
}

// The arguments are inserted as plain text and not checked here. They are lists of JSON members
// without the braces around them and without a comma at either end. `placed` gets its comma behind
// it and `scenario` before it, and these commas are left out when the argument is empty. Empty
// `settings` need no such care, as they simply give "mapSettings": {}.
std::string roomMap(const std::string& settings, const std::string& scenario,
                    const std::string& placed, int cells) {
  // `empty` becomes the content of one row. It starts with one cell, so the loop starts at 1: with
  // 3 cells it ends as -1,-1,-1, and `rows` then holds [-1,-1,-1] three times, separated by
  // commas.
  std::string empty = "-1", rows;
  for (int x = 1; x < cells; ++x) empty += ",-1";
  // The comma goes before a row, except for the first, since JSON allows none at the end of a
  // list.
  for (int y = 0; y < cells; ++y) rows += (y ? ",[" : "[") + empty + "]";
  // Used for the manifest as well as the grid, because a file in which the two sizes differ is
  // refused.
  const std::string size =
      R"("width": )" + std::to_string(cells) + R"(, "height": )" + std::to_string(cells);
  // The grid has a single layer, the one for the walls, so no layersCount is given and no "layers"
  // are needed. Positions are written in hundredths: 300 and 800 put the hero at (3, 8). They are
  // fixed and do not follow `cells`, so a smaller room needs a look at them.
  return R"({"magic": "QDM", "formatVersion": 2, "manifest": {"title": "Room", )" + size +
         R"(}, "payload": {
    "grid": {)" +
         size + R"(, "layers": [[)" + rows + R"(]]},
    "spawnPoints": [{"x": 300, "y": 800}], )" +
         (placed.empty() ? "" : placed + ", ") + R"("scenario": {"mapSettings": {)" + settings +
         "}" + (scenario.empty() ? "" : ", " + scenario) + "}}}";
}
