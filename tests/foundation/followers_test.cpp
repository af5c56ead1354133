/*
 * Checks that a particle drawn to a target gathers speed and arrives as its life ends, whether a
 * second has 100 frames or 25.
 */
#include <gtest/gtest.h>

#include "engine/render/particles.h"
#include "engine/scene/game.h"
#include "engine/scene/scene_object.h"
#include "game/foundation/followers.h"

using engine::Vec2;

TEST(ParticlesToTarget, arriveWithTheEndOfTheirLivesAtAnyFrameRate) {
  for (const double frame : {0.01, 0.04}) {
    engine::Game game({.headless = true, .frameSeconds = frame});
    const auto target = engine::createObject("thief"), object = engine::createObject("spheres");
    target->position(Vec2{10, 0});
    auto& particles = object->add<engine::Particles>();
    particles.loop = false;
    // A single particle with no speed of its own starts at the origin, so all its movement comes
    // from the component under test.
    particles.rate = 0;
    particles.burst = 1;
    particles.radius = 0;
    particles.lifetime = {1, 1};
    particles.speed = {0, 0};
    auto& flight = object->add<ParticleToTarget>();
    flight.Target = target;
    particles.play();
    const auto pass = [&](double seconds) {
      for (int i = 0; i < int(seconds / frame + 0.5); ++i) game.frame();
    };
    pass(0.48);
    ASSERT_FALSE(particles.alive().empty());
    // A path that grows with the square of time gives 10 * 0.48 * 0.48 = 2.3 here, and 9.2 after
    // 0.96 seconds.
    EXPECT_NEAR(particles.alive()[0].position.x, 2.5f, 0.6f) << frame;
    pass(0.48);
    ASSERT_FALSE(particles.alive().empty());
    EXPECT_GT(particles.alive()[0].position.x, 8) << frame;

    // The effect starts again but loses its target, and must then switch its object off.
    particles.play();
    engine::destroy(target);
    pass(0.08);
    EXPECT_FALSE(object->isActive());
  }
}
