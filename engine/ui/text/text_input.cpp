/*
 * Edits a text by keys and pointer. text_ holds the real text, and caret_ and mark_ are byte
 * offsets into it; the label only shows a copy, made of dots for a password, so offsets must be
 * converted between the two. edit() starts, readKeys() turns the keys of a frame into moves,
 * insertions and erasures, and endEdit() stops and reports. Typing and erasing end in changed(),
 * which refreshes the label before it raises onEdited. TextCursor, a separate graphic beside the
 * label, reads the same offsets to draw the selection and the caret.
 */
#include "engine/ui/text/text_input.h"

#include "engine/core/time.h"
#include "engine/core/types/type.h"
#include "engine/input/devices.h"
#include "engine/input/letters.h"
#include "engine/platform/window.h"
#include "engine/render/batch.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "engine/ui/selection.h"
#include "engine/ui/text/label.h"
#include "engine/ui/tree.h"

COMPONENT(engine::TextInput, content, limit, readOnly, severalLines, label, placeholder, onEdited,
          onEndEdit, onSubmit, text_)

namespace engine {

// Draws the caret and the selection behind the field's letters.
class TextCursor : public Graphic {
 public:
  Ref<TextInput> field;

  TextCursor() { catchesPointer = false; }
  void paint(Painter&) const override;
};

}  // namespace engine

COMPONENT(engine::TextCursor)

