/*
 * Checks how map files are read, refused and written back. A sparse text shows the defaults and
 * limits of the reader, fullMap must survive reading and writing unchanged, and spoiled or cut
 * texts must yield no file but a fitting message. TryReadManifest() is tested beside the full
 * reader, because it can succeed on a text whose map is refused.
 */
#include <gtest/gtest.h>

#include "engine/core/log.h"
#include "game/maps/file/map_io.h"
#include "game/scenario/model/records.h"
#include "tests/german.h"
#include "tests/maps/fixtures.h"

using IO = QDMapFileSerialization;

namespace {

// Most members are missing, as if the file had been written by hand.
const char* const smallMap = R"({
  "magic": "QDM", "formatVersion": 2,
  "manifest": {"title": "", "width": 3, "height": 2, "layersCount": 1, "mood": [{}]},
  "payload": {
    "grid": {"width": 3, "height": 2, "layers": [[[-1, -1, -1], [-1, 1, 1]], [[-1, -1, -1], [-1, 0, 2]]]},
    "layers": [{"layerType": 258}],
    "objects": [null,
      {"x": 250, "path": "Objects/Barrel", "tags": ["crsalt", "CrsAlt", "New"], "scenarioObjectId": null,
       "containerGuaranteedLootFixedCount": -2,
       "containerGuaranteedLootEntries": [{"itemName": " Key ", "weight": 0, "equipQuality": 9}, {"itemName": " "}]},
      {"drop": true, "path": "Items/Key", "dropItem": {"count": 3}}],
    "creatures": [{"path": "Mobs/Rat", "faction": 300}, {"faction": -4}],
    "connections": [{"obj1": "a", "obj2": "b"}, {"obj2": "c"}, {"obj1": ""}],
    "spawnPoints": [{"x": 250, "y": -375}]}
})";

}  // namespace

TEST(MapFile, aMapWrittenByHandIsRead) {
  const auto map = readMap(smallMap);
  map->LoadMapFromWrapper(smallPalette());
  EXPECT_EQ(map->SizeX(), 3);
  EXPECT_EQ(map->SizeY(), 2);
  EXPECT_EQ(map->GetQdTile(2, 1, 1)->index, 2);
  EXPECT_EQ(map->GetQdTile(0, 1, 0), nullptr);
  // 258 is 256 + 2, so 2 is left.
  EXPECT_EQ(map->layersData.at(0)->layerType, FloorSurfaceTypes::Water);  // only the low 8 bits
  EXPECT_TRUE(map->layersData.at(0)->canMove);

  // The null in the list is dropped, which leaves two of the three entries.
  ASSERT_EQ(map->savingObjects.size(), 2u);
  const DungObject& barrel = map->savingObjects[0];
  EXPECT_EQ(barrel.posInt.x, 250);
  // The text does not mention this member or activeAltar, so their defaults must appear, and these
  // are not zero and false.
  EXPECT_EQ(barrel.notMovementObstacleMode, -1);
  EXPECT_TRUE(barrel.activeAltar);
  // Three names leave one tag: "New" matches none, and "crsalt" adds no second one.
  EXPECT_EQ(barrel.tags, std::vector{DungObject::SaveTags::CrsAlt});
  // Numbers out of range are replaced and do not make the reader refuse the file: the count -2 and
  // the weight 0 become 1, and the quality 9 becomes -1. Names are trimmed, and an entry whose
  // name is then empty is dropped.
  EXPECT_EQ(barrel.containerGuaranteedLootFixedCount, 1);
  ASSERT_EQ(barrel.containerGuaranteedLootEntries.size(), 1u);
  EXPECT_EQ(barrel.containerGuaranteedLootEntries[0].itemName, "Key");
  EXPECT_EQ(barrel.containerGuaranteedLootEntries[0].weight, 1);
  EXPECT_EQ(barrel.containerGuaranteedLootEntries[0].equipQuality, -1);
  EXPECT_EQ(map->savingObjects[1].dropItem.count, 3);

  // Limited to 0 to 255: 300 gives 255, and -4 below gives 0.
  EXPECT_EQ(map->savingMobs.at(0).faction, 255);
  EXPECT_EQ(map->savingMobs.at(0).c_r, 100);
  EXPECT_EQ(map->savingMobs.at(1).faction, 0);
  // The two connections that lack an end are dropped.
  ASSERT_EQ(map->connectionsData.connections.size(), 1u);
  EXPECT_FALSE(map->connectionsData.connections[0].two_way);
  EXPECT_EQ(map->SpawnPosition.at(0), engine::Vec2(2.5f, -3.75f));
  // The text has no scenario at all, and it still counts as enabled.
  EXPECT_TRUE(map->scenarioData.enabled);
}

