#pragma once

#include <algorithm>

bool contains(const auto& list, const auto& entry) {
  return std::find(std::begin(list), std::end(list), entry) != std::end(list);
}
