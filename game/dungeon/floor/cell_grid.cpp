#include "game/dungeon/floor/cell_grid.h"

#include "engine/core/types/type.h"
#include "engine/physics/body.h"
#include "engine/physics/collider.h"
#include "engine/physics/path.h"
#include "engine/scene/scene.h"
#include "game/combat/effects/aura_manager.h"
#include "game/dungeon/floor/floor.h"
#include "game/dungeon/objects/container.h"
#include "game/dungeon/run/game_manager.h"
#include "game/heroes/character.h"
#include "game/monsters/ai/ai_controller.h"
#include "game/monsters/mob.h"

COMPONENT(ClustersManager, enableOptimization, clusterSideSize, maxObjectPerStep,
          enableOnStaticLocation)

using engine::Int2;
using engine::Ref;
using engine::SceneObject;

Ref<ClustersManager> ClustersManager::Instance;

// --- Objects that can rest ---

ClusterObject::ClusterObject(Ref<SceneObject> object)
    : transform(object),
      rigid(object->get<engine::Body>()),
      colls(object->getAll<engine::Collider>()),
      aiController(object->get<AIController>()) {
  if (aiController && aiController->ignoreClusters) SetActive(true);
}

void ClusterObject::SetActive(bool active) {
  const bool restless = aiController && aiController->ignoreClusters;
  const bool woke = active && !isActive;
  isActive = active;
  if (rigid) rigid->simulated(active || restless);
  for (const Ref<engine::Collider>& collider : colls)
    if (collider) collider->setEnabled(active);
  if (!aiController) return;
  aiController->_enableAI = active || restless;
  SetAIPathForCluster(aiController, active || restless);
  if (woke && !restless) aiController->OverlapTargets(false);
}

void ClusterObject::SetAIPathForCluster(Ref<AIController> ai, bool clusterActive) {
  if (!ai || !ai->_ai) return;
  // Creatures that no obstacle stops fly straight ahead, without the path finder.
  const bool flies = ai->HasBehavior(BEHAVIORS::NO_BODY) && ai->obstaclesLayer.bits == 0;
  ai->_ai->setEnabled(clusterActive && !flies);
}

// --- The grid ---

void ClustersManager::created() { Instance = this; }

void ClustersManager::started() {
  if (const auto run = GameManager::Instance; enableOnStaticLocation && run) {
    GenerateClusters({}, {engine::toIntTowardZero(run->bossArenaGridSize.x),
                          engine::toIntTowardZero(run->bossArenaGridSize.y)});
    for (const Ref<Mob>& mob : engine::findAll<Mob>()) AddObject(&mob->object());
    for (const Ref<Container>& container : engine::findAll<Container>())
      AddObject(&container->object());
    for (const auto& hero : run->Player_Local()) AddTarget(&hero->object());
  }
  start(UpdateClusters());
  std::ranges::stable_partition(clusterObjects,
                                [](const ClusterObject& o) { return bool(o.aiController); });
}

void ClustersManager::GenerateClusters(Int2 minPos, Int2 maxPos) {
  minClusterPos = minPos;
  const auto cells = [&](int length) {
    return std::max(0, (length + clusterSideSize - 1) / clusterSideSize);
  };
  clustersMatrix = {cells(maxPos.x - minPos.x), cells(maxPos.y - minPos.y)};
  for (int x = 0; x < clustersMatrix.width(); ++x)
    for (int y = 0; y < clustersMatrix.height(); ++y)
      clustersMatrix(x, y) = Cluster(GetClusterCorner(x, y), clusterSideSize);
}