TEST(MapFile, mapsAreWrittenExactlyAsTheyWereRead) {
  // Errors logged by earlier tests must not enter the count at the end.
  engine::log::forget();
  const auto file = IO::DeserializeFromJson(fullMap);
  ASSERT_TRUE(file);
  EXPECT_EQ(IO::SerializeToJson(*file, true), fullMap);

  // The same, loaded and saved many times.
  std::string text = fullMap;
  for (int round = 0; round < 20; ++round) {
    const auto map = readMap(text);
    map->LoadMapFromWrapper(smallPalette());
    map->PrepareToSaveMap();
    // The result is the input of the next round, so a value that is lost or drifts a little in one
    // round shows in the comparison after the loop. The manifest passed in is that of the first
    // reading.
    text = IO::SerializeToJson(IO::BuildFromQuarrydeepMap(*map, *file->manifest), true);
  }
  EXPECT_EQ(text, fullMap);
  EXPECT_EQ(engine::log::count(engine::log::Level::Error), 0);
}

TEST(MapFile, eachFaultOfTheStructureHasItsOwnText) {
  using File = QDMapFile;
  // Each case spoils a fresh copy of the valid fullMap, so nothing remains of the case before. The
  // height of 0 is set in the manifest and the grid together, because a difference between the two
  // has a message of its own.
  const struct {
    void (*spoil)(File&);
    const char* message;
  } cases[] = {
      {[](File& f) { f.magic = "qdm"; }, "Неверный magic: ожидалось \"QDM\", получено \"qdm\"."},
      {[](File& f) { f.formatVersion = 3; }, "Неверный formatVersion: ожидалось 2, получено 3."},
      {[](File& f) { f.manifest.reset(); }, "Отсутствует manifest."},
      {[](File& f) { f.payload.reset(); }, "Отсутствует payload."},
      {[](File& f) { f.payload->grid.reset(); }, "Отсутствует payload.grid."},
      {[](File& f) { f.manifest->width = 4; },
       "manifest.width (4) не совпадает с payload.grid.width (5)."},
      {[](File& f) { f.manifest->height = 4; },
       "manifest.height (4) не совпадает с payload.grid.height (6)."},
      {[](File& f) { f.manifest->height = f.payload->grid->height = 0; },
       "Размер карты должен быть не меньше 1 × 1, получено 5 × 0."},
      {[](File& f) { f.payload->grid->layers.reset(); }, "payload.grid.layers == null."},
      {[](File& f) { f.manifest->layersCount = 2; },
       "Число слоёв сетки: ожидалось 3 (1 слой стен + manifest.layersCount=2), получено 2."},
      {[](File& f) { f.payload->layers.reset(); },
       "payload.layers: ожидалось 1 записей (manifest.layersCount), получено 0."},
      {[](File& f) { f.payload->grid->layers->at(1).reset(); }, "payload.grid.layers[1] == null."},
      {[](File& f) { f.payload->grid->layers->at(1)->pop_back(); },
       "Слой сетки 1: ожидалось 6 строк, получено 5."},
      {[](File& f) { f.payload->grid->layers->at(1)->at(1).reset(); }, "Слой 1, строка 1: null."},
      {[](File& f) { f.payload->grid->layers->at(0)->at(2)->pop_back(); },
       "Слой 0, строка 2: ожидалось 5 столбцов, получено 4."}};
  std::string error;
  for (const auto& [spoil, message] : cases) {
    const auto file = IO::DeserializeFromJson(fullMap);
    ASSERT_TRUE(file);
    spoil(*file);
    EXPECT_FALSE(IO::ValidateQdmFileStructure(file.get(), error));
    EXPECT_EQ(error, message);
    expectGerman(error);
  }
  EXPECT_FALSE(IO::ValidateQdmFileStructure(nullptr, error));
  EXPECT_EQ(error, "Корневой объект карты null.");
}

