#pragma once

#include <string>

// For values that each hero has of their own.
inline std::string classKey(const char* what, int heroClass) {
  return what + std::to_string(heroClass);
}
