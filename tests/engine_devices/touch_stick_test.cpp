/*
 * Drives an on-screen stick with faked touches and compares its tilt, its knob and its running
 * state. makeStick() builds the canvas, the touch area and the ring with its knob. Touches take
 * effect in the next frame, so each change is followed by frames(). The touches belong to the
 * input and not to the stick, which is why the second test can replace the stick under a resting
 * thumb.
 */
#include "engine/input/touch_stick.h"

#include "engine/scene/scene_object.h"
#include "engine/ui/canvas.h"
#include "engine/ui/graphic.h"
#include "engine/ui/rect_transform.h"
#include "support.h"

using namespace engine;
using namespace engine::input;

static TouchStick& makeStick() {
  Ref<SceneObject> canvas = createObject("canvas");
  canvas->add<RectTransform>();
  canvas->add<Canvas>();
  Ref<SceneObject> area = createObject("Movement", canvas);
  area->add<RectTransform>().stretch();
  area->add<Image>();
  Ref<SceneObject> ring = createObject("ring", area), knob = createObject("knob", ring);
  TouchStick& stick = area->add<TouchStick>();
  stick.ring = &ring->add<RectTransform>();
  stick.ring->size = {120, 120};
  stick.knob = &knob->add<RectTransform>();
  stick.place = {10, 10};  // the ring's centre is at (188, 132)
  stick.runsByTilt = true;
  stick.reposition();
  return stick;
}

TEST_F(DevicesTest, theStickFollowsOneThumb) {
  TouchStick& stick = makeStick();

  // With a factor of 3, a full tilt takes 60 units.
  const struct {
    // If true, the tilt counts from where the thumb lands: (430 - 400) / 60 = 0.5. If false, it
    // counts from the ring's resting centre, so landing 30 units above it tilts by 0.5 without a
    // move. Moving 150 units is cut to a full tilt of 1, which also makes the hero run.
    bool followsThumb;
    Vec2 lands, moves, tilt;
    bool runs;
  } cases[] = {{true, {400, 300}, {430, 300}, {0.5f, 0}, false},
               {true, {400, 300}, {400, 150}, {0, -1}, true},
               {false, {188, 132}, {158, 132}, {-0.5f, 0}, false},
               {false, {188, 162}, {188, 162}, {0, 0.5f}, false}};
  for (const auto& c : cases) {
    SCOPED_TRACE(testing::Message() << c.lands.x << " to " << c.moves.x << ", " << c.moves.y);
    stick.followsThumb = c.followsThumb;
    fake::touch(1, c.lands, true);
    frames();
    // A second thumb lands before the first one moves. It must neither steer the stick nor keep it
    // tilted later.
    fake::touch(2, {900, 600}, true);
    fake::touch(1, c.moves, true);
    frames();
    EXPECT_NEAR(distance(stick.tilt(), c.tilt), 0, 0.02);
    EXPECT_NEAR(distance(stick.knob->anchored, c.tilt * 60), 0, 1);
    EXPECT_EQ(stick.isRunning(), c.runs);
    fake::touch(1, c.moves, false);
    frames();
    EXPECT_EQ(stick.tilt(), Vec2()) << "though the other thumb still lies there";
    fake::touch(2, {900, 600}, false);
    frames(2);
    EXPECT_NEAR(distance(stick.ring->onScreen().centre(), {188, 132}), 0, 0.1);
  }
}

// This happens when the floor changes while the hero walks.
TEST_F(DevicesTest, aThumbThatStaysSteersTheNextStick) {
  const Ref<SceneObject> before = &makeStick().object();
  fake::touch(1, {400, 300}, true);
  frames();
  fake::touch(1, {430, 300}, true);
  frames();
  destroy(before);
  // The tilt is again (430 - 400) / 60, so the place where the thumb landed outlives the first
  // stick.
  const TouchStick& stick = makeStick();
  frames(2);
  EXPECT_NEAR(distance(stick.tilt(), {0.5f, 0}), 0, 0.02);
  fake::touch(1, {430, 300}, false);
  frames();
  EXPECT_EQ(stick.tilt(), Vec2());
}
