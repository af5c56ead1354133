// InEditor_System: backups in rotation, and testing a map.
#include <optional>

#include "engine/core/log.h"
#include "engine/render/camera.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/files.h"
#include "engine/storage/store.h"
#include "engine/storage/texts.h"
#include "engine/ui/selection.h"
#include "engine/ui/text/label.h"
#include "engine/ui/text/text_input.h"
#include "game/editor/actions/preview_session.h"
#include "game/editor/conditions/variables_window.h"
#include "game/editor/core/editor_manager.h"
#include "game/editor/core/editor_system.h"
#include "game/editor/events/scenario_window.h"
#include "game/editor/forms/confirm_popup.h"
#include "game/editor/properties/map_window.h"
#include "game/editor/view/editor_camera.h"
#include "game/flow/fading.h"
#include "game/foundation/keys/maps.h"
#include "game/foundation/prefs.h"
#include "game/maps/file/map_io.h"
#include "game/maps/model/map_model.h"

using engine::Ref;
using Prefs = FileBasedPrefs;

namespace {

constexpr int backups = 5;
constexpr char tag[] = "[InEditor/Autosave]";

// Preference keys
constexpr char viewX[] = "editor_camPos_x", viewY[] = "editor_camPos_y",
               viewSize[] = "editor_camPos_zoom";

std::string backupName(int slot) { return "_backup" + std::to_string(slot); }

// Returns a map's text without the time at which it was saved.
std::string stateOf(std::string text, const std::string& time) {
  return text.erase(text.rfind(time), time.size());
}
std::string stateOf(const std::string& text) {
  return stateOf(text, InEditor_Manager::Instance->MapUpdatedAtUtc);
}

std::string stateOfMap() { return stateOf(InEditor_System::PrepareMapBytesToSave()); }

bool holdsStateOf(const std::string& text, const std::string& path) {
  const auto kept = engine::files::read(path);
  QDMapManifest manifest;
  return kept && QDMapFileSerialization::TryReadManifest(*kept, manifest) &&
         kept->find(manifest.updatedAtUtc.value_or("-")) != kept->npos &&
         stateOf(*kept, *manifest.updatedAtUtc) == stateOf(text);
}

void storeView() {
  const auto camera = engine::CameraView::main();
  if (!camera) return;
  const engine::Vec2 at = camera->object().position();
  Prefs::SetFloat(viewX, at.x);
  Prefs::SetFloat(viewY, at.y);
  Prefs::SetFloat(viewSize, camera->size);
}

Ref<InEditor_UI_ScenarioVariablesWindow> variablesOf(const Ref<InEditor_UI_ScenarioWindow>& host) {
  return host ? host->window_scenarioVariables : nullptr;
}

}  // namespace

// Completes changes in text fields and previews, so that they become part of the map.
void InEditor_System::finishTyping() {
  engine::selection::clear();
  previews::closeAll();
  if (ui_SaveFile_Window->isActive()) takeTitle();
}

bool InEditor_System::askAboutDrafts() {
  engine::selection::clear();  // completes the last text
  const auto variables = variablesOf(Window_Scenario);
  return (_windowMapProperties && _windowMapProperties->askAboutChanges()) ||
         (variables && variables->askAboutNewVariable());
}

// It is too late to ask the author, so the backup includes all unfinished changes.
void InEditor_System::quitting() {
  finishTyping();
  if (_windowMapProperties) _windowMapProperties->keepChanges();
  if (const auto variables = variablesOf(Window_Scenario)) variables->keepNewVariable();
  Autosaving();
}

// A backup, in case the author does not return before a power failure. Ignores unfinished text.
void InEditor_System::focusChanged(bool hasFocus) {
  if (!hasFocus && canBackUp() && !ui_SaveFile_Window->isActive() && !isSaved())
    backUp(PrepareMapBytesToSave(), true);
}

bool InEditor_System::Autosaving() {
  finishTyping();
  const bool isBackedUp = canBackUp() && backUp(PrepareMapBytesToSave());
  SaveEditorPrefs();
  return isBackedUp;
}

bool InEditor_System::canBackUp() const {
  const auto map = InEditor_Manager::Instance ? InEditor_Manager::Instance->CurrentMap : nullptr;
  return _useAutosave && map && map->isInitialized();
}

// Backups are written to several files in turn. The newest one is overwritten if it already has
// this state, or if both were only made because the window lost focus.
bool InEditor_System::backUp(const std::string& text, bool onFocusLost) {
  int slot = Prefs::GetInt(keys::mapAutosavingIndex, 0);
  const bool isKnown = holdsStateOf(text, pathOf(backupName(slot)));
  const bool isRepeated = onFocusLost && newestIsInterim_;
  if (!isKnown && !isRepeated) slot = slot % backups + 1;
  if (!SaveMap(backupName(slot), false, text)) return false;
  newestIsInterim_ = isRepeated || (onFocusLost && !isKnown);
  Prefs::SetInt(keys::mapAutosavingIndex, slot);
  return true;
}

