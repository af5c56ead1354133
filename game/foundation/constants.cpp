#include "game/foundation/constants.h"

namespace c {

static float speed = 1;

float worldSpeed() { return speed; }

void worldSpeed(float value) {
  if (value > 0 && value < 10) speed = value;
}

}  // namespace c
