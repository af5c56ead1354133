/*
 * Defines the functions of QDMapFileSerialization, which stand between a QuarrydeepMap, the
 * QDMapFile records and their JSON text. Each body consists of UNBUILT() alone, and where a result
 * is declared, the value of that expression is returned. It therefore has to convert to each of
 * the result types used here, from bool and std::string to the record types and shared pointers.
 * The parameters are unnamed because the bodies read none of them, and they assign nothing to the
 * reference parameters either.
 */
#include "game/maps/map_io.h"

#include "engine/core/unbuilt.h"
#include "game/maps/map_model.h"

using IO = QDMapFileSerialization;

std::string IO::BuildAndSerializeQdmJson(const Editor&, QuarrydeepMap&) { return UNBUILT(); }
std::string IO::BuildAndSerializeQdmUtf8(const Editor&, QuarrydeepMap&) { return UNBUILT(); }
QDMapFile IO::BuildFromQuarrydeepMap(QuarrydeepMap&, QDMapManifest) { return UNBUILT(); }
QDMapPayload IO::BuildPayload(const QuarrydeepMap&) { return UNBUILT(); }
QDMapGridData IO::BuildGrid(const QuarrydeepMap&) { return UNBUILT(); }
QD_List<QDMapLayerData> IO::BuildLayerMeta(const QuarrydeepMap&) { return UNBUILT(); }
QDMapObjectData IO::ToObjectData(const DungObject&) { return UNBUILT(); }
QDMapCreatureData IO::ToCreatureData(const DungMob&) { return UNBUILT(); }
std::string IO::SerializeToJson(const QDMapFile&, bool) { return UNBUILT(); }
std::string IO::SerializeToUtf8Bytes(const QDMapFile&) { return UNBUILT(); }
// The second string is a non-const reference beside a bool result, so a caller should judge by the
// result and not by the text.
bool IO::ValidateSerializedQdmJsonHasNoBannedTokens(const std::string&, std::string&) {
  return UNBUILT();
}
QDMapManifest IO::BuildManifestForSave(const Editor&) { return UNBUILT(); }
bool IO::TryDeserializeFromJson(const std::string&, std::shared_ptr<QDMapFile>&, std::string&) {
  return UNBUILT();
}
std::shared_ptr<QDMapFile> IO::DeserializeFromJson(const std::string&) { return UNBUILT(); }
bool IO::ValidateQdmFileStructure(const QDMapFile*, std::string&) { return UNBUILT(); }
bool IO::TryReadManifest(const std::string&, QDMapManifest&) { return UNBUILT(); }
IO::Map IO::LoadQuarrydeepMapFromQdmFile(const QDMapFile*, const std::string&) { return UNBUILT(); }
IO::Map IO::LoadQuarrydeepMapFromQdmJson(const std::string&) { return UNBUILT(); }
void IO::ApplyPayloadToQuarrydeepMap(const QDMapPayload&, QuarrydeepMap&) { UNBUILT(); }
void IO::ApplyGrid(const QDMapGridData*, QuarrydeepMap&) { UNBUILT(); }
void IO::ApplyLayerMeta(const QD_List<QDMapLayerData>&, QuarrydeepMap&) { UNBUILT(); }
DungObject IO::FromObjectData(const QDMapObjectData&) { return UNBUILT(); }
DungMob IO::FromCreatureData(const QDMapCreatureData&) { return UNBUILT(); }
void IO::ApplyManifestToEditorState(const QDMapManifest&, const Editor&) { UNBUILT(); }
