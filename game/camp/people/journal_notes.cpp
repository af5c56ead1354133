// QuestManagerUI: the player's notes, and their pages.
#include <map>

#include "engine/animation/tween.h"
#include "engine/core/log.h"
#include "engine/core/random.h"
#include "engine/core/types/type.h"
#include "engine/scene/children.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "engine/ui/control.h"
#include "engine/ui/text/label.h"
#include "game/camp/people/quest_manager_ui.h"
#include "game/flow/notes.h"
#include "game/foundation/show.h"
#include "game/input/key_binding.h"
#include "game/ui/kit/display.h"
#include "game/ui/pages/notes_reader.h"
#include "game/ui/rows/item_short_data_ui.h"

using engine::Ref;
using engine::texts::translate;

// Rows are rebuilt from nothing, so the list always matches what NotesManager reports at the time
// of the call. Without a manager it stays empty.
void QuestManagerUI::LoadNotesUI() {
  engine::destroyChildren(*root_notesList);
  if (!NotesManager::Instance) return;
  std::map<Locations, int> found;
  for (const auto& entry : NotesManager::Instance->GetNotes()) {
    if (!entry.wasFounded) continue;
    const Ref<Note> note = entry.note;
    const std::string place = engine::enumName(note->_categoryLocation);
    engine::log::info("noteClass: " + place);
    // The number counts found notes per place, not per type: operator[] starts a new place at 0,
    // so its first found note gets #1 and the next one #2, even if their types differ. It follows
    // the order of GetNotes(), so it does not identify a note.
    const std::string title = translate("Locations/Titles/" + place) + " (" +
                              translate("Items/NoteTypes/" + engine::enumName(note->_noteType)) +
                              ") #" + std::to_string(++found[note->_categoryLocation]);
    const auto row = engine::spawn(noteItem_Template, root_notesList);
    row->get<ItemShortDataUI>()->Initialize(note->_noteDropPreview, title, 1);
    // Captures note and title by value, because both locals are gone by the time the button is
    // pressed.
    row->get<engine::Button>()->onClick.add(
        this, [this, note, title] { Button_SelectNote(note, title); });
  }
}

// An empty note clears the page and shows a hint instead, which depends on whether the list has
// rows to choose from.
void QuestManagerUI::ShowNoteContent(Ref<Note> note, const std::string& title) {
  for (const auto& image : {img_noteBG, img_noteShadow}) display::show(image, bool(note));
  display::show(tmp_notePages->object().parent(), bool(note));
  // Must be set before UpdatePageState(), which dereferences it.
  noteTemp = note;
  if (!note) {
    const bool hasSome = root_notesList->childCount() > 0;
    tmp_noteTitle->text(translate(hasSome ? "UI/Quests/Choose" : "UI/Quests/Nothing"));
    tmp_noteText->text("");
    return tmp_notePages->text("");
  }
  tmp_noteTitle->text("<u>" + title + "</u>");
  notePages = NotesUI::SplitText(note->_noteText.text(), NotesUI::CHARS_PER_PAGE);
  currentPage = 0;
  if (notePages.empty()) engine::log::error("Note text is empty! Text: " + note->name);
  UpdatePageState();
  if (notesUI) show::menuSound(notesUI->sfx_onShow);
}

void QuestManagerUI::Button_SelectNote(Ref<Note> note, const std::string& title) {
  ShowNoteContent(note, title);
}

// Brings everything on the page in line with currentPage, and is the one place that limits it, so
// callers may overstep.
void QuestManagerUI::UpdatePageState() {
  const int count = int(notePages.size());
  // With 3 pages, stepping on from index 2 gives 3, which is clamped back to 2. With no pages
  // count - 1 is -1, and std::max keeps the upper bound at 0, as std::clamp needs a range that is
  // not reversed.
  currentPage = std::clamp(currentPage, 0, std::max(0, count - 1));
  const Note& note = *noteTemp;
  // Type Note has a single background; the others alternate like an open book, with index 0 on the
  // left and 1 on the right.
  img_noteBG->picture = note._noteType == Note::NoteTypes::Note ? note._noteImageUI
                        : currentPage % 2 == 0                  ? note._noteImageUI_leftPage
                                                                : note._noteImageUI_rightPage;
  tmp_noteText->text(count > 0 ? notePages[std::size_t(currentPage)] : "");
  display::show(btn_notePage_prev, currentPage > 0);
  display::show(btn_notePage_next, currentPage < count - 1);
  tmp_notePages->text(std::to_string(currentPage + 1) + " / " + std::to_string(count));
  const Ref<engine::SceneObject> sheet = &img_noteBG->object();
  // A quick second flip can interrupt the previous punch halfway, so the tween is stopped and the
  // scale reset before the next one starts. Otherwise the sheet could keep a wrong size.
  engine::tween::kill(sheet);
  sheet->localScale(1);
  engine::tween::punchScale(sheet, {0.03f, 0.03f}, 0.15f).ease(engine::Ease::InOutSine);
}

void QuestManagerUI::turnPage(int step) {
  currentPage += step;
  UpdatePageState();
  if (notesUI && !notesUI->sfx_onPageFlip.empty())
    show::menuSound(engine::cosmeticRandom().pick(notesUI->sfx_onPageFlip));
}

void QuestManagerUI::Button_PrevNotePage() { turnPage(-1); }

void QuestManagerUI::Button_NextNotePage() { turnPage(1); }

void QuestManagerUI::frame() {
  if (currentTab != Tabs::NOTES) return;
  const InputDataTriggers& pressed = KeyBinding::Instance->InputData().WasPressed;
  // The visibility that UpdatePageState() gave the buttons doubles as the test for a previous or
  // next page. If both triggers fire in one frame, only the step back counts.
  if (pressed.Btn_L2.triggered() && display::isShown(&btn_notePage_prev->object()))
    Button_PrevNotePage();
  else if (pressed.Btn_R2.triggered() && display::isShown(&btn_notePage_next->object()))
    Button_NextNotePage();
}
