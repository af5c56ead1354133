#pragma once

#include <optional>

#include "engine/scene/scene_object.h"
#include "engine/ui/canvas.h"
#include "engine/ui/control.h"
#include "engine/ui/graphic.h"
#include "engine/ui/rect_transform.h"

// Shared by the files of this folder.
namespace engine {

struct Interface {
  using Parts = RectTransform::Parts;
  using SizeHint = RectTransform::SizeHint;

  static std::vector<Canvas*> canvases;  // all enabled ones

  // An interface object while it is being drawn or tested for the pointer.
  struct Node {
    const SceneObject* object;
    const RectTransform* rect;  // null: a plain container
    Rect place;                 // nearest rectangle, in local coordinates
    Affine toBatch;
    float alpha = 1;
    bool usable = true, blocksPointer = true;  // according to its groups
    std::optional<Rect> clip;                  // in units of the batch
  };
  using Visit = std::function<void(const Node&)>;
  // Visit all active objects, back to front.
  static void walkScreen(const Visit& visit);
  static void walkWorld(const Visit& visit);
  static void paint(const Node& node, Batch& batch, float pixel);

  static const Parts& parts(const RectTransform& rect) { return rect.parts(); }
  static const RectTransform* rectOf(const SceneObject& object);  // its own, or null
  static bool isRoot(const RectTransform& rect) {
    return !rect.around(rect.object().parent().get());
  }
  // Returns the position of the pivot in the surrounding rectangle, and the object's own rectangle.
  static Vec2 placeIn(const RectTransform& rect, const Rect& outer, Rect& own);
  static bool isOnScreen(const SceneObject& object);
  static bool isUsable(const SceneObject& object);  // not disabled by any group

  // Parts of a frame
  static void readPointers();
  static void readKeys();
  static void suspendSelection();  // after a press elsewhere
  static void showHovered();       // after changes under the mouse
  static void forgetPointers();
  static void forgetSelection();

  // Layout
  static void layOut(const RectTransform& rect, int axis);
  static void layOutBelow(const SceneObject& object, int axis);
  static SizeHint sizeHint(const RectTransform& rect, int axis);
  static void notifyResized(const RectTransform& rect);

  // Controls
  static void showState(Control& control) { control.showState(); }
  static float fadeOf(const Control& control) { return control.fade(); }
  static Vec2 shiftOf(const Control& control) { return control.shift(); }
  static bool closeList();  // an open dropdown list; false if there is none
  static bool closeMenu();  // the innermost menu; false if there is none
  static const RectTransform* rootOf(const SceneObject& object);  // the outermost, or null
  static void noteCancel();

  static void drawDebugGui(Batch& batch);
  static void forgetDebugGui();
};

}  // namespace engine