TEST(MapFile, otherFilesAreRefusedWithAText) {
  // The 70 nested arrays stand in a member that the format does not have. The full reader gets
  // past them to the check of the size, but TryReadManifest() refuses the text, although it
  // accepts the same one without "x".
  const std::string deep = R"({"magic": "QDM", "formatVersion": 2, "manifest": {}, "x": )" +
                           std::string(70, '[') + std::string(70, ']') + "}";
  // `error` is only the start of the expected message, as a parser error goes on with details. The
  // text {} is refused for its size and not for its magic or version, so these do not count as
  // wrong when they are missing. An empty manifest is enough for TryReadManifest(), but not with
  // format version 3.
  const struct {
    std::string text, error;
    bool hasManifest;
  } cases[] = {
      {"", "Пустая строка JSON.", false},
      {"   ", "Десериализация вернула null.", false},
      {"null", "Десериализация вернула null.", false},
      {"[]", "Ошибка разбора JSON: ", false},
      {R"({"payload": {"grid": {"layers": [[[null]]]}}})", "Ошибка разбора JSON: ", false},
      {R"({"payload": {"scenario": {"triggers": [{"treeLabelColor": "red"}]}}})",
       "Ошибка разбора JSON: Цвет", false},
      {"{}", "Размер карты", false},
      {R"({"magic": "QDM", "formatVersion": 2, "manifest": null})", "Размер карты", false},
      {R"({"magic": "QDM", "formatVersion": 3, "manifest": {}})", "Неверный format", false},
      {R"({"magic": "QDM", "formatVersion": 2, "manifest": {}})", "Размер карты", true},
      {R"({"magic": "QDM", "formatVersion": 2, "manifest": {}}})", "Ошибка", false},
      {deep, "Размер карты", false}};
  for (const auto& [text, expected, hasManifest] : cases) {
    std::shared_ptr<QDMapFile> file;
    std::string error;
    QDMapManifest manifest;
    EXPECT_FALSE(IO::TryDeserializeFromJson(text, file, error));
    EXPECT_TRUE(error.starts_with(expected)) << text << ": " << error;
    expectGerman(error);
    EXPECT_FALSE(file);
    EXPECT_EQ(IO::TryReadManifest(text, manifest), hasManifest) << text;
  }
}

// The cuts also fall behind the manifest, where TryReadManifest() must still refuse the text, so
// it cannot stop reading once it has the manifest. The loop ends before the full length, which is
// read afterwards to show that the text itself is good.
TEST(MapFile, aFileCutAnywhereIsRefused) {
  const std::string text = fullMap;
  for (std::size_t length = 0; length < text.size(); length += 7) {
    QDMapManifest manifest;
    EXPECT_FALSE(IO::DeserializeFromJson(text.substr(0, length))) << length;
    EXPECT_FALSE(IO::TryReadManifest(text.substr(0, length), manifest)) << length;
  }
  QDMapManifest manifest;
  ASSERT_TRUE(IO::TryReadManifest(text, manifest));
  EXPECT_EQ(manifest.estimatedMinutes, 15);
}

// A record takes only three characters in the file, but a thousand bytes in memory.
TEST(MapFile, emptyRecordsTakeNoMemoryOutOfProportion) {
  std::string text = R"({"payload": {"objects": [{})";
  // With the first one this makes 350,001 records: about 1 MB of text, but some 350 MB in memory.
  for (int i = 0; i < 350'000; ++i) text += ",{}";
  std::shared_ptr<QDMapFile> file;
  std::string error;
  EXPECT_FALSE(IO::TryDeserializeFromJson(text + "]}}", file, error));
  // This text would be refused anyway, as it has no grid, so only the message shows that the limit
  // took effect.
  EXPECT_NE(error.find("too many records"), error.npos) << error;
}
