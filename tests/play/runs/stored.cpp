#include "tests/play/runs/stored.h"

#include "engine/storage/store.h"

namespace store = engine::store;

store::Values storedValues() {
  store::Values values;
  for (const std::string& key : store::keys()) {
    const std::string none = "\1";
    if (std::string text = store::getText(key, none); text != none)
      values[key] = std::move(text);
    else if (const int whole = store::getInt(key); float(whole) == store::getFloat(key))
      values[key] = whole;
    else
      values[key] = store::getFloat(key);
  }
  return values;
}

void storeOnly(const store::Values& values) {
  store::removeAll();
  for (const auto& [key, value] : values)
    std::visit([&](const auto& each) { store::set(key, each); }, value);
}
