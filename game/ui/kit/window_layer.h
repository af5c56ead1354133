#pragma once

#include "engine/core/component.h"
#include "game/input/input_data.h"

class KeyBinding;

// Manages which open window gets the input: the one that opened last, called the innermost. The
// focus stays inside it, and B and Escape close only this window. Then the focus returns to where
// it was. A press that has opened or closed a window does nothing else.
class WindowLayer : public engine::Component {
 public:
  static constexpr int createdOrder = 2;  // before the window's own code selects anything

  engine::Ref<engine::SceneObject> firstSelected;  // gets the focus; may be empty
  engine::Ref<engine::Button> backButton;  // for B and Escape; empty: the window's code reads them
  bool usePresses = false;                 // the "use" key also clicks `firstSelected`
  bool keepsFocus = true;                  // off: arrow keys can also reach the window beside it
  bool isDialog = false;                   // presses of all players only reach `pressed()`
  engine::Ref<engine::Sound> openSound, closeSound;

  // Called automatically when the object is switched on or off, and by a QDUI_Controller on it.
  // Call `open` again when an open window shows something new.
  void open();
  void close();
  void restartReadingTime();  // restarts the time that `wasRead` gives the player
  bool isInnermost() const { return innermost() == this; }
  int openedAt() const { return openedAt_; }                     // frame number
  const InputDataTriggers& pressed() const { return pressed_; }  // in this frame; only for dialogs

  static engine::Ref<WindowLayer> innermost();  // empty: no window is open
  static bool isPressSpent();  // true: nothing else may react to this frame's presses
  // Whether the innermost window has been open long enough to be read. Check this before any action
  // that costs the player something: an earlier press was meant for something else.
  static bool wasRead();
  static bool isDialogOpen() { return innermost() && innermost()->isDialog; }

  // Called by KeyBinding before and after it reads the players' input.
  static void readBack();
  static void sharePresses(KeyBinding& keys);

  void enabled() override { open(); }
  void disabled() override { close(); }
  void lateFrame() override;

 private:
  void takePresses(bool on);

  engine::Ref<engine::SceneObject> prevSelected_;
  InputDataTriggers pressed_;
  int openedAt_ = 0;
  double shownAt_ = 0;  // in real time
  // Until the first frame, closing makes no sound: scenes hide windows as they start.
  bool wasSeen_ = false;
};
