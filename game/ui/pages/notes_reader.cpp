/*
 * Shows a note as single pages or a book as spreads of two, and fades the window in and out.
 * ShowNote() sets the type, starts the opening, splits the text into notePages and lets
 * showPages() fill the labels from currentPage. After that, ChangePage() moves currentPage and
 * calls showPages() again. Hide() starts the closing, and a timer switches the objects off when
 * the fade is over. _isActive tells the two apart, as a note can be opened while the last one is
 * still fading.
 */
#include "game/ui/pages/notes_reader.h"

#include "engine/animation/tween.h"
#include "engine/core/log.h"
#include "engine/core/random.h"
#include "engine/core/types/type.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/split.h"
#include "engine/storage/texts.h"
#include "engine/storage/trimmed.h"
#include "engine/ui/control.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/selection.h"
#include "engine/ui/text/label.h"
#include "game/dungeon/run/game_manager.h"
#include "game/foundation/show.h"
#include "game/ui/kit/display.h"
#include "game/ui/kit/text_helpers.h"
#include "game/ui/kit/window_layer.h"
#include "game/ui/popups/notifications_manager.h"

COMPONENT(NotesUI, UI_root, img_BG, img_shadow, img_body, label_note, label_note_2, btn_close,
          btn_prev, btn_next, sfx_onShow, sfx_onHide, sfx_onPageFlip, UI_SIZE_PAGE, UI_SIZE_BOOK,
          LABEL_1_POS_NOTE, LABEL_1_POS_BOOK, LABEL_2_POS_BOOK, ChangePage, Hide)

using engine::Colour;
using engine::Ref;
using engine::Vec2;
namespace texts = engine::texts;
namespace tween = engine::tween;

namespace {

constexpr Colour clear{0, 0, 0, 0};

void fade(const Ref<engine::Graphic>& part, Colour from, Colour to, float seconds) {
  // An earlier fade may still run if a note is opened during closing, and two tweens would fight
  // over the colour.
  tween::kill(part);
  part->colour = from;
  tween::colour(part, to, seconds);
}

void slide(const Ref<engine::RectTransform>& rect, Vec2 from, Vec2 to, float seconds) {
  tween::kill(rect);
  rect->anchored = from;
  tween::anchored(rect, to, seconds);
}

void changeScreen(GameManager::ScreenStates state) {
  if (GameManager::Instance) GameManager::Instance->ChangeState(state);
}

void finish(std::vector<std::string>& pages, std::string& page) {
  // Blank pages are dropped, so blank lines alone never make a page. The buffer is emptied in
  // either case.
  if (!texts::isBlank(page)) pages.emplace_back(texts::trimmed(page));
  page.clear();
}

}  // namespace

// --- Pages ---

std::vector<std::string> NotesUI::SplitText(const std::string& text, int maxCharsPerPage) {
  std::vector<std::string> pages;
  std::string page;
  for (const std::string& paragraph : texts::split(text, '\n')) {
    const int length = texts::length(paragraph);
    // Whole paragraphs are gathered while they fit. With a limit of 100 and paragraphs of 60, 30
    // and 20, the first two fill 92 with their line breaks, and the third starts a new page. A
    // paragraph over the limit also ends the current page here, which keeps its parts in order.
    if (texts::length(page) + length > maxCharsPerPage) finish(pages, page);
    if (length > maxCharsPerPage)
      for (std::string& part : SplitLongParagraph(paragraph, maxCharsPerPage))
        pages.push_back(std::move(part));
    else
      page += paragraph + "\n";
  }
  finish(pages, page);
  return pages;
}

std::vector<std::string> NotesUI::SplitLongParagraph(const std::string& paragraph, int maxChars) {
  std::vector<std::string> pages;
  std::string page;
  for (const std::string& word : texts::split(paragraph, ' ')) {
    // Repeated spaces yield empty words, which are skipped, so they shrink to one space.
    if (word.empty()) continue;
    // The 1 is for the space after the word. With a limit of 10, "alpha " takes 6, and "beta"
    // would make it 11, so it goes to the next page. A word longer than the limit is not cut but
    // gets a page to itself.
    if (texts::length(page) + texts::length(word) + 1 > maxChars) finish(pages, page);
    page += word + " ";
  }
  finish(pages, page);
  return pages;
}

// --- Opening and closing ---

void NotesUI::created() {
  // The colours must be read before the first fade, which overwrites them; each opening fades back
  // to these.
  defColor_bg = img_BG->colour;
  defColor_shadow = img_shadow->colour;
  defColor_body = img_body->colour;
  defColor_text = label_note->colour;
  display::show(img_BG, false);
  display::show(UI_root, false);
  label_note->text("");
}

void NotesUI::ShowNote(Ref<Note> note) {
  img_body->picture = note->_noteImageUI;
  ShowNote(note->_noteText.text(), note->_noteType);
}

