#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/core/component.h"
#include "engine/core/routine.h"
#include "engine/core/types/enums.h"
#include "game/editor/view/editor_grid.h"

class ColorPicker;
class ConnectionsLineRenderer;
class EditorProperties_Creature;
class InEditor_SelectionGizmoRenderer;
class InEditor_UI_CreateNewMapWindow;
class InEditor_UI_CreatureProperties;
class InEditor_UI_LayerProperties;
class InEditor_UI_MapPropertiesWindow;
class InEditor_UI_ObjectProperties;
class InEditor_UI_ObjectsList;
class InEditor_UI_ScenarioWindow;
struct QD_Tile;

// The map editor around its map: start, files, backups, what is shown, the toolbar and its windows.
// The map itself, and all that changes it, belong to InEditor_Manager.
class InEditor_System : public engine::Component {
 public:
  NESTED_ENUM(BrushTypes, Brush = 0, Eraser = 1, Fill = 2)

  using Root = engine::Ref<engine::SceneObject>;
  using Button = engine::Ref<engine::Button>;
  using TileRef = std::shared_ptr<const QD_Tile>;  // none: no tile

  static engine::Ref<InEditor_System> Instance;  // none: the editor is closed
  static bool exists() { return bool(Instance); }

  void created() override;
  void started() override;
  void frame() override;
  void lateFrame() override;
  void focusChanged(bool hasFocus) override;
  void quitting() override;
  void destroyed() override;

  // --- Windows (editor_system.cpp) ---

  std::vector<Root> tileTools;        // of the toolbar; only the palette of tiles has them
  std::vector<Root> _windowsObjects;  // all; while one of them is open, the map rests
  engine::Ref<InEditor_UI_CreateNewMapWindow> CreateNewMapWindow;
  engine::Ref<InEditor_UI_LayerProperties> LayerPreferences;
  engine::Ref<InEditor_UI_CreatureProperties> CreaturePreferences;
  engine::Ref<InEditor_UI_ObjectProperties> Window_ObjectPreferences;
  engine::Ref<InEditor_UI_ObjectsList> Window_ObjectsList;
  engine::Ref<InEditor_UI_ScenarioWindow> Window_Scenario;
  engine::Ref<InEditor_UI_MapPropertiesWindow> _windowMapProperties;
  engine::Ref<::ColorPicker> ColorPicker;
  engine::Ref<::ConnectionsLineRenderer> ConnectionsLineRenderer;
  engine::Ref<InEditor_SelectionGizmoRenderer> SelectionGizmoRenderer;

  bool IsAnyWindowActive() const;
  void ShowProperties(const engine::Ref<EditorProperties_Creature>& creatureProperties);
  void ShowProperties(const Root& object);
  void Btn_OpenScenarioWindow();
  void ShowMapProperties();
  void SyncMapManifestTitleUiFromManager();
  void ReloadMapView();  // after another map has been opened
  void Btn_ExitEditor();
  // Due before the map leaves the editor. True: its author has changed its properties without
  // applying them, or begun a variable, and has to decide first.
  bool asksAboutDrafts();
  // Calls this once the open map may make room for another, if its author does not want to stay.
  void leaveMap(const std::function<void()>& goOn);

  // --- Map files (map_files.cpp); paths lead from the game's data folder ---

  static constexpr const char* Path_MapsFolder = "Quarrydeep Data/CustomMaps";
  static constexpr const char* mapsExtension = ".qdm";

  Button btn_CreateFile, btn_OpenFile;  // not read
  Button btn_SaveFile, btn_StartMap;
  Root ui_LoadFile_Window, ui_LoadFile_mapsContainer, ui_LoadFile_MapItemPrefab;
  engine::Ref<engine::Label> ui_LoadFile_WarningText;
  Root ui_SaveFile_Window;
  engine::Ref<engine::TextInput> ui_SaveFile_MapTitle;  // the file's name
  engine::Ref<engine::TextInput> ui_MapManifestTitle;   // what players read
  engine::Ref<engine::Toggle> ui_SaveFile_OverwriteOldMap;
  engine::Ref<engine::Label> ui_SaveFile_WarningText;

  void CreateNewFile_Map(int sizeX, int sizeY, const TileRef& floorQdTile,
                         const TileRef& wallQdTile, bool inferWallFromFloorPalette);
  void CreateNewFile_Map(int sizeX, int sizeY, const TileRef& fillQdTile);
  void CreateNewFile_Map(int sizeX, int sizeY, int tileIndex);

  void LoadFileBtn();
  void LoadFile_UpdateList();
  static std::vector<std::string> GetListOfMaps();
  bool LoadFile_Function(const std::string& path, bool isAutosaveLoad = false);
  void LoadFileClose();
  void LoadFile_ShowWarning(const std::string& text);

