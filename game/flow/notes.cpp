#include "game/flow/notes.h"

#include "engine/core/type.h"
#include "engine/core/unbuilt.h"

ASSET(Note, _noteType, _categoryLocation, _noteText, _noteImageUI, _noteImageUI_leftPage,
      _noteImageUI_rightPage, _noteDropPreview, _onReadXP)

bool Note::WasFounded() const { return UNBUILT(); }

void NotesManager::LoadNotes() { UNBUILT(); }

void NotesManager::SaveNote(engine::Ref<Note> note, bool newState) { UNBUILT(); }
