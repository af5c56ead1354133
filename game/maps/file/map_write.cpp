// QDMapFileSerialization: writes a map to the text of its file.
#include <cmath>

#include "engine/core/date.h"
#include "engine/core/log.h"
#include "engine/core/random.h"
#include "game/camp/fortress/base_changelog.h"
#include "game/editor/core/editor_manager.h"
#include "game/foundation/players_language.h"
#include "game/maps/file/json.h"
#include "game/maps/file/map_io.h"
#include "game/maps/model/map_model.h"

using IO = QDMapFileSerialization;

namespace {

// Members of engine types, and of an older map format.
constexpr const char* bannedFragments[] = {
    "\"position\":", "\"rotation\":",    "\"size\":",
    "\"magnitude\"", "\"sqrMagnitude\"", "\"eulerAngles\"",
    "\"MapTitle\"",  "\"DateCreate\"",   "\"mapJsonFormatRevision\"",
    "\"dateYear\"",  "\"dateMonth\"",    "\"dateDay\"",
    "\"dateHour\"",  "\"dateMinute\""};

// Converts records in their order, giving each result its own shared object.
template <class Data, class Records, class Convert>
QD_List<Data> converted(const Records& records, Convert convert) {
  QD_List<Data> list;
  for (const auto& record : records) list.push_back(std::make_shared<Data>(convert(record)));
  return list;
}

std::string textOr(const std::string& text, const char* otherwise) {
  return text.empty() ? otherwise : text;
}

}  // namespace

// --- The text ---

std::string IO::BuildAndSerializeQdmJson(const Editor& editor, QuarrydeepMap& map) {
  // The manifest is built first, as an argument, and may fill in missing ids and dates in the
  // editor. The map's size is added to it afterwards.
  return SerializeToJson(BuildFromQuarrydeepMap(map, BuildManifestForSave(editor)), true);
}

// The JSON is already held as bytes in a std::string, so there is nothing further to encode.
std::string IO::BuildAndSerializeQdmUtf8(const Editor& editor, QuarrydeepMap& map) {
  return BuildAndSerializeQdmJson(editor, map);
}

std::string IO::SerializeToJson(const QDMapFile& file, bool validateLegacyJsonTokens) {
  std::string json = engine::json::saveMap(file, QdmFileSettings);
  std::string reason;
  // A failed check is only logged. The text is returned all the same, so a banned fragment does
  // not stop a save. The check sets the reason, which stays empty if it is not requested.
  if (validateLegacyJsonTokens && !ValidateSerializedQdmJsonHasNoBannedTokens(json, reason))
    engine::log::error(
        "[QDMapFile] Сохранённый JSON содержит нежелательные фрагменты (проверьте DTO/сценарий): " +
        reason);
  return json;
}

std::string IO::SerializeToUtf8Bytes(const QDMapFile& file) { return SerializeToJson(file, true); }

bool IO::ValidateSerializedQdmJsonHasNoBannedTokens(const std::string& json, std::string& reason) {
  // The reason doubles as the result: empty means that nothing was found. It is overwritten at the
  // start, so text left by an earlier call cannot cause a failure.
  reason = json.empty() ? "Пустой JSON." : "";
  for (const char* fragment : bannedFragments) {
    if (!reason.empty()) break;
    // This is a plain text search. Fragments ending in a colon match only when the colon follows
    // the quote directly, so changing the layout of the JSON to put a space there would disable
    // them.
    if (json.find(fragment) != json.npos)
      reason = std::string("Найден запрещённый фрагмент: ") + fragment;
  }
  return reason.empty();
}

// --- The manifest ---

QDMapManifest IO::BuildManifestForSave(const Editor& editor) {
  // Taken once, so that a map saved for the first time gets exactly the same creation and update
  // time.
  const std::string now = engine::Date::utc().toIso();
  QDMapManifest manifest;
  manifest.editorVersion = BaseChangelog::GetCurrentVersion();
  manifest.updatedAtUtc = now;
  // Without an editor there is nowhere to keep an identity, so each call makes a new id and the
  // same map saved twice gets two. The empty tag list is created explicitly, so it is present
  // rather than missing.
  if (!editor) {
    manifest.mapId = engine::newGuid();
    manifest.title = "Untitled";
    manifest.description = manifest.author = "";
    manifest.createdAtUtc = now;
    manifest.baseLanguage = "ru";
    manifest.tags.emplace();
    return manifest;
  }
  if (editor->MapManifestId.empty()) {
    engine::log::error(
        "[QDMapFile] MapManifestId пуст — карта должна получить id при создании или загрузке. "
        "Сгенерирован временный id; проверьте сценарий редактора.");
    // Stored in the editor, not just in the manifest, so that later saves keep this id.
    editor->MapManifestId = engine::newGuid();
  }
  if (editor->MapCreatedAtUtc.empty()) {
    engine::log::warning(
        "[QDMapFile] MapCreatedAtUtc пуст при сохранении — в manifest попадёт updatedAtUtc как "
        "запасной createdAtUtc (ожидалось задание только при создании/загрузке карты).");
    // Also kept in the editor: the next save finds it set and moves only the update time.
    editor->MapCreatedAtUtc = now;
  }
  editor->MapUpdatedAtUtc = now;

  manifest.mapId = editor->MapManifestId;
  // The fallback title goes into the manifest alone. The editor's own title stays empty, so a
  // later save in another language can get a different one.
  manifest.title = textOr(editor->MapManifestTitle, inPlayersLanguage("Untitled").c_str());
  manifest.description = editor->MapManifestDescription;
  manifest.author = editor->MapManifestAuthor;
  manifest.createdAtUtc = editor->MapCreatedAtUtc;
  manifest.baseLanguage = textOr(editor->MapManifestBaseLanguage, "ru");
  manifest.tags = editor->MapManifestTags;
  manifest.difficulty = editor->MapManifestDifficulty;
  manifest.estimatedMinutes = editor->MapManifestEstimatedMinutes;
  return manifest;
}

