/*
 * Checks which object hears the mouse when boxes overlap, when a button is held and when the
 * interface lies on top. Grip writes each callback it gets into one shared string. hear() empties
 * that string, runs a single frame and returns what was added, so an expectation covers exactly
 * one frame and also fixes the order of the calls. pointAt() converts world places to screen
 * places through the main camera.
 */
#include "engine/core/types/type.h"
#include "engine/input/collider_listener.h"
#include "engine/input/touch_stick.h"
#include "engine/physics/collider.h"
#include "engine/render/camera.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/canvas.h"
#include "engine/ui/graphic.h"
#include "engine/ui/rect_transform.h"
#include "support.h"

using namespace engine;
using namespace engine::input;

namespace {
std::string heard;
}

class Grip : public Component, public ColliderListener {
 public:
  void mouseOver() override { say("over"); }
  void mouseLeft() override { say("left"); }
  void mousePressed() override { say("pressed"); }
  void mouseHeld() override { say("held"); }
  void mouseReleased() override { say("released"); }

 private:
  void say(const char* what) { heard += object().name + " " + what + ", "; }
};
COMPONENT(Grip)

class PointingTest : public DevicesTest {
 protected:
  // The string outlives a single test, so it is emptied here. The camera must exist before
  // pointAt() asks for the main one.
  PointingTest() {
    heard.clear();
    createObject("camera")->add<CameraView>();
  }
  Ref<SceneObject> makeGrip(const char* name, Vec3 place) {
    Ref<SceneObject> object = createObject(name);
    object->position(place);
    object->add<BoxCollider>().isTrigger(true);
    object->add<Grip>();
    return object;
  }
  std::string hear() {
    heard.clear();
    frames();
    return heard;
  }
  static void pointAt(Vec2 world) { fake::mouseMove(CameraView::main()->toScreen(world)); }
};

TEST_F(PointingTest, theNearestColliderHearsTheMouseAndKeepsItWhileHeld) {
  makeGrip("near", {0, 0, -1});
  makeGrip("far", {0.6f, 0, 0});
  pointAt({0.3f, 0});  // over both
  EXPECT_EQ(hear(), "near over, ");
  fake::mouseButton(0, true);
  EXPECT_EQ(hear(), "near over, near pressed, near held, ");
  // The pointer is now over "far" only. Over and left follow the pointer, while held stays with
  // the object that was pressed, even over empty space at (3, 3).
  pointAt({1, 0});
  EXPECT_EQ(hear(), "near left, far over, near held, ");
  pointAt({3, 3});
  EXPECT_EQ(hear(), "far left, near held, ");
  fake::mouseButton(0, false);
  EXPECT_EQ(hear(), "near released, ");
  EXPECT_EQ(hear(), "");
}

TEST_F(PointingTest, theInterfaceHidesColliders) {
  makeGrip("handle", {0, 0, 0});
  Ref<SceneObject> canvas = createObject("canvas");
  canvas->add<RectTransform>();
  canvas->add<Canvas>();
  Ref<SceneObject> window = createObject("window", canvas);
  window->add<RectTransform>().size = {200, 200};
  window->add<Image>();
  pointAt({0, 0});
  EXPECT_EQ(hear(), "");
  // The pointer stays where it is, so only the missing window can let the handle hear it.
  window->setActive(false);
  EXPECT_EQ(hear(), "handle over, ");
}
