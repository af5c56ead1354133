#pragma once

#include <string>

#include "engine/core/component.h"

class Generation;

// Marks a breakable thing that holds the key of a lock. Saved with the floor.
class LostKey : public engine::Component {
 public:
  std::string key;  // the item's Name

  static void hideIn(engine::SceneObject& container, const std::string& key);
};

// Hides the keys for most locks of a new floor in breakable things, which can be reached without
// any key.
void hideKeys(Generation& floor);
