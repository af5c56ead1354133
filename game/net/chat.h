#pragma once

#include "engine/core/unbuilt.h"

class ChatSystem {
 public:
  static bool IsFocused() { return UNBUILT(); }  // the player is typing
};
