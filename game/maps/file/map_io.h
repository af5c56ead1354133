#pragma once

#include <memory>
#include <string>

#include "engine/storage/json.h"
#include "game/maps/file/map_file.h"

class InEditor_Manager;
class QuarrydeepMap;
struct DungMob;
struct DungObject;

// Converts maps to the text of their files, and back. Messages are in Russian, for the format's
// tools.
struct QDMapFileSerialization {
  using Map = std::shared_ptr<QuarrydeepMap>;
  using Editor = engine::Ref<InEditor_Manager>;  // may be empty

  static constexpr auto QdmFileSettings = engine::json::Layout::Indented;

  // --- Writing; the map must have been prepared for saving ---

  static std::string BuildAndSerializeQdmJson(const Editor& editor, QuarrydeepMap& map);
  static std::string BuildAndSerializeQdmUtf8(const Editor& editor, QuarrydeepMap& map);
  static QDMapFile BuildFromQuarrydeepMap(QuarrydeepMap& map, QDMapManifest manifestTemplate);
  static QDMapPayload BuildPayload(const QuarrydeepMap& map);
  static QDMapGridData BuildGrid(const QuarrydeepMap& map);
  static QD_List<QDMapLayerData> BuildLayerMeta(const QuarrydeepMap& map);
  static QDMapObjectData ToObjectData(const DungObject& object);
  static QDMapCreatureData ToCreatureData(const DungMob& creature);
  static std::string SerializeToJson(const QDMapFile& file, bool validateLegacyJsonTokens);
  static std::string SerializeToUtf8Bytes(const QDMapFile& file);
  // Returns false if the text contains members of older formats.
  static bool ValidateSerializedQdmJsonHasNoBannedTokens(const std::string& json,
                                                         std::string& reason);
  static QDMapManifest BuildManifestForSave(const Editor& editor);

  // --- Reading ---

  static bool TryDeserializeFromJson(const std::string& json, std::shared_ptr<QDMapFile>& file,
                                     std::string& errorMessage);
  static std::shared_ptr<QDMapFile> DeserializeFromJson(const std::string& json);
  static bool ValidateQdmFileStructure(const QDMapFile* file, std::string& errorMessage);
  // For lists of maps.
  static bool TryReadManifest(const std::string& qdmJson, QDMapManifest& manifest);
  // `rawJsonForScenarioFix` is the text from which the file was read.
  static Map LoadQuarrydeepMapFromQdmFile(const QDMapFile* file,
                                          const std::string& rawJsonForScenarioFix);
  static Map LoadQuarrydeepMapFromQdmJson(const std::string& json);
  static void ApplyPayloadToQuarrydeepMap(const QDMapPayload& payload, QuarrydeepMap& map);
  static void ApplyGrid(const QDMapGridData* grid, QuarrydeepMap& map);
  static void ApplyLayerMeta(const QD_List<QDMapLayerData>& layers, QuarrydeepMap& map);
  static DungObject FromObjectData(const QDMapObjectData& data);
  static DungMob FromCreatureData(const QDMapCreatureData& data);
  static void ApplyManifestToEditorState(const QDMapManifest& manifest, const Editor& editor);
};