void NotesUI::ShowNote(const std::string& note, Note::NoteTypes type) {
  // Set first, because ShowNoteUI() and showPages() choose their layout by it.
  noteType = type;
  const bool isBook = type == Note::NoteTypes::Book;
  UI_root->size = isBook ? UI_SIZE_BOOK : UI_SIZE_PAGE;
  label_note->get<engine::RectTransform>()->anchored = isBook ? LABEL_1_POS_BOOK : LABEL_1_POS_NOTE;
  label_note_2->get<engine::RectTransform>()->anchored = LABEL_2_POS_BOOK;
  ShowNoteUI();
  notePages = SplitText(note, CHARS_PER_PAGE);
  currentPage = 0;
  // The window still opens, with an empty label and the close button, so the player can leave it.
  if (notePages.empty()) engine::log::error("Note text is empty! Text: " + note);
  // Must precede showPages(), which may give this button the focus.
  display::show(btn_close, true);
  showPages();
  changeScreen(GameManager::ScreenStates::OTHER);
}

void NotesUI::ShowNoteUI() {
  constexpr float seconds = 0.4f;
  const bool isBook = noteType == Note::NoteTypes::Book;
  // Also tells a closing timer that is still pending to leave the window alone.
  _isActive = true;
  display::show(UI_root, true);
  display::show(img_BG, true);
  display::show(label_note_2, isBook);
  slide(UI_root, defPos_root + Vec2{0, 80}, defPos_root, 0.65f);
  fade(img_BG, clear, defColor_bg, seconds);
  fade(img_shadow, clear, defColor_shadow, seconds);
  fade(img_body, clear, defColor_body, seconds);
  fade(label_note, clear, defColor_text, seconds);
  if (isBook) fade(label_note_2, clear, defColor_text, seconds);
  for (const auto& page : {label_note, label_note_2})
    page->get<TextCurveWarp>()->setEnabled(isBook);
  show::menuSound(sfx_onShow);
  get<WindowLayer>()->setEnabled(true);
}

void NotesUI::Hide() {
  constexpr float seconds = 0.3f;
  if (!_isActive) return;
  // The flag is cleared as it is read, so the message appears once and not after every later note.
  if (std::exchange(needShowNotification, false) && NotificationsManager::Instance)
    NotificationsManager::Instance->ShowMessage(NotificationsManager::PenMessages::writeNote, "",
                                                {1, 1, 1, 1}, {}, 1);
  _isActive = false;
  get<WindowLayer>()->setEnabled(false);
  slide(UI_root, defPos_root, defPos_root + Vec2{0, 70}, seconds);
  fade(img_shadow, defColor_shadow, clear, seconds);
  fade(label_note, defColor_text, clear, seconds);
  // The second label is active only for books, so its state tells whether it needs fading.
  if (label_note_2->object().isActive()) fade(label_note_2, defColor_text, clear, seconds);
  fade(img_BG, defColor_bg, clear, seconds);
  fade(img_body, defColor_body, clear, seconds);
  later(
      "hidden", seconds,
      [this] {
        if (_isActive) return;  // another note was opened meanwhile
        display::show(img_BG, false);
        display::show(UI_root, false);
      },
      engine::Clock::Real);
  // Hidden at once rather than after the fade, so nothing can be pressed on a closing note.
  for (const auto& button : {btn_close, btn_prev, btn_next}) display::show(button, false);
  changeScreen(GameManager::ScreenStates::GAME);
  show::menuSound(sfx_onHide);
}

void NotesUI::ShowTestNote() {
  ShowNote(texts::translate("Library/Notes/RatsLair_" +
                            std::to_string(engine::random().rangeInclusive(1, 6))),
           Note::NoteTypes::Note);
}

// --- Reading ---

void NotesUI::showPages() {
  const int count = int(notePages.size()), shown = noteType == Note::NoteTypes::Book ? 2 : 1;
  // Past the end it returns an empty text, which leaves the right side of a book's last spread
  // blank when the number of pages is odd.
  const auto page = [&](int i) { return i < count ? notePages[std::size_t(i)] : std::string(); };
  label_note->text(page(currentPage));
  if (shown == 2) label_note_2->text(page(currentPage + 1));
  display::show(btn_prev, currentPage > 0);
  // A book with 5 pages has spreads at 0, 2 and 4: at 2 there is more to come, as 2 < 3, and at 4
  // there isn't.
  display::show(btn_next, currentPage < count - shown);
  // The key that opened the note also turns the pages, and finally closes it.
  const auto& onward = btn_next->object().isActive() ? btn_next : btn_close;
  get<WindowLayer>()->firstSelected = &onward->object();
  engine::selection::set(&onward->object());
}

void NotesUI::ChangePage(bool next) {
  const int step = noteType == Note::NoteTypes::Book ? 2 : 1;
  currentPage =
      std::clamp(currentPage + (next ? step : -step), 0, std::max(0, int(notePages.size()) - 1));
  showPages();
  if (!sfx_onPageFlip.empty()) show::menuSound(engine::cosmeticRandom().pick(sfx_onPageFlip));
}

void NotesUI::frame() {
  const auto layer = get<WindowLayer>();
  const bool listens = _isActive && WindowLayer::wasRead();
  // Set anew in each frame, so that the back key closes the note only while it is open.
  layer->backButton = listens ? btn_close : nullptr;
  if (!listens || !layer->isInnermost()) return;
  const InputDataTriggers& pressed = layer->pressed();
  // The buttons' visibility marks the first and last page, so the keys obey the same limits as the
  // buttons.
  if ((pressed.Btn_Left.triggered() || pressed.Btn_L2.triggered()) && btn_prev->object().isActive())
    ChangePage(false);
  else if ((pressed.Btn_Right.triggered() || pressed.Btn_R2.triggered()) &&
           btn_next->object().isActive())
    ChangePage(true);
}
