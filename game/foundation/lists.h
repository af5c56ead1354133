#pragma once

#include <algorithm>

bool contains(const auto& list, const auto& entry) {
  return std::find(std::begin(list), std::end(list), entry) != std::end(list);
}

// Activates or deactivates scene objects. Empty references are skipped.
void setAllActive(const auto& objects, bool on) {
  for (const auto& object : objects)
    if (object) object->setActive(on);
}
