#pragma once

#include "engine/core/component.h"
#include "engine/core/unbuilt.h"
#include "game/flow/forward.h"

// Shows a note that was found.
class NotesUI : public engine::Component {
 public:
  bool isActive = false;

  void ShowNote(engine::Ref<Note> note) { UNBUILT(); }
  void Hide() { UNBUILT(); }
};
