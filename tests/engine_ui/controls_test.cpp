/*
 * Drives buttons, toggles, sliders, text fields, scroll views and labels with simulated mouse,
 * touch and keyboard input, and checks their values and the order of their events. Handlers write
 * into a diary that `read` returns, much as a player would notice the events one after another.
 * Simulated input takes effect when a frame runs, so tests that send several inputs before one
 * frame check that none is lost. The last two tests paint labels into a batch and look at the
 * vertices directly.
 */
#include "support.h"

#include <SDL_keyboard.h>

#include "engine/assets/resources.h"
#include "engine/core/time.h"
#include "engine/input/letters.h"
#include "engine/render/batch.h"
#include "engine/render/picture.h"
#include "engine/ui/dropdown.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/slider.h"
#include "engine/ui/text/text_input.h"

using namespace engine;

class Controls : public InterfaceTest {
 protected:
  // Builds a text field with a label as its child and writes its three events into the diary under
  // the field's name. The label exists before the `TextInput` is added, and tests read
  // `input.label` without setting it themselves.
  TextInput& field(const std::string& name, Rect place) {
    auto object = box(name, place);
    auto label = box("label", {0, 0, place.width, place.height}, object);
    label->add<Label>();
    auto& input = object->add<TextInput>();
    input.onEdited.add(&input, [this, name](std::string t) { note(name + " edited " + t); });
    input.onEndEdit.add(&input, [this, name](std::string t) { note(name + " ended " + t); });
    input.onSubmit.add(&input, [this, name](std::string t) { note(name + " submitted " + t); });
    return input;
  }
};

// Handlers are called while the value is being set, and only if it is different.
TEST_F(Controls, tellOfNewValuesOnce) {
  auto& toggle = control<Toggle>("toggle", {0, 0, 50, 50});
  auto& slider = control<Slider>("slider", {0, 0, 50, 50});
  auto& dropdown = control<Dropdown>("dropdown", {0, 0, 50, 50});
  dropdown.options = {"a", "b", "c"};
  slider.most = 10;
  slider.wholeNumbers = true;
  toggle.onChanged.add(&toggle, [this](bool on) { note(on ? "on" : "off"); });
  slider.onChanged.add(&slider, [this](float v) { note("slid to " + std::to_string(int(v))); });
  dropdown.onChanged.add(&dropdown, [this](int v) { note("chose " + std::to_string(v)); });

  toggle.value(true), toggle.value(true);
  // 3.4 is rounded to 3, so setting 3 afterwards is no change and tells nobody. 99 is cut to the
  // slider's `most`, 10.
  slider.value(3.4f), slider.value(3), slider.value(99);
  // There are three options, so 7 is out of range and causes no second event.
  dropdown.value(2), dropdown.value(7);
  EXPECT_EQ(read(), (Diary{"on", "slid to 3", "slid to 10", "chose 2"}));
  toggle.setSilent(false), slider.setSilent(1), dropdown.setSilent(1);
  EXPECT_EQ(read(), Diary{});
  EXPECT_EQ(slider.value(), 1);
}

TEST_F(Controls, canBeDestroyedByTheirOwnEvents) {
  // Both buttons lie in the same place. The later one is on top and gets the first click; the
  // other can be hit once that one is gone.
  auto &button = control<Button>("button", {0, 0, 50, 50}),
       &next = control<Button>("next", {0, 0, 50, 50});
  auto& toggle = control<Toggle>("toggle", {100, 0, 50, 50});
  auto& input = field("field", {200, 0, 50, 50});
  // The name is written down before the control is destroyed, while the object can still be asked
  // for it.
  auto end = [this](Control& c) { note(c.object().name), destroy(Ref<SceneObject>(&c.object())); };
  button.onClick.add(&button, [&] { end(button); });
  next.onClick.add(&next, [&] { end(next); });
  toggle.onChanged.add(&toggle, [&](bool) { end(toggle); });
  input.onEndEdit.add(&input, [&](std::string) { end(input); });
  click({210, 10});
  // There are more clicks than controls left, so some land where a control has just been destroyed
  // and must do nothing.
  for (int x : {110, 110, 10, 10, 10}) click({float(x), 10});
  EXPECT_EQ(read(), (Diary{"field ended ", "field", "toggle", "next", "button"}));
}

