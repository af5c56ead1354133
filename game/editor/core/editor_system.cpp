/*
 * Starts the map editor, drives it each frame and closes it again. Starting cleans up after a run,
 * restores the stored view settings and then the backed-up map; one frame later a routine offers
 * the window for a new map if there is neither a map nor a map file. While the editor runs, each
 * frame handles clicks on windows and then hotkeys, and the late frame refreshes the grid and the
 * wall borders. The other methods open windows or rebuild the view from the map and selection held
 * by InEditor_Manager, whose Instance must be set before this component starts.
 */
#include "game/editor/core/editor_system.h"

#include <algorithm>

#include "engine/assets/resources.h"
#include "engine/core/log.h"
#include "engine/core/time.h"
#include "engine/core/types/type.h"
#include "engine/input/devices.h"
#include "engine/physics/query.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/files.h"
#include "engine/storage/texts.h"
#include "engine/ui/pointer.h"
#include "engine/ui/text/text_input.h"
#include "game/dungeon/camera/camera_controller.h"
#include "game/editor/actions/pick.h"
#include "game/editor/actions/previews.h"
#include "game/editor/core/editor_log.h"
#include "game/editor/core/editor_manager.h"
#include "game/editor/events/scenario_window.h"
#include "game/editor/placing/held_keys.h"
#include "game/editor/properties/creature_window.h"
#include "game/editor/properties/map_window.h"
#include "game/editor/properties/new_map_window.h"
#include "game/editor/properties/object_window.h"
#include "game/editor/spawns/spawn_previews.h"
#include "game/editor/view/editor_camera.h"
#include "game/flow/fading.h"
#include "game/foundation/in_editor.h"
#include "game/foundation/keys/maps.h"
#include "game/foundation/lists.h"
#include "game/foundation/prefs.h"
#include "game/input/key_binding.h"
#include "game/maps/model/map_model.h"
#include "game/maps/placed/placed_settings.h"

COMPONENT(InEditor_System, tileTools, _windowsObjects, CreateNewMapWindow, LayerPreferences,
          CreaturePreferences, Window_ObjectPreferences, Window_ObjectsList, Window_Scenario,
          _windowMapProperties, ColorPicker, ConnectionsLineRenderer, SelectionGizmoRenderer,
          btn_CreateFile, btn_OpenFile, btn_SaveFile, btn_StartMap, ui_LoadFile_Window,
          ui_LoadFile_mapsContainer, ui_LoadFile_MapItemPrefab, ui_LoadFile_WarningText,
          ui_SaveFile_Window, ui_SaveFile_MapTitle, ui_MapManifestTitle,
          ui_SaveFile_OverwriteOldMap, ui_SaveFile_WarningText, btn_Grid, btn_Shadows, btn_Light,
          btn_WallsBorders, btn_SnapToGrid, btn_checkColls, btnColor_On, btnColor_Off, gridObject,
          bordersContainer, prefab_wallBorder, shadowsContainer, defaultLightColor,
          btn_enableCursor, btn_axisMove, btn_axisRotate, btn_axisScale, btn_brushBase,
          btn_brushEraser, btn_brushFill, Btn_OpenScenarioWindow, ShowMapProperties, Btn_ExitEditor,
          LoadFileBtn, LoadFileClose, SaveFileBtn, SaveFileConfirm, SaveFileSaveAs, SaveFileClose,
          Btn_StartCurrentMap, Btn_SwitchShadows, Btn_SwitchWallsBorders, Btn_SwitchSnapToGrid,
          Btn_SwitchCheckColls, Btn_SwitchGrid, Btn_SwitchLight, Btn_ChangeAxisMod,
          Btn_ChangeBrushType, Btn_EnableCursorMod)

using engine::Ref;
using engine::texts::format;

Ref<InEditor_System> InEditor_System::Instance;

// --- Start ---

bool isInEditor() { return InEditor_System::exists(); }

// From here on isInEditor() returns true, even before started() has run.
void InEditor_System::created() {
  Instance = this;
  engine::physics::enableContactReports(false);  // triggered traps could disappear from the map
}

void InEditor_System::destroyed() {
  // If another instance has taken over, Instance and the physics setting belong to that one and
  // must stay as they are.
  if (Instance != this) return;
  Instance = {};
  engine::physics::enableContactReports(true);
}

