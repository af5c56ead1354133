// InEditor_System: creating, opening and saving maps.
#include <algorithm>
#include <cmath>
#include <exception>
#include <functional>

#include "engine/core/date.h"
#include "engine/core/log.h"
#include "engine/render/tilemap.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/files.h"
#include "engine/storage/texts.h"
#include "engine/ui/text/label.h"
#include "engine/ui/text/text_input.h"
#include "game/editor/actions/pick.h"
#include "game/editor/actions/preview_session.h"
#include "game/editor/core/console.h"
#include "game/editor/core/editor_log.h"
#include "game/editor/core/editor_manager.h"
#include "game/editor/core/editor_system.h"
#include "game/editor/events/scenario_window.h"
#include "game/editor/forms/confirm_popup.h"
#include "game/editor/properties/layer_window.h"
#include "game/editor/properties/map_window.h"
#include "game/editor/properties/new_map_window.h"
#include "game/foundation/players_language.h"
#include "game/maps/browser.h"
#include "game/maps/file/map_io.h"
#include "game/maps/model/is_wall.h"
#include "game/maps/model/map_model.h"

using engine::texts::format;
using File = QDMapFileSerialization;
using TileRef = InEditor_System::TileRef;

namespace {

constexpr char newMapTag[] = "[InEditor/NewMap]", loadTag[] = "[InEditor/LoadMap]";

InEditor_Manager& manager() { return *InEditor_Manager::Instance; }

std::string DebugLabelQdTile(const TileRef& tile) {
  if (!tile) return "null";
  const std::string index = std::to_string(tile->index);
  return tile->tile && !tile->tile->name.empty() ? tile->tile->name + " idx=" + index
                                                 : "idx=" + index + " (tile asset null)";
}

TileRef defaultFloor(const TileRef& wall) {
  if (const TileRef floor = manager().GetDefaultFillQdTileForNewMapFloor()) return floor;
  return isWall(wall) ? manager().GetDefaultFillQdTileForNewMap() : nullptr;
}

// Returns the wall that follows the floor in the palette.
TileRef wallBehind(const TileRef& floor) {
  const int place = manager().GetPaletteOrdinalForQdTile(floor);
  const TileRef next = place < 0 ? nullptr : manager().GetQdTileByIndex(place + 1);
  if (!isWall(next)) return {};
  engine::log::info(format("{0} стена по умолчанию из палитры: paletteOrd={1}, wall={2}",
                           {newMapTag, place, DebugLabelQdTile(next)}));
  return next;
}

// The open map's file, when it was last read or written.
struct {
  std::string path;
  std::size_t state = 0;
} knownFile;

std::size_t stateOfFile(const std::string& path) {
  return std::hash<std::string>()(engine::files::read(path).value_or(""));
}

void rememberFileState(const std::string& path) { knownFile = {path, stateOfFile(path)}; }

void fail(const std::string& text) { engine::log::error(std::string(newMapTag) + " " + text); }

}  // namespace

// --- Another map ---

void InEditor_System::clearEditor() {
  InEditor_ScenarioObjectPickSession::CancelFromToolbar();
  previews::closeAll();
  InEditor_Manager& editor = manager();
  editor.ResetShadows();
  editor.Cursor_SelectObject({});
  editor.ResetTilesSelection();
  editor.ResetCommandHistory();  // before the things, which its steps refer to
  editor.RemoveAllObjects();
  if (editor.CurrentMap) editor.CurrentMap->RemoveShadows();
  for (const auto& floor : editor.tilemap_Floor)
    if (floor) floor->clearAll();
  editor.tilemap_Walls->clearAll();
  RemoveShadow();
}

// Separates the open map from its file.
void InEditor_System::detachFromFile() {
  _mapWasSavedBefore = false;
  _currentMapPath.clear();
  ui_SaveFile_MapTitle->text("");
}

