/*
 * Finds the object under the mouse once per frame and tells its listeners what the mouse does.
 * `over` and `held` are kept between frames, and comparing them with the new find gives the moment
 * of leaving. An object that was pressed stays in `held` until the button is released, wherever
 * the mouse goes.
 */
#include "engine/core/event.h"
#include "engine/input/collider_listener.h"
#include "engine/input/devices.h"
#include "engine/input/state.h"
#include "engine/physics/collider.h"
#include "engine/physics/query.h"
#include "engine/render/camera.h"
#include "engine/scene/frame_steps.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/pointer.h"

namespace engine {

struct Pointing {
  Ref<SceneObject> over, held;

  static bool isWanted() { return ColliderListener::count > 0; }

  static Ref<SceneObject> underMouse() {
    Ref<CameraView> camera = CameraView::main();
    if (!camera || pointer::isOverInterface()) return {};
    SceneObject* nearest = nullptr;
    for (const Ref<Collider>& c :
         physics::allAtPoint(camera->toWorld(input::mouse()), LayerMask::all())) {
      SceneObject& object = c->object();
      // The camera looks along z. At equal z, newer objects are in front.
      if (!nearest || object.position().z <= nearest->position().z) nearest = &object;
    }
    return nearest;
  }

  static void tell(const Ref<SceneObject>& object, void (ColliderListener::*what)()) {
    if (!object) return;
    for (const Ref<ColliderListener>& listener : object->getAll<ColliderListener>())
      if (Ref<Component> c = as<Component>(listener); c && c->isActiveAndEnabled())
        guarded("mouse", c.get(), [&] { (*listener.*what)(); });
  }

  void run() {
    Ref<SceneObject> now = underMouse();
    // The old object hears that the mouse left before the new one hears of it.
    if (now != over) tell(over, &ColliderListener::mouseLeft);
    over = now;
    tell(over, &ColliderListener::mouseOver);
    if (input::mousePressed(0)) {
      // Empty if the press hit nothing, and then the whole press is ignored, even if the mouse
      // later moves onto an object.
      held = over;
      tell(held, &ColliderListener::mousePressed);
    }
    if (input::mouseHeld(0)) tell(held, &ColliderListener::mouseHeld);
    // `held` is emptied before the listeners are called.
    if (input::mouseReleased(0)) tell(std::exchange(held, {}), &ColliderListener::mouseReleased);
  }
};

static Pointing pointing;

// Most scenes have no listener, so the costly search is skipped.
void steps::pointAtColliders() {
  if (Pointing::isWanted()) pointing.run();
}

void input::forgetPointing() { pointing = {}; }

}  // namespace engine
