#pragma once

#include <string>

#include "engine/core/component.h"

// Base of all traps. Hits with a trap as their source count as hits by traps.
class TrapObject : public engine::Component {
 public:
  std::string TrapID;  // its name in texts
  engine::Ref<engine::Picture> TrapIcon;
};
