#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "engine/core/component.h"
#include "game/dungeon/floor/floor.h"
#include "game/dungeon/forward.h"
#include "game/dungeon/furnishing/decorations.h"
#include "game/dungeon/kinds.h"
#include "game/monsters/forward.h"

class FloorLitter;
class GridController;
class MobFloorPoint;
class RandomMob;
class SO_Item;
struct QD_Tile;

// A room of the floor: the cells from x1 and y1 up to, but not including, x2 and y2.
class GenerationRoom {
 public:
  int x1 = 0;
  int x2 = 0;
  int y1 = 0;
  int y2 = 0;
  int price = 0;  // danger of its monsters and traps; more of it means better furniture
  engine::Ref<PalaceRoom> manualRoom;  // empty: a generated room
  std::vector<engine::Ref<engine::SceneObject>> monstersList;
  int containersCount = 0;
  int monstersCount = 0;
  bool characterRoom = false;  // the heroes start here, so placeholders spawn no monsters
  bool hasHiddenZone = false;
  GenerationRoom* neighbour = nullptr;         // the first room that it was joined to
  std::vector<RoomSides> neighbourDirections;  // sides where corridors start, each once
  std::optional<RoomSides> chestDoor;          // the door in which a dead end's chest stands

  GenerationRoom() = default;
  GenerationRoom(int x, int width, int y, int height)
      : x1(x), x2(x + width), y1(y), y2(y + height) {}
  virtual ~GenerationRoom() = default;

  int Width() const { return x2 - x1; }
  int Height() const { return y2 - y1; }
  int S() const { return Width() * Height(); }
  bool contains(engine::Int2 cell) const {
    return cell.x >= x1 && cell.x < x2 && cell.y >= y1 && cell.y < y2;
  }
  float centerX() const { return (x1 + x2) * 0.5f; }
  float centerY() const { return (y1 + y2) * 0.5f; }
  engine::Vec2 Center() const { return {centerX(), centerY()}; }
};

// A secret room, or the hidden zone of another one.
class GenerationRoomSecret : public GenerationRoom {
 public:
  using GenerationRoom::GenerationRoom;

  bool isSecret = true;                           // false once revealed
  bool pseudoSecret = false;                      // a hidden zone of another room
  std::vector<engine::Int2> secretTiles;          // become floor when the room is revealed
  std::vector<engine::Int2> secretTilesCorridor;  // the corridor, or the wall of a hidden zone
  std::vector<engine::Ref<engine::Sprite>> overlayList;
  std::vector<engine::Ref<engine::SceneObject>> destrWalls;
  engine::Ref<engine::SceneObject> contentRoot;
};

// A room template that generated floors may use.
struct ManualRoomChances {
  int value = 5;  // weight
  engine::Ref<PalaceRoom> ManualRoom;
  int minFloor = 0;
  bool oncePerFloor = false;

  // Returns a room that may stand on this floor, chosen by weight, or null. `result` is its index
  // among the allowed ones, or -1.
  static engine::Ref<PalaceRoom> GetRandomItem(const std::vector<ManualRoomChances>& array,
                                               bool& removeFromList, int& result);
};

struct LevelLists {
  std::vector<engine::Ref<engine::SceneObject>> mobsList;  // templates
};

// Rooms of the story, for one depth.
struct StoryModeRooms {
  engine::Ref<PalaceRoom> startRoom_firstVisit;
  engine::Ref<PalaceRoom> startRoom_otherVisits;  // not read
  engine::Ref<PalaceRoom> finishRoom_firstVisit;
  engine::Ref<PalaceRoom> finishRoom_otherVisits;  // not read
};

// Builds a floor and fills it. Each kind of floor is a subclass.
class Generation : public engine::Component {
 public:
  using Room = GenerationRoom;
  using RoomSecret = GenerationRoomSecret;
  using direction = RoomSides;
  static engine::Ref<Generation> Instance;

  Generation();
  ~Generation() override;

  // Scene
  bool ResacnPathOnStart = true;
  engine::Ref<engine::Tilemap> tilemap_Floor;
  engine::Ref<engine::Tilemap> tilemap_Walls;
  engine::Ref<engine::Tilemap> tilemap_Minimap;
  engine::Ref<GridController> gridController;
  std::vector<engine::Ref<engine::SceneObject>> characters;  // templates by hero class

  // Monsters of the place
  std::vector<LevelLists> monstersLevelLists;  // by depth
  engine::Ref<engine::SceneObject> randomMob;

