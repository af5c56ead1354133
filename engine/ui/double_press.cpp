#include "engine/ui/double_press.h"

#include "engine/core/time.h"

namespace engine {

// Time starts at 0 in each game, so `now` can be smaller than `at_`.
bool DoublePress::misses(const void* met) {
  const double now = time::unscaledNow();
  if (met != met_ && now >= at_ && now < at_ + longest_) return true;
  met_ = met;
  at_ = now;
  return false;
}

}  // namespace engine
