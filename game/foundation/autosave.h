#pragma once

#include <string>

#include "engine/core/component.h"

// Outside of a run all that a player has is in the store, and each frame leaves it whole: what was
// bought is there, and its price is gone. So it is written as soon as it changes. A run has the
// rest on its floor, and saves both together.
class StoreAutosave : public engine::Component {
 public:
  void lateFrame() override;
};

// An option belongs to no run: it is written by itself, while the rest of the store may have to
// wait for the floor.
void storeOption(const std::string& key, int value);
void storeOption(const std::string& key, float value);
void storeOption(const std::string& key, const std::string& value);
