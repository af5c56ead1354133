/*
 * Checks the game's clocks against frames and physics steps of fixed length, and the conversion of
 * dates to and from text. The first test pauses a running game, the second runs frames that don't
 * match the step length, and the last needs no game at all.
 */
#include "engine/core/date.h"
#include "support.h"

using namespace engine;

TEST_F(SceneTest, inAPauseFramesGoOnAndPhysicsStandsStill) {
  auto actor = makeActor();
  int steps = 0, frameCalls = 0;
  actor->onStep = [&] { ++steps; };
  actor->onFrame = [&] { ++frameCalls; };
  frames(5);
  EXPECT_EQ(steps, 5);
  time::scale(0);
  // Both clocks are read after the scale is set. Five frames then add 0.1 seconds to the unscaled
  // one and nothing to the other.
  double now = time::now(), unscaled = time::unscaledNow();
  frames(5);
  EXPECT_EQ(steps, 5);
  EXPECT_EQ(frameCalls, 10);
  EXPECT_EQ(time::now(), now);
  EXPECT_EQ(time::delta(), 0);
  EXPECT_NEAR(time::unscaledNow(), unscaled + 0.1, 1e-6);
  EXPECT_EQ(time::unscaledDelta(), 0.02f);
}

namespace {

// The result goes through a pointer, so the vector must live until the routine has resumed in a
// physics step.
Routine readInStep(std::vector<float>* lengths) {
  co_await nextPhysicsStep();
  *lengths = {time::delta(), time::unscaledDelta()};
}

}  // namespace

// At 20 frames per second, each frame has two or three steps.
TEST(Time, stepsHaveOneLengthWhateverTheFrameTakes) {
  Game game({.headless = true, .frameSeconds = 0.05});
  auto& actor = createObject("actor")->add<Actor>();
  std::vector<double> steps;
  std::vector<float> inRoutine;
  actor.onStep = [&] {
    steps.push_back(time::now());
    EXPECT_FLOAT_EQ(time::delta(), 0.02f);
  };
  actor.onFrame = [] { EXPECT_FLOAT_EQ(time::delta(), 0.05f); };
  actor.start(readInStep(&inRoutine));
  game.run(1);
  // One second has 20 frames of 0.05 seconds and 50 steps of 0.02, which is 2.5 steps a frame.
  ASSERT_EQ(steps.size(), 50u);
  for (std::size_t i = 1; i < steps.size(); ++i) EXPECT_NEAR(steps[i] - steps[i - 1], 0.02, 1e-6);
  EXPECT_EQ(inRoutine, (std::vector{0.02f, 0.02f}));

  // Slow motion uses shorter steps, so that movement stays smooth.
  steps.clear();
  time::scale(0.5f);
  time::step(0.01f);
  actor.onStep = [&] { steps.push_back(time::delta()); };
  actor.onFrame = nullptr;
  game.run(1);
  // At half speed one real second is 0.5 seconds of game time, and steps of 0.01 fill it with 50
  // again.
  EXPECT_EQ(steps.size(), 50u);
  EXPECT_FLOAT_EQ(float(steps[0]), 0.01f);
}

TEST(Date, goesThroughItsTexts) {
  Date d = Date::of(2024, 12, 31, 23, 5, 9);
  // A tick is a ten-millionth of a second, so these ticks become the seven digits after the point.
  d.ticks += 1234567;
  EXPECT_EQ(d.toIso(), "2024-12-31T23:05:09.1234567Z");
  EXPECT_EQ(Date::fromIso(d.toIso()), d);
  EXPECT_EQ(d.dayOfYear(), 366);
  EXPECT_EQ(Date::of(1970, 1, 1).ticks, 621355968000000000);
  EXPECT_GT(Date::utc(), Date::of(2020, 1, 1));
  EXPECT_EQ(Date::fromHttp("Sun, 06 Nov 1994 08:49:37 GMT"), Date::of(1994, 11, 6, 8, 49, 37));
  EXPECT_EQ(Date::of(1994, 11, 6, 8, 49, 37).toHttp(), "Sun, 06 Nov 1994 08:49:37 GMT");
  // Refused are an empty text, a missing time, a day that February doesn't have, hour 24 and a
  // fraction with six digits instead of seven.
  for (const char* bad : {"", "2024-12-31", "2024-02-30T00:00:00.0000000Z",
                          "2024-12-31T24:00:00.0000000Z", "2024-12-31T23:05:09.123456Z"})
    EXPECT_FALSE(Date::fromIso(bad)) << bad;
  // "anF" occurs inside "JanFebMar", so a plain search in joined month names would wrongly accept
  // it. The second text is the older form with a two-digit year.
  for (const char* bad : {"Sun, 06 anF 1994 08:49:37 GMT", "Sunday, 06-Nov-94 08:49:37 GMT"})
    EXPECT_FALSE(Date::fromHttp(bad)) << bad;
}
