#include "engine/ui/double_press.h"

#include "engine/core/time.h"

namespace engine {

// Time starts at 0 in each game, so `now` can be smaller than `at_`.
bool DoublePress::tryPress(const void* target) {
  const double now = time::unscaledNow();
  if (target != target_ && now >= at_ && now < at_ + longest_) return false;
  target_ = target;
  at_ = now;
  return true;
}

}  // namespace engine
