#pragma once

#include <optional>

#include "engine/scene/scene_object.h"
#include "engine/ui/canvas.h"
#include "engine/ui/control.h"
#include "engine/ui/graphic.h"
#include "engine/ui/rect_transform.h"

// What the files of this folder know of each other.
namespace engine {

struct Interface {
  using Parts = RectTransform::Parts;
  using Wish = RectTransform::Wish;

  static std::vector<Canvas*> canvases;  // all that are switched on

  // An object on its way to the screen, or into the world.
  struct Node {
    const SceneObject* object;
    const RectTransform* rect;  // its own; none: it only holds others
    Rect place;                 // of the nearest rectangle, in the object's axes
    Affine toBatch;
    float alpha = 1;
    bool usable = true, blocksPointer = true;  // as its groups say
    std::optional<Rect> clip;                  // in units of the batch
  };
  using Visit = std::function<void(const Node&)>;
  // Everything that is active, the rearmost first.
  static void walkScreen(const Visit& visit);
  static void walkWorld(const Visit& visit);
  static void paint(const Node& node, Batch& batch, float pixel);

  static const Parts& parts(const RectTransform& rect) { return rect.parts(); }
  static const RectTransform* rectOf(const SceneObject& object);  // its own; or none
  static bool isRoot(const RectTransform& rect) {
    return !rect.around(rect.object().parent().get());
  }
  // Where the pivot lies in the rectangle around it, and the own rectangle.
  static Vec2 placeIn(const RectTransform& rect, const Rect& outer, Rect& own);
  static bool isOnScreen(const SceneObject& object);
  static bool isUsable(const SceneObject& object);  // no group forbids it

  // Steps of a frame
  static void readPointers();
  static void readKeys();
  static void suspendSelection();  // a press beside it
  static void showHovered();       // anew, what lies under the mouse
  static void forgetPointers();
  static void forgetSelection();

  // Layout
  static void layOut(const RectTransform& rect, int axis);
  static void layOutBelow(const SceneObject& object, int axis);
  static Wish wish(const RectTransform& rect, int axis);
  static void tellSizes(const RectTransform& rect);

  // Controls
  static void showState(Control& control) { control.showState(); }
  static float fadeOf(const Control& control) { return control.fade(); }
  static Vec2 shiftOf(const Control& control) { return control.shift(); }
  static bool closeList();  // the open one of a dropdown; false: there is none
  static bool closeMenu();  // the innermost one; false: there is none
  static const RectTransform* rootOf(const SceneObject& object);  // the outermost; or none
  static void tookCancel();

  static void drawDebugGui(Batch& batch);
  static void forgetDebugGui();
};

}  // namespace engine
