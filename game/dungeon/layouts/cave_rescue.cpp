#include "game/dungeon/layouts/cave.h"

#include "engine/core/unbuilt.h"

std::set<engine::Int2> GenerateCave::CollectAllBridgeTiles() { return UNBUILT(); }

void GenerateCave::RebuildWalkableTiles() { UNBUILT(); }

bool GenerateCave::IsWalkableForConnectivity(engine::Int2 tile) const { return UNBUILT(); }

std::set<engine::Int2> GenerateCave::ComputeReachableFrom(engine::Int2 start) { return UNBUILT(); }

std::optional<engine::Int2> GenerateCave::GetConnectivityStartWalkable(
    const std::set<engine::Int2>& walkable) {
  return UNBUILT();
}

std::optional<engine::Int2> GenerateCave::FindConnectivityStart() { return UNBUILT(); }

bool GenerateCave::AreAllRoomsConnected(const std::vector<engine::Int2>& roomCenters,
                                        const std::set<engine::Int2>& walkable,
                                        std::set<engine::Int2>& reachableTiles) {
  return UNBUILT();
}

bool GenerateCave::TryRescueConnectivity(const std::vector<engine::Int2>& roomCenters,
                                         const std::set<engine::Int2>& reachableTiles) {
  return UNBUILT();
}

std::set<engine::Int2> GenerateCave::GetRescueBlockedTiles() { return UNBUILT(); }

void GenerateCave::CarveRescueTile(engine::Int2 p, const std::set<engine::Int2>& blocked, int mapW,
                                   int mapH, int margin) {
  UNBUILT();
}

bool GenerateCave::IsInsideAnyRoom(engine::Int2 tile) const { return UNBUILT(); }

bool GenerateCave::IsInsideHiddenZoneRoom(engine::Int2 tile) const { return UNBUILT(); }

bool GenerateCave::SealIsolatedFloorTiles() { return UNBUILT(); }

bool GenerateCave::IsRoomInteriorReachable(const Room& r, const std::set<engine::Int2>& reachable) {
  return UNBUILT();
}

void GenerateCave::RemoveMobsOnUnreachableTiles() { UNBUILT(); }
