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

// The map editor's start, files, backups, view modes, toolbar and windows. InEditor_Manager handles
// the map and everything that changes it.
class InEditor_System : public engine::Component {
 public:
  NESTED_ENUM(BrushTypes, Brush = 0, Eraser = 1, Fill = 2)

  using Root = engine::Ref<engine::SceneObject>;
  using Button = engine::Ref<engine::Button>;
  using TileRef = std::shared_ptr<const QD_Tile>;  // null: no tile

  static engine::Ref<InEditor_System> Instance;  // empty: the editor is closed
  static bool exists() { return bool(Instance); }

  void created() override;
  void started() override;
  void frame() override;
  void lateFrame() override;
  void focusChanged(bool hasFocus) override;
  void quitting() override;
  void destroyed() override;

  // --- Windows (editor_system.cpp) ---

  std::vector<Root> tileTools;        // buttons only shown with the palette of tiles
  std::vector<Root> _windowsObjects;  // all windows; the map ignores input while one is open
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
  void ReloadMapView();  // after opening another map
  void Btn_ExitEditor();
  // To be called before the map leaves the editor. Returns true if the author must first decide
  // about changed map properties or a new variable.
  bool askAboutDrafts();
  // Asks the author about unsaved changes, and then calls `goOn`, unless they want to stay.
  void leaveMap(const std::function<void()>& goOn);

  // --- Map files (map_files.cpp). Paths are relative to the game's data folder ---

  static constexpr const char* Path_MapsFolder = "Quarrydeep Data/CustomMaps";
  static constexpr const char* mapsExtension = ".qdm";

  Button btn_CreateFile, btn_OpenFile;  // not read
  Button btn_SaveFile, btn_StartMap;
  Root ui_LoadFile_Window, ui_LoadFile_mapsContainer, ui_LoadFile_MapItemPrefab;
  engine::Ref<engine::Label> ui_LoadFile_WarningText;
  Root ui_SaveFile_Window;
  engine::Ref<engine::TextInput> ui_SaveFile_MapTitle;  // file name
  engine::Ref<engine::TextInput> ui_MapManifestTitle;   // title shown to players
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
  // `text` is the map as a file. If it is empty, the open map is converted now.
  bool SaveMap(const std::string& filename, bool updateCurrentMapBinding = true,
               const std::string& text = {});
  static std::string PrepareMapBytesToSave();
  void SetCurrentMapBinding(const std::string& path);
  static std::string GetFileNameFromPath(const std::string& path, bool withExtension);

  bool wasMapSavedBefore() const { return _mapWasSavedBefore; }
  const std::string& currentMapPath() const { return _currentMapPath; }

  // --- Backups and testing a map (autosave.cpp) ---

  bool LoadAutosave();
  bool Autosaving();  // false: no new backup
  void Btn_StartCurrentMap();

  // --- View modes (view_modes.cpp, editor_grid.cpp) ---

  Button btn_Grid, btn_Shadows, btn_Light, btn_WallsBorders, btn_SnapToGrid, btn_checkColls;
  engine::Colour btnColor_On, btnColor_Off{0.5f, 0.5f, 0.5f, 1};

  bool generateLight = false;      // lights the map as in the game
  bool wallsBorders = false;       // shows the borders of walls
  bool autoupdateShadows = false;  // shows shadows of walls and creatures
  bool snapToGrid = false;         // aligns placed things to the grid
  bool checkObjColls = false;      // prevents placing things into each other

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

  // --- Lighting as in the game (light_preview.cpp) ---

  Root shadowsContainer;
  engine::Colour defaultLightColor;
  engine::Colour customLightColor{0.5f, 0.5f, 0.5f, 1};  // set by the map

  void Btn_SwitchLight();
  void SetGenerateLight(bool enabled, bool refreshShadow);
  void UpdateLightButtonVisual();
  void GenerateShadow();
  void RemoveShadow();
  void ScheduleGenerateShadowAfterUpdateCC();  // delayed, as several walls can change at once
  void RefreshEditorLightingFromMap(bool useDelayedShadow);

  // --- Modes of the toolbar (view_modes.cpp) ---

  Button btn_enableCursor, btn_axisMove, btn_axisRotate, btn_axisScale;
  Button btn_brushBase, btn_brushEraser, btn_brushFill;

  BrushTypes BrushType() const { return _brushType; }
  // Selects one of InEditor_Manager::SelectionMods, or none if it is selected already.
  void Btn_ChangeAxisMod(int index);
  void Btn_ChangeBrushType(int index);  // of BrushTypes
  void Btn_EnableCursorMod();
  void UpdateBrushButtonsVisual();

 private:
  engine::Routine EditorBootstrapAfterFirstFrame();

  void clearEditor();
  void finishTyping();
  void takeTitle();  // from the save window
  void detachFromFile();
  bool isOwnName(const std::string& filename) const;
  void saveUnderItsName();
  bool write(const std::string& path, bool isOwnFile, const std::string& text);
  bool canBackUp() const;
  bool backUp(const std::string& text, bool onFocusLost = false);
  void noteSaved();
  bool isSaved() const;
  bool backUpChanges();
  void offerOtherBackup(const std::string& lost);
  static std::string pathOf(const std::string& filename);
  void enableMapButtons();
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

  bool _mapWasSavedBefore = false;  // whether the open map has a file
  std::string _currentMapPath;
  std::string savedState;    // the open map's text when saved, opened or created; empty: unknown
  bool _useAutosave = true;  // false: the backup could not be read, and must not be overwritten
  bool newestIsInterim_ = false;  // the newest backup was only made because focus was lost

  BrushTypes _brushType = BrushTypes::Brush;
  EditorGridDisplayMode _gridDisplayMode = EditorGridDisplayMode::AllDensities;
  float gridZoom = 0;  // zoom of the view in the last frame; 0: none
  float major5Mul = 1, major10Mul = 1;

  std::uint32_t borderedVersion = ~0u;  // version of the walls' tilemap

  engine::RoutineHandle lightRoutine;
};