TEST_F(Controls, oneToggleOfAGroupIsOn) {
  Toggle* toggles[] = {&control<Toggle>("a", {0, 0, 50, 50}),
                       &control<Toggle>("b", {60, 0, 50, 50}),
                       &control<Toggle>("c", {120, 0, 50, 50})};
  for (Toggle* t : toggles) t->group = "tabs";
  click({10, 10});
  click({130, 10});
  click({130, 10});  // the selected one stays selected
  EXPECT_FALSE(toggles[0]->value());
  EXPECT_TRUE(toggles[2]->value());
}

TEST_F(Controls, aTextFieldEndsItsEditBeforeAnotherControlHearsOfThePress) {
  auto& name = field("name", {0, 0, 200, 30});
  auto& button = control<Button>("button", {0, 100, 200, 30});
  button.onClick.add(&button, [this] { note("clicked"); });
  // The interface has to work while the game is paused.
  time::scale(0);
  SDL_StopTextInput();  // as on systems with an on-screen keyboard
  click({50, 10});
  EXPECT_TRUE(SDL_IsTextInputActive());
  type("Änne");
  EXPECT_EQ(name.text(), "Änne");
  click({50, 110});
  // The press on the button first ends the edit, so a click handler can already rely on the
  // finished text.
  EXPECT_EQ(read(), (Diary{"name edited Änne", "name ended Änne", "clicked"}));

  click({50, 10});
  key("Backspace");  // deletes everything, because all text was selected
  key("Return");
  EXPECT_EQ(read(), (Diary{"name edited ", "name submitted ", "name ended "}));
  EXPECT_FALSE(name.isEditing());

  click({50, 10});
  type("x");
  key("Escape");
  // Escape gives back the text from before the edit, which was empty here, and drops the "x".
  EXPECT_EQ(name.text(), "");
  read();
  click({50, 10});
  type("y");
  // Switching the field off in the middle of an edit ends the edit without an event, and so does
  // destroying it below. That's why the diary holds nothing but the typed "y".
  name.object().setActive(false);
  name.object().setActive(true);
  click({50, 10});
  destroy(Ref<SceneObject>(&name.object()));
  frames();
  EXPECT_EQ(read(), Diary{"name edited y"});
}

TEST_F(Controls, aTextFieldLosesNothingInASlowFrame) {
  auto& input = field("f", {0, 0, 200, 30});
  input.setSilent("old");
  input.edit();
  // Starting an edit selects the whole text. This key removes the selection, so that only a
  // working select-all lets "new" replace "old".
  key("End");
  // The keys go down and up again without a frame between them, as happens when a frame takes
  // long. The shortcut must still count.
  for (const char* down : {"Left Ctrl", "A"}) input::fake::key(down, true);
  for (const char* up : {"A", "Left Ctrl"}) input::fake::key(up, false);
  type("new");
  EXPECT_EQ(input.text(), "new");
  for (const char* down : {"Left GUI", "A"}) input::fake::key(down, true);
  // The letter arrives while the command key is held, so it belongs to the shortcut and must not
  // be typed.
  type("a");
  for (const char* up : {"A", "Left GUI"}) input::fake::key(up, false);
  frames();
  EXPECT_EQ(input.text(), "new");
  key("End");
  // Return and the text after it come together. The letters still get into the field before the
  // edit ends.
  input::fake::key("Return", true);
  type("er");
  EXPECT_EQ(input.text(), "newer");
  EXPECT_FALSE(input.isEditing());
}