void InEditor_System::CreateNewFile_Map(int sizeX, int sizeY, const TileRef& floorQdTile,
                                        const TileRef& wallQdTile, bool inferWallFromFloorPalette) {
  engine::log::info(
      format("{0} CreateNewFile_Map enter size=({1}x{2}), floor={3}, walls={4}, inferWall={5}",
             {newMapTag, sizeX, sizeY, DebugLabelQdTile(floorQdTile), DebugLabelQdTile(wallQdTile),
              inferWallFromFloorPalette ? "True" : "False"}));
  const TileRef floor = floorQdTile ? floorQdTile : defaultFloor(wallQdTile);
  if (!floor)
    return fail(format("нет тайла заливки пола. floorTiles={0}, всего в палитре={1}",
                       {int(manager().GetQdTilesForNewMapFloorFill().size()),
                        int(manager().GetAllQdTiles().size())}));
  if (isWall(floor)) return fail("тайл пола не может быть стеной: " + DebugLabelQdTile(floor));
  if (wallQdTile && !isWall(wallQdTile))
    return fail("тайл рамки должен быть стеной: " + DebugLabelQdTile(wallQdTile));
  const TileRef wall = wallQdTile || !inferWallFromFloorPalette ? wallQdTile : wallBehind(floor);

  // From here on, the open map is replaced.
  engine::log::info(std::string(newMapTag) + " new QuarrydeepMap(...), floor=" +
                    DebugLabelQdTile(floor) + ", borderWall=" + DebugLabelQdTile(wall));
  const auto map = std::make_shared<QuarrydeepMap>(sizeX, sizeY, floor, wall);
  if (!backUpChanges()) {
    CreateNewMapWindow->ShowUI(false);
    return ui_SaveFile_Window->setActive(true);  // shows why
  }
  clearEditor();
  manager().CurrentMap = map;
  manager().ResetManifestForNewMap();
  engine::log::info(format("{0} карта в памяти: SizeX={1} SizeY={2}, layers={3}",
                           {newMapTag, map->SizeX(), map->SizeY(), map->LayersCountCurrent()}));
  ReloadMapView();
  RefreshEditorLightingFromMap(true);
  engine::log::info(std::string(newMapTag) + " ReloadMapView завершён.");

  enableMapButtons();
  CreateNewMapWindow->ShowUI(false);
  detachFromFile();
  noteSaved();
  SyncMapManifestTitleUiFromManager();
  engine::log::info(std::string(newMapTag) + " CreateNewFile_Map успешно завершён.");
}

void InEditor_System::CreateNewFile_Map(int sizeX, int sizeY, const TileRef& fillQdTile) {
  if (isWall(fillQdTile))
    CreateNewFile_Map(sizeX, sizeY, {}, fillQdTile, false);
  else
    CreateNewFile_Map(sizeX, sizeY, fillQdTile, {}, true);
}

void InEditor_System::CreateNewFile_Map(int sizeX, int sizeY, int tileIndex) {
  CreateNewFile_Map(sizeX, sizeY, manager().GetQdTileByIndex(tileIndex));
}

// Updates or closes windows that show the previous map.
void InEditor_System::showOpenMap() {
  if (Window_Scenario) Window_Scenario->followOpenMap();
  if (_windowMapProperties) _windowMapProperties->followOpenMap();
  if (LayerPreferences) LayerPreferences->Btn_Close();
}

void InEditor_System::enableMapButtons() {
  btn_SaveFile->interactable(true);
  btn_StartMap->interactable(true);
  ui_SaveFile_OverwriteOldMap->value(false);  // was for the previous map's file
  _useAutosave = true;
  showOpenMap();
}

// --- Opening ---

static void fillScene(QuarrydeepMap& map) {
  map.LoadObjects(true);
  map.LoadCreatures(true);
  map.LoadPrefabs(true);
  map.LoadSpawnPositions();
  map.connectionsData.LoadConnections(map.unknown.ids());
  if (const int count = map.unknown.count(); count > 0 && InEditor_Console::Instance)
    InEditor_Console::Instance->DebugLine(
        format(engine::texts::translate("UI/MapEditor/Unknown"), {count}), true);
}