  // Rooms built by hand
  bool enableStoryRooms = false;
  std::vector<StoryModeRooms> storyModRooms;  // by depth
  std::vector<ManualRoomChances> priorityRooms_Enter;
  float changeOfAltGeneration = 0.5f;  // not read
  LevelLists GenerateOnAnyFloor;
  bool allManualRoomsUnique = true;
  std::vector<ManualRoomChances> AllManualRooms;
  float changeOfManualRoom = 0.1f;  // 1: no generated rooms
  float chanceOfEnemy = 0.4f;
  std::vector<ManualRoomChances> SecretRooms;

  // Tiles by difficulty
  engine::Ref<engine::Tile> wallsTile;
  engine::Ref<engine::Tile> wallsTile_nightmare;
  engine::Ref<engine::Tile> wallsTile_inferno;
  engine::Ref<engine::Tile> floorTile;
  engine::Ref<engine::Tile> floorTile_nightmare;
  engine::Ref<engine::Tile> floorTile_inferno;
  bool generateFloorUnderWalls = false;
  engine::Ref<engine::SceneObject> wallBorderTemplate;
  engine::Ref<engine::Tile> wallsMinimap;
  engine::Ref<engine::Tile> floorMinimap;
  engine::Ref<engine::Tile> bgMinimap;
  std::vector<engine::Ref<engine::SceneObject>> wallsObj;  // not read
  std::vector<engine::Ref<engine::SceneObject>> floorObj;  // not read
  std::vector<engine::Ref<engine::SceneObject>> bgObj;     // not read

  // Templates of what stands on a floor
  engine::Ref<engine::SceneObject> stairs;
  std::vector<engine::Ref<engine::SceneObject>> doors;
  std::vector<engine::Ref<engine::SceneObject>> MonsterHeroes;
  std::vector<engine::Ref<engine::SceneObject>> MonsterHeroes_OnWall;
  std::vector<engine::Ref<engine::SceneObject>> Altars;
  int minAltarOnWallFloor = 1;
  std::vector<engine::Ref<engine::SceneObject>> AltarsOnWall;
  std::vector<engine::Ref<engine::SceneObject>> Gates;
  std::vector<engine::Ref<engine::SceneObject>> deadBodyTemplates;  // by hero class
  float ChanceOfUsableObjectsOnWalls = 0.2f;
  std::vector<engine::Ref<engine::SceneObject>> UsableObjectsOnWalls;
  std::vector<engine::Ref<engine::SceneObject>> destrObjects1;
  std::vector<engine::Ref<engine::SceneObject>> destrObjects2;
  std::vector<engine::Ref<engine::SceneObject>> destrObjects3;
  std::vector<engine::Ref<engine::SceneObject>> destrObjectsOnWall_1;
  std::vector<engine::Ref<engine::SceneObject>> destrObjectsOnWall_2;
  std::vector<engine::Ref<engine::SceneObject>> destrObjectsOnWall_3;
  std::vector<engine::Ref<engine::SceneObject>> destrObjectRandomRotation90;
  std::vector<engine::Ref<engine::SceneObject>> destrCorners;
  std::vector<engine::Ref<engine::SceneObject>> trapsObjects1;
  std::vector<engine::Ref<engine::SceneObject>> trapsObjects2;
  std::vector<engine::Ref<engine::SceneObject>> trapsOnWalls;
  std::vector<engine::Ref<engine::SceneObject>> trapsOnWalls_x3;
  std::vector<RandomGenTile> randomTile;
  std::vector<RandomGenTile> randomTile_wallsLayer;
  std::vector<engine::Ref<engine::SceneObject>> decorations;
  std::vector<engine::Ref<engine::SceneObject>> decorOnWalls;
  bool generateBackground = false;

  // Templates of its lights; empty: no such lights
  engine::Ref<engine::SceneObject> wallLight;
  engine::Ref<engine::SceneObject> pillarLight;
  engine::Ref<engine::SceneObject> cornerLight;
  engine::Ref<FloorLitter> litter;

  // Rules
  bool ignoreStairs = false;    // no stairs on this floor
  bool storeDestrData = false;  // fills the caches for breakable walls
  bool allWallsDestroyable = false;
  bool debugGeneration = false;  // not read

  // Walls
  engine::Ref<engine::CompositeCollider> compositeCollider;
  engine::Ref<engine::SceneObject> shadowsContainer;
  engine::Ref<engine::SceneObject> shadowsContainer2;
  engine::Ref<engine::SceneObject> shadowTemplate;
  engine::Ref<engine::SceneObject> destrWallTemplate;
  std::vector<WeightedRandom_Object> shadowTemplateVariations;
  bool DebugCorridors = false;                 // not read
  std::vector<engine::Colour> CorridorColors;  // not read
  bool wideCorridors = false;

