/*
 * Turns the JSON text of a map file into a QuarrydeepMap. LoadQuarrydeepMapFromQdmJson parses the
 * text with TryDeserializeFromJson, which also checks the structure, and hands the file to
 * LoadQuarrydeepMapFromQdmFile; this fills a new map from the payload and then repairs its
 * scenario. Faults travel as messages, where an empty text means success. TryReadManifest is a
 * separate path for when the manifest alone is needed, and parses no payload into records.
 */
#include "game/maps/file/map_io.h"

#include "engine/core/log.h"
#include "engine/storage/json_reader.h"
#include "engine/storage/texts.h"
#include "engine/storage/trimmed.h"
#include "game/editor/core/editor_manager.h"
#include "game/maps/model/map_model.h"

using IO = QDMapFileSerialization;
namespace json = engine::json;

// --- Structure ---

namespace {

std::string filled(const char* text, std::initializer_list<engine::Argument> values) {
  return engine::texts::format(text, values);
}

// Returns an error message for the rows of a tile layer, or an empty text.
std::string faultOfLayer(const QDMapGridData& grid, int number) {
  // Needs `grid.layers` to be present and `number` to be within it; faultOfGrid makes sure of both
  // before it calls this.
  const auto& layer = (*grid.layers)[std::size_t(number)];
  if (!layer) return filled("payload.grid.layers[{0}] == null.", {number});
  if (std::ssize(*layer) != grid.height)
    return filled("Слой сетки {0}: ожидалось {1} строк, получено {2}.",
                  {number, grid.height, int(layer->size())});
  for (int i = 0; i < grid.height; ++i) {
    const QDMapGridData::Row& row = (*layer)[std::size_t(i)];
    if (!row) return filled("Слой {0}, строка {1}: null.", {number, i});
    if (std::ssize(*row) != grid.width)
      return filled("Слой {0}, строка {1}: ожидалось {2} столбцов, получено {3}.",
                    {number, i, grid.width, int(row->size())});
  }
  return "";
}

// The order matters: the sizes are compared first, then the layers are counted, and only then are
// rows read. The caller must have checked that the payload has a grid.
std::string faultOfGrid(const QDMapManifest& manifest, const QDMapPayload& payload) {
  const QDMapGridData& grid = *payload.grid;
  if (manifest.width != grid.width)
    return filled("manifest.width ({0}) не совпадает с payload.grid.width ({1}).",
                  {manifest.width, grid.width});
  if (manifest.height != grid.height)
    return filled("manifest.height ({0}) не совпадает с payload.grid.height ({1}).",
                  {manifest.height, grid.height});
  // Without cells, there would be no rows to read.
  if (grid.width < 1 || grid.height < 1)
    return filled("Размер карты должен быть не меньше 1 × 1, получено {0} × {1}.",
                  {grid.width, grid.height});
  if (!grid.layers) return "payload.grid.layers == null.";
  const int floors = manifest.layersCount;
  // The sum is made in 64 bits because the largest int plus one would overflow. With layersCount
  // 2, the grid needs 3 layers, the walls and two floors, but `payload.layers` only 2 entries.
  if (std::ssize(*grid.layers) != std::int64_t(floors) + 1)
    return filled(
        "Число слоёв сетки: ожидалось {0} (1 слой стен + manifest.layersCount={1}), получено {2}.",
        {std::to_string(std::int64_t(floors) + 1), floors, int(grid.layers->size())});
  const int described = payload.layers ? int(payload.layers->size()) : 0;
  // This also stops a layersCount of -1, which an empty list of grid layers would satisfy above.
  if (described != floors)
    return filled("payload.layers: ожидалось {0} записей (manifest.layersCount), получено {1}.",
                  {floors, described});
  for (int i = 0; i <= floors; ++i)
    if (const std::string fault = faultOfLayer(grid, i); !fault.empty()) return fault;
  return "";
}

// Reports the first fault only. Magic and version come first, so a file of another format is named
// as such and not by a missing part.
std::string faultOf(const QDMapFile* file) {
  if (!file) return "Корневой объект карты null.";
  const std::string magic = file->magic.value_or("");
  if (magic != QDMapFile::MagicValue)
    return "Неверный magic: ожидалось \"" + std::string(QDMapFile::MagicValue) + "\", получено \"" +
           magic + "\".";
  if (file->formatVersion != QDMapFile::CurrentFormatVersion)
    return filled("Неверный formatVersion: ожидалось {0}, получено {1}.",
                  {QDMapFile::CurrentFormatVersion, file->formatVersion});
  if (!file->manifest) return "Отсутствует manifest.";
  if (!file->payload) return "Отсутствует payload.";
  if (!file->payload->grid) return "Отсутствует payload.grid.";
  return faultOfGrid(*file->manifest, *file->payload);
}

}  // namespace