// On French keyboards, A and Q are swapped.
TEST_F(Controls, aTextFieldObeysTheLettersOnTheKeys) {
  auto& input = field("f", {0, 0, 200, 30});
  input::fake::keyPrinting("A", "Q");
  input.setSilent("old");
  input.edit();
  // Select-all follows the printed letter. With the key named A nothing is selected and "x" is
  // added to "old"; with the key named Q the whole text is selected and "x" replaces it.
  const struct { const char *command, *text; } cases[] = {{"A", "oldx"}, {"Q", "x"}};
  for (const auto& [command, text] : cases) {
    key("End");
    for (const char* down : {"Left Ctrl", command}) input::fake::key(down, true);
    for (const char* up : {command, "Left Ctrl"}) input::fake::key(up, false);
    type("x");
    EXPECT_EQ(input.text(), text) << command;
  }
}

TEST_F(Controls, aTextFieldTakesWhatFits) {
  using Content = TextInput::Content;
  const struct {
    Content content;
    // 0 means no limit. Otherwise it counts characters, not bytes: three of the five Cyrillic
    // letters stay, although each takes two bytes in UTF-8.
    int limit;
    const char *typed, *text;
  } cases[] = {{Content::Whole, 0, "-1a2.3-", "-12.3"}, {Content::Decimal, 0, "1,5.2x", "1,52"},
               {Content::Email, 0, "a b@c", "ab@c"},    {Content::Any, 3, "жжжжж", "жжж"},
               {Content::Any, 0, "a\nb", "ab"},         {Content::Password, 0, "ab", "ab"}};
  for (const auto& c : cases) {
    auto& input = field("f", {0, 0, 200, 30});
    input.content = c.content;
    input.limit = c.limit;
    input.edit();
    type(c.typed);
    EXPECT_EQ(input.text(), c.text);
    if (c.content == Content::Password) {
      // Just the label shows dots; `text()` still returns what was typed.
      EXPECT_EQ(input.label->text(), "••");
    }
    destroy(Ref<SceneObject>(&input.object()));
  }
}

TEST_F(Controls, aCaretMovesByCharacters) {
  auto& input = field("f", {0, 0, 200, 30});
  // The middle letter has two bytes in UTF-8. Two steps left from the end must pass it as a whole
  // and stop behind "a", and Delete must remove both bytes.
  input.setSilent("aжb");
  input.edit();
  key("End");
  key("Left");
  key("Left");
  type("1");
  EXPECT_EQ(input.text(), "a1жb");
  key("Delete");
  EXPECT_EQ(input.text(), "a1b");
}

TEST_F(Controls, aListScrollsByWheelAndFinger) {
  auto view = box("view", {0, 0, 100, 100});
  auto content = box("content", {0, -200, 100, 300}, view);
  auto& scroll = view->add<ScrollView>();
  scroll.content = content->get<RectTransform>();
  scroll.inertia = false;
  auto& button = control<Button>("row", {0, 200, 100, 100}, content);
  button.onClick.add(&button, [this] { note("clicked"); });
  frames();
  // The content is 300 high and the view 100, so 200 can be scrolled. 1 is the top and 0 the
  // bottom.
  EXPECT_FLOAT_EQ(scroll.value().y, 1);
  input::fake::mouseMove({50, 50});
  input::fake::wheel(-1);
  frames();
  EXPECT_FLOAT_EQ(scroll.value().y, 0.7f);

  input::fake::touch(1, {50, 60}, true);
  frames();
  input::fake::touch(1, {50, 100}, true);
  frames();
  input::fake::touch(1, {50, 100}, false);
  frames(2);
  // The finger moved by 40, and 40 / 200 = 0.2 leads from 0.7 to 0.5. Inertia is off, so nothing
  // is added after the finger is lifted.
  EXPECT_FLOAT_EQ(scroll.value().y, 0.5f);
  EXPECT_EQ(read(), Diary{}) << "a drag is no click";
  scroll.value({1, 0});
  scroll.show(*button.get<RectTransform>());
  EXPECT_FLOAT_EQ(scroll.value().y, 1);

  control<Button>("lower row", {0, 80, 100, 40}, content);
  // The lower row begins at 80 in the content. With 20 of room below it the view's lower edge
  // comes to 60, and 60 / 200 = 0.3.
  scroll.selectionRoom = 20;
  selection::set(&button.object());
  key("Down");
  frames();
  EXPECT_FLOAT_EQ(scroll.value().y, 0.3f);

  for (const bool isStopped : {true, false}) {
    scroll.value({1, 1});
    scroll.glideTo({1, 0}, 5);
    frames(3);
    const float underway = scroll.value().y;
    // The glide covers 0.1 a frame here, so it is at 0.7 after three frames and would reach 0
    // within the next ten.
    EXPECT_NEAR(underway, 0.7f, 0.01f);
    // A small turn of the wheel ends the glide and moves the list by its own share: a full notch
    // is 0.3, so this one is 0.03.
    if (isStopped) input::fake::wheel(-0.1f);
    frames(10);
    EXPECT_NEAR(scroll.value().y, isStopped ? underway - 0.03f : 0, 0.01f);
  }

  scroll.value({1, 0});
  auto rect = content->get<RectTransform>();
  // The content shrinks from 300 to 40 and is now lower than the view. It must come back to the
  // view's upper edge, at 100, instead of staying out of sight.
  rect->size.y -= 260;  // removes the end, which was visible
  rect->anchored.y += 260;
  frames(2);
  EXPECT_FLOAT_EQ(rect->onScreen().y + rect->onScreen().height, 100);
}