  // Caches: the floor being built
  std::shared_ptr<Floor> floor;
  int sizeX = 0;
  int sizeY = 0;
  engine::Ref<GenerationManager> GenerManager;
  std::vector<std::shared_ptr<Room>> rooms;  // the first one is the start
  std::vector<std::shared_ptr<RoomSecret>> secretRoomsArray;
  std::vector<ManualRoomChances> _currentPriorityRooms_Enter;
  std::vector<ManualRoomChances> _currentManualRooms;
  std::vector<ManualRoomChances> _currentSecretRooms;
  std::vector<engine::Ref<RandomMob>> randomMobsTempList;
  std::vector<engine::Ref<MobFloorPoint>> floorMobsTempList;
  Grid<bool> occupieds;
  std::vector<engine::Int2> ignoreDecorationsList;
  std::vector<std::vector<engine::Vec2>> corridors;
  std::vector<engine::Int2> shadowsList;
  std::vector<engine::Int2> bridgeTiles;
  Grid<bool> Graph;            // which rooms are directly joined
  bool WasGetBoolMap = false;  // keep the current floor
  engine::Ref<engine::SceneObject> stairsOnThisFloor;
  int customExitRoomIndex = -1;
  std::optional<std::map<engine::Int2, std::vector<engine::Ref<engine::SceneObject>>>>
      objectsOnWallCache;  // empty without storeDestrData
  std::optional<std::map<engine::Int2, engine::Ref<engine::SceneObject>>> destroyableWallsCache;
  std::map<engine::Int2, engine::Ref<engine::Tile>> tilesUnderWallsCache;
  bool isDry = false;  // nothing stands in water
  bool restarted = false;
  std::vector<engine::Int2> removeTiles_floor;
  std::vector<engine::Int2> availableTiles;
  std::vector<engine::Int2> nonWallTiles;
  std::set<engine::Int2> unreachableFloorTiles;
  bool manualRoomsGeneration = false;
  bool wasFinilized = false;
  int stairsRoomIndex = 0;
  engine::Vec2 charPos;  // where the last hero started
  std::vector<engine::Vec2> debugList;
  std::vector<engine::Vec2> debugList2;
  std::vector<engine::Ref<engine::SceneObject>> _instancedRooms;
  std::vector<engine::Ref<engine::SceneObject>> _instancedObjects;
  int _curDeep = -1;  // -1: not known yet
  bool characterHasMoved = false;
  bool wasUpdateShadow = false;
  engine::RoutineHandle delayedShadows;

  // State
  void Init();
  virtual void Generate() {}  // builds the whole floor
  engine::Ref<engine::Tile> GetTile_Walls() const;
  engine::Ref<engine::Tile> GetTile_Floor() const;
  bool HasSecretRoom() const { return !secretRoomsArray.empty(); }
  const std::vector<std::shared_ptr<RoomSecret>>& SecretRoomsOnFloor() const {
    return secretRoomsArray;
  }
  bool GetOccupied(int x, int y) const;
  void occupy(engine::Int2 cell);  // ignores cells outside the floor
  bool HasObjectsOnWallCache() const { return objectsOnWallCache && !objectsOnWallCache->empty(); }
  std::vector<engine::Ref<engine::SceneObject>>* GetObjectsOnWallCache(engine::Int2 cell);
  engine::Ref<engine::SceneObject> GetDestroyableWallsCache(engine::Int2 cell) const;
  void RemoveDestroyableWallsCache(engine::Int2 cell);
  int CurrentDeep();
  bool CharacterHasMoved() const { return characterHasMoved; }
  void CharacterHasMoved(bool value) { characterHasMoved = value; }
  void ClearTile(int x, int y);

  // Restart and shared floors
  static std::string GetActiveSceneName();
  void RestartGeneration();
  engine::Routine RestartGenerationCoroutine();
  engine::Routine WaitWhileFloorGenerate(bool waitFloor);
  engine::Routine ReceiveFloor();
  void SetFloorFromServer(int width, int height, const std::vector<engine::Vec2>& positions);
  void SetFloorFromServer(const std::vector<std::uint8_t>& bytes);

