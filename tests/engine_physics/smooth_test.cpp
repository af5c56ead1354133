/*
 * Checks that objects are drawn moving evenly between physics steps. While a smooth::Places
 * exists, reading a position gives the place to draw; when it ends, the real one is back.
 */
#include "engine/physics/smooth.h"

#include "engine/core/types/type.h"
#include "engine/render/camera.h"
#include "tests/engine_physics/support.h"

// Moves in physics steps, like the game's cameras.
class Follower : public Component {
 public:
  Ref<SceneObject> followed;
  void physicsStep() override { object().position(followed->position()); }
};
COMPONENT(Follower)

TEST(Smooth, picturesMoveEvenlyAlthoughStepsDoNot) {
  Game game({.headless = true, .frameSeconds = 1 / 60.});
  Ref<SceneObject> runner = make({.name = "runner"});
  Ref<SceneObject> camera = createObject("camera");
  camera->add<CameraView>();
  camera->add<Follower>().followed = runner;
  runner->get<Body>()->velocity({3, 0});
  game.run(0.1);

  // At speed 3, a frame of 1/60 s covers 0.05.
  float before = 0, evenly = 3 / 60.f;
  for (int i = 0; i < 30; ++i) {
    game.frame();
    float really = runner->position().x;
    {
      smooth::Places places;
      float seen = runner->position().x;
      EXPECT_LE(seen, really);
      if (i > 0) EXPECT_NEAR(seen - before, evenly, 1e-4f) << "frame " << i;
      // The camera copies the runner's place once a step and trails by one step of 0.02 s: 3 *
      // 0.02 = 0.06.
      if (i > 0) EXPECT_NEAR(seen - camera->position().x, 0.06f, 1e-4f);
      before = seen;
    }
    EXPECT_EQ(runner->position().x, really);
  }
}

TEST(Smooth, leapsAreNotDrawnOnTheirWay) {
  Game game({.headless = true, .frameSeconds = 1 / 60.});
  Ref<SceneObject> runner = make({.name = "runner"});
  runner->get<Body>()->velocity({3, 0});
  game.run(0.1);
  auto seen = [&] {
    smooth::Places places;
    return runner->position().x;
  };
  // A place set by hand shows at once instead of being blended with the old one.
  runner->position({8, 0, 0});
  EXPECT_EQ(seen(), 8);
  game.frame();
  EXPECT_GE(seen(), 8);
}
