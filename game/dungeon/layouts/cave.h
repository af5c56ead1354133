/*
 * Declares a layout that describes one level twice: as map, a grid of rock and open cells that is
 * easy to dig in, and as the inherited floor, which also knows walls and hidden cells. Generate
 * makes caves, with hand-made rooms if there are some, while GenerateCats starts from rooms and
 * corridors and crumbles their walls. The cell sets below use floor coordinates and describe the
 * current run, so they have to be refreshed when the shape changes.
 */
#pragma once

#include <map>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <utility>
#include <vector>

#include "game/dungeon/forward.h"
#include "game/dungeon/generation/generation.h"

// Naming the underlying type lets this header use RoomSides without its definition; the definition
// must name the same type.
enum class RoomSides : int;

// Caves, with or without rooms in them.
class GenerateCave : public Generation {
 public:
  using Coord = engine::Int2;

  // A separate cave: open cells that are connected.
  class Room2 {
   public:
    std::vector<Coord> tiles;
    std::vector<Coord> edgeTiles;  // repeated for each wall beside a cell
    // Plain pointers that own nothing: moving or sorting the Room2 objects after they are linked
    // would leave these pointing at the wrong place.
    std::vector<Room2*> connectedRooms;
    int roomSize = 0;
    bool isAccessibleFromMainRoom = false;
    bool isMainRoom = false;

    Room2(std::vector<Coord> roomTiles, const Grid<int>& map);
    // Negative when this room is the larger one, so an ascending sort puts large rooms first: 80
    // against 30 gives -50.
    int CompareTo(const Room2& other) const { return other.roomSize - roomSize; }
    bool IsConnected(const Room2& otherRoom) const;
    static void ConnectRooms(Room2& roomA, Room2& roomB);
    void SetAccessibleFromMainRoom();
  };

  // chooseSize takes width and height from the settings; buildAroundRooms later replaces them with
  // the full size of the floor.
  int width = 0;
  int height = 0;
  std::string seed;
  bool useSeed = false;  // not read
  // Each pass judges the walls as the previous one left them, so more passes can eat deeper.
  int wallNoiseSteps = 0;
  int wallNoiseChance = 0;  // percent
  float randomFillPercent = 0;
  int smoothValue = 4;
  float caveCorridorsNoiseChange = 0;

  // Caches
  Grid<int> map;  // 1: rock, 0: open
  std::vector<engine::Int2> flatWalls;
  std::set<engine::Int2> walkableTiles;
  std::set<engine::Int2> bridgeWalkableTiles;
  std::set<engine::Int2> manualRoomObstacleTiles;

  // Floor
  void Generate() override;
  // Online this can return before the level is finished, since the coroutine waits for the heroes.
  void GenerateCats();
  engine::Routine GenerateCatsCoroutine();
  std::set<engine::Int2> GetManualRoomObstacleTiles();
  void NormalizeCaveWithRooms();
  void RemoveSingleTiles();
  void WallNoiseProcess();
  bool IsFlatWall(int x, int y, int minWalls) const;
  void CheckDeadEnds_CaveManualRoom(Room& r, const std::vector<RoomSides>& directionsOrder,
                                    int maxChests);

  // Map
  void GenerateMap();
  void RandomFillMap();
  void SmoothMap();
  int GetSurroundingWallCount(int gridX, int gridY) const;
  bool ProcessMap(bool addExtraConnections);
  std::vector<std::vector<Coord>> GetRegions(int tileType) const;
  std::vector<Coord> GetRegionTiles(int startX, int startY) const;
  void ConnectAllRooms(std::vector<Room2>& allRooms);
  bool ConnectClosestRoomsOnce(std::vector<Room2>& allRooms, bool forceAccessibilityFromMainRoom);
  void AddExtraConnections(std::vector<Room2>& hollows, float connectionChance, float maxDistance);
  void CreatePassage(Room2& roomA, Room2& roomB, Coord tileA, Coord tileB);
  static std::vector<Coord> GetLine(Coord from, Coord to);
  void DrawCircle(Coord c, int r);
  bool IsRoomWall(int x, int y) const;
  void BuildCaveWithBorders();
  static std::shared_ptr<Floor> ReturnFloor(const Grid<int>& map);

  // Reachability
  std::set<engine::Int2> CollectAllBridgeTiles();
  void RebuildWalkableTiles();
  bool IsWalkableForConnectivity(engine::Int2 tile) const;
  std::set<engine::Int2> ComputeReachableFrom(engine::Int2 start);
  std::optional<engine::Int2> GetConnectivityStartWalkable(const std::set<engine::Int2>& walkable);
  std::optional<engine::Int2> FindConnectivityStart();
  bool AreAllRoomsConnected(const std::vector<engine::Int2>& roomCenters,
                            const std::set<engine::Int2>& walkable,
                            std::set<engine::Int2>& reachableTiles);
  bool TryRescueConnectivity(const std::vector<engine::Int2>& roomCenters,
                             const std::set<engine::Int2>& reachableTiles);
  bool ConnectRoomsOfCave();  // false: gave up
  std::set<engine::Int2> GetRescueBlockedTiles();
  void CarveRescueTile(engine::Int2 p, const std::set<engine::Int2>& blocked, int mapW, int mapH,
                       int margin);
  bool IsInsideAnyRoom(engine::Int2 tile) const;
  bool IsInsideHiddenZoneRoom(engine::Int2 tile) const;
  // On false Generate starts over; addSecretRoom ignores the result because Generate seals again
  // afterwards.
  bool SealIsolatedFloorTiles();
  bool IsRoomInteriorReachable(const Room& r, const std::set<engine::Int2>& reachable);
  void RemoveMobsOnUnreachableTiles();

 private:
  struct Gap {
    Coord from, to;
    int squared = 0;
  };

  void chooseSize();
  void buildAroundRooms();
  void furnishHandMadeRooms();
  void addSecretRoom();
  void fillUnreached(const std::set<engine::Int2>& reachable);
  bool hasObstacle(engine::Int2 cell) const;
  std::set<engine::Int2> solidFurniture() const;
  const Gap& gapBetween(const Room2& a, const Room2& b);

  // The keys are addresses, so an entry is valid only while both Room2 objects stay where they
  // are.
  std::map<std::pair<const Room2*, const Room2*>, Gap> gaps_;  // for the current map
  std::set<engine::Int2> furniture_;  // cells of hand-made rooms that are blocked for good
};
