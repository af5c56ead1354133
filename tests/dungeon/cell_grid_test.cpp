#include "game/dungeon/floor/cell_grid.h"
#include "game/dungeon/floor/floor.h"
#include "tests/combat/arena.h"

using engine::Ref;
using engine::SceneObject;

class CellGrid : public Arena {
 protected:
  ClustersManager& grid = services->add<ClustersManager>();
  Ref<SceneObject> hero = engine::createObject("hero");

  CellGrid() {
    grid.GenerateClusters({}, {48, 60});
    hero->position({27, 27});  // cell (4, 4)
    grid.AddTarget(hero);
  }

  Ref<SceneObject> registered(engine::Vec2 at) {
    return &monster(at).object();  // creatures register themselves
  }
  static bool awake(const Ref<SceneObject>& object) {
    const auto ai = object->get<AIController>();
    EXPECT_EQ(ai->_enableAI, object->get<engine::Body>()->simulated());
    EXPECT_EQ(ai->_enableAI, object->get<engine::Collider>()->isEnabled());
    EXPECT_TRUE(object->isActive());
    return ai->_enableAI;
  }
};

TEST_F(CellGrid, onlyWhatIsNearATargetRuns) {
  const auto near = registered({35, 20}), far = registered({37, 27}), outside = registered({50, 9});
  outside->get<AIController>()->_enableAI = true;
  const auto restless = registered({3, 3});
  restless->get<AIController>()->ignoreClusters = true;
  frames(20);
  EXPECT_TRUE(awake(near));
  EXPECT_FALSE(awake(far));
  EXPECT_TRUE(restless->get<AIController>()->_enableAI);
  EXPECT_EQ(grid.clusterObjects.size(), 3u);  // the grid ends at x = 48, so one object is outside

  hero->position({45, 27});
  frames(20);
  EXPECT_FALSE(awake(near));
  EXPECT_TRUE(awake(far));

  engine::destroy(hero);
  frames(20);
  EXPECT_FALSE(awake(far));
  grid.enableOptimization = false;
  frames(20);
  EXPECT_TRUE(awake(far));
}

TEST_F(CellGrid, monstersShotAtFromAfarStayActive) {
  const auto far = registered({36.5f, 27}), farther = registered({38, 27});
  const Ref<SceneObject> shooter = &Arena::hero({27, 27}).object();
  for (const auto& one : {far, farther}) one->get<AIController>()->_target = shooter;
  frames(10);
  EXPECT_TRUE(awake(far));
  EXPECT_FALSE(awake(farther));
}

TEST_F(CellGrid, hasCellsOnlyWhereTheFloorIs) {
  Floor floor(48, 60);
  floor.SetTile(7, 7, c::TileTypes::floor);
  floor.SetTile(13, 7, c::TileTypes::hidden);
  grid.NormalizeClusters(floor);
  for (float x : {7, 13, 19}) registered({x, 7});
  frames(1);
  EXPECT_EQ(grid.clusterObjects.size(), 2u);
}

TEST_F(CellGrid, reachesEveryObjectOfACrowd) {
  std::vector<Ref<SceneObject>> crowd;
  for (int i = 0; i < 150; ++i) crowd.push_back(registered({27, 27}));
  engine::destroy(crowd[70]);
  frames(10);  // arrows must also be found this soon
  EXPECT_EQ(grid.clusterObjects.size(), 149u);
  for (const auto& object : crowd)
    if (object) EXPECT_TRUE(awake(object));
}

TEST_F(CellGrid, findsWhatIsAround) {
  const auto close = registered({28, 27}), farther = registered({33, 27});
  registered({40, 27});
  EXPECT_EQ(grid.GetObjectsInNearestCells({27, 27}, 0), (std::vector{close, farther}));
  EXPECT_EQ(grid.GetObjectsInNearestCells({27, 27}, 2), (std::vector{close}));
}
