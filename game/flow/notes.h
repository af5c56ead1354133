#pragma once

#include <string>
#include <vector>

#include "engine/core/asset.h"
#include "engine/core/component.h"
#include "game/foundation/constants.h"

class NotesUI;

// A note or book that heroes can find.
class Note : public engine::Asset {
 public:
  NESTED_ENUM(NoteTypes, Note = 0, Book = 1)  // a book shows two pages at a time

  NoteTypes _noteType{};
  Locations _categoryLocation{};
  engine::LocalText _noteText;
  engine::Ref<engine::Picture> _noteImageUI;
  engine::Ref<engine::Picture> _noteImageUI_leftPage;
  engine::Ref<engine::Picture> _noteImageUI_rightPage;
  engine::Ref<engine::Picture> _noteDropPreview;  // picture on the floor
  int _onReadXP = 0;                              // experience for reading it for the first time

  bool WasFounded() const;
};

// All notes, and which of them the player has found.
class NotesManager : public engine::Component {
 public:
  struct NoteClass {
    engine::Ref<Note> note;
    bool wasFounded = false;
    bool isActive = true;
  };

  static inline engine::Ref<NotesManager> Instance;

  std::vector<NoteClass> allNotes;  // saves use positions, so new notes must be added at the end
  engine::Ref<NotesUI> notesUI;
  std::string notesKey = "NotesState";

  const std::vector<NoteClass>& GetNotes() const { return allNotes; }
  void LoadNotes();
  void SaveNotes();
  bool CheckNoteWasFound(const Note& note);
  void SaveNote(engine::Ref<Note> note, bool newState = true);

  void created() override;
  void destroyed() override;

 private:
  void storeState() const;
  NoteClass* find(const Note& note, const char* deed);
};
