#include "game/editor/actions/spawn_entries.h"

using Editor = QD_SpawnCreatureEntriesListEditor;

Editor::QD_SpawnCreatureEntriesListEditor(const Panel&, const std::function<Picker()>&,
                                          const std::function<void(const Window&)>&,
                                          const std::function<bool()>&,
                                          const std::function<void()>&,
                                          const std::function<void(int)>&) {}

void Editor::ConfigureHints(const char*, const char*) { UNBUILT(); }
void Editor::Bind(const std::shared_ptr<Entries>&, QD_SpawnCreatureEntryModes, bool, bool, bool,
                  bool) {
  UNBUILT();
}
void Editor::Refresh() { UNBUILT(); }
void Editor::Clear() { UNBUILT(); }
void Editor::OnAddClicked() { UNBUILT(); }
void Editor::OpenPickerForAdd() { UNBUILT(); }
void Editor::OpenPickerForReplace(int) { UNBUILT(); }
void Editor::RemoveAt(int) { UNBUILT(); }
void Editor::CopyToClipboard() { UNBUILT(); }
void Editor::PasteFromClipboard() { UNBUILT(); }
void Editor::NotifyChanged() { UNBUILT(); }
std::string Editor::FormatSpawnEntryShortName(const std::string&) { return UNBUILT(); }
float Editor::ResolveReferenceRowWidth(const engine::Ref<engine::SceneObject>&,
                                       const engine::Ref<engine::SceneObject>&) {
  return UNBUILT();
}