bool IO::ValidateQdmFileStructure(const QDMapFile* file, std::string& errorMessage) {
  errorMessage = faultOf(file);
  return errorMessage.empty();
}

// --- Text to file ---

bool IO::TryDeserializeFromJson(const std::string& text, std::shared_ptr<QDMapFile>& file,
                                std::string& errorMessage) {
  // Cleared before parsing, so after a failure the caller holds null and not an earlier file.
  file = nullptr;
  errorMessage.clear();
  // Blank text and a bare null are caught before the parser and get a message of their own.
  const auto content = engine::texts::trimmed(text);
  const auto read = std::make_shared<QDMapFile>();
  if (text.empty())
    errorMessage = "Пустая строка JSON.";
  else if (content.empty() || content == "null")
    errorMessage = "Десериализация вернула null.";
  else if (std::string error; !json::loadMap(*read, text, &error))
    errorMessage = "Ошибка разбора JSON: " + error;
  else
    ValidateQdmFileStructure(read.get(), errorMessage);
  // `file` is set only once parsing and the structure check have both left the message empty.
  if (errorMessage.empty()) file = read;
  return bool(file);
}

// Drops the error message; null is the only sign of failure.
std::shared_ptr<QDMapFile> IO::DeserializeFromJson(const std::string& text) {
  std::shared_ptr<QDMapFile> file;
  std::string error;
  TryDeserializeFromJson(text, file, error);
  return file;
}

// Skips the payload, so a manifest can be accepted here although the whole file would fail
// ValidateQdmFileStructure, for example when its width differs from the grid's.
bool IO::TryReadManifest(const std::string& qdmJson, QDMapManifest& manifest) {
  constexpr int mostNesting = 64;
  manifest = {};
  try {
    std::string magic, version;
    // Starting with "null" makes an absent manifest and one that is null fail in the same way.
    std::string_view described = "null";
    // Takes a value with or without quotes, so formatVersion may be 2 or "2".
    const auto plain = [](json::Reader& in) {
      return std::string(in.peek() == json::Token::Text ? in.text() : in.skip());
    };
    json::Reader in(qdmJson, json::Reader::Dialect::Plain, mostNesting);
    in.beginObject();
    for (std::string_view name; in.member(name);) {
      if (name == "magic")
        magic = plain(in);
      else if (name == "formatVersion")
        version = plain(in);
      else if (name == "manifest")
        described = in.skip();
      else
        in.skip();
    }
    in.finish();
    // The manifest is parsed after the whole object has been read, since magic and formatVersion
    // may come after it.
    return magic == QDMapFile::MagicValue &&
           json::toDouble(version) == QDMapFile::CurrentFormatVersion && described != "null" &&
           json::loadMap(manifest, described);
  } catch (const json::Error&) {
    return false;
  }
}

// Defaults replace missing values only: a missing title becomes "Untitled", but an empty one stays
// empty. Difficulty and minutes are passed on as they are, without a default.
void IO::ApplyManifestToEditorState(const QDMapManifest& manifest, const Editor& editor) {
  if (!editor) return;
  editor->MapManifestId = manifest.mapId.value_or("");
  editor->MapManifestTitle = manifest.title.value_or("Untitled");
  editor->MapManifestDescription = manifest.description.value_or("");
  editor->MapManifestAuthor = manifest.author.value_or("");
  editor->MapCreatedAtUtc = manifest.createdAtUtc.value_or("");
  editor->MapUpdatedAtUtc = manifest.updatedAtUtc.value_or("");
  editor->MapManifestBaseLanguage = manifest.baseLanguage.value_or("ru");
  editor->MapManifestTags = manifest.tags.value_or(std::vector<std::string>());
  editor->MapManifestDifficulty = manifest.difficulty;
  editor->MapManifestEstimatedMinutes = manifest.estimatedMinutes;
}

// --- File to map ---

