#pragma once

#include "engine/core/asset.h"
#include "engine/core/component.h"
#include "game/foundation/constants.h"
#include "game/ui/pages/notes_reader.h"

// A text or book that heroes find.
class Note : public engine::Asset {
 public:
  NESTED_ENUM(NoteTypes, Note = 0, Book = 1)  // a book shows two pages side by side

  NoteTypes _noteType{};
  Locations _categoryLocation{};
  engine::LocalText _noteText;
  engine::Ref<engine::Picture> _noteImageUI;
  engine::Ref<engine::Picture> _noteImageUI_leftPage;
  engine::Ref<engine::Picture> _noteImageUI_rightPage;
  engine::Ref<engine::Picture> _noteDropPreview;  // on the floor
  int _onReadXP = 0;                              // for the first reading

  bool WasFounded() const;
};

// The notes of the game, and which of them were found.
class NotesManager : public engine::Component {
 public:
  static inline engine::Ref<NotesManager> Instance;

  engine::Ref<NotesUI> notesUI;

  void LoadNotes();
  void SaveNote(engine::Ref<Note> note, bool newState = true);
};
