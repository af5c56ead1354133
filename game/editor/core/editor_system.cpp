#include "game/editor/core/editor_system.h"

#include "engine/core/type.h"
#include "engine/core/unbuilt.h"

COMPONENT(InEditor_System)

engine::Ref<InEditor_System> InEditor_System::Instance;

void InEditor_System::created() { UNBUILT(); }
void InEditor_System::started() { UNBUILT(); }
void InEditor_System::frame() { UNBUILT(); }
void InEditor_System::lateFrame() { UNBUILT(); }
void InEditor_System::destroyed() { UNBUILT(); }
bool InEditor_System::IsAnyWindowActive() const { return UNBUILT(); }
void InEditor_System::ShowProperties(
    const engine::Ref<EditorProperties_Creature>& creatureProperties) {
  UNBUILT();
}
void InEditor_System::ShowProperties(const Root& object) { UNBUILT(); }
void InEditor_System::Btn_OpenScenarioWindow() { UNBUILT(); }
void InEditor_System::ShowMapProperties() { UNBUILT(); }
void InEditor_System::SyncMapManifestTitleUiFromManager() { UNBUILT(); }
void InEditor_System::ReloadMapView() { UNBUILT(); }
void InEditor_System::Btn_ExitEditor() { UNBUILT(); }
void InEditor_System::CreateNewFile_Map(int sizeX, int sizeY, const TileRef& floorQdTile,
                                        const TileRef& wallQdTile, bool inferWallFromFloorPalette) {
  UNBUILT();
}
void InEditor_System::CreateNewFile_Map(int sizeX, int sizeY, const TileRef& fillQdTile) {
  UNBUILT();
}
void InEditor_System::CreateNewFile_Map(int sizeX, int sizeY, int tileIndex) { UNBUILT(); }
void InEditor_System::LoadFileBtn() { UNBUILT(); }
void InEditor_System::LoadFile_UpdateList() { UNBUILT(); }
std::vector<std::string> InEditor_System::GetListOfMaps() { return UNBUILT(); }
bool InEditor_System::LoadFile_Function(const std::string& path, bool isAutosaveLoad) {
  return UNBUILT();
}
void InEditor_System::LoadFileClose() { UNBUILT(); }
void InEditor_System::LoadFile_ShowWarning(const std::string& text) { UNBUILT(); }
void InEditor_System::SaveFileBtn() { UNBUILT(); }
void InEditor_System::SaveFileConfirm() { UNBUILT(); }
void InEditor_System::SaveFileSaveAs() { UNBUILT(); }
void InEditor_System::SaveFileClose() { UNBUILT(); }
void InEditor_System::SaveFile_ShowWarning(const std::string& text) { UNBUILT(); }
bool InEditor_System::SaveMap(const std::string& filename, bool updateCurrentMapBinding) {
  return UNBUILT();
}
std::string InEditor_System::PrepareMapBytesToSave() { return UNBUILT(); }
void InEditor_System::SetCurrentMapBinding(const std::string& path) { UNBUILT(); }
std::string InEditor_System::GetFileNameFromPath(const std::string& path, bool withExtension) {
  return UNBUILT();
}
bool InEditor_System::LoadAutosave() { return UNBUILT(); }
void InEditor_System::Autosaving() { UNBUILT(); }
void InEditor_System::Btn_StartCurrentMap() { UNBUILT(); }
void InEditor_System::Btn_SwitchShadows() { UNBUILT(); }
void InEditor_System::Btn_SwitchWallsBorders() { UNBUILT(); }
void InEditor_System::Btn_SwitchSnapToGrid() { UNBUILT(); }
void InEditor_System::Btn_SwitchCheckColls() { UNBUILT(); }
void InEditor_System::LoadEditorPrefs() { UNBUILT(); }
void InEditor_System::SaveEditorPrefs() { UNBUILT(); }
void InEditor_System::Btn_SwitchGrid() { UNBUILT(); }
void InEditor_System::Grid_UpdateSize(int sizeX, int sizeY) { UNBUILT(); }
void InEditor_System::Grid_CreateBorders() { UNBUILT(); }
void InEditor_System::Btn_SwitchLight() { UNBUILT(); }
void InEditor_System::SetGenerateLight(bool enabled, bool refreshShadow) { UNBUILT(); }
void InEditor_System::UpdateLightButtonVisual() { UNBUILT(); }
void InEditor_System::GenerateShadow() { UNBUILT(); }
void InEditor_System::RemoveShadow() { UNBUILT(); }
void InEditor_System::ScheduleGenerateShadowAfterUpdateCC() { UNBUILT(); }
void InEditor_System::RefreshLightAfterWallsUpdate() { UNBUILT(); }
void InEditor_System::RefreshEditorLightingFromMap(bool useDelayedShadow) { UNBUILT(); }
void InEditor_System::Btn_ChangeAxisMod(int index) { UNBUILT(); }
void InEditor_System::Btn_ChangeBrushType(int index) { UNBUILT(); }
void InEditor_System::Btn_EnableCursorMod() { UNBUILT(); }
void InEditor_System::UpdateBrushButtonsVisual() { UNBUILT(); }
