#include "game/dungeon/cell_grid.h"

#include "engine/core/type.h"
#include "engine/core/unbuilt.h"

COMPONENT(ClustersManager, enableOptimization, clusterSideSize, maxObjectPerStep,
          enableOnStaticLocation)

engine::Ref<ClustersManager> ClustersManager::Instance;

ClusterObject::ClusterObject(engine::Ref<engine::SceneObject> object) : transform(object) {
  UNBUILT();
}

void ClusterObject::SetActive(bool active) { UNBUILT(); }

void ClusterObject::SetAIPathForCluster(engine::Ref<AIController> ai, bool clusterActive) {
  UNBUILT();
}

void ClustersManager::created() { Instance = this; }

void ClustersManager::started() { UNBUILT(); }

void ClustersManager::GenerateClusters(engine::Int2 minPos, engine::Int2 maxPos) { UNBUILT(); }

void ClustersManager::NormalizeClusters(const Floor& floor) { UNBUILT(); }

void ClustersManager::AddObject(engine::Ref<engine::SceneObject> object) { UNBUILT(); }

void ClustersManager::AddTarget(engine::Ref<engine::SceneObject> object) { UNBUILT(); }

std::vector<engine::Ref<engine::SceneObject>> ClustersManager::GetObjectsInNearestCells(
    engine::Vec2 position, float range) {
  return UNBUILT();
}

void ClustersManager::ResetAllObjects(bool clearAlldata) { UNBUILT(); }

engine::Int2 ClustersManager::GetCellIndex(engine::Vec2 position) const { return UNBUILT(); }

engine::Int2 ClustersManager::GetClusterCorner(int x, int y) const { return UNBUILT(); }

bool ClustersManager::IsWalkableClusterTile(const Floor& floor, int x, int y) const {
  return UNBUILT();
}

void ClustersManager::EnsureClusterMatrixForFloor(const Floor& floor) { UNBUILT(); }

void ClustersManager::ExpandClusterMatrix(int requiredX, int requiredY) { UNBUILT(); }

void ClustersManager::EnsureClusterAt(int x, int y) { UNBUILT(); }

engine::Routine ClustersManager::UpdateClusters() { return UNBUILT(); }