IO::Map IO::LoadQuarrydeepMapFromQdmJson(const std::string& text) {
  std::shared_ptr<QDMapFile> file;
  if (std::string error; !TryDeserializeFromJson(text, file, error)) {
    engine::log::error("[QDMapFile] Не удалось загрузить карту: " + error);
    return {};
  }
  return LoadQuarrydeepMapFromQdmFile(file.get(), text);
}

// Checks only that file and payload exist, not their structure. The raw text is passed on for the
// scenario repair.
IO::Map IO::LoadQuarrydeepMapFromQdmFile(const QDMapFile* file,
                                         const std::string& rawJsonForScenarioFix) {
  if (!file || !file->payload) {
    engine::log::error(std::string("[QDMapFile] LoadQuarrydeepMapFromQdmFile: ") +
                       (file ? "payload" : "file") + " == null.");
    return {};
  }
  const auto map = std::make_shared<QuarrydeepMap>();
  ApplyPayloadToQuarrydeepMap(*file->payload, *map);
  // Must follow the payload, which replaces `scenarioData` and would discard the repair.
  map->scenarioData.RepairAfterLoading(rawJsonForScenarioFix);
  return map;
}

// Replaces the earlier contents of each list it fills, so a map can be reused. Null entries are
// left out, and later ones move up.
void IO::ApplyPayloadToQuarrydeepMap(const QDMapPayload& payload, QuarrydeepMap& map) {
  ApplyGrid(payload.grid ? &*payload.grid : nullptr, map);
  ApplyLayerMeta(payload.layers.value_or(QD_List<QDMapLayerData>()), map);
  map.savingObjects.clear();
  for (const auto& object : payload.objects)
    if (object) map.savingObjects.push_back(FromObjectData(*object));
  map.savingMobs.clear();
  for (const auto& creature : payload.creatures)
    if (creature) map.savingMobs.push_back(FromCreatureData(*creature));
  map.prefabsData = {};
  for (const auto& placed : payload.prefabs)
    if (placed)
      map.prefabsData.objects.push_back({placed->x, placed->y, placed->rot, placed->prefabId});
  map.connectionsData = {};
  // A link needs a first object; one without a second is kept with an empty id.
  for (const auto& link : payload.connections)
    if (link && link->obj1 && !link->obj1->empty())
      map.connectionsData.connections.push_back(
          {*link->obj1, link->obj2.value_or(""), link->twoWay});
  // A payload without a scenario resets the map's scenario instead of keeping the old one. The
  // settings are ensured afterwards because either assignment replaces them.
  map.scenarioData = payload.scenario ? *payload.scenario : QD_ScenarioData();
  map.scenarioData.EnsureMapSettings();
  map.SpawnPosition.clear();
  map.SpawnRotation.clear();
  map.SpawnRandom.clear();
  for (const auto& point : payload.spawnPoints) {
    if (!point) continue;
    // The three spawn lists share their indices, so each point adds to all of them. Positions are
    // scaled from hundredths, 250 becoming 2.5, while rotations are already in degrees.
    map.SpawnPosition.push_back({float(point->x) * 0.01f, float(point->y) * 0.01f});
    map.SpawnRotation.push_back(float(point->rot));
    map.SpawnRandom.push_back(point->random);
  }
}

void IO::ApplyGrid(const QDMapGridData* grid, QuarrydeepMap& map) {
  map.mapWrapper.clear();
  if (!grid || !grid->layers) return;
  for (const auto& layer : *grid->layers) {
    // A null layer still takes its place, without rows, and a null row becomes an empty one.
    // Dropping them would shift the indices of those that follow.
    MapDataList& rows = map.mapWrapper.emplace_back();
    if (layer)
      for (const auto& row : *layer) rows.Add({row.value_or(std::vector<int>())});
  }
}

void IO::ApplyLayerMeta(const QD_List<QDMapLayerData>& layers, QuarrydeepMap& map) {
  map.layersData.clear();
  for (const auto& data : layers) {
    if (!data) continue;
    const auto layer = std::make_shared<QuarrydeepMap::LayerData>();
    layer->layerID = data->layerId.value_or("");
    layer->layerIndex = data->layerIndex;
    layer->iconID = data->iconId;
    layer->canMove = data->canMove;
    // Keeps the low eight bits: 258 becomes 2, and -1 becomes 255.
    layer->layerType = FloorSurfaceTypes(data->layerType & 0xff);
    layer->speedModifier = data->speedModifier;
    map.layersData.push_back(layer);
  }
}
