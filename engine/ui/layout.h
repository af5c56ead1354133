#pragma once

#include "engine/core/component.h"

namespace engine {

// Arranges its children, in their order. Switched off, it leaves them where they are.
class LayoutGroup : public Component {
 public:
  NESTED_ENUM(Direction, Vertical, Horizontal, Grid)
  NESTED_ENUM(Align, UpperLeft, UpperCentre, UpperRight, MiddleLeft, Middle, MiddleRight, LowerLeft,
              LowerCentre, LowerRight)
  Direction direction = Direction::Vertical;
  Align align = Align::UpperLeft;
  float left = 0, right = 0, top = 0, bottom = 0;  // what stays free inside its edges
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

// Everything that is active is laid out at the end of each frame.
namespace layout {
void rebuild(const Ref<RectTransform>& rect);  // now, also on inactive objects
Vec2 preferredSize(const RectTransform& rect);
}  // namespace layout

}  // namespace engine
