#pragma once

#include "engine/core/component.h"

namespace engine {

// The root of a part of the interface. On the screen its units are pixels of a 720 high screen; in
// the world they are cells, so that its object wants a small scale. A canvas inside another one is
// drawn on its own, by its order, and no mask of its parents cuts it off.
class Canvas : public Component {
 public:
  NESTED_ENUM(Space, Screen, World)
  Space space = Space::Screen;
  int order = 0;  // higher ones lie above
  // The screen that its content was made for. Wider ones have more room at the sides.
  float referenceHeight = 720, referenceWidth = 1280;

  float scale() const;  // real pixels for one unit; of a canvas on the screen

  void enabled() override;
  void disabled() override;
};

// Of the object and all below it.
class CanvasGroup : public Component {
 public:
  float alpha = 1;
  bool interactable = true, blocksPointer = true;
};

// Blurs the world behind the interface while it is active.
class Backdrop : public Component {
 public:
  float blur = 9;  // pixels at a height of 720
};

// Cuts off whatever below the object reaches out of its rectangle.
class Mask : public Component {
 public:
  float margin = 0;  // so far it may, such as the frame round a row
};

}  // namespace engine