// --- The map ---

QDMapFile IO::BuildFromQuarrydeepMap(QuarrydeepMap& map, QDMapManifest manifestTemplate) {
  // These three calls work on the map itself, which is why it is not const. They must come before
  // BuildPayload, which copies scenarioData: changes made to it later would not reach the file.
  QuarrydeepMapSerialization::FlushScenarioEventTreeFromOpenEditorWindow(map);
  map.scenarioData.EnsureEngineYamlBlobsMatchScenarioRuntimeFields();
  map.scenarioData.EnsureMapSettings();
  // The size and layer count are always taken from the map, whatever the template held.
  manifestTemplate.width = map.SizeX();
  manifestTemplate.height = map.SizeY();
  manifestTemplate.layersCount = map.LayersCountCurrent();
  QDMapFile file;
  file.manifest = std::move(manifestTemplate);
  file.payload = BuildPayload(map);
  return file;
}

QDMapPayload IO::BuildPayload(const QuarrydeepMap& map) {
  QDMapPayload payload;
  payload.grid = BuildGrid(map);
  payload.layers = BuildLayerMeta(map);
  // A separate copy of the scenario data object, made at this moment.
  payload.scenario = std::make_shared<QD_ScenarioData>(map.scenarioData);
  // Objects and creatures come from the lists made for saving, not from the live scene. If the map
  // was not prepared first, the file gets whatever these lists last held.
  payload.objects = converted<QDMapObjectData>(map.savingObjects, ToObjectData);
  payload.creatures = converted<QDMapCreatureData>(map.savingMobs, ToCreatureData);
  payload.prefabs =
      converted<QDMapPrefabPlacementData>(map.prefabsData.objects, [](const ObjectData& placed) {
        return QDMapPrefabPlacementData{placed.x, placed.y, placed.rot, placed.ID};
      });
  payload.connections =
      converted<QDMapConnectionData>(map.connectionsData.connections, [](const auto& link) {
        return QDMapConnectionData{link.obj_1, link.obj_2, link.two_way};
      });
  // A spawn point needs both a position and a rotation, so the shorter list sets the count: 4
  // positions and 3 rotations give 3 points. Coordinates are stored as whole hundredths, 3.27 as
  // 327, while the rotation is rounded unscaled, 89.6 to 90. A missing random flag counts as
  // false.
  for (std::size_t i = 0; i < std::min(map.SpawnPosition.size(), map.SpawnRotation.size()); ++i)
    payload.spawnPoints.push_back(std::make_shared<QDMapSpawnPointData>(
        QDMapSpawnPointData{engine::toIntNearest(map.SpawnPosition[i].x * 100),
                            engine::toIntNearest(map.SpawnPosition[i].y * 100),
                            engine::toIntNearest(map.SpawnRotation[i]),
                            i < map.SpawnRandom.size() && map.SpawnRandom[i]}));
  return payload;
}

QDMapGridData IO::BuildGrid(const QuarrydeepMap& map) {
  QDMapGridData grid{map.SizeX(), map.SizeY()};
  for (const MapDataList& rows : map.mapWrapper) {
    // in_place creates a list that exists but is empty, so a layer without rows still keeps its
    // place and the following layers keep their index.
    auto& layer = grid.layers->emplace_back(std::in_place);
    for (const MapData& row : rows.mapDatas) layer->push_back(row.indexes);
  }
  return grid;
}

QD_List<QDMapLayerData> IO::BuildLayerMeta(const QuarrydeepMap& map) {
  QD_List<QDMapLayerData> layers;
  // Null layers are skipped, so positions in the result may differ from those in layersData. Each
  // entry therefore carries its own layerID and layerIndex.
  for (const auto& layer : map.layersData)
    if (layer)
      layers.push_back(std::make_shared<QDMapLayerData>(
          QDMapLayerData{layer->layerID, layer->layerIndex, layer->iconID, layer->canMove,
                         int(layer->layerType), layer->speedModifier}));
  return layers;
}