// Registers a function that makes the picture, so that labels can find it by the name in their
// sprite tag.
static void offerGem() {
  resources::registerAsset("art/gem", "engine::Picture", []() -> Asset* {
    auto* gem = new Picture;
    gem->drawn = {0.25f, 0.5f, 0.5f, 0.25f};  // relative to its frame
    gem->page = 0;
    return gem;
  });
}

TEST_F(Controls, cutALongTextOffInsideThem) {
  offerGem();
  Label& label = control<Label>("text", {0, 0, 100, 20});
  std::string gems;
  for (int i = 0; i < 20; ++i) gems += "<sprite=gem>";
  label.text(gems);
  // Without wrapping, the twenty pictures form one line that is too long for the label and has to
  // be cut.
  label.wrap = false;
  label.overflow = Label::Overflow::Ellipsis;
  // The alignment decides on which side a line that is too long would stick out, so both edges are
  // checked for all three.
  for (const auto align : {Label::Align::Left, Label::Align::Centre, Label::Align::Right}) {
    label.align = align;
    Batch batch;
    Painter painter{batch, {}, {0, 0, 100, 20}};
    label.paint(painter);
    // A picture takes four vertices, so at least three quads must be left. An empty batch would
    // pass the check below without showing anything.
    EXPECT_GE(batch.vertices().size(), 12u);
    for (const Batch::Vertex& v : batch.vertices())
      EXPECT_TRUE(v.at.x >= 0 && v.at.x <= 100) << v.at.x << " if aligned " << int(align);
  }
}

// The texture has other pictures beside this one.
TEST_F(Controls, drawOnlyWhatASmallPictureHas) {
  offerGem();
  Label& label = control<Label>("text", {0, 0, 100, 20});
  label.text("<sprite=gem>");
  Batch batch;
  Painter painter{batch, {}, {0, 0, 100, 20}};
  label.paint(painter);
  ASSERT_EQ(batch.vertices().size(), 4u);
  for (const Batch::Vertex& v : batch.vertices()) {
    // The picture fills half of its frame's width, from 0.25 to 0.75. A quad over the whole frame
    // would need `uv.x` from -0.5 to 1.5 and show its neighbours, so the quad has to shrink
    // instead.
    EXPECT_TRUE(v.uv.x == 0 || v.uv.x == 1) << v.uv.x;
    EXPECT_TRUE(v.uv.y == 0 || v.uv.y == 1) << v.uv.y;
  }
}
