// InEditor_UI_ScenarioActionWindow: what an action spawns, and where.
#include "engine/core/unbuilt.h"
#include "game/editor/actions/action_window.h"

using Window = InEditor_UI_ScenarioActionWindow;

void Window::RefreshSpawnCreaturesSection() { UNBUILT(); }
void Window::BuildSpawnCreaturePoolPickerRows() { UNBUILT(); }
void Window::EnsureDefaultCreaturePoolIdAssigned() { UNBUILT(); }
std::string Window::GetCreaturePoolIdFromPickerList(const Ids&, int) { return UNBUILT(); }
void Window::AppendSpawnCustomZoneTargetRows(bool) { UNBUILT(); }
void Window::AppendSpawnRotationRows(bool) { UNBUILT(); }
void Window::AppendSpawnRotationLookAtZoneRows(bool) { UNBUILT(); }
void Window::SyncSpawnCustomZoneTargetSelection() { UNBUILT(); }
void Window::SyncSpawnRotationLookAtTargetSelection() { UNBUILT(); }
Window::Ids Window::GetCustomZoneVariableIdsByScope(QD_VariableScopes) const { return UNBUILT(); }
Window::Ids Window::GetRotationLookAtCustomZoneVariableIdsByScope(QD_VariableScopes) const {
  return UNBUILT();
}
void Window::OnAddSpawnCreatureEntryClicked() { UNBUILT(); }
void Window::CopySpawnCreaturesToClipboard() { UNBUILT(); }
void Window::PasteSpawnCreaturesFromClipboard() { UNBUILT(); }
void Window::OpenSpawnEntryPickerForReplace(int) { UNBUILT(); }
void Window::OpenSpawnObjectPickerForReplace(int) { UNBUILT(); }
void Window::OpenSpawnObjectPickerForAdd() { UNBUILT(); }
void Window::RemoveSpawnEntryAt(int) { UNBUILT(); }
void Window::OpenSpawnObjectEntryProperties(int) { UNBUILT(); }
void Window::OpenSpawnCreatureEntryProperties(int) { UNBUILT(); }
void Window::NotifySpawnEntriesChanged() { UNBUILT(); }
void Window::EnsureSpawnCreatureEntriesEditor() { UNBUILT(); }
engine::Ref<InEditor_UI_ScenarioCreaturePickerWindow> Window::EnsureSpawnCreaturePickerWindow() {
  return UNBUILT();
}
engine::Ref<InEditor_UI_ScenarioObjectPickerWindow> Window::EnsureSpawnObjectPickerWindow() {
  return UNBUILT();
}
void Window::EnsureSpawnCreaturesPanelListenersBound() { UNBUILT(); }
std::string Window::FormatSpawnEntryShortName(const std::string&) { return UNBUILT(); }
Window::Icon Window::TryGetObjectSpriteForSpawnRowPrefabPath(const std::string&) {
  return UNBUILT();
}
float Window::ResolveSpawnCreatureReferenceRowWidth(const Root&, const Root&) { return UNBUILT(); }
void Window::ClearSpawnCreatureRows() { UNBUILT(); }
