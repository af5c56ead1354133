#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/core/component.h"
#include "game/dungeon/floor/tile_layers.h"
#include "game/editor/drawing/command.h"
#include "game/items/forward.h"
#include "game/maps/model/floor_layer.h"

class InEditor_ObjSelector;
class InEditor_Tile;
class InEditor_UI_LayerButton;
class QuarrydeepMap;
class TilemapSelectionBox;

// The map that is open in the editor, with the palettes, brush, selection and history used to edit
// it. InEditor_System handles windows and the toolbar.
class InEditor_Manager : public engine::Component {
 public:
  NESTED_ENUM(Tabs, Tiles = 0, Objects = 1, Creatures = 2, Items = 3, Something = 4)
  NESTED_ENUM(SelectionMods, _None = 0, Move = 1, Rotate = 2, Scale = 3)
  NESTED_ENUM(ObjectTabs, System = 0, Containers = 1, Environment = 2, Traps = 3,
              InteractiveObjects = 4, Lighting = 5, Special = 6, Other = 7, Decorations = 8)
  NESTED_ENUM(CreaturesTabs, Catacombs = 0, Crypt = 1, Prison = 2, Garden = 3, Tomb = 4,
              Borderlands = 5, Grotto = 6, UndeadTomb = 7, BeastLair = 8, Special = 9, NPCs = 10,
              Champions = 11)
  NESTED_ENUM(ItemsTabs, Helmets = 0, Armors = 1, Weapons = 2, SecondHand = 3, Rings = 4,
              Consumables = 5, Artifacts = 6, Passives = 7, Keys = 8, Other = 9)
  NESTED_ENUM(BrushSizes, _disabled = -1, one = 0, two = 1, free = 2, four = 3)

  using Thing = engine::Ref<engine::SceneObject>;
  using Things = std::vector<Thing>;
  using Buttons = std::vector<engine::Ref<engine::Button>>;
  using Cells = std::vector<engine::Int2>;
  using TileRef = std::shared_ptr<const QD_Tile>;  // null: no tile
  using Tiles = std::vector<TileRef>;
  using Layer = std::shared_ptr<FloorLayer>;
  using Items = std::vector<engine::Ref<SO_Item>>;
  using Templates = Things;

  static constexpr float angleByShift = 5, angleByCtrl = 45, angleByR = 90;  // degrees
  static constexpr float RotationThreshold = 15;
  static constexpr float leastDrag = 5;  // pixels; less counts as a click

  static constexpr int startedOrder = -1;  // before InEditor_System, which opens a map
  static constexpr int mostFloors = 5;

  static engine::Ref<InEditor_Manager> Instance;  // empty: the editor is closed

  void created() override;
  void started() override;
  void frame() override;

  // --- The open map ---

  std::shared_ptr<QuarrydeepMap> CurrentMap;

  std::string MapManifestId;
  std::string MapManifestTitle = "Untitled";
  std::string MapManifestDescription;
  std::string MapManifestAuthor;
  std::string MapManifestBaseLanguage = "ru";
  std::vector<std::string> MapManifestTags;
  std::optional<std::string> MapManifestDifficulty;
  std::optional<int> MapManifestEstimatedMinutes;
  std::string MapCreatedAtUtc;
  std::string MapUpdatedAtUtc;

  void ResetManifestForNewMap();

  // Parents of everything placed on the map
  Thing ObjectsParent;
  Thing PrefabsParent;  // decorations
  Thing CreaturesParent;
  Thing ItemsParent;  // its first child belongs to the editor

  void RemoveAllObjects();
  // Destroys all children except the first `childCount`.
  static void DestroyChildsAfter(const Thing& parent, int childCount);

  // --- History (history.cpp) ---

  const std::vector<std::unique_ptr<ICommand>>& HistoryCommands() const { return _commandsList; }
  int HistoryIndex() const { return _commandIndex; }  // index of the last applied step; -1: none
  // Adds a complete step, executes it and lists it in the console.
  void Command_Push(std::unique_ptr<ICommand> step);
  // Adds a step that stays open, such as a drag. The caller executes it.
  void Command_Open(std::unique_ptr<ICommand> step);
  ICommand* Command_Current() const;  // last applied or open step; may be null
  void Command_ExecuteLast();
  void Command_ListLast();  // in the console
  void Command_CleanHistoryAfterIndex();
  void Command_Undo();
  void Command_Redo();
  void Btn_Undo();  // unless it would change something hidden or locked
  void Btn_Redo();
  static bool isMapLocked();  // whether it must not change now
  void Command_ForcedMoveTo(int index);
  void Command_Execute();
  void ResetCommandHistory();

  // --- Tabs and palettes (palettes.cpp) ---

