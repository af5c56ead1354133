/*
 * Follows copies of a template through a pool: handed out, returned by hand or by time, switched
 * off or destroyed by other code, and handed out again. A copy's active state largely decides
 * whether it is free, so the tests change that state from outside and watch which copy comes next.
 * Returned copies are kept under the root of the holder.
 */
#include "support.h"

#include "game/foundation/asset_holder.h"

using namespace engine;

namespace {

// Notes where it stood when it was enabled, which shows whether a copy is placed before it is
// switched on.
struct Spark : Component {
  Vec2 begun;
  void enabled() override { begun = object().position(); }
};

class PoolTest : public HeadlessTest {
 protected:
  // Members are built in this order, and the pool needs the finished template.
  Ref<SceneObject> model = createTemplate("spark");
  AssetsContainerManager& holder = createObject("holder")->add<AssetsContainerManager>();
  InstancePool pool{model, 2};
};

}  // namespace

COMPONENT(Spark)

TEST_F(PoolTest, givesFreeCopiesAgainAndGrowsWhenAllAreOut) {
  model->add<Spark>();
  pool.Initialize();
  EXPECT_EQ(holder.poolsRoot->childCount(), 2);
  const auto first = pool.Spawn(&holder, {1, 2}, 90), second = pool.Spawn(&holder, {}, 0);
  EXPECT_EQ(Vec2(first->position()), Vec2(1, 2));
  EXPECT_NEAR(first->angle(), 90, 0.01f);
  const auto third = pool.Spawn(&holder, {3, 4}, 0);
  EXPECT_EQ(pool.GetAll().size(), 3u);
  EXPECT_TRUE(third->isActive());
  EXPECT_EQ(first->get<Spark>()->begun, Vec2(1, 2));
  EXPECT_EQ(third->get<Spark>()->begun, Vec2(3, 4));

  second->setActive(false);  // as if by other code
  EXPECT_EQ(pool.Spawn(), second);
  first->setParent(createObject("monster"));
  pool.Return(first);
  EXPECT_EQ(first->parent(), holder.poolsRoot);
  // Of three copies one is destroyed and one is made anew, so the count is three again.
  destroy(first);
  EXPECT_NE(pool.Spawn(&holder, {}, 0), first);
  EXPECT_EQ(pool.GetAll().size(), 3u) << "the destroyed copy is forgotten, a new one came";

  const auto stranger = createObject("stranger");
  pool.Return(stranger);
  EXPECT_FALSE(stranger);
}

TEST_F(PoolTest, copiesReturnInTimeEvenWhenTheirCreatureIsGone) {
  const auto creature = createObject("creature");
  Component& runner = creature->add<FileBasedPrefs_Tool>();
  const auto spark = pool.Spawn(&runner, {}, 0, 0.5f);
  // The countdown must not end with the component that was passed to Spawn: the copy is still out
  // after 0.4 seconds and back after 0.6.
  destroy(creature);
  game.run(0.4);
  EXPECT_TRUE(spark->isActive());
  game.run(0.2);
  EXPECT_FALSE(spark->isActive());

  const auto again = pool.Spawn(&holder, {}, 0, 0.5f);
  game.run(0.4);
  pool.Return(again);
  ASSERT_EQ(pool.Spawn(&holder, {}, 0), again);
  // Now 0.8 seconds have passed since the first use began, well beyond its 0.5. The test proves
  // something only if the same copy came back, hence the assertion above.
  game.run(0.4);
  EXPECT_TRUE(again->isActive()) << "the old time must not cut the next use short";
}

TEST_F(PoolTest, copiesGivenOutSwitchedOffAreTaken) {
  // Copies handed out inactive look free but are reserved, so the second pair must not overlap the
  // first. The reservation ends once a copy has been switched on and off.
  const auto gems = pool.Spawn(2, false), more = pool.Spawn(2, false);
  for (const auto& gem : gems) {
    EXPECT_FALSE(gem->isActive());
    EXPECT_EQ(std::count(more.begin(), more.end(), gem), 0);
  }
  gems[0]->setActive(true);
  gems[0]->setActive(false);
  EXPECT_EQ(pool.Spawn(), gems[0]) << "free once it has been used";
}

TEST_F(PoolTest, theHolderFillsItsPools) {
  auto scene = createTemplate("run");
  scene->add<AssetsContainerManager>().pool_drop_gems = {model, 4};
  const auto other = spawn(scene)->get<AssetsContainerManager>();
  EXPECT_EQ(other->poolsRoot->childCount(), 4);
  EXPECT_EQ(AssetsContainerManager::Instance(), other);
}
