/*
 * Logs calls of unwritten operations in debug builds.
 */
#include "engine/core/unbuilt.h"

#include <unordered_set>

#include "engine/core/log.h"

namespace engine {

void reportUnbuilt([[maybe_unused]] const char* function) {
#ifndef NDEBUG
  // Compares addresses, not the characters of the names.
  static std::unordered_set<const char*> reported;
  if (reported.insert(function).second) log::info(std::string("Not built yet: ") + function);
#endif
}

}  // namespace engine
