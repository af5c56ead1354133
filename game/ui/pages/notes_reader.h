#pragma once

#include "engine/core/component.h"
#include "engine/core/unbuilt.h"

// Shows a note that was found.
class NotesUI : public engine::Component {
 public:
  bool isActive = false;

  void Hide() { UNBUILT(); }
};