  // Rooms
  void PrepareGrids();      // of the run, for a floor of sizeX by sizeY
  bool TryGenerateWalls();  // places and joins rooms; false: failed, starts again
  bool PlaceRooms();
  bool JoinRooms();
  void TryAddSecretRoom();
  bool GenerateRoom();
  bool BuildPriorityRoom();
  bool BuildStoryRoom(engine::Ref<PalaceRoom> room, engine::Int2 corner);
  bool BuildPlainRoom(engine::Int2 corner);
  bool TryBuildManualRoom(int x, int y, bool caveType);
  void BuildManualRoom(engine::Ref<PalaceRoom> tempRoom, int x, int width, int y, int height,
                       bool caveType);
  void HideZone(engine::Ref<PalaceRoom> tempRoom, int x, int width, int y, int height);
  void CreateCorridor(Room& a, Room& b);
  void BuildFloor(Floor& source, bool destroyOld);
  void PlaceLights(const std::vector<FloorLight>& lights);
  void CreateTile(int x, int y, c::TileTypes type);
  void AddWallObject(int x, int y, c::TileTypes type);
  void GenerateGradientBorders(engine::Vec2 minPos, engine::Vec2 maxPos, engine::Vec2 size);
  void FinilizeFloor();  // draws the finished plan
  void CheckDeadEnds();

  // Corridors
  void GenerateCorridorsCoroutine();
  bool IsConnected() const;
  void GenerateCorridors();
  bool AnyRoomsHasNotNeighbor() const;
  std::vector<std::vector<int>> GetGraphComponents() const;
  void ConnectDisconnectedComponents();
  bool JoinComponents(const std::vector<int>& component, const std::vector<int>& main,
                      int& examined);
  bool JoinByCorridor(int a, int b, RoomSides side);  // takes indices of rooms
  void WidenLastCorridor(const Room& a, const Room& b);
  bool IsOpenToCorridors(engine::Int2 cell, const RoomSecret* secret);
  RoomSides GetDirectionToRoom(const Room& a, const Room& b);
  RoomSides NearestDoors(const Room& a, const Room& b);  // for two hand-made rooms
  static RoomSides GetOppositeDirection(RoomSides dir);
  bool BuildCorridorFunction(Room& r1, Room& r2, RoomSides curDirection, RoomSides& otherDirection,
                             int roomIndex_1, int roomIndex_2, bool secretRoom,
                             bool& addToNeighbours);
  Room* GetNearestExcluding(const Room& r, const std::set<int>& excludeRooms, RoomSides& side,
                            int& index);
  Room* GetNearest(const Room& r, RoomSides& side, int& index);
  engine::Int2 GetDoorPoint(const Room& r, RoomSides dir);

  // Corridors and corners of caves
  void BuildSecretCorridor_Cave();
  void BuildCorridorFunction_Cave(Room& r1, engine::Int2 targetPoint, RoomSides dir,
                                  bool secretRoom);
  void BuildCorners_Cave();
  bool CheckCorner_LD(int x, int y, bool additionalCheck);
  bool CheckCorner_RD(int x, int y, bool additionalCheck);
  bool CheckCorner_LT(int x, int y, bool additionalCheck);
  bool CheckCorner_RT(int x, int y, bool additionalCheck);

  // Doors
  void CreateDoors(Room& room, bool locked);
  engine::Vec2 GetDoorScenePosition(const Room& room, RoomSides dir);

  // Check
  bool ValidateGeneration(const std::string& label);
  static bool IsRoomInteriorReachableForValidation(
      const Room& room, const std::set<engine::Int2>& reachable,
      const std::function<bool(engine::Int2)>& isPassable);

  // Heroes
  void CreateCharacter(float x, float y, bool moveCamera);
  void CreateCharacter(float x, float y, int index, bool useRandomOffset);

  // Monsters, stairs
  bool TryBuildOtherForRooms();      // false: failed, starts again
  bool TryBuildOtherForRoomsBase();  // without furniture and decorations
  int FindStairsRoom() const;
  int FindLargestRoom(std::initializer_list<int> without) const;
  int PlaceMonsterHeroes();  // returns their room, or -1
  void PlaceAltars(int heroRoom);
  void PlaceGate();
  void PlaceWallTraps();
  struct WallPoint {
    engine::Vec2 position;
    float angle = 0;
  };
  std::optional<WallPoint> FindWallPoint(int tries);
  void BuildCreatures(Room& room, bool character, bool stairsRoom);
  void PlaceStairs(const Room& room, engine::Int2 centre);
  void StartHeroes(Room& room, engine::Int2 centre);
  bool TryTrap(Room& room, engine::Int2 cell);
  bool TryWallTrap(engine::Int2 cell);
  void PlaceFloorTrap(const std::vector<engine::Ref<engine::SceneObject>>& traps,
                      engine::Int2 cell);
  bool TryMonster(Room& room, engine::Int2 cell, int monsters, bool stairsRoom);
  void PlaceWanderer(engine::Int2 cell);
  static int GetRandomMobLvl(bool isEnemy);
  void CreateMiniboss(Room& room);
  bool PlaceOnFirstWall(const Room& room, engine::Int2 centre);
  void SpawnMobOnPosiiton(float x, float y, int lvlMod);
  void CreateMobsFromSpawnPoints();
  static void ApplyManualRoomMobLevel(Mob& mob, const PalaceRoom& roomTemplate);
  engine::Int2 GetEmptySpaceInRoom(const Room& room);  // (-1, -1): no empty cell
  void TryBuildHeroes();
  void CreateStairs(float x, float y);

