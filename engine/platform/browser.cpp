/*
 * Hands a web address to SDL to open, checking its prefix first; the check is case-sensitive, so
 * an address starting with "HTTPS" is refused as well.
 */
#include "engine/platform/browser.h"

#include <SDL.h>

#include "engine/core/log.h"
#include "engine/scene/game.h"

namespace engine {

void platform::openAddress(const std::string& address) {
  if (!address.starts_with("https://") && !address.starts_with("http://"))
    return log::warning("Not a web address: " + address);
  log::info("Opening " + address);
  if (!Game::current()->options().headless && SDL_OpenURL(address.c_str()) != 0)
    log::warning(std::string("No browser: ") + SDL_GetError());
}

}  // namespace engine
