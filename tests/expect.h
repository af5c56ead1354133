#pragma once

#include <stdexcept>
#include <string>

// For the other processes of a test, which fail by throwing.
inline void expect(bool isTrue, const std::string& what) {
  if (!isTrue) throw std::runtime_error(what);
}
