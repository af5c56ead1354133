/*
 * Collects languages from the environment variables and asks SDL only if these name none.
 */
#include "engine/platform/locale.h"

#include <SDL.h>

#include <cstdlib>
#include <memory>
#include <sstream>

namespace engine::platform {

namespace {

std::string variable(const char* name) {
  const char* value = std::getenv(name);
  return value ? value : "";
}

// As in other programs: LANGUAGE is a list, followed by the first of the others that is set.
std::vector<std::string> languagesOfEnvironment() {
  std::string locale;
  for (const char* name : {"LC_ALL", "LC_MESSAGES", "LANG"})
    if (locale.empty()) locale = variable(name);
  std::vector<std::string> result;
  // LANGUAGE "de:fr" with LANG "en_US.UTF-8" gives "de", "fr" and "en-US". If LANGUAGE is unset,
  // the list begins with an empty entry, which is skipped below.
  std::istringstream list(variable("LANGUAGE") + ":" + locale);
  for (std::string one; std::getline(list, one, ':');) {
    one = one.substr(0, one.find_first_of(".@"));  // "de_DE.UTF-8@euro"
    std::ranges::replace(one, '_', '-');
    // "C" and "POSIX" name no language and count as English, so SDL is not asked then either.
    if (!one.empty()) result.push_back(one == "C" || one == "POSIX" ? "en" : one);
  }
  return result;
}

}  // namespace

std::vector<std::string> languages() {
  std::vector<std::string> result = languagesOfEnvironment();
  if (!result.empty()) return result;
  const std::unique_ptr<SDL_Locale, decltype(&SDL_free)> all(SDL_GetPreferredLocales(), SDL_free);
  // SDL ends its array with an entry whose language is null; the array itself is null on failure.
  for (const SDL_Locale* one = all.get(); one && one->language; ++one)
    result.push_back(one->country ? std::string(one->language) + "-" + one->country
                                  : one->language);
  return result;
}

}  // namespace engine::platform