void ClustersManager::NormalizeClusters(const Floor& floor) {
  if (floor.GetWidth() == 0 || floor.GetHeight() == 0) return;
  EnsureClusterMatrixForFloor(floor);
  const auto hasFloor = [&](Int2 corner) {
    for (int x = corner.x; x < corner.x + clusterSideSize; ++x)
      for (int y = corner.y; y < corner.y + clusterSideSize; ++y)
        if (IsWalkableClusterTile(floor, x, y)) return true;
    return false;
  };
  for (int x = 0; x < clustersMatrix.width(); ++x)
    for (int y = 0; y < clustersMatrix.height(); ++y)
      if (!hasFloor(GetClusterCorner(x, y))) clustersMatrix(x, y).reset();

  for (int x = 0; x < floor.GetWidth(); ++x)
    for (int y = 0; y < floor.GetHeight(); ++y)
      if (IsWalkableClusterTile(floor, x, y)) {
        const Int2 cell = GetCellIndex({float(x), float(y)});
        EnsureClusterAt(cell.x, cell.y);
      }
}

void ClustersManager::EnsureClusterMatrixForFloor(const Floor& floor) {
  const auto fits = [&](int cells, int tiles) { return cells * clusterSideSize >= tiles; };
  if (!fits(clustersMatrix.width(), floor.GetWidth()) ||
      !fits(clustersMatrix.height(), floor.GetHeight()))
    GenerateClusters(minClusterPos, {floor.GetWidth(), floor.GetHeight()});
}

void ClustersManager::ExpandClusterMatrix(int requiredX, int requiredY) {
  const Grid<std::optional<Cluster>> old = clustersMatrix;
  if (old.width() >= requiredX && old.height() >= requiredY) return;
  clustersMatrix = {std::max(requiredX, old.width()), std::max(requiredY, old.height())};
  for (int x = 0; x < clustersMatrix.width(); ++x)
    for (int y = 0; y < clustersMatrix.height(); ++y)
      clustersMatrix(x, y) = old.contains(x, y) && old(x, y)
                                 ? *old(x, y)
                                 : Cluster(GetClusterCorner(x, y), clusterSideSize);
}

void ClustersManager::EnsureClusterAt(int x, int y) {
  if (x < 0 || y < 0) return;
  ExpandClusterMatrix(x + 1, y + 1);
  if (!clustersMatrix(x, y))
    clustersMatrix(x, y) = Cluster(GetClusterCorner(x, y), clusterSideSize);
}

Int2 ClustersManager::GetCellIndex(engine::Vec2 position) const {
  const float side = static_cast<float>(clusterSideSize);
  const engine::Vec2 from = position - engine::Vec2(minClusterPos);
  return {engine::toIntFloor(from.x / side), engine::toIntFloor(from.y / side)};
}

Int2 ClustersManager::GetClusterCorner(int x, int y) const {
  return minClusterPos + Int2{x, y} * clusterSideSize;
}

bool ClustersManager::IsWalkableClusterTile(const Floor& floor, int x, int y) const {
  return floor.TileEqualsOrHidden(x, y, c::TileTypes::floor);
}

// --- Registered objects ---

namespace {

// Returns null outside the grid and where the floor has no tile.
Cluster* cellAt(Grid<std::optional<Cluster>>& cells, Int2 index) {
  if (!cells.contains(index.x, index.y)) return nullptr;
  auto& cell = cells(index.x, index.y);
  return cell ? &*cell : nullptr;
}

bool areNeighbours(Int2 a, Int2 b) { return std::abs(a.x - b.x) <= 1 && std::abs(a.y - b.y) <= 1; }

}  // namespace

void ClustersManager::AddObject(Ref<SceneObject> object) {
  const Cluster* cell = cellAt(clustersMatrix, GetCellIndex(object->position()));
  if (!cell ||
      std::ranges::find(clusterObjects, object, &ClusterObject::transform) != clusterObjects.end())
    return;
  clusterObjects.emplace_back(object);
  clusterObjects.back().SetActive(cell->IsActivate() || !enableOptimization);
}

void ClustersManager::AddTarget(Ref<SceneObject> object) {
  if (!object || std::ranges::find(targetObjects, object) != targetObjects.end()) return;
  targetObjects.push_back(object);
  const auto auras = AuraManager::Instance;
  const auto creature = object->get<Creature>();
  if (!auras || !creature || !creature->alive) return;
  auras->RegisterCreature(creature);
  if (const auto hero = engine::as<Character>(creature)) auras->RegisterAuraSource(hero);
}

