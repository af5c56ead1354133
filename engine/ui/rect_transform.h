#pragma once

#include "engine/core/component.h"

namespace engine {

// The rectangle of an interface object, placed within its parent's. Real sizes and corners can be
// read at once, also in the frame in which the object appeared.
class RectTransform : public Component {
 public:
  Vec2 anchorMin{0.5f, 0.5f}, anchorMax{0.5f, 0.5f};  // shares of the parent's rectangle
  Vec2 pivot{0.5f, 0.5f};
  Vec2 anchored;        // the pivot, from the anchors
  Vec2 size{100, 100};  // added to what lies between the anchors

  Rect rect() const;  // in its own axes, around the pivot
  Vec2 realSize() const;
  std::array<Vec2, 4> corners()
      const;  // on the screen in pixels: lower left, upper left, upper right, lower right
  Rect onScreen() const;
  void stretch(float left = 0, float bottom = 0, float right = 0, float top = 0);
  void realWidth(float width);
  void realHeight(float height);

 private:
  friend struct Interface;
};

// Arranges its children. Switched off, it leaves them where they are.
class LayoutGroup : public Component {
 public:
  NESTED_ENUM(Direction, Vertical, Horizontal, Grid)
  NESTED_ENUM(Align, UpperLeft, UpperCentre, UpperRight, MiddleLeft, Middle, MiddleRight, LowerLeft,
              LowerCentre, LowerRight)
  Direction direction = Direction::Vertical;
  Align align = Align::UpperLeft;
  float left = 0, right = 0, top = 0, bottom = 0;
  Vec2 spacing;
  Vec2 cell{100, 100};                               // Grid
  int columns = 0;                                   // Grid; 0: as many as fit
  bool controlWidth = false, controlHeight = false;  // gives children their preferred size
  bool expandWidth = false, expandHeight = false;    // shares what is left among them
};

// Wishes of an object about its own size; -1: none.
class LayoutElement : public Component {
 public:
  bool ignoreLayout = false;
  Vec2 minSize{-1, -1}, preferredSize{-1, -1}, flexible{-1, -1};
};

// Makes the rectangle as large as its content wants to be.
class FitContent : public Component {
 public:
  bool width = false, height = true;
};

namespace layout {
void rebuild(const Ref<RectTransform>& rect);  // now, also on inactive objects
Vec2 preferredSize(const RectTransform& rect);
}  // namespace layout

}  // namespace engine
