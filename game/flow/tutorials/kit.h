#pragma once

#include "engine/animation/tween.h"
#include "engine/core/types/type.h"
#include "engine/input/devices.h"
#include "engine/scene/scene_object.h"

// Shows the button with which a player may begin a tutorial, and lets it bob.
inline void offerTutorial(const engine::Ref<engine::SceneObject>& button) {
  button->setActive(true);
  const engine::Vec2 rest = button->localPosition();
  engine::tween::moveLocal(button, rest + engine::Vec2{0, 8}, 1)
      .ease(engine::Ease::InOutSine)
      .loops(-1, true);
}

// Whoever clicks or taps elsewhere so often has something else in mind: no tutorial holds him up.
class Patience {
 public:
  bool isOver() {  // to be asked once for each frame
    presses_ += engine::input::mouseReleased(0);
    return presses_ > most;
  }

 private:
  static constexpr int most = 10;
  int presses_ = 0;
};
