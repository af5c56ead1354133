#pragma once

#include "engine/core/component.h"

namespace engine {

// Arranges its children in order. While disabled, it leaves them where they are.
class LayoutGroup : public Component {
 public:
  NESTED_ENUM(Direction, Vertical, Horizontal, Grid)
  NESTED_ENUM(Align, UpperLeft, UpperCentre, UpperRight, MiddleLeft, Middle, MiddleRight, LowerLeft,
              LowerCentre, LowerRight)
  Direction direction = Direction::Vertical;
  Align align = Align::UpperLeft;
  float left = 0, right = 0, top = 0, bottom = 0;  // margins inside its edges
  Vec2 spacing;
  Vec2 cell{100, 100};                               // for Grid
  int columns = 0;                                   // for Grid; 0: as many as fit
  bool controlWidth = false, controlHeight = false;  // gives children their preferred size
  bool expandWidth = false, expandHeight = false;    // distributes remaining space among them
};

// An object's own size for its layout; -1: not set.
class LayoutElement : public Component {
 public:
  bool ignoreLayout = false;
  Vec2 minSize{-1, -1}, preferredSize{-1, -1}, flexible{-1, -1};
};

// Gives the rectangle the preferred size of its content.
class FitContent : public Component {
 public:
  bool width = false, height = true;
};

// All active objects are laid out at the end of each frame.
namespace layout {
void rebuild(const Ref<RectTransform>& rect);  // immediately, even if inactive
Vec2 preferredSize(const RectTransform& rect);
}  // namespace layout

}  // namespace engine
