#pragma once

#include "engine/core/component.h"
#include "game/ui/notes_reader.h"

// The notes of the game, and which of them were found.
class NotesManager : public engine::Component {
 public:
  static inline engine::Ref<NotesManager> Instance;

  engine::Ref<NotesUI> notesUI;
};
