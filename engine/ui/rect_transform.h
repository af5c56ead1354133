#pragma once

#include <array>

#include "engine/core/component.h"

namespace engine {

// The rectangle of an interface object, relative to that of the nearest parent that has one. Real
// sizes and corners are always up to date, even in the frame in which the object was created. The
// object's position is its pivot; moving the object changes `anchored`.
class RectTransform : public Component {
 public:
  Vec2 anchorMin{0.5f, 0.5f}, anchorMax{0.5f, 0.5f};  // relative to the parent's rectangle
  Vec2 pivot{0.5f, 0.5f};
  Vec2 anchored;        // distance from the anchors to the pivot
  Vec2 size{100, 100};  // added to the distance between the anchors

  ~RectTransform() override;

  Rect rect() const;  // in local coordinates, around the pivot
  Vec2 realSize() const;
  // In pixels of the screen: lower left, upper left, upper right, lower right.
  std::array<Vec2, 4> corners() const;
  Rect onScreen() const;  // bounding box of the corners
  bool contains(Vec2 screen) const;
  Vec2 fromScreen(Vec2 screen) const;  // to local coordinates
  Vec2 toScreen(Vec2 own) const;

  void stretch(float left = 0, float bottom = 0, float right = 0, float top = 0);
  void realWidth(float width);
  void realHeight(float height);
  // Sets the distance from the parent's upper left corner to its own, with y down.
  void fromUpperLeft(Vec2 place);

  void attached() override;

 private:
  friend struct Interface;
  friend class SceneObject;
  friend struct Lifecycle;

  // Components on the same object. Looked up again when any are added or removed.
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
    std::array<Graphic*, 3> graphics{};  // back to front
    std::vector<PointerFilter*> filters;
  };
  const Parts& parts() const;

  static const RectTransform* of(const SceneObject& object);      // or null
  static const RectTransform* around(const SceneObject* parent);  // null: it is a root
  bool isScreen() const;                                          // its canvas is on the screen
  Vec2 anchorPoint(const Rect& outer) const;
  // Returns the position of the pivot, relative to that of the parent's rectangle.
  Vec2 place() const;
  void moveTo(Vec2 place, const SceneObject* parent);

  // Its sizes for the layout along an axis, as calculated in the current pass.
  struct SizeHint {
    int pass = -1;
    float min = 0, preferred = 0, flexible = 0;
  };
  mutable Parts parts_;
  mutable std::array<SizeHint, 2> sizeHints_;
  Vec2 lastSize_{-1, -1};  // at the last call of `resized`
};

}  // namespace engine