void InEditor_System::noteSaved() { savedState = stateOfMap(); }
bool InEditor_System::isSaved() const { return stateOfMap() == savedState; }

// To be called before opening another map. Returns false if changes cannot be written, so that this
// map must stay open.
bool InEditor_System::backUpChanges() {
  if (!InEditor_Manager::Instance->CurrentMap) return true;
  finishTyping();
  return isSaved() || Autosaving();
}

// The program can end at any moment. Until the file is complete, the newest state is also kept in
// the preferences, from where the next start restores it.
bool InEditor_System::write(const std::string& path, bool isOwnFile, const std::string& text) {
  const std::string state = stateOf(text);
  Prefs::SetString(keys::editor_unwrittenMap, text);
  Prefs::SetString(keys::editor_lastOpenedMapPath, isOwnFile ? path : _currentMapPath);
  storeView();
  engine::store::flushNow();
  if (!engine::files::write(path, text)) {
    Prefs::SetString(keys::editor_lastOpenedMapPath, _currentMapPath);
    return false;
  }
  if (isOwnFile) savedState = state;
  Prefs::SetInt(keys::editor_mapIsSaved, state == savedState);
  Prefs::DeleteKey(keys::editor_unwrittenMap);
  return true;
}

bool InEditor_System::LoadAutosave() {
  using engine::texts::format;
  const std::string own = Prefs::GetString(keys::editor_lastOpenedMapPath, "");
  const std::string unwritten = Prefs::GetString(keys::editor_unwrittenMap, "");
  const bool wasSaved = Prefs::GetInt(keys::editor_mapIsSaved) && unwritten.empty();
  const std::string& path = wasSaved && !own.empty()
                                ? own
                                : pathOf(backupName(Prefs::GetInt(keys::mapAutosavingIndex, 1)));
  const bool exists = engine::files::exists(path);
  engine::log::info(
      format("{0} проверка файла '{1}', exists={2}", {tag, path, exists ? "True" : "False"}));
  _useAutosave =
      unwritten.empty() ? exists && LoadFile_Function(path, true) : open(unwritten).empty();
  engine::log::info(
      format("{0} результат LoadFile_Function={1}", {tag, _useAutosave ? "True" : "False"}));
  if (!_useAutosave) {
    offerOtherBackup(path);
    return false;
  }

  own.empty() ? detachFromFile() : SetCurrentMapBinding(own);
  wasSaved ? noteSaved() : savedState.clear();
  if (const auto camera = InEditor_CameraController::Instance; camera && Prefs::HasKey(viewSize))
    camera->SetViewInstant({Prefs::GetFloat(viewX, 0), Prefs::GetFloat(viewY, 0)},
                           Prefs::GetFloat(viewSize, 0));
  return true;
}

// Called if the newest file was damaged or deleted. Offers the next one, which may be another map.
void InEditor_System::offerOtherBackup(const std::string& lost) {
  std::vector<std::string> paths{Prefs::GetString(keys::editor_lastOpenedMapPath, "")};
  for (int slot = 1; slot <= backups; ++slot) paths.push_back(pathOf(backupName(slot)));
  std::string newest;
  QDMapManifest manifest;
  for (const std::string& path : paths) {
    const auto text = engine::files::read(path);
    std::shared_ptr<QDMapFile> file;
    std::string problem;
    if (!text || !QDMapFileSerialization::TryDeserializeFromJson(*text, file, problem)) continue;
    if (!newest.empty() && file->manifest->updatedAtUtc <= manifest.updatedAtUtc) continue;
    newest = path;
    manifest = *file->manifest;
  }
  if (newest.empty()) return;
  Window_Scenario->confirmPopup->Show(
      engine::texts::format(engine::texts::translate("UI/MapEditor/OfferAnother"),
                            {engine::plainText(GetFileNameFromPath(lost, true)),
                             engine::plainText(manifest.title.value_or(""))}),
      "", "", [this, newest] { LoadFile_Function(newest); });
}

void InEditor_System::Btn_StartCurrentMap() {
  if (!InEditor_Manager::Instance->CurrentMap || askAboutDrafts()) return;
  finishTyping();
  Prefs::SetInt(keys::Editor_FromGameBrowser, 0);  // so that leaving the map returns to the editor
  const std::string text = PrepareMapBytesToSave();
  if (_useAutosave) backUp(text);
  SaveEditorPrefs();
  Prefs::SetString(keys::customMapDATA, text);
  Fading::LoadScene("CUSTOM_MAP", true, true, false);
}
