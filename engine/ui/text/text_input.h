#pragma once

#include "engine/ui/control.h"

namespace engine {

// A field for text. A press starts editing; selected by keys or gamepad it waits for Enter or A.
// Tab ends it, also where Enter begins a new line.
class TextInput : public Control {
 public:
  NESTED_ENUM(Content, Any, Whole, Decimal, Email, Password, LettersAndDigits)
  Content content = Content::Any;
  int limit = 0;  // characters; 0: none
  bool readOnly = false, severalLines = false;
  Ref<Label> label, placeholder;
  Event<std::string> onEdited;   // every change
  Event<std::string> onEndEdit;  // Enter or loss of focus, before what took the focus hears of it
  Event<std::string> onSubmit;   // Enter
  Event<> onTab;                 // once the edit has ended

  const std::string& text() const { return text_; }
  void text(std::string value);  // raises onEdited when it differs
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
  void readKeys();  // this frame's, while it is edited
  void readCommand();
  void readCaretKeys();
  void enter();
  void insert(std::string_view typed);
  bool fits(char32_t character) const;  // at the caret
  void eraseNear(int way);
  bool eraseMarked();
  std::string marked() const;
  int next(int place, int way) const;  // the next character's border
  void moveCaret(int place, bool marking);
  void changed();
  void cancel();

  // The label shows a password as dots, and scrolls so that the caret is seen.
  void showText();
  void showCaret();
  int toShown(int place) const;
  int placeUnder(const PointerEvent&) const;

  std::string text_, before_;  // before: as the edit began
  bool editing_ = false;
  int caret_ = 0, mark_ = 0;  // bytes; what lies between them is marked
  double caretMoved_ = 0;
  Vec2 home_;  // of the label
};

}  // namespace engine
