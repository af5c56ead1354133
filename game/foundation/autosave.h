#pragma once

#include <string>

#include "engine/core/component.h"

// Outside a run, saves the store as soon as it changes. It has all the player's progress then, and
// is consistent at the end of each frame: a purchase is never saved without its price. During a
// run, the store is only saved together with the floor.
class StoreAutosave : public engine::Component {
 public:
  void lateFrame() override;
};

// Options are saved at once, even during a run, when the rest of the store waits for the floor.
void storeOption(const std::string& key, int value);
void storeOption(const std::string& key, float value);
void storeOption(const std::string& key, const std::string& value);