  void SaveFileBtn();
  void SaveFileConfirm();
  void SaveFileSaveAs();
  void SaveFileClose();
  void SaveFile_ShowWarning(const std::string& text);
  // text: of the open map; empty: it is made now.
  bool SaveMap(const std::string& filename, bool updateCurrentMapBinding = true,
               const std::string& text = {});
  static std::string PrepareMapBytesToSave();
  void SetCurrentMapBinding(const std::string& path);
  static std::string GetFileNameFromPath(const std::string& path, bool withExtension);

  bool mapWasSavedBefore() const { return _mapWasSavedBefore; }
  const std::string& currentMapPath() const { return _currentMapPath; }

  // --- Backups and trying a map out (autosave.cpp) ---

  bool LoadAutosave();
  bool Autosaving();  // false: there is no new backup
  void Btn_StartCurrentMap();

  // --- What is shown (view_modes.cpp, editor_grid.cpp) ---

  Button btn_Grid, btn_Shadows, btn_Light, btn_WallsBorders, btn_SnapToGrid, btn_checkColls;
  engine::Colour btnColor_On, btnColor_Off{0.5f, 0.5f, 0.5f, 1};

  bool generateLight = false;      // the map is lit as in play
  bool wallsBorders = false;       // walls show their borders
  bool autoupdateShadows = false;  // walls and creatures cast shadows
  bool snapToGrid = false;         // what is placed does
  bool checkObjColls = false;      // nothing is placed into something else

  void Btn_SwitchShadows();
  void Btn_SwitchSnapToGrid();
  void Btn_SwitchCheckColls();
  void LoadEditorPrefs();
  void SaveEditorPrefs();

  Root gridObject;
  EditorGridDisplayMode gridDisplayMode() const { return _gridDisplayMode; }
  bool showGrid() const { return _gridDisplayMode != EditorGridDisplayMode::Off; }
  void Btn_SwitchGrid();
  void Grid_UpdateSize(int sizeX, int sizeY);
  void Grid_CreateBorders();

  // --- Lines along the walls (walls_borders.cpp) ---

  Root bordersContainer;
  Root prefab_wallBorder;  // a closed line

  void Btn_SwitchWallsBorders();

  // --- Light as in play (light_preview.cpp) ---

  Root shadowsContainer;
  engine::Colour defaultLightColor;
  engine::Colour customLightColor{0.5f, 0.5f, 0.5f, 1};  // that of the map

  void Btn_SwitchLight();
  void SetGenerateLight(bool enabled, bool refreshShadow);
  void UpdateLightButtonVisual();
  void GenerateShadow();
  void RemoveShadow();
  void ScheduleGenerateShadowAfterUpdateCC();  // soon: several walls may change in one frame
  void RefreshEditorLightingFromMap(bool useDelayedShadow);

  // --- Modes of the toolbar (view_modes.cpp) ---

  Button btn_enableCursor, btn_axisMove, btn_axisRotate, btn_axisScale;
  Button btn_brushBase, btn_brushEraser, btn_brushFill;

  BrushTypes BrushType() const { return _brushType; }
  void Btn_ChangeAxisMod(int index);    // of InEditor_Manager::SelectionMods; the same again: none
  void Btn_ChangeBrushType(int index);  // of BrushTypes
  void Btn_EnableCursorMod();
  void UpdateBrushButtonsVisual();

 private:
  engine::Routine EditorBootstrapAfterFirstFrame();

  void clearEditor();
  void finishTyping();
  void takeTitle();  // from the window that saves
  void unbind();
  bool isOwnName(const std::string& filename) const;
  void saveUnderItsName();
  bool write(const std::string& path, bool isOwnFile, const std::string& text);
  bool canBackUp() const;
  bool backUp(const std::string& text, bool onFocusLost = false);
  void noteSaved();
  bool isSaved() const;
  bool backUpChanges();
  void offerAnother(const std::string& lost);
  static std::string pathOf(const std::string& filename);
  void hasMap();
  void showOpenMap();
  void closeMap();
  std::string open(const std::string& qdmJson);

  void showToggle(const Button& button, bool on) const;
  void showToggles();
  void showShadows();
  void showAxisMod(int index);
  static int storedAxisMod();
  void readHotkeys();

  void applyGrid();
  void refreshGrid();
  void refreshWallsBorders();

  engine::Routine GenerateShadow_AfterUpdateCC();

  bool _mapWasSavedBefore = false;  // the open map has a file
  std::string _currentMapPath;
  std::string savedState;    // of the open map: in its file, or when it was made; empty: unknown
  bool _useAutosave = true;  // off: the backup could not be read, and must not be written over
  bool lastOnFocusLost_ = false;  // whether the newest backup was made when the window lost focus

  BrushTypes _brushType = BrushTypes::Brush;
  EditorGridDisplayMode _gridDisplayMode = EditorGridDisplayMode::AllDensities;
  float gridZoom = 0;  // of the view in the last frame; 0: there was none
  float major5Mul = 1, major10Mul = 1;

  std::uint32_t borderedVersion = ~0u;  // of the walls' tilemap

  engine::RoutineHandle lightRoutine;
};
