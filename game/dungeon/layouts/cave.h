#pragma once

#include <optional>
#include <set>
#include <string>
#include <vector>

#include "game/dungeon/forward.h"
#include "game/dungeon/generation/generation.h"

enum class RoomSides : int;

// Caves, with or without rooms in them.
class GenerateCave : public Generation {
 public:
  int width = 0;
  int height = 0;
  std::string seed;
  bool useSeed = false;
  int wallNoiseSteps = 0;
  int wallNoiseChance = 0;  // percent
  float randomFillPercent = 0;
  int smoothValue = 4;
  float caveCorridorsNoiseChange = 0;

  // Caches
  Grid<int> map;
  std::vector<engine::Int2> flatWalls;
  std::vector<std::vector<engine::Int2>> wallRegions;
  std::set<engine::Int2> walkableTiles;
  std::set<engine::Int2> bridgeWalkableTiles;
  std::set<engine::Int2> manualRoomObstacleTiles;

  // Floor
  void Generate() override;
  void GenerateCats();
  engine::Routine GenerateCatsCoroutine();
  std::set<engine::Int2> GetManualRoomObstacleTiles();
  void NormalizeCaveWithRooms();
  void RemoveSingleTiles();
  void WallNoiseProcess();
  bool IsFlatWall(int x, int y, int minWalls) const;
  void CheckDeadEnds_CaveManualRoom(Room& r, const std::vector<RoomSides>& directionsOrder,
                                    int maxChests);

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
  std::set<engine::Int2> GetRescueBlockedTiles();
  void CarveRescueTile(engine::Int2 p, const std::set<engine::Int2>& blocked, int mapW, int mapH,
                       int margin);
  bool IsInsideAnyRoom(engine::Int2 tile) const;
  bool IsInsideHiddenZoneRoom(engine::Int2 tile) const;
  bool SealIsolatedFloorTiles();
  bool IsRoomInteriorReachable(const Room& r, const std::set<engine::Int2>& reachable);
  void RemoveMobsOnUnreachableTiles();
};