std::vector<Ref<SceneObject>> ClustersManager::GetObjectsInNearestCells(engine::Vec2 position,
                                                                        float range) {
  std::vector<Ref<SceneObject>> near;
  const Int2 centre = GetCellIndex(position);
  for (const ClusterObject& o : clusterObjects) {
    if (!o.transform) continue;
    const engine::Vec2 at = o.transform->position();
    if (areNeighbours(GetCellIndex(at), centre) &&
        (range <= 0 || (at - position).squaredLength() < range * range))
      near.push_back(o.transform);
  }
  return near;
}

void ClustersManager::ResetAllObjects(bool clearAlldata) {
  for (ClusterObject& o : clusterObjects)
    if (o.transform) o.SetActive(true);
  if (clearAlldata) clusterObjects.clear();
}

// --- Switching on and off ---

namespace {

void findTargetCells(ClustersManager& grid) {
  grid.targetCells.clear();
  std::erase_if(grid.targetObjects, [](const Ref<SceneObject>& target) { return !target; });
  for (const Ref<SceneObject>& target : grid.targetObjects) {
    const Int2 centre = grid.GetCellIndex(target->position());
    for (int x = centre.x - 1; x <= centre.x + 1; ++x)
      for (int y = centre.y - 1; y <= centre.y + 1; ++y)
        if (cellAt(grid.clustersMatrix, {x, y}) &&
            std::ranges::find(grid.targetCells, Int2{x, y}) == grid.targetCells.end())
          grid.targetCells.push_back({x, y});
  }
}

void activateCells(ClustersManager& grid) {
  auto& cells = grid.clustersMatrix;
  for (int x = 0; x < cells.width(); ++x)
    for (int y = 0; y < cells.height(); ++y)
      if (cells(x, y)) cells(x, y)->SetActive(!grid.enableOptimization);
  for (Int2 index : grid.targetCells)
    if (Cluster* cell = cellAt(cells, index)) cell->SetActive(true);
}

// Whether a monster pursues a hero, for example after being shot from afar. If so, it stays active.
bool hunts(const AIController& ai) {
  if (!ai._target || !ai._target->get<Character>()) return false;
  const engine::Vec3 way = ai._target->position() - ai.object().position();
  return way.squaredLength() < ai.pursuitDistance * ai.pursuitDistance;
}

// Switches one object on or off with its cell.
void update(ClustersManager& grid, std::size_t index) {
  ClusterObject& o = grid.clusterObjects[index];
  if (!o.transform) {
    grid.clusterObjects.erase(grid.clusterObjects.begin() + std::ptrdiff_t(index));
    return;
  }
  const Cluster* cell = cellAt(grid.clustersMatrix, grid.GetCellIndex(o.transform->position()));
  const bool restless =
      o.aiController && (o.aiController->ignoreClusters || hunts(*o.aiController));
  if (cell && o.isActive != (cell->IsActivate() || restless))
    o.SetActive(cell->IsActivate() || restless);
}

}  // namespace

// The work is spread over several steps, so that a crowded floor costs no more per frame. If it
// were slower, arrows would fly through monsters that are still switched off.
engine::Routine ClustersManager::UpdateClusters() {
  while (true) {
    if (stepCounter == 0) {
      findTargetCells(*this);
      co_await engine::nextFrame();
      activateCells(*this);
    }
    const int count = static_cast<int>(clusterObjects.size());
    const int first = maxObjectPerStep * stepCounter;
    for (int i = std::min(first + maxObjectPerStep, count - 1); i >= first; --i)
      update(*this, static_cast<std::size_t>(i));
    stepCounter = first > count - 1 ? 0 : stepCounter + 1;
    co_await engine::nextPhysicsStep();
  }
}
