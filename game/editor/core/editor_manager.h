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

// The map that is open in the editor, and all that its author works with: palettes, brush,
// selection and history. Windows and the toolbar belong to InEditor_System.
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
  using TileRef = std::shared_ptr<const QD_Tile>;  // none: no tile
  using Tiles = std::vector<TileRef>;
  using Layer = std::shared_ptr<FloorLayer>;
  using Items = std::vector<engine::Ref<SO_Item>>;
  using Templates = Things;

  static constexpr float angleByShift = 5, angleByCtrl = 45, angleByR = 90;  // degrees
  static constexpr float RotationThreshold = 15;
  static constexpr float leastDrag = 5;  // pixels; less is a click

  static constexpr int startedOrder = -1;  // InEditor_System opens a map as it starts
  static constexpr int mostFloors = 5;

  static engine::Ref<InEditor_Manager> Instance;  // none: the editor is closed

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

  // What is placed stands below these
  Thing ObjectsParent;
  Thing PrefabsParent;  // decorations
  Thing CreaturesParent;
  Thing ItemsParent;  // its first child is the editor's own

  void RemoveAllObjects();
  // Destroys the children from this one on.
  static void DestroyChildsAfter(const Thing& parent, int childCount);

  // --- History (history.cpp) ---

  const std::vector<std::unique_ptr<ICommand>>& HistoryCommands() const { return _commandsList; }
  int HistoryIndex() const { return _commandIndex; }  // of the last applied step; -1: none
  // A whole step: adds it, executes it, and lists it in the console.
  void Command_Push(std::unique_ptr<ICommand> step);
  // A step that stays open, such as a drag: adds it, and leaves it to the caller to execute.
  void Command_Open(std::unique_ptr<ICommand> step);
  ICommand* Command_Current() const;  // the last applied or open one; none: the map is untouched
  void Command_ExecuteLast();
  void Command_ListLast();  // in the console
  void Command_CleanHistoryAfterIndex();
  void Command_Undo();
  void Command_Redo();
  void Btn_Undo();  // unless a window hides what would change
  void Btn_Redo();
  void Command_ForcedMoveTo(int index);
  void Command_Execute();
  void ResetCommandHistory();

  // --- Tabs and palettes (palettes.cpp) ---

  Buttons AllTabs;         // one for each of Tabs
  Things TabsBody;         // their panels
  Thing TileButtonPrefab;  // one entry of any palette
  Thing TileButtonParent, ObjButtonParent, CreaturesButtonParent, ItemsButtonParent;
  engine::Ref<engine::Picture> btnImage_default, btnImage_selected;
  engine::Colour tileBtnBG_Selected, tileBtnBG_Wall;    // not read
  engine::Colour tileBtnBG_Floor{0.5f, 0.5f, 0.5f, 1};  // not read
  engine::Ref<engine::Dropdown> dd_Objects, dd_Creatures, dd_Items;
  Thing itemsPreviewRoot;  // drops that the palette of items has made stand below it

  // What there is; `check` tells which templates and items are missing
  Templates ObjectsSystem;  // markers and the like
  Templates ObjectsContainers, ObjectsEnvironment, ObjectsTraps, ObjectsInteractive;
  Templates ObjectsLighting, ObjectsSpecial, ObjectsOther;
  Templates ObjectsDecorations;  // those of PrefabsDatabase
  Templates AllMobsList;
  Templates ItemsCoinsAndSpheres;
  Items ItemsHead, ItemsBody, ItemsWeapon, ItemsSecondHand, ItemsRing;
  Items ItemsUsable, ItemsArtifact, ItemsPassive, ItemsKey, ItemsOther;

  TileRef DrawedTile;  // what the next click draws
  Thing DrawedObject;  // or the template that it places

  Tabs CurrentTab() const { return _currentTab; }
  bool CursorMod() const { return !DrawedObject && !DrawedTile; }  // clicks select
  void SelectTab(int index);
  void DrawRightPanel();
  void DD_ChangeObjectTab(int index);
  void DD_ChangeCreaturesTab(int index);
  void DD_ChangeItemsTab(int index);
  void GenerateTileButtons();
  void GenerateObjectsButton();
  void GenerateCreaturesButton();
  void GenerateItemsButton();
  // The same entry again, or -1: none.
  void SelectTile(int index, bool keepCurrentBrushType);
  void SelectObject(int index);
  void SelectCreature(int index);
  void SelectItem(int index);

  engine::Ref<SO_Item> GetKeyItem(const std::string& keyID) const;
  Thing FindObjectOnScene(const engine::Ref<SO_Item>& item) const;  // the item as it lies there

  // --- The palette of tiles (tile_lists.cpp) ---

  Tiles _tilesList;  // all, in the order of their index

  const Tiles& GetAllQdTiles() const { return _tilesList; }
  TileRef GetQdTileByIndex(int place) const;  // in the palette, not QD_Tile::index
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
  std::vector<engine::Ref<engine::Tilemap>> tilemap_Floor;  // one for each floor layer
  Thing tilemap_FloorPrefab;
  Thing brushPrefab;     // marks one cell of the brush
  Thing brushParent;     // the brush under the mouse, or what will be placed
  Buttons brushButtons;  // one for each size
  Buttons tileBtnMods;   // one for each of TilesType
  engine::Ref<engine::Toggle> tgl_drawOverOtherLayers;
  engine::Ref<engine::Toggle> tgl_drawOverWalls;
  Cells allBrushPos;  // a brush of n by n cells takes the first n * n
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
  void UpdateBrush(float customRotation);  // degrees; for things that will be placed
  void UpdateBrushPosition(engine::Vec2 position, bool checkColls);
  void DrawWithBrush(engine::Int2 cell);  // leaves no step in the history
  void PickTile(engine::Int2 cell);       // and draws with it from now on
  void RedrawMap();
  void RedrawCells(const Cells& cells);  // after they have changed; quicker

  // --- Floor layers (floor_layers.cpp) ---

  Thing tileLayerBtnRoot, tileLayerBtnPrefab;
  std::vector<engine::Ref<InEditor_UI_LayerButton>> tileLayerBtns;
  engine::Ref<engine::Tile> layerFlashTile;  // lights up where a chosen layer has tiles
  engine::Colour tileLayerFlashColor;
  int _tileFloorLayer = 0;  // the one that is drawn on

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

  void SelectTilesZone(engine::Vec2 start, engine::Vec2 end);  // in the world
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

  Thing shadowPrefab, shadowsParent;  // of walls

  void RegenerateShadows();
  void UpdateMobsShadows();
  void ResetShadows();
  void EnableCursorMod();
  void UpdateCursorIndicator();
  void ChangeSelectionMod(SelectionMods mod);
  void SwitchBrushSize(int index);
  void ChangeTilesMod(int tileMod);

  // --- Placed things (placing/placing.cpp) ---

  ObjectTabs objTab = ObjectTabs::System;
  CreaturesTabs creaturesTab = CreaturesTabs::Catacombs;
  ItemsTabs itemsTab = ItemsTabs::Helmets;
  std::vector<engine::Colour> defObjColors;  // of the sprites of the armed template
  bool debugCheckColls = false;              // logs what is in the way

  void SpawnObject(engine::Vec2 position, float rotation);      // what hangs on the brush
  bool CheckColls(engine::Vec2 position, const Thing& object);  // true: something is in its way

  // --- Selected things (placing/selection.cpp) ---

  Thing SelectorPrefab;
  Thing axisRoot, MoveAxisPrefab, RotationAxisPrefab, ScaleAxisPrefab;
  Thing MoveAxis, RotateAxis, ScaleAxis;  // the handles
  engine::LayerMask selectableObjects;
  engine::Ref<engine::Material> SelectionZoneMaterial;
  engine::Ref<engine::Button> btn_Copy, btn_Cut, btn_Paste;
  std::vector<std::pair<Thing, engine::Ref<InEditor_ObjSelector>>> SelectedObjects;  // in order
  SelectionMods selectionMod = SelectionMods::_None;
  bool AxisDrag = false, AxisRot = false, AxisScale = false;  // which handle is held

  bool AnyAxis() const { return AxisDrag || AxisRot || AxisScale; }
  // In the middle of a step: keys that end it, or take its tool away, have to wait.
  bool isBusy() const { return isDrawing || AnyAxis(); }
  // As by a click: Shift adds it to the others, or takes it from them. None: deselects.
  void Cursor_SelectObject(const Thing& object);
  void Cursor_SelectObjects(const std::vector<engine::Ref<engine::Collider>>& colliders);
  void SelectOnly(const Things& things);
  void ClickSelectedThing(engine::Vec2 at, float pressedTime);  // though a handle lies over it
  void CheckSelectedObjects();                                  // some may be gone
  void UpdateSelectedObjects();                                 // or have moved
  void SyncSelectionGizmoOverlays();
  void UpdateAxisPosition();
  void DestroyAllSelectedObjects();
  void RefreshClipboardActionButtonsState();

  // What the handles do to the selection, be it things or cells (drawing/dragging.cpp).
  void DragStart();
  void DragSelectedObjects(float dx, float dy);
  void DragFinish();
  void RotateSelectedObjects(float angle);  // degrees
  void ResetAccumulatedRotation() { _accumulatedRotationAngle = 0; }
  void ScaleSelectedObjects(float dx, float dy);
  // Arrow keys push them; a run of pushes is one step of the history.
  void ApplyKeyboardArrowNudgeToSelectedObjects(engine::Vec2 way);
  void FinishKeyboardArrowObjectNudgeIfActive();

  // Placed things alone (placing/clipboard.cpp)
  void Command_Copy();
  void Command_Cut();
  void Command_Paste();
  void Command_Duplicate();

  bool DebugMessages = false;  // the editor's log also appears in its console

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
                                      const std::string& title = "");  // as players know it
  void chooseTile(int index) { SelectTile(index, false); }
  void choose(int index);
  void showChoice(int index);
  Thing previewOf(const engine::Ref<SO_Item>& item);

  // Drawing tiles
  void restoreToggles();
  int brushWidth() const;  // in cells
  void showThingOnBrush(float customRotation);
  engine::Routine armTile(TileRef tile);
  void flashLayer(int layerIndex);
  engine::Routine TileLayerFlashLight(engine::Ref<engine::Tilemap> layer);

  // Selected cells
  void toggleSelected(engine::Int2 cell);
  void EnsureMovePreviewTilemaps();
  void ClearMovePreviewTilemaps();
  void SetMovePreviewTilemapsActive(bool active);

  // Mouse and keys (editor_input.cpp)
  static bool isMapHidden();
  bool isSeen(int step) const;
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
  Thing rootOfPlaced() const;  // below which the open palette places
  bool isInside(engine::Vec2 at) const;
  void tellWhyNot(const char* reason);  // a thing cannot be placed
  engine::Routine showHint(std::string text);
  void frameThings(engine::Vec2 from, engine::Vec2 to);
  void clickThing(engine::Vec2 at);
  void addToSelection(const Thing& thing);
  void clearSelection();
  void showSelection();
  void openTransforms();

  std::vector<std::unique_ptr<ICommand>> _commandsList;
  int _commandIndex = -1;

  Tabs _currentTab = Tabs::Tiles;
  Buttons tempButtons;  // of the palette that was built last
  Tiles sortedList;     // what they stand for
  Templates objects;    // or these
  Items shownItems;     // and after them, these
  int oldIndex = -1;    // the chosen one of both

  BrushSizes _currentBrushSize = BrushSizes::_disabled;
  bool isDrawing = false;          // a stroke: from the press to the release
  engine::Int2 oldCursorPosition;  // its last cell
  engine::RoutineHandle flash, hint;

  bool isSelecting = false;         // cells, since a press on the map
  engine::Vec2 selZone_startPoint;  // where it was, on the screen
  bool isPressed = false;           // on the map, for placing and selecting things
  float _accumulatedRotationAngle = 0;
  bool _keyboardArrowObjectNudgeActive = false;
  engine::Vec2 nudgeRest;  // not yet a whole cell
  struct LiftedTile {
    engine::Int2 cell;
    int grid;
    TileRef tile;
  };
  std::vector<LiftedTile> liftedTiles;  // while they are moved
  engine::Ref<engine::Tilemap> tilemap_MovePreviewWalls;
  std::vector<engine::Ref<engine::Tilemap>> tilemap_MovePreviewFloor;
};
