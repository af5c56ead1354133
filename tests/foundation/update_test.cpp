#include "support.h"

#include "engine/core/types/type.h"
#include "game/foundation/update_loop.h"

using namespace engine;
using Types = CustomUpdateManager::UpdateTypes;

namespace {

class Spinner : public Component, public ICustomUpdate {
 public:
  int frames = 0, steps = 0, lateFrames = 0;
  std::function<void()> inFrame;

  void Register() override {}
  void UpdateFunction() override {
    ++frames;
    if (inFrame) inFrame();
  }
  void FixedUpdateFunction() override { ++steps; }
  void LateUpdateFunction() override { ++lateFrames; }
};

class UpdateTest : public HeadlessTest {
 protected:
  CustomUpdateManager& loop = createObject("loop")->add<CustomUpdateManager>();
  Ref<SceneObject> camera = createObject("camera");

  Spinner& add(Vec2 place, float distance, Types type = Types::Normal) {
    auto& spinner = createObject("spinner")->add<Spinner>();
    spinner.object().position(place);
    loop.Register(&spinner, spinner, type, distance);
    return spinner;
  }
};

}  // namespace

COMPONENT(Spinner)

TEST_F(UpdateTest, callsWhatIsNearACamera) {
  Spinner& anywhere = add({99, 0}, -1);
  game.frame();
  EXPECT_EQ(anywhere.frames, 0) << "without a camera";

  loop.RegisterCamera(camera);
  loop.RegisterCamera(camera);
  const auto second = createObject("second camera");
  second->position(Vec2(50, 0));
  loop.RegisterCamera(second);
  EXPECT_EQ(loop.camerasList.size(), 2u);
  Spinner &near = add({9.9f, 0}, 10), &edge = add({10, 0}, 10), &nearSecond = add({45, 0}, 10);
  Spinner &never = add({}, 0), &off = add({}, -1);
  off.object().setActive(false);
  game.frame();
  const std::vector<int> calls = {anywhere.frames,   near.frames,  edge.frames,
                                  nearSecond.frames, never.frames, off.frames};
  EXPECT_EQ(calls, (std::vector{1, 1, 0, 1, 0, 0}));
}

TEST_F(UpdateTest, hasAListForEveryKind) {
  loop.RegisterCamera(camera);
  Spinner& spinner = add({}, -1);
  for (Types type : {Types::Normal, Types::Fixed, Types::Late, Types::_none})
    loop.Register(&spinner, spinner, type, -1);
  game.run(0.2);
  EXPECT_EQ(spinner.frames, spinner.lateFrames);
  EXPECT_NEAR(spinner.steps, 10, 1);
  loop.RemoveRegistred(&spinner, Types::Late);
  EXPECT_FALSE(loop.CheckWasRegistered(&spinner, Types::Late));
  EXPECT_TRUE(loop.CheckWasRegistered(&spinner, Types::Normal));
}

TEST_F(UpdateTest, entriesMayLeaveJoinFailAndDieWhileItRuns) {
  loop.RegisterCamera(camera);
  Spinner& first = add({}, -1);
  Spinner& leaving = add({}, -1);
  Spinner& failing = add({}, -1);
  Ref<Spinner> dead = &add({}, -1), joined;
  leaving.inFrame = [&] {
    loop.RemoveRegistred(&leaving, Types::Normal);
    joined = &add({}, -1);
  };
  failing.inFrame = [] { throw std::runtime_error("broken on purpose"); };
  destroy(Ref<SceneObject>(&dead->object()));
  game.frame();
  game.frame();
  EXPECT_EQ(first.frames, 2);
  EXPECT_EQ(leaving.frames, 1);
  EXPECT_EQ(failing.frames, 2);
  EXPECT_EQ(joined->frames, 1);
  EXPECT_EQ(loop.entries_normal.size(), 3u);
}
