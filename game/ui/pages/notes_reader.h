#pragma once

#include <string>
#include <vector>

#include "engine/core/component.h"
#include "game/flow/notes.h"

// Shows a note that the hero has found: as a single page, or as a book with two open pages.
class NotesUI : public engine::Component {
 public:
  static constexpr int CHARS_PER_PAGE = 400;

  engine::Ref<engine::RectTransform> UI_root;
  engine::Ref<engine::Image> img_BG, img_shadow, img_body;
  engine::Ref<engine::Label> label_note, label_note_2;  // left or only page; right page
  engine::Ref<engine::Button> btn_close, btn_prev, btn_next;
  engine::Ref<engine::Sound> sfx_onShow, sfx_onHide;
  std::vector<engine::Ref<engine::Sound>> sfx_onPageFlip;
  engine::Vec2 UI_SIZE_PAGE{500, 700};
  engine::Vec2 UI_SIZE_BOOK{1050, 700};
  engine::Vec2 LABEL_1_POS_NOTE{0, 0};
  engine::Vec2 LABEL_1_POS_BOOK{-205, 30};
  engine::Vec2 LABEL_2_POS_BOOK{190, 30};

  bool needShowNotification = false;  // when the note is closed

  bool IsActive() const { return _isActive; }
  void ShowNote(engine::Ref<Note> note);
  void ShowNote(const std::string& note, Note::NoteTypes noteType);
  void ShowNoteUI();
  void ChangePage(bool next);
  void Hide();
  void ShowTestNote();

  // Splits at line breaks, or at spaces if a paragraph is too long for a page. A page can still be
  // too long if it has a single, very long word.
  static std::vector<std::string> SplitText(const std::string& text, int maxCharsPerPage);
  static std::vector<std::string> SplitLongParagraph(const std::string& paragraph, int maxChars);

  void created() override;
  void frame() override;

 private:
  void showPages();

  bool _isActive = false;
  engine::Colour defColor_bg, defColor_shadow, defColor_body, defColor_text;
  engine::Vec2 defPos_root;
  std::vector<std::string> notePages;
  int currentPage = 0;  // index of the left page
  Note::NoteTypes noteType{};
};
