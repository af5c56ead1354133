/*
 * Checks the order of callbacks when a small family of objects is spawned and destroyed. Creating
 * and enabling happen inside spawn(), parents first, while starting waits for the next frame.
 */
#include "support.h"

using namespace engine;
using testing::Test;

namespace {

using Diary = std::vector<std::string>;

// A template "parent" with the children "a" and "b".
Ref<SceneObject> family() {
  auto parent = createTemplate("parent");
  parent->add<Witness>();
  createObject("a", parent)->add<Witness>();
  createObject("b", parent)->add<Witness>();
  return parent;
}

}  // namespace

TEST_F(SceneTest, spawningRunsCreatedAndEnabledInsideTheCallAndStartedLater) {
  auto model = family();
  EXPECT_EQ(readDiary(), Diary{});
  auto copy = spawn(model, {{1, 2}});
  EXPECT_EQ(readDiary(), (Diary{"parent (Clone).created", "a.created", "b.created",
                                "parent (Clone).enabled", "a.enabled", "b.enabled"}));
  frames(1);
  EXPECT_EQ(readDiary(), (Diary{"parent (Clone).started", "a.started", "b.started"}));
  // The reference is empty at once, but the callbacks come with the next frame, each object
  // finishing with both before its children.
  destroy(copy);
  EXPECT_FALSE(copy);
  EXPECT_EQ(readDiary(), Diary{});
  frames(1);
  EXPECT_EQ(readDiary(), (Diary{"parent (Clone).disabled", "parent (Clone).destroyed", "a.disabled",
                                "a.destroyed", "b.disabled", "b.destroyed"}));
}