std::vector<std::string> InEditor_System::GetListOfMaps() {
  return engine::files::list(Path_MapsFolder, "*.qdm");
}

std::string InEditor_System::GetFileNameFromPath(const std::string& path, bool withExtension) {
  const std::string name = path.substr(path.find_last_of("/\\") + 1);
  return withExtension ? name : name.substr(0, name.rfind('.'));
}

void InEditor_System::LoadFileBtn() {
  if (askAboutDrafts()) return;
  LoadFile_ShowWarning("");
  ui_LoadFile_Window->setActive(true);
  LoadFile_UpdateList();
}

// Returns the time of saving in the author's time zone and language.
static std::string savingTime(const QDMapManifest& manifest) {
  const std::string updated = manifest.updatedAtUtc.value_or("");
  const std::string time = updated.empty() ? manifest.createdAtUtc.value_or("") : updated;
  const auto utc = engine::Date::fromIso(time);
  if (!utc) return engine::plainText(time);  // written differently by another program
  const double ahead = engine::Date::local().secondsSince(engine::Date::utc());
  const engine::Date date = utc->plusSeconds(std::round(ahead));
  return format(engine::texts::translate("UI/Maps/Date") + " {3:00}:{4:00}",
                {date.day(), date.month(), date.year(), date.hour(), date.minute()});
}

void InEditor_System::LoadFile_UpdateList() {
  InEditor_Manager::DestroyChildsAfter(ui_LoadFile_mapsContainer, 0);
  for (const std::string& path : GetListOfMaps()) {
    const auto row = engine::spawn(ui_LoadFile_MapItemPrefab, ui_LoadFile_mapsContainer);
    row->name = GetFileNameFromPath(path, true);
    const auto text = engine::files::read(path);
    if (!text)
      engine::log::warning("[EditorFileService] LoadFile_UpdateList: " + path +
                           " — cannot be read");
    QDMapManifest manifest;
    const bool isMap = text && File::TryReadManifest(*text, manifest);
    std::string line = engine::plainText(row->name);
    if (isMap) {
      line += " [" + savingTime(manifest) + "]";
      if (const std::string title = manifest.title.value_or(""); !title.empty())
        line += " — " + engine::plainText(title);
    } else {
      line = inPlayersLanguage(line + " <color=red>[ПОВРЕЖДЕНО]</color>");
    }
    row->getInChildren<engine::Label>()->text(line);
    const auto button = row->get<engine::Button>();
    button->interactable(isMap);
    if (isMap)
      button->onClick.add(this, std::function<void()>([this, path] {
                            leaveMap([this, path] { LoadFile_Function(path); });
                          }));
  }
}

bool InEditor_System::LoadFile_Function(const std::string& path, bool isAutosaveLoad) {
  engine::log::info(format("{0} начало загрузки path='{1}', autosave={2}",
                           {loadTag, path, isAutosaveLoad ? "True" : "False"}));
  QD_Editor::Log("Try load file: " + path);
  const auto text = engine::files::read(path);
  const std::string problem = text ? open(*text) : "Не удалось загрузить .qdm: cannot be read";
  if (!problem.empty()) {
    engine::log::error("[QDMapFile] Загрузка карты '" + path + "': " + problem);
    QD_Editor::LogWarning(problem);
    LoadFile_ShowWarning(problem);
    return false;
  }
  if (QD_InGameBrowser::IsEditorAutosaveBackup(path)) {  // backups are overwritten later
    detachFromFile();
    savedState.clear();
  } else {
    rememberFileState(path);
    SetCurrentMapBinding(path);
    noteSaved();
  }
  LoadFileClose();
  engine::log::info(format("{0} успех, isInitialized={1}",
                           {loadTag, manager().CurrentMap->isInitialized() ? "True" : "False"}));
  return true;
}

