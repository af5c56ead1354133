#pragma once

#include <string>

#include "engine/core/component.h"

// Base of all traps. A hit that names one as its source is a trap's.
class TrapObject : public engine::Component {
 public:
  std::string TrapID;  // names it in texts
  engine::Ref<engine::Picture> TrapIcon;
};
