#pragma once

#include "engine/core/component.h"

namespace engine {

// The root of a part of the interface. On the screen, its units are pixels of a screen 720 high. In
// the world, they are cells, so the object needs a small scale. A canvas inside another one is
// drawn separately, by its own order, and not clipped by masks of its parents.
class Canvas : public Component {
 public:
  NESTED_ENUM(Space, Screen, World)
  Space space = Space::Screen;
  int order = 0;  // higher ones are in front
  // The size of screen for which the content was made. Wider screens have more room at the sides.
  float referenceHeight = 720, referenceWidth = 1280;

  float scale() const;  // real pixels per unit, for a canvas on the screen

  void enabled() override;
  void disabled() override;
};

// Applies to the object and everything below it.
class CanvasGroup : public Component {
 public:
  float alpha = 1;
  bool interactable = true, blocksPointer = true;
};

// Blurs the world behind the interface while it is active.
class Backdrop : public Component {
 public:
  float blur = 9;  // pixels, at a screen height of 720
};

// Clips everything below the object to its rectangle.
class Mask : public Component {
 public:
  float margin = 0;  // distance by which content may stick out, such as the frame around a row
};

}  // namespace engine