// Opens the map in this text. Returns an error message and keeps the open map if that fails.
std::string InEditor_System::open(const std::string& qdmJson) {
  std::shared_ptr<QDMapFile> file;
  if (std::string error; !File::TryDeserializeFromJson(qdmJson, file, error))
    return "Не удалось загрузить .qdm: " + error;
  const auto map = File::LoadQuarrydeepMapFromQdmFile(file.get(), qdmJson);
  if (map) map->LoadMapFromWrapper(std::vector<TileRef>());
  if (!map || !map->isInitialized()) return "Не удалось построить модель карты из .qdm.";

  if (!backUpChanges()) return engine::texts::translate("UI/MapEditor/NotSaved");
  const std::string before = manager().CurrentMap ? PrepareMapBytesToSave() : "";
  clearEditor();
  manager().CurrentMap = map;
  File::ApplyManifestToEditorState(*file->manifest, &manager());
  try {
    fillScene(*map);
  } catch (const std::exception& problem) {
    manager().CurrentMap = nullptr;  // an incomplete map must not be backed up
    if (before.empty() || !open(before).empty()) closeMap();
    return std::string("исключение при загрузке: ") + problem.what();
  }
  SyncMapManifestTitleUiFromManager();
  ReloadMapView();
  RefreshEditorLightingFromMap(true);
  enableMapButtons();
  return {};
}

void InEditor_System::closeMap() {
  clearEditor();
  manager().CurrentMap = nullptr;
  btn_SaveFile->interactable(false);
  btn_StartMap->interactable(false);
  showOpenMap();
}

void InEditor_System::LoadFileClose() {
  LoadFile_ShowWarning("");
  ui_LoadFile_Window->setActive(false);
}

static void show(const engine::Ref<engine::Label>& line, const std::string& text) {
  line->text(engine::plainText(inPlayersLanguage(text)));
  line->object().setActive(!text.empty());
}

void InEditor_System::LoadFile_ShowWarning(const std::string& text) {
  show(ui_LoadFile_WarningText, text);
}

// --- Saving ---

void InEditor_System::SaveFileClose() {
  SaveFile_ShowWarning("");
  ui_SaveFile_OverwriteOldMap->value(false);  // must not overwrite another map when saving later
  ui_SaveFile_Window->setActive(false);
}

void InEditor_System::SaveFile_ShowWarning(const std::string& text) {
  show(ui_SaveFile_WarningText, text);
}

void InEditor_System::SaveFileBtn() {
  if (!manager().CurrentMap) return;
  _mapWasSavedBefore ? ui_SaveFile_Window->setActive(true) : saveUnderItsName();
}

void InEditor_System::saveUnderItsName() {
  if (_mapWasSavedBefore)
    ui_SaveFile_MapTitle->text(GetFileNameFromPath(_currentMapPath, false));
  else if (ui_SaveFile_MapTitle->text().empty())
    ui_SaveFile_MapTitle->text("New Map");
  SaveFileSaveAs();
}

void InEditor_System::leaveMap(const std::function<void()>& goOn) {
  if (askAboutDrafts()) return;
  finishTyping();
  if (!manager().CurrentMap || isSaved()) return goOn();
  Window_Scenario->confirmPopup->ShowThreeChoice(
      engine::texts::translate("UI/MapEditor/AskToSave"),
      engine::texts::translate("UI/MapEditor/SaveButton"), "", "",
      [this, goOn] {
        saveUnderItsName();
        if (!ui_SaveFile_Window->isActive()) goOn();  // otherwise, it shows why saving failed
      },
      goOn);
}

std::string InEditor_System::pathOf(const std::string& filename) {
  return std::string(Path_MapsFolder) + "/" + filename + mapsExtension;
}

