#pragma once

#include "engine/core/component.h"
#include "game/input/input_data.h"

class KeyBinding;

// A window's place among those that are open. The one that opened last is the innermost: the focus
// stays in it, B and Escape close it alone, and then the focus returns to where it was. A press
// that has opened or closed a window does nothing else.
class WindowLayer : public engine::Component {
 public:
  static constexpr int createdOrder = 2;  // before the window's own code selects something

  engine::Ref<engine::SceneObject> firstSelected;  // also when the focus was lost; none: nothing
  engine::Ref<engine::Button> backButton;  // B and Escape click it; none: the screen reads them
  bool usePresses = false;  // `firstSelected`, by the key that uses things: it has opened this
  bool keepsFocus = true;   // off: arrows also lead to a window beside it
  bool isDialog = false;    // the players' presses reach nobody but `pressed()`
  engine::Ref<engine::Sound> openSound, closeSound;

  // Switching the object does both by itself, and so does a QDUI_Controller on it. An open window
  // that asks something else opens anew.
  void open();
  void close();
  void readOn();  // whoever pressed that early hasn't read it yet
  bool isInnermost() const { return innermost() == this; }
  int openedAt() const { return openedAt_; }                     // a frame's number
  const InputDataTriggers& pressed() const { return pressed_; }  // in this frame, of a dialog

  static engine::Ref<WindowLayer> innermost();  // none: no window is open
  static bool pressIsSpent();                   // this frame's: nobody else may act on it
  // Somebody may have read the innermost window by now. Whatever its question could cost him asks
  // this first: a press that comes earlier was meant for something else.
  static bool wasRead();
  static bool dialogIsOpen() { return innermost() && innermost()->isDialog; }

  // For KeyBinding, before and after it reads the players.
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
  double shownAt_ = 0;    // real time
  bool wasSeen_ = false;  // a window that a scene hides as it begins makes no sound
};
