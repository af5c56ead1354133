#pragma once

#include "engine/ui/control.h"

namespace engine {

// A text field. A press starts editing. If it is selected by keys or gamepad, Enter or A does. Tab
// ends editing, even if Enter starts a new line.
class TextInput : public Control {
 public:
  NESTED_ENUM(Content, Any, Whole, Decimal, Email, Password, LettersAndDigits)
  Content content = Content::Any;
  int limit = 0;  // in characters; 0: none
  bool readOnly = false, severalLines = false;
  Ref<Label> label, placeholder;
  Event<std::string> onEdited;   // after every change
  Event<std::string> onEndEdit;  // after editing, but before another control is selected
  Event<std::string> onSubmit;   // after Enter
  Event<> onTab;                 // after Tab has ended editing

  const std::string& text() const { return text_; }
  void text(std::string value);  // raises onEdited if it changes
  void setSilent(std::string value);
  bool isEditing() const { return editing_; }
  void edit();
  void endEdit();

  void submitted() override;
  void deselected() override;
  bool pointerPressed(const PointerEvent&) override;
  bool pointerClicked(const PointerEvent&) override;
  bool dragBegan(const PointerEvent&) override;
  void dragged(const PointerEvent&) override;
  void created() override;
  void disabled() override;
  bool showsFocus() const override { return editing_ || Control::showsFocus(); }

 private:
  friend struct Interface;
  friend class TextCursor;
  void readKeys();  // handles this frame's keys while editing
  void readCommand();
  void readCaretKeys();
  void enter();
  void insert(std::string_view typed);
  bool fits(char32_t character) const;  // whether it may be inserted at the caret
  void eraseNear(int direction);
  bool eraseMarked();
  std::string marked() const;
  int next(int place, int direction) const;  // the next or previous boundary between characters
  void moveCaret(int place, bool marking);
  void changed();
  void cancel();

  // The label shows dots for a password, and scrolls to keep the caret visible.
  void showText();
  void showCaret();
  int toShown(int place) const;
  int placeUnder(const PointerEvent&) const;

  std::string text_, before_;  // `before_`: when editing started
  bool editing_ = false;
  int caret_ = 0, mark_ = 0;  // byte offsets; the text between them is selected
  double caretMoved_ = 0;
  Vec2 home_;  // original position of the label
};

}  // namespace engine