namespace {

// Removes the camera of a run, if it is still there, but keeps its input.
void removeRunCamera() {
  const auto camera = CameraController::Instance;
  if (!camera) return;
  const auto keys = KeyBinding::Instance;
  // Destroying the camera would also destroy its children, so input attached to it is detached
  // first. ensureInput() then finds it and does not spawn a second one.
  if (keys && keys->object().parent() == &camera->object()) keys->object().setParent({});
  engine::destroy(Ref<engine::SceneObject>(&camera->object()));
}

// Has to follow removeRunCamera(), so that input kept from a run is reused. If the template is
// missing, the editor still starts, with just a warning.
void ensureInput() {
  if (KeyBinding::Instance) return;
  if (const auto model = engine::resources::find<engine::SceneObject>("KeyBindings"))
    engine::spawn(model);
  else
    engine::log::warning("[InEditor_System] Не найден Resources/KeyBindings.prefab.");
}

}  // namespace

void InEditor_System::started() {
  removeRunCamera();
  ensureInput();
  engine::time::scale(1);
  LoadFileClose();
  SaveFileClose();
  // Both buttons need a map, and none has been opened at this point.
  btn_SaveFile->interactable(false);
  btn_StartMap->interactable(false);
  FileBasedPrefs::DeleteKey(keys::customMapDATA);  // may be large and would slow down each start
  // The lines below read view modes such as wallsBorders and generateLight, so the stored values
  // must be in place first.
  LoadEditorPrefs();
  showToggles();
  bordersContainer->setActive(wallsBorders);
  // This call is a toggle: passing the mode that is already selected would switch it off.
  // Restoring the stored mode therefore relies on none being selected yet.
  Btn_ChangeAxisMod(storedAxisMod());
  applyGrid();
  // The result is only logged. Whether a map is open is judged by CurrentMap, here and in the
  // routine.
  const bool isRestored = LoadAutosave();
  engine::log::info(std::string("[InEditor/Autosave] LoadAutosave завершён, загрузка автосейва: ") +
                    (isRestored ? "True" : "False"));
  showShadows();
  if (!InEditor_Manager::Instance->CurrentMap && generateLight)
    ScheduleGenerateShadowAfterUpdateCC();
  start(EditorBootstrapAfterFirstFrame());
}

// Opens the window for a new map if the author has none yet.
engine::Routine InEditor_System::EditorBootstrapAfterFirstFrame() {
  // Waits until the first frame is over, so that the check sees what started() and the other
  // components have left behind.
  co_await engine::nextFrame();
  const auto map = InEditor_Manager::Instance->CurrentMap;
  // A map that exists but is not initialized counts as no map.
  const bool isInitialized = map && map->isInitialized();
  const int files = int(GetListOfMaps().size());
  engine::log::info(
      format("[InEditor/Bootstrap] кадр после старта: CurrentMap={0}, isInitialized={1}, .qdm в "
             "папке={2}, папка='{3}'",
             {map ? "ok" : "null", isInitialized ? "True" : "False", files, Path_MapsFolder}));
  if (!isInitialized && files == 0)
    engine::log::info(
        "[InEditor/Bootstrap] Нет сохранённых .qdm и нет карты в памяти — показываем окно создания "
        "новой карты.");
  // With no usable map and 0 files the argument is true. With an initialized map, or with 3 files
  // to choose from, it is false.
  CreateNewMapWindow->ShowUI(!isInitialized && files == 0);
}

// Clicking on a partly covered window brings it to the front.
static void raisePressedWindow() {
  // A click usually hits a button or label within a window, so the window is looked up among the
  // parents. Where nothing is hit, or something outside a window, the order stays the same.
  const auto pressed = engine::pointer::objectAt(engine::input::mouse());
  if (const auto window = pressed ? pressed->getInParents<InEditor_UI_Window>() : nullptr)
    window->bringToFront();
}

void InEditor_System::frame() {
  if (engine::input::mousePressed(0)) raisePressedWindow();
  // Runs even while a window is open or a step is in progress, unlike the hotkeys below.
  noteEditorShortcuts();
  // Keys pressed in a window may be meant for a text field, and a change of mode during a stroke
  // or drag would interfere with an unfinished step.
  if (!IsAnyWindowActive() && !InEditor_Manager::Instance->isBusy()) readHotkeys();
}

// Runs after the frame's updates, so that zooming and changes to walls show up in the same frame.
void InEditor_System::lateFrame() {
  refreshGrid();
  refreshWallsBorders();
}

// --- Windows ---