  Buttons AllTabs;         // in the order of Tabs
  Things TabsBody;         // their panels
  Thing TileButtonPrefab;  // entry of any palette
  Thing TileButtonParent, ObjButtonParent, CreaturesButtonParent, ItemsButtonParent;
  engine::Ref<engine::Picture> btnImage_default, btnImage_selected;
  engine::Colour tileBtnBG_Selected, tileBtnBG_Wall;    // not read
  engine::Colour tileBtnBG_Floor{0.5f, 0.5f, 0.5f, 1};  // not read
  engine::Ref<engine::Dropdown> dd_Objects, dd_Creatures, dd_Items;
  Thing itemsPreviewRoot;  // parent of drops created for the item palette

  // Everything that can be placed. The `check` tool reports missing templates and items.
  Templates ObjectsSystem;  // markers and the like
  Templates ObjectsContainers, ObjectsEnvironment, ObjectsTraps, ObjectsInteractive;
  Templates ObjectsLighting, ObjectsSpecial, ObjectsOther;
  Templates ObjectsDecorations;  // from PrefabsDatabase
  Templates AllMobsList;
  Templates ItemsCoinsAndSpheres;
  Items ItemsHead, ItemsBody, ItemsWeapon, ItemsSecondHand, ItemsRing;
  Items ItemsUsable, ItemsArtifact, ItemsPassive, ItemsKey, ItemsOther;

  TileRef DrawedTile;  // drawn by the next click
  Thing DrawedObject;  // placed by the next click

  Tabs CurrentTab() const { return _currentTab; }
  bool CursorMod() const { return !DrawedObject && !DrawedTile; }  // clicks select things
  void SelectTab(int index);
  void DrawRightPanel();
  void DD_ChangeObjectTab(int index);
  void DD_ChangeCreaturesTab(int index);
  void DD_ChangeItemsTab(int index);
  void GenerateTileButtons();
  void GenerateObjectsButton();
  void GenerateCreaturesButton();
  void GenerateItemsButton();
  // Choosing the selected entry again, or -1, selects none.
  void SelectTile(int index, bool keepCurrentBrushType);
  void SelectObject(int index);
  void SelectCreature(int index);
  void SelectItem(int index);

  engine::Ref<SO_Item> GetKeyItem(const std::string& keyID) const;
  Thing FindObjectOnScene(const engine::Ref<SO_Item>& item) const;  // the item's object on the map

  // --- The palette of tiles (tile_lists.cpp) ---

  Tiles _tilesList;  // ordered by index

  const Tiles& GetAllQdTiles() const { return _tilesList; }
  TileRef GetQdTileByIndex(int place) const;  // index in the palette, not QD_Tile::index
  Tiles GetQdTilesForNewMapFill() const;
  Tiles GetQdTilesForNewMapFloorFill() const;
  Tiles GetQdTilesForNewMapWallFill() const;
  int GetPaletteOrdinalForQdTile(const TileRef& tile) const;
  TileRef GetDefaultFillQdTileForNewMapFloor() const;
  TileRef GetDefaultFillQdTileForNewMapWall() const;
  TileRef GetDefaultFillQdTileForNewMap() const;
  static engine::Ref<InEditor_Tile> CreateLegacyTileFromQdTile(const TileRef& source);
  engine::Ref<InEditor_Tile> GetLegacyTileByIndex(int place) const;
  engine::Ref<InEditor_Tile> GetDefaultLegacyFloorTile() const;

  // --- Drawing tiles (tile_brush.cpp) ---

  engine::Ref<engine::Tilemap> tilemap_Walls;
  std::vector<engine::Ref<engine::Tilemap>> tilemap_Floor;  // one per floor layer
  Thing tilemap_FloorPrefab;
  Thing brushPrefab;     // marks a cell of the brush
  Thing brushParent;     // contains the brush, or a preview of what will be placed
  Buttons brushButtons;  // in the order of BrushSizes
  Buttons tileBtnMods;   // in the order of TilesType
  engine::Ref<engine::Toggle> tgl_drawOverOtherLayers;
  engine::Ref<engine::Toggle> tgl_drawOverWalls;
  Cells allBrushPos;  // a brush of n by n cells uses the first n * n
  TilesType _tilesMod = TilesType::Floor;