namespace engine {

namespace {

constexpr std::string_view hidden = "•";

bool isInside(char c) { return (std::uint8_t(c) & 0xC0) == 0x80; }  // not a character's first byte

bool isEitherHeld(std::string_view left, std::string_view right) {
  return input::keyHeld(left) || input::keyHeld(right);
}

}  // namespace

void TextCursor::paint(Painter& painter) const {
  if (!field || !field->isEditing()) return;
  const Label& label = *field->label;
  // The label gives the caret's rectangles in its own space. It scrolls while this graphic stays,
  // so box() has to add the distance between them.
  Vec2 shift = Vec2(label.object().localPosition()) - Vec2(object().localPosition());
  auto box = [&](Rect r, Colour c) {
    r.x += shift.x, r.y += shift.y;
    auto corner = [&](float x, float y) {
      return Batch::Corner{painter.place.point({x, y}), {}, c};
    };
    painter.batch.quad({corner(r.x, r.y), corner(r.x + r.width, r.y),
                        corner(r.x + r.width, r.y + r.height), corner(r.x, r.y + r.height)});
  };
  int from = field->toShown(std::min(field->caret_, field->mark_)),
      to = field->toShown(std::max(field->caret_, field->mark_));
  // One box per line of the selection.
  for (int at = from; at < to;) {
    // Grows the box while the caret stays at the same height, which means on the same line.
    Rect begin = label.caret(at), end = begin;
    int last = at;
    while (last < to && label.caret(last + 1).y == begin.y) end = label.caret(++last);
    // The least width of 3 makes a selected line feed or empty line visible.
    box({begin.x, begin.y, std::max(end.x - begin.x, 3.f), begin.height}, rgb(0x6A5A92, 0.8f));
    // Moves on by at least one place even if the line ended at once; otherwise the loop would
    // never finish.
    at = std::max(last, at + 1);
  }
  double age = time::unscaledNow() - field->caretMoved_;
  // The caret is on for 0.53 seconds and off for as long. Moves and edits reset caretMoved_, so it
  // is visible right after them.
  if (std::fmod(age, 1.06) >= 0.53) return;
  Rect line = label.caret(field->toShown(field->caret_));
  // Never thinner than a pixel, even if the field is far from the camera.
  float width = std::max(1.5f, painter.pixel);
  box({line.x - width / 2, line.y, width, line.height}, rgb(0xFFE08A));
}

// --- Value ---

void TextInput::created() {
  Control::created();
  if (!label) label = object().getInChildren<Label>(SceneObject::Inactive::Include);
  if (!label) return;
  // Typed tags must show as they are. Parsing would also remove bytes, and the label's offsets
  // would no longer match those of text_.
  label->rich = false;
  home_ = label->get<RectTransform>()->anchored;
  Ref<SceneObject> cursor = createObject("cursor", label->object().parent());
  // Taking over the label's index puts the cursor in front of it in the list of siblings; these
  // are painted in order, so the letters cover the cursor.
  cursor->siblingIndex(label->object().siblingIndex());
  cursor->add<RectTransform>().stretch();
  cursor->add<TextCursor>().field = this;
  showText();
}

// Moves the caret to the end, as the old offsets might lie beyond the new text.
void TextInput::setSilent(std::string value) {
  text_ = std::move(value);
  caret_ = mark_ = int(text_.size());
  showText();
}

void TextInput::text(std::string value) {
  if (value == text_) return;
  setSilent(std::move(value));
  onEdited(text_);
}

void TextInput::changed() {
  caretMoved_ = time::unscaledNow();
  showText();
  onEdited(text_);
}

// --- Editing ---

void TextInput::edit() {
  if (editing_ || readOnly || !isUsable() || !label) return;
  // Comes before expectText(true): a field that is deselected by this ends its own editing with
  // expectText(false), which would otherwise win.
  selection::set(&object());
  editing_ = true;
  before_ = text_;
  caret_ = int(text_.size());
  // The whole text starts out selected, so the first typed letter replaces it.
  mark_ = 0;
  caretMoved_ = time::unscaledNow();
  input::expectText(true);
  showState();
  showText();
}

void TextInput::endEdit() {
  // The flag is cleared first, so a second call, such as from deselected() after Enter, does
  // nothing and onEndEdit is raised once per edit.
  if (!std::exchange(editing_, false)) return;
  input::expectText(false);
  showState();
  showText();
  onEndEdit(text_);
}

void TextInput::cancel() {
  Interface::noteCancel();
  // Raises onEdited if the text had changed; endEdit() then reports the restored text.
  text(before_);
  endEdit();
}

void TextInput::submitted() { edit(); }
void TextInput::deselected() {
  endEdit();
  Control::deselected();
}
// Stops editing without onEndEdit. The typed text is kept.
void TextInput::disabled() {
  if (std::exchange(editing_, false)) input::expectText(false);
  Control::disabled();
}

// --- Pointer ---

int TextInput::placeUnder(const PointerEvent& event) const {
  int shown = label ? label->placeAt(event.position) : 0;
  if (content != Content::Password) return std::min(shown, int(text_.size()));
  int place = 0;
  // Turns bytes of dots into characters and counts these off in the real text. For the password
  // "aé", 6 bytes of dots are 2 characters, and two steps lead to byte 3.
  for (int i = shown / int(hidden.size()); i > 0; --i) place = next(place, 1);
  return place;
}

bool TextInput::pointerPressed(const PointerEvent& event) {
  if (!Control::pointerPressed(event)) return false;
  // The press that starts editing leaves the whole text selected; only a later one places the
  // caret.
  bool wasEditing = editing_;
  edit();
  if (wasEditing) moveCaret(placeUnder(event), false);
  return true;
}
bool TextInput::pointerClicked(const PointerEvent& event) {
  if (event.clicks == 2 && editing_) mark_ = 0, caret_ = int(text_.size());
  return event.button == 0;
}
bool TextInput::dragBegan(const PointerEvent& event) {
  if (!editing_ || event.button != 0) return false;
  PointerEvent start = event;
  // The pointer has already moved when a drag is noticed, so the selection must start where the
  // button went down. dragged() then moves the caret and leaves mark_ there.
  start.position = event.pressedAt;
  moveCaret(placeUnder(start), false);
  return true;
}
void TextInput::dragged(const PointerEvent& event) {
  if (editing_) moveCaret(placeUnder(event), true);
}

// --- Keys ---

int TextInput::next(int place, int direction) const {
  int size = int(text_.size());
  // Steps over the bytes inside a character: from 0 in "é", place 1 is inside and 2 is the next
  // boundary. At the ends of the text, the clamp returns the same place.
  do place += direction;
  while (place > 0 && place < size && isInside(text_[std::size_t(place)]));
  return std::clamp(place, 0, size);
}

void TextInput::moveCaret(int place, bool marking) {
  caret_ = std::clamp(place, 0, int(text_.size()));
  if (!marking) mark_ = caret_;
  caretMoved_ = time::unscaledNow();
  showCaret();
}

std::string TextInput::marked() const {
  int from = std::min(caret_, mark_), to = std::max(caret_, mark_);
  return text_.substr(std::size_t(from), std::size_t(to - from));
}

// Doesn't refresh the label or raise onEdited; callers do so with changed() once their edit is
// complete.
bool TextInput::eraseMarked() {
  if (caret_ == mark_) return false;
  int from = std::min(caret_, mark_);
  text_.erase(std::size_t(from), marked().size());
  caret_ = mark_ = from;
  return true;
}

void TextInput::eraseNear(int direction) {
  // Without a selection, the neighbouring character is marked and then erased like one. Backspace
  // at the start or Delete at the end marks nothing, so no event is raised.
  if (caret_ == mark_) mark_ = next(caret_, direction);
  if (eraseMarked()) changed();
}

bool TextInput::fits(char32_t c) const {
  if (c < 32 || c == 127) return c == '\n' && severalLines;
  if (content == Content::Email) return c != ' ';
  if (content == Content::LettersAndDigits) return c > 127 || std::isalnum(int(c));
  if (content != Content::Whole && content != Content::Decimal) return true;
  // insert() has erased the selection before it asks, so a "-" typed over a selected "-5" is
  // accepted.
  if (c == '-') return caret_ == 0 && !text_.starts_with('-');
  // Allowed even for Whole: otherwise, typing 2.5 would give 25.
  if (c == '.' || c == ',') return text_.find_first_of(".,") == text_.npos;
  return c >= '0' && c <= '9';
}

void TextInput::insert(std::string_view typed) {
  bool erased = eraseMarked(), added = false;
  for (std::size_t at = 0, end; at < typed.size(); at = end) {
    end = at + 1;
    while (end < typed.size() && isInside(typed[end])) ++end;
    std::string_view character = typed.substr(at, end - at);
    // For a character of several bytes, fits() only needs to know that it lies outside ASCII, so
    // one code serves for them.
    char32_t code = character.size() > 1 ? U'\uFFFD' : char32_t(std::uint8_t(character[0]));
    // A refused character is skipped without giving up the rest: pasting "12 345" into a field for
    // whole numbers gives "12345".
    if (!fits(code) || (limit > 0 && texts::length(text_) >= limit)) continue;
    text_.insert(std::size_t(caret_), character);
    caret_ = mark_ = caret_ + int(character.size());
    added = true;
  }
  // Raises one event for the whole insertion, also if the selection was erased but no character
  // fitted.
  if (erased || added) changed();
}

void TextInput::enter() {
  if (severalLines) return insert("\n");
  // onSubmit is raised while isEditing() is still true; onEndEdit follows.
  onSubmit(text_);
  endEdit();
}

void TextInput::readCommand() {
  if (!isEitherHeld("Left Ctrl", "Right Ctrl") && !isEitherHeld("Left GUI", "Right GUI")) return;
  // A password can be pasted, but neither copied nor cut.
  bool mayCopy = content != Content::Password;
  if (input::keyPressed(input::keyPrinting("A"))) mark_ = 0, caret_ = int(text_.size());
  if (input::keyPressed(input::keyPrinting("C")) && mayCopy && caret_ != mark_)
    window::clipboard(marked());
  if (input::keyPressed(input::keyPrinting("X")) && mayCopy && caret_ != mark_) {
    window::clipboard(marked());
    // There is a selection here, so the direction has no effect.
    eraseNear(0);
  }
  if (input::keyRepeated(input::keyPrinting("V"))) insert(window::clipboard());
}

void TextInput::readCaretKeys() {
  bool marking = isEitherHeld("Left Shift", "Right Shift");
  auto go = [&](std::string_view key, int to) {
    if (input::keyRepeated(key)) moveCaret(to, marking);
  };
  go("Left", next(caret_, -1));
  go("Right", next(caret_, 1));
  go("Home", 0);
  go("End", int(text_.size()));
  if (!severalLines) return;
  // Keeps the horizontal position in the line above or below.
  auto step = [&](std::string_view key, float lines) {
    if (!input::keyRepeated(key)) return;
    Rect line = label->caret(caret_);
    // Aims at the middle of the other line, with y up. For a line at 100 with a height of 20, Up
    // gives 130 and Down gives 90.
    Vec2 at{line.x, line.y + line.height * (lines + 0.5f)};
    moveCaret(label->placeAt(label->get<RectTransform>()->toScreen(at)), marking);
  };
  step("Up", 1);
  step("Down", -1);
}

// A slow frame can contain several keys: a command and the next letters, or a word and Enter.
void TextInput::readKeys() {
  if (input::keyPressed("Escape")) return cancel();
  readCommand();
  readCaretKeys();
  if (input::keyRepeated("Backspace")) eraseNear(-1);
  if (input::keyRepeated("Delete")) eraseNear(1);
  // Unlike with Ctrl, the letter of a command with the GUI key also arrives as text.
  const std::string typed = isEitherHeld("Left GUI", "Right GUI") ? "" : input::typed();
  // Must precede Tab and Enter, so that a word typed in the same frame is part of what their
  // events report.
  if (!typed.empty()) insert(typed);
  if (input::keyPressed("Tab")) {
    endEdit();
    return onTab();
  }
  if (input::keyPressed("Return") || input::keyPressed("Keypad Enter")) enter();
}

// --- Look ---

int TextInput::toShown(int place) const {
  if (content != Content::Password) return place;
  // The reverse of placeUnder(): place 3 in "aé" is behind 2 characters, which are 6 bytes of
  // dots.
  return texts::length(std::string_view(text_).substr(0, std::size_t(place))) * int(hidden.size());
}

void TextInput::showText() {
  if (placeholder) placeholder->setEnabled(text_.empty());
  if (!label) return;
  if (content == Content::Password) {
    std::string dots;
    for (int i = texts::length(text_); i > 0; --i) dots += hidden;
    label->text(dots);
  } else {
    label->text(text_);
  }
  // Follows the label's new text, since the caret's position is measured in it.
  showCaret();
}

void TextInput::showCaret() {
  if (!label || !label->object().parent()) return;
  RectTransform& rect = *label->get<RectTransform>();
  Ref<RectTransform> window = label->object().parent()->get<RectTransform>();
  // Undoes the scrolling once editing has ended.
  if (!editing_) rect.anchored = home_;
  if (!editing_ || !window) return;
  Rect seen = window->rect(), line = label->caret(toShown(caret_));
  Vec2 at = Vec2(label->object().localPosition()) + line.min();
  constexpr float margin = 3;
  // Scrolls just far enough to bring the caret inside the margin. If the parent spans 0 to 200 and
  // the caret is at 250, the label moves left by 250 - 200 + 3 = 53 and the caret lands at 197.
  if (at.x > seen.x + seen.width - margin) rect.anchored.x -= at.x - seen.x - seen.width + margin;
  if (at.x < seen.x + margin) rect.anchored.x += seen.x + margin - at.x;
  if (severalLines && at.y < seen.y) rect.anchored.y += seen.y - at.y;
  if (severalLines && at.y + line.height > seen.y + seen.height)
    rect.anchored.y -= at.y + line.height - seen.y - seen.height;
}

}  // namespace engine
