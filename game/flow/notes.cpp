/*
 * Keeps track of the notes that were found, as a text with one digit for each entry of allNotes,
 * "1" meaning found. The manager reads this text when it is created, writes it after each change,
 * and writes and saves it once more when it is destroyed. Notes ask for their own state through
 * the shared Instance.
 */
#include "game/flow/notes.h"

#include <algorithm>

#include "engine/core/log.h"
#include "engine/core/types/type.h"
#include "game/foundation/prefs.h"
#include "game/ui/pages/notes_reader.h"

ASSET(Note, _noteType, _categoryLocation, _noteText, _noteImageUI, _noteImageUI_leftPage,
      _noteImageUI_rightPage, _noteDropPreview, _onReadXP)
RECORD(NotesManager::NoteClass, note, wasFounded, isActive)
COMPONENT(NotesManager, allNotes, notesUI, notesKey)

bool Note::WasFounded() const {
  // Without a manager in the scene, the note counts as not found.
  return NotesManager::Instance && NotesManager::Instance->CheckNoteWasFound(*this);
}

void NotesManager::created() {
  Instance = this;
  LoadNotes();
}

void NotesManager::destroyed() { SaveNotes(); }

void NotesManager::LoadNotes() {
  const std::string state = FileBasedPrefs::GetString(notesKey, "");
  if (state.empty())
    for (NoteClass& entry : allNotes) entry.wasFounded = false;
  // The text may be shorter than the list when notes were added. With "10" and three notes, the
  // third keeps the value it already has.
  for (std::size_t i = 0; i < std::min(allNotes.size(), state.size()); ++i)
    allNotes[i].wasFounded = state[i] == '1';
}

void NotesManager::storeState() const {
  std::string state;
  for (const NoteClass& entry : allNotes) state += entry.wasFounded ? '1' : '0';
  FileBasedPrefs::SetString(notesKey, state);
}

void NotesManager::SaveNotes() {
  storeState();
  FileBasedPrefs::ManualySave();
}

// Returns null if the list doesn't contain the note.
NotesManager::NoteClass* NotesManager::find(const Note& note, const char* deed) {
  const auto entry =
      std::ranges::find(allNotes, &note, [](const NoteClass& e) { return e.note.get(); });
  if (entry == allNotes.end()) {
    engine::log::error("<color=red>Note not founded!</color> " + note.name);
    return nullptr;
  }
  // A disabled note is only reported. The caller still gets its entry.
  if (!entry->isActive)
    engine::log::warning(std::string("<color=red>Try to ") + deed + " disabled note!</color> " +
                         note.name);
  return &*entry;
}

bool NotesManager::CheckNoteWasFound(const Note& note) {
  const NoteClass* entry = find(note, "load");
  return entry && entry->wasFounded;
}

void NotesManager::SaveNote(engine::Ref<Note> note, bool newState) {
  NoteClass* entry = find(*note, "save");
  if (!entry) return;
  // Must come before the assignment, because only the change from not found to found is announced.
  if (newState && !entry->wasFounded && notesUI) notesUI->needShowNotification = true;
  entry->wasFounded = newState;
  storeState();  // at once, so that it is saved together with the floor, where the note is gone
}
