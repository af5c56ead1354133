/*
 * Holds the data for switching objects off by distance from the heroes. The floor is divided into
 * square cells, each with a centre and an active flag, while every registered object carries
 * references to the body, colliders and AI that a switch affects. The manager keeps both, along
 * with the target objects. The matrix starts at minClusterPos, so a cell index is not a world
 * position, and an entry may be empty, so it must be tested before use.
 */
#pragma once

#include <optional>
#include <vector>

#include "engine/core/component.h"
#include "game/dungeon/floor/grid.h"
#include "game/dungeon/forward.h"
#include "game/monsters/forward.h"

struct Cluster {
  // Integer division rounds the half side down: a corner of (12, 6) with side 6 gives the centre
  // (15, 9), and with side 5 it gives (14, 8).
  explicit Cluster(engine::Int2 corner = {}, int side = 0)
      : _center{corner.x + side / 2, corner.y + side / 2} {}

  engine::Int2 _center;
  bool _isActive = false;

  engine::Int2 Center() const { return _center; }
  bool IsActivate() const { return _isActive; }
  // Changes the flag alone; the objects in the cell have to be switched separately.
  void SetActive(bool active) { _isActive = active; }
};

// An object that is switched off while no hero is near.
struct ClusterObject {
  explicit ClusterObject(engine::Ref<engine::SceneObject> object);

  engine::Ref<engine::SceneObject> transform;
  engine::Ref<engine::Body> rigid;
  std::vector<engine::Ref<engine::Collider>> colls;
  engine::Ref<AIController> aiController;
  bool isActive = false;

  void SetActive(bool active);
  static void SetAIPathForCluster(engine::Ref<AIController> ai, bool clusterActive);
};

// Switches off bodies, colliders and AI in the cells of the floor that are far from all heroes.
class ClustersManager : public engine::Component {
 public:
  static engine::Ref<ClustersManager> Instance;

  bool enableOptimization = true;
  int clusterSideSize = 6;
  int maxObjectPerStep = 48;
  bool enableOnStaticLocation = false;

  // Caches
  Grid<std::optional<Cluster>> clustersMatrix;  // no cell where the floor has no tile
  engine::Int2 minClusterPos;                   // the corner of cell (0, 0)
  std::vector<engine::Ref<engine::SceneObject>> targetObjects;
  std::vector<ClusterObject> clusterObjects;
  int stepCounter = 0;
  std::vector<engine::Int2> targetCells;

  void created() override;
  void started() override;
  // Returns the list itself, not a copy, so adding a target while a caller walks it can invalidate
  // the caller's iterators.
  const std::vector<engine::Ref<engine::SceneObject>>& TargetObjects() const {
    return targetObjects;
  }
  void GenerateClusters(engine::Int2 minPos, engine::Int2 maxPos);
  void NormalizeClusters(const Floor& floor);
  void AddObject(engine::Ref<engine::SceneObject> object);
  void AddTarget(engine::Ref<engine::SceneObject> object);
  std::vector<engine::Ref<engine::SceneObject>> GetObjectsInNearestCells(engine::Vec2 position,
                                                                         float range);
  void ResetAllObjects(bool clearAlldata);
  engine::Int2 GetCellIndex(engine::Vec2 position) const;
  engine::Int2 GetClusterCorner(int x, int y) const;
  bool IsWalkableClusterTile(const Floor& floor, int x, int y) const;
  void EnsureClusterMatrixForFloor(const Floor& floor);
  void ExpandClusterMatrix(int requiredX, int requiredY);
  void EnsureClusterAt(int x, int y);
  engine::Routine UpdateClusters();
};
