#include "engine/platform/locale.h"

#include <SDL.h>

#include <memory>

namespace engine::platform {

std::vector<std::string> languages() {
  std::vector<std::string> result;
  const std::unique_ptr<SDL_Locale, decltype(&SDL_free)> all(SDL_GetPreferredLocales(), SDL_free);
  for (const SDL_Locale* one = all.get(); one && one->language; ++one)
    result.push_back(one->country ? std::string(one->language) + "-" + one->country
                                  : one->language);
  return result;
}

}  // namespace engine::platform
