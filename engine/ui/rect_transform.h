#pragma once

#include <array>

#include "engine/core/component.h"

namespace engine {

// The rectangle of an interface object, placed within that of the nearest parent which has one.
// Real sizes and corners can be read at once, also in the frame in which the object appeared. The
// object's own place is its pivot; moving the object moves `anchored`.
class RectTransform : public Component {
 public:
  Vec2 anchorMin{0.5f, 0.5f}, anchorMax{0.5f, 0.5f};  // shares of the parent's rectangle
  Vec2 pivot{0.5f, 0.5f};
  Vec2 anchored;        // the pivot, from the anchors
  Vec2 size{100, 100};  // added to what lies between the anchors

  ~RectTransform() override;

  Rect rect() const;  // in its own axes, around the pivot
  Vec2 realSize() const;
  // On the screen in pixels: lower left, upper left, upper right, lower right.
  std::array<Vec2, 4> corners() const;
  Rect onScreen() const;  // the smallest one that holds the corners
  bool contains(Vec2 screen) const;
  Vec2 fromScreen(Vec2 screen) const;  // into its own axes
  Vec2 toScreen(Vec2 own) const;

  void stretch(float left = 0, float bottom = 0, float right = 0, float top = 0);
  void realWidth(float width);
  void realHeight(float height);
  // Where its upper left corner lies below that of the parent's rectangle; y down.
  void fromUpperLeft(Vec2 place);

  void attached() override;

 private:
  friend struct Interface;
  friend class SceneObject;
  friend struct Lifecycle;

  // Of the same object, looked up again when a component came or went.
  struct Parts {
    std::size_t count = 0;
    int last = 0;
    Canvas* canvas = nullptr;
    CanvasGroup* group = nullptr;
    Control* control = nullptr;
    Mask* mask = nullptr;
    LayoutGroup* layout = nullptr;
    LayoutElement* element = nullptr;
    FitContent* fit = nullptr;
    std::array<Graphic*, 3> graphics{};  // the rearmost first
    std::vector<PointerFilter*> filters;
  };
  const Parts& parts() const;

  static const RectTransform* of(const SceneObject& object);      // or none
  static const RectTransform* around(const SceneObject* parent);  // none: it is a root
  bool isScreen() const;                                          // that of a canvas on the screen
  Vec2 anchorPoint(const Rect& outer) const;
  // The pivot, from that of the rectangle around it.
  Vec2 place() const;
  void moveTo(Vec2 place, const SceneObject* parent);

  // What it wants of its layout along an axis, in the pass that is being done.
  struct Wish {
    int pass = -1;
    float min = 0, preferred = 0, flexible = 0;
  };
  mutable Parts parts_;
  mutable std::array<Wish, 2> wishes_;
  Vec2 lastSize_{-1, -1};  // when `resized` was last called
};

}  // namespace engine
