#pragma once

#include "engine/animation/tween.h"
#include "engine/core/types/type.h"
#include "engine/input/devices.h"
#include "engine/scene/scene_object.h"

// Shows the button that starts a tutorial, and moves it up and down.
inline void offerTutorial(const engine::Ref<engine::SceneObject>& button) {
  button->setActive(true);
  const engine::Vec2 rest = button->localPosition();
  engine::tween::moveLocal(button, rest + engine::Vec2{0, 8}, 1)
      .ease(engine::Ease::InOutSine)
      .loops(-1, true);
}

// Counts clicks and taps. After too many, the tutorial should continue by itself.
class Patience {
 public:
  bool tryWaiting() {  // must be called once per frame
    presses_ += engine::input::mouseReleased(0);
    return presses_ <= most;
  }

 private:
  static constexpr int most = 10;
  int presses_ = 0;
};