  TilesType GetTilesMod() const { return _tilesMod; }
  BrushSizes GetBrushSize() const { return _currentBrushSize; }
  bool IsTileDrawModeActive() const;
  bool isDrawOverOtherLayers() const;
  bool isDrawOverWalls() const;
  void Toggle_DrawOverOtherLayers();
  void Toggle_DrawOverWalls();
  void InitializeAllBrushPos();
  int GetBrushPosCount() const;
  void UpdateBrush(float customRotation);  // customRotation: degrees, for things to be placed
  void UpdateBrushPosition(engine::Vec2 position, bool checkColls);
  void DrawWithBrush(engine::Int2 cell);  // without a step in the history
  void PickTile(engine::Int2 cell);       // selects the tile for drawing
  void RedrawMap();
  void RedrawCells(const Cells& cells);  // faster, if only these have changed

  // --- Floor layers (floor_layers.cpp) ---

  Thing tileLayerBtnRoot, tileLayerBtnPrefab;
  std::vector<engine::Ref<InEditor_UI_LayerButton>> tileLayerBtns;
  engine::Ref<engine::Tile> layerFlashTile;  // highlights the tiles of a selected layer
  engine::Colour tileLayerFlashColor;
  int _tileFloorLayer = 0;  // the layer used for drawing

  int TileLayerIndex() const { return _tileFloorLayer; }
  void UpdateTileLayerButtons();
  void CheckTilemapsCount();
  void CreateTilemapFloor();
  void ChangeTileFloorLayer(int layerIndex);
  void ShowTileFloorLayer(int index, bool show);
  void AddTileFloorLayer();
  void ModifyLayerIndex(const Layer& layer, bool up);
  void RemoveLayer(const Layer& layer);

  // --- Selected cells (tile_selection.cpp) ---

  Cells selectedTiles;
  engine::Ref<TilemapSelectionBox> selectionBox;

  void SelectTilesZone(engine::Vec2 start, engine::Vec2 end);  // in world coordinates
  static Cells GetTiles(engine::Int2 min, engine::Int2 max);
  static void FindCenterAndCorners(const Cells& cells, engine::Int2& min, engine::Int2& max,
                                   engine::Int2& center);
  void UpdateAxis_Tiles();
  void ShiftTilesSelection(engine::Int2 shift);
  void ResetTilesSelection();
  void EraseSelectedTilesAsEraser();

  void BeginTileMovePreview();
  void UpdateTileMovePreview(engine::Int2 shift);
  void EndTileMovePreview();
  engine::Ref<engine::Tilemap> GetTilemapByLayerIndex(int grid, bool preview) const;
  bool IsMapPointValid(int x, int y, int grid) const;

  // --- Modes of the toolbar (modes.cpp) ---

  Thing shadowPrefab, shadowsParent;  // for shadows of walls

  void RegenerateShadows();
  void UpdateMobsShadows();
  void ResetShadows();
  void EnableCursorMod();
  void UpdateCursorIndicator();
  void ChangeSelectionMod(SelectionMods mod);
  void SwitchBrushSize(int index);
  void ChangeTilesMod(int tileMod);

  // --- Placing things (placing/placing.cpp) ---

  ObjectTabs objTab = ObjectTabs::System;
  CreaturesTabs creaturesTab = CreaturesTabs::Catacombs;
  ItemsTabs itemsTab = ItemsTabs::Helmets;
  std::vector<engine::Colour> defObjColors;  // of the sprites of the selected template
  bool debugCheckColls = false;              // logs what is in the way

  void SpawnObject(engine::Vec2 position, float rotation);      // places what is on the brush
  bool CheckColls(engine::Vec2 position, const Thing& object);  // true if something is in the way

  // --- Selected things (placing/selection.cpp) ---

  Thing SelectorPrefab;
  Thing axisRoot, MoveAxisPrefab, RotationAxisPrefab, ScaleAxisPrefab;
  Thing MoveAxis, RotateAxis, ScaleAxis;  // the handles for the selection
  engine::LayerMask selectableObjects;
  engine::Ref<engine::Material> SelectionZoneMaterial;
  engine::Ref<engine::Button> btn_Copy, btn_Cut, btn_Paste;
  std::vector<std::pair<Thing, engine::Ref<InEditor_ObjSelector>>> SelectedObjects;  // in order
  SelectionMods selectionMod = SelectionMods::_None;
  bool AxisDrag = false, AxisRot = false, AxisScale = false;  // the handle being dragged

  bool AnyAxis() const { return AxisDrag || AxisRot || AxisScale; }
  // During a step, keys that would end it or change the tool have to wait.
  bool isBusy() const { return isDrawing || AnyAxis(); }
  // Like a click: holding Shift adds or removes it. An empty reference deselects everything.
  void Cursor_SelectObject(const Thing& object);
  void Cursor_SelectObjects(const std::vector<engine::Ref<engine::Collider>>& colliders);
  void SelectOnly(const Things& things);
  void ClickSelectedThing(engine::Vec2 at, float pressedTime);  // even if a handle covers it
  void CheckSelectedObjects();   // removes those that no longer exist
  void UpdateSelectedObjects();  // after they have moved
  void SyncSelectionGizmoOverlays();
  void UpdateAxisPosition();
  void DestroyAllSelectedObjects();
  void RefreshClipboardActionButtonsState();

