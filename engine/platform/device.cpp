/*
 * Reads the kind of device from the current game's options, and answers PC while no game exists.
 */
#include "engine/platform/device.h"

#include <SDL_touch.h>

#include "engine/scene/game.h"

namespace engine::platform {

Device device() { return Game::current() ? Game::current()->options().device : Device::PC; }

bool hasTouchScreen() {
  return device() == Device::Phone || (device() == Device::PC && SDL_GetNumTouchDevices() > 0);
}

}  // namespace engine::platform