  // Furnishing
  void BuildEnvironment(Room& room, engine::Ref<engine::SceneObject>& rootObject);
  void BuildAltars(Room& room);
  void GetGoodWall(const Room& room, engine::Vec2& position, float& angle, float offset);
  engine::Ref<engine::SceneObject> CreateOnWall(
      const std::vector<engine::Ref<engine::SceneObject>>& array, engine::Vec2 position,
      float angle, bool onWallObject, int arrayIndex);
  void TryAddObjectToPosCache(engine::Vec2 position, engine::Ref<engine::SceneObject> object);
  void CreateDeadEndChestFunction(Room& room, bool secret);
  void CreateChestFromWall(Room& room, RoomSides dir, bool secret);
  void CreateChestFromWall(int x, int y, engine::Ref<engine::SceneObject> chest, RoomSides dir,
                           bool secret);
  void TryBuildCharacterDeadBody();
  engine::Routine ShowDeadBodyMessage(int charIndex);
  engine::Routine WaitBossInitialize(std::vector<engine::Ref<SO_Item>> items,
                                     std::vector<int> charIndexes);

  // Decorations
  void BuildDecorations(bool decorsOnly);
  void PaintSurfaces();  // for a floor received from the host
  void BuildDecorations_Editor(float chance);
  void ClearDecorations();
  Room* TileFromRoom(int x, int y);
  void ReBuildRoomsContent();  // fills rooms that have little in them
  bool RandomGen();            // everything on a floor without rooms
  bool Gen2(bool character);   // places the heroes or, if false, the stairs
  void RandomEnemies();
  void RandomTraps();
  void RandomEnvironment();

  // Secret rooms
  bool CreateSecretRoom();
  void BuildSecretCorridor();
  void BuildSecretRooms();
  bool CheckNearestHidden(int x, int y) const;
  void ShowSecretRoom(int roomIndex, bool shakeCamera);
  void ShowSecretRoom(const std::vector<engine::Ref<engine::Sprite>>& overlayTiles,
                      bool shakeCamera);
  engine::Routine ShowRoomCoroutine(std::vector<engine::Ref<engine::Sprite>> overlayTiles);

  // Painting
  void DrawTile(int x, int y, const QD_Tile& tileData, bool useEffect, bool addToCustomTilesList);
  void DrawTile(int x, int y, engine::Ref<QD_Tile_Asset> tileData, bool useEffect,
                bool addToCustomTilesList);
  void ClearOverlayLayersAt(int x, int y);
  void DrawManualRoomCustomOverlayTiles(Room& room);
  void ApplyManualRoomCustomOverlayTilesForAllRooms();
  void ApplyRemoveTiles();
  bool IsReservedManualOverlayCell(int x, int y) const;

  // Breaking walls
  void UpdateShadow();
  void StartDelayUpdateShadow();
  engine::Routine DelayUpdateShadow();
  void AddShadowsData(int x, int y, engine::Ref<engine::SceneObject> wall);
  engine::Ref<engine::SceneObject> GetShadowTemplate(int x, int y, bool useRandomShadow,
                                                     engine::Vec3& rotation);
  std::vector<RoomSides> GetNeighbourFloor(int x, int y) const;
  void TryCreateShadowInPoint(int x, int y);
  void DestroyTile(int x, int y);
  void DestroyTileFunction(int x, int y, bool& secretRoom);
  void DestroyTile_Shadow(int x, int y);
};

// Finds walkable cells in rooms.
class RoomHelper {
 public:
  static engine::Int2 GetNearestWalkableTile(engine::Vec2 center,
                                             const std::set<engine::Int2>& walkableTiles);
  static engine::Int2 GetNearestWalkableTileInsideRoom(engine::Vec2 center,
                                                       const std::set<engine::Int2>& walkableTiles,
                                                       int x1, int y1, int x2Exclusive,
                                                       int y2Exclusive);
};

// Adds its lists and tiles to the floor's generator, but only in a certain season.
class MOD_Generate : public Generation {
 public:
  static constexpr int createdOrder = 3;  // before the floor is generated

  void created() override;
};