  // Effects of the handles on selected things or cells (drawing/dragging.cpp).
  void DragStart();
  void DragSelectedObjects(float dx, float dy);
  void DragFinish();
  void RotateSelectedObjects(float angle);  // degrees
  void ResetAccumulatedRotation() { _accumulatedRotationAngle = 0; }
  void ScaleSelectedObjects(float dx, float dy);
  // Moves the selection with the arrow keys. Successive moves are a single step of the history.
  void ApplyKeyboardArrowNudgeToSelectedObjects(engine::Vec2 offset);
  void FinishKeyboardArrowObjectNudgeIfActive();

  // Only for things, not cells (placing/clipboard.cpp)
  void Command_Copy();
  void Command_Cut();
  void Command_Paste();
  void Command_Duplicate();

  bool DebugMessages = false;  // also shows the editor's log in its console

 private:
  void SortArrays();
  void dropSteps(int first, int end);

  // Tabs and palettes
  void InitializeDropdowns();
  void restoreTab();
  void clearPalette(const Thing& parent);
  engine::Ref<engine::Image> addEntry(const Thing& parent, const engine::Ref<engine::Picture>& icon,
                                      const std::string& name,
                                      void (InEditor_Manager::*choose)(int),
                                      const std::string& title = "");  // title: shown to players
  void chooseTile(int index) { SelectTile(index, false); }
  void choose(int index);
  void showChoice(int index);
  Thing previewOf(const engine::Ref<SO_Item>& item);

  // Drawing tiles
  void restoreToggles();
  int brushWidth() const;  // in cells
  void showThingOnBrush(float customRotation);
  engine::Routine selectTileAgain(TileRef tile);
  void flashLayer(int layerIndex);
  engine::Routine TileLayerFlashLight(engine::Ref<engine::Tilemap> layer);

  // Selected cells
  void toggleSelected(engine::Int2 cell);
  void EnsureMovePreviewTilemaps();
  void ClearMovePreviewTilemaps();
  void SetMovePreviewTilemapsActive(bool active);

  // Mouse and keys (editor_input.cpp)
  bool isStepAllowed(int step) const;
  enum class Shortcuts { All, HistoryAlone };
  void readShortcuts(Shortcuts which);
  void selectTiles(engine::Vec2 mouse);
  bool readRightButton(engine::Int2 cell);
  void selectThings(engine::Vec2 mouse);
  void drawTiles(engine::Int2 cell);
  void beginStroke(engine::Int2 cell);
  void continueStroke(engine::Int2 cell);
  void finishStroke();
  void placeThings(engine::Vec2 mouse);

  // Placed things
  Thing rootOfPlaced() const;  // parent for things from the open palette
  bool isInside(engine::Vec2 at) const;
  void showPlacingError(const char* reason);  // why a thing cannot be placed
  engine::Routine showHint(std::string text);
  void selectInFrame(engine::Vec2 from, engine::Vec2 to);
  void clickThing(engine::Vec2 at);
  void addToSelection(const Thing& thing);
  void clearSelection();
  void showSelection();
  void openTransformCommand();

  std::vector<std::unique_ptr<ICommand>> _commandsList;
  int _commandIndex = -1;

  Tabs _currentTab = Tabs::Tiles;
  Buttons tempButtons;  // in the palette that was built last
  Tiles sortedList;     // shown by tempButtons
  Templates objects;    // or these
  Items shownItems;     // followed by these
  int oldIndex = -1;    // index of the chosen entry; -1: none

  BrushSizes _currentBrushSize = BrushSizes::_disabled;
  bool isDrawing = false;          // from pressing to releasing the mouse
  engine::Int2 oldCursorPosition;  // last cell of the stroke
  engine::RoutineHandle flash, hint;

  bool isSelecting = false;         // selecting cells, since a click on the map
  engine::Vec2 selZone_startPoint;  // on the screen
  bool isPressed = false;           // on the map, to place or select things
  float _accumulatedRotationAngle = 0;
  bool _keyboardArrowObjectNudgeActive = false;
  engine::Vec2 nudgeRest;  // remaining movement of less than a cell
  struct LiftedTile {
    engine::Int2 cell;
    int grid;
    TileRef tile;
  };
  std::vector<LiftedTile> liftedTiles;  // while being moved
  engine::Ref<engine::Tilemap> tilemap_MovePreviewWalls;
  std::vector<engine::Ref<engine::Tilemap>> tilemap_MovePreviewFloor;
};