namespace {

// Returns what is wrong with a file name, or an empty text. It must be valid on other systems too.
std::string mistakeOf(const std::string& name, bool isOwn) {
  if (name.empty()) return "Имя файла не может быть пустым";
  if (engine::texts::length(name) < 3) return "Имя файла должно содержать не менее 3 символов";
  if (isOwn) return {};
  const bool isPlain =
      std::ranges::none_of(name, [](char c) { return static_cast<unsigned char>(c) < ' '; }) &&
      name.find_first_of("/\\:*?\"<>|") == name.npos;
  const bool isBackup =
      QD_InGameBrowser::IsEditorAutosaveBackup(name + InEditor_System::mapsExtension);
  if (!isPlain || isBackup || name.find("..") != name.npos)
    return engine::texts::translate("UI/MapEditor/BadFileName");
  return {};
}

// A friend's new version may have replaced the file. If it was deleted, nothing can be lost.
bool wasChangedElsewhere(const std::string& path) {
  return engine::files::exists(path) && stateOfFile(path) != knownFile.state;
}

}  // namespace

// If the map cannot be saved, the window shows why, and opens if necessary.
void InEditor_System::SaveFileConfirm() {
  const std::string name = ui_SaveFile_MapTitle->text();
  const bool isOwn = isOwnName(name);
  std::string mistake = mistakeOf(name, isOwn);
  if (mistake.empty() && !ui_SaveFile_OverwriteOldMap->value()) {
    if (!isOwn && engine::files::exists(pathOf(name)))
      mistake = "Файл с таким названием уже существует";
    if (isOwn && wasChangedElsewhere(_currentMapPath))
      mistake = engine::texts::translate("UI/MapEditor/ChangedElsewhere");
  }
  if (mistake.empty()) {
    takeTitle();
    SaveMap(name);
  } else {
    ui_SaveFile_Window->setActive(true);
    SaveFile_ShowWarning(mistake);
  }
}

void InEditor_System::SaveFileSaveAs() { SaveFileConfirm(); }

void InEditor_System::takeTitle() {
  manager().MapManifestTitle = ui_MapManifestTitle->text();
  if (_windowMapProperties) _windowMapProperties->followTitle();
}

bool InEditor_System::isOwnName(const std::string& filename) const {
  return _mapWasSavedBefore && filename == GetFileNameFromPath(_currentMapPath, false);
}

std::string InEditor_System::PrepareMapBytesToSave() {
  QuarrydeepMap& map = *manager().CurrentMap;
  map.PrepareToSaveMap();
  map.PrepareToSaveObjects();
  map.PrepareToSaveSpawnPositions();
  map.PrepareToSaveNormalizeObjects();
  map.connectionsData.PrepareToSave();
  return File::BuildAndSerializeQdmUtf8(&manager(), map);
}

bool InEditor_System::SaveMap(const std::string& filename, bool updateCurrentMapBinding,
                              const std::string& text) {
  // The map may be in another folder.
  const std::string path =
      updateCurrentMapBinding && isOwnName(filename) ? _currentMapPath : pathOf(filename);
  if (!write(path, updateCurrentMapBinding, text.empty() ? PrepareMapBytesToSave() : text)) {
    engine::log::warning("[EditorFileService] cannot be written: " + path);
    if (updateCurrentMapBinding) ui_SaveFile_Window->setActive(true);
    SaveFile_ShowWarning(engine::texts::translate("UI/MapEditor/NotSaved"));
    return false;
  }
  if (updateCurrentMapBinding) {
    rememberFileState(path);
    SetCurrentMapBinding(path);
  }
  SaveFileClose();
  QD_Editor::Log("<color=green>Saving complete!</color> [" + path + "]");
  return true;
}

void InEditor_System::SetCurrentMapBinding(const std::string& path) {
  _mapWasSavedBefore = true;
  _currentMapPath = path;
  // After a test of the map, the state is still known, so that changes made meanwhile are noticed.
  if (knownFile.path != path) rememberFileState(path);
  ui_SaveFile_MapTitle->text(GetFileNameFromPath(path, false));
}
