#pragma once

#include <functional>
#include <string>
#include <utility>

// For the end of an edit: whoever only looks into a field changes nothing, also where it shows a
// number rounded.
inline std::function<void(const std::string&)> ifChanged(
    std::string shown, std::function<void(const std::string&)> store) {
  return [shown = std::move(shown), store = std::move(store)](const std::string& text) mutable {
    if (std::exchange(shown, text) != text) store(text);
  };
}
