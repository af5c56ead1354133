#pragma once

#include <string>
#include <vector>

#include "engine/core/asset.h"
#include "engine/core/component.h"
#include "game/foundation/constants.h"

class NotesUI;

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
  struct NoteClass {
    engine::Ref<Note> note;
    bool wasFounded = false;
    bool isActive = true;
  };

  static inline engine::Ref<NotesManager> Instance;

  std::vector<NoteClass> allNotes;  // saves count by position: new ones go to the end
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
