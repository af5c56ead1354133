#pragma once

#include <string>

#include "engine/core/component.h"

class Generation;

// What breaks and holds the key of a lock. After a resume it still does.
class LostKey : public engine::Component {
 public:
  std::string key;  // the item's Name

  static void put(engine::SceneObject& container, const std::string& key);
};

// Most locks of a new floor can be opened by whoever searches it: something that breaks, reached
// without keys, holds theirs.
void loseKeys(Generation& floor);