bool InEditor_System::IsAnyWindowActive() const {
  // Empty entries are skipped, and a window within an inactive parent does not count as open.
  return std::ranges::any_of(
      _windowsObjects, [](const Root& window) { return window && window->isActiveInHierarchy(); });
}

void InEditor_System::ReloadMapView() {
  const auto manager = InEditor_Manager::Instance;
  if (!manager || !manager->CurrentMap)
    return engine::log::error(
        "[InEditor/ReloadMapView] CurrentMap или Manager отсутствуют — пропуск.");
  // This reference does not keep the map alive, so nothing called below may replace CurrentMap.
  const QuarrydeepMap& map = *manager->CurrentMap;
  manager->UpdateTileLayerButtons();
  manager->RedrawMap();
  if (autoupdateShadows) manager->RegenerateShadows();
  if (const auto camera = InEditor_CameraController::Instance)
    camera->FocusEditorCameraOnMap(map.SizeX(), map.SizeY());
  // The new map can differ in size from the one shown before, so the grid and its borders are
  // fitted again.
  Grid_UpdateSize(map.SizeX(), map.SizeY());
  Grid_CreateBorders();
}

void InEditor_System::SyncMapManifestTitleUiFromManager() {
  // Copies one way, from the manager to the field, replacing whatever was typed there.
  if (ui_MapManifestTitle && InEditor_Manager::Instance)
    ui_MapManifestTitle->text(InEditor_Manager::Instance->MapManifestTitle);
}
void InEditor_System::ShowProperties(const Ref<EditorProperties_Creature>& creatureProperties) {
  std::vector<Ref<EditorProperties_Creature>> creatures;
  const bool isPreview = creatureProperties && creatureProperties->object().isIsolated();
  if (!isPreview)  // previews are shown alone
    for (const auto& [selected, marker] : InEditor_Manager::Instance->SelectedObjects)
      if (const auto settings = selected ? selected->get<EditorProperties_Creature>() : nullptr)
        creatures.push_back(settings);
  // With three creatures selected, passing one of them gives a list of three, while passing a
  // fourth that is not selected gives four. A preview gives a list of one.
  if (!contains(creatures, creatureProperties)) creatures.push_back(creatureProperties);
  QD_ScenarioSpawnCreatureEntryPreviewSession::CloseAndSyncIfNotTarget(creatureProperties);
  QD_ScenarioEditCreaturePropertiesPreviewSession::CloseAndSyncIfNotTarget(creatureProperties);
  if (CreaturePreferences) CreaturePreferences->Show(creatures);
}

// Passes on this object alone; the selection is not gathered as it is for creatures.
void InEditor_System::ShowProperties(const Root& object) {
  if (Window_ObjectPreferences) Window_ObjectPreferences->ShowProperties(object);
}

void InEditor_System::Btn_OpenScenarioWindow() {
  // While an object is being picked for the scenario, this button cancels the pick instead of
  // opening the window.
  if (InEditor_ScenarioObjectPickSession::IsActive())
    return InEditor_ScenarioObjectPickSession::CancelFromToolbar();
  const auto map = InEditor_Manager::Instance->CurrentMap;
  if (!map) return QD_Editor::LogWarning("Сначала создай или загрузи карту");
  if (!Window_Scenario) return QD_Editor::LogWarning("Window_Scenario не назначено");
  map->PrepareToSaveObjects();  // updates the saved data, which the scenario window reads
  Window_Scenario->Show();
  Window_Scenario->ShowScenario(map);
}

void InEditor_System::ShowMapProperties() {
  if (!InEditor_Manager::Instance || !InEditor_Manager::Instance->CurrentMap)
    return QD_Editor::LogWarning("Сначала создай или загрузи карту");
  if (!_windowMapProperties)
    return QD_Editor::LogWarning(
        "Назначь _windowMapProperties (InEditor_UI_MapPropertiesWindow) в InEditor_System");
  _windowMapProperties->ShowForCurrentMap();
}

void InEditor_System::Btn_ExitEditor() {
  // The callback may run later, once the author has answered, or not at all if they stay. Whatever
  // belongs to leaving the editor must therefore be inside it.
  leaveMap([this] {
    // Discarded changes are only in a backup; the next start opens the map's file.
    if (InEditor_Manager::Instance->CurrentMap && engine::files::exists(_currentMapPath))
      noteSaved();
    // The backup needs the open map, so it is made before the scene changes.
    Autosaving();
    Fading::LoadScene("Base", true, true, false);
  });
}
