// The controls of the map editor's forms, used by mouse and keyboard on a page that shows them all.
#include <gtest/gtest.h>

#include "engine/core/log.h"
#include "engine/scene/game.h"
#include "engine/scene/scene.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/selection.h"
#include "engine/ui/text/label.h"
#include "engine/ui/text/text_input.h"
#include "engine/ui/widgets/combo_box.h"
#include "game/editor/forms/colour_picker.h"
#include "game/editor/forms/confirm_popup.h"
#include "game/editor/forms/form_numbers.h"
#include "game/editor/forms/form_window.h"
#include "game/editor/rows/button_row.h"
#include "game/sandbox/forms_page.h"
#include "tests/visitor.h"

using engine::Ref, engine::SceneObject, engine::Vec2;
using Form = InEditor_UI_DynamicEditorFormWindow;
using Number = InEditor_DynamicFormNumberSpec;

// Each test starts with a fresh game in which the scene has run half a second, and with thing 0
// shown in the form.
class EditorForms : public testing::Test {
 protected:
  engine::Game game{{.content = "content", .baked = "baked", .headless = true}};
  Visitor author{Visitor::With::Mouse};
  Ref<FormsPage> page;

  EditorForms() {
    engine::scenes::load("sandbox_forms");
    game.run(0.5);
    page = engine::findFirst<FormsPage>();
  }
  // Runs after each test, so a logged error fails even a test whose own expectations held.
  ~EditorForms() override { EXPECT_EQ(engine::log::count(engine::log::Level::Error), 0); }

  FormsPage::Thing& thing(int index) { return page->things.at(std::size_t(index)); }

  // Returns the form's row with this label.
  Ref<SceneObject> row(const std::string& label) const {
    for (const SceneObject* row : page->thing->FormRowsRoot()->children())
      for (const auto& text : row->getAllInChildren<engine::Label>())
        if (text->text() == label) return const_cast<SceneObject*>(row);
    ADD_FAILURE() << "no row " << label;
    return {};
  }
  template <class Part>
  Part& in(const std::string& label) const {
    return *row(label)->getInChildren<Part>();
  }
  void click(const engine::Component& part) {
    const auto rect = part.get<engine::RectTransform>();
    // Scrolls the control into view and lets a frame pass before its place is read, since
    // scrolling moves it and the click goes to that place.
    page->thing->object().getInChildren<engine::ScrollView>()->show(*rect);
    game.frame();
    author.point(rect->onScreen().centre());
    game.run(0.4);
  }
  void type(const std::string& label, const std::string& text) {
    // Replaces the whole text and leaves the field in edit; ending the edit, by Tab or a click
    // elsewhere, is left to the caller.
    click(in<engine::TextInput>(label));
    author.press("Backspace");  // deletes everything, because all text was selected
    author.type(text);
  }
};

TEST_F(EditorForms, keepWhatIsTypedWhenOneClicksElsewhere) {
  type("Name", "Lich");
  author.use("toolbar");  // not a control
  EXPECT_EQ(thing(0).name, "Lich");
  type("Notes", "Sleeps");
  author.press("Return");
  author.type("long");
  author.press("Tab");
  EXPECT_EQ(thing(0).notes, "Sleeps\nlong");

  // The click on the combo box ends the edit of Name, and the choice then refills the rows with
  // thing 1. The typed name has to be stored before that, or it would be lost or land in the other
  // object.
  type("Name", "Lich King");
  click(in<engine::ComboBox>("Thing"));  // shows another object in the same rows
  author.use("Item 1: Throne guard");
  EXPECT_EQ(page->shown, 1);
  EXPECT_EQ(thing(0).name, "Lich King");
  EXPECT_EQ(thing(1).name, "Throne guard");
  EXPECT_EQ(in<engine::TextInput>("Name").text(), "Throne guard");
}

TEST_F(EditorForms, holdNumbersInTheirRange) {
  // Level is held between 1 and 100: 500 becomes 100, -3 becomes 1, and 2x7 loses its letter and
  // reads 27. The field must show the corrected number too.
  const struct {
    const char *typed, *shown;
    int level;
  } cases[] = {{"500", "100", 100}, {"-3", "1", 1}, {"", "1", 1}, {"2x7", "27", 27}};
  for (const auto& [typed, shown, level] : cases) {
    type("Level", typed);
    author.press("Return");
    EXPECT_EQ(in<engine::TextInput>("Level").text(), shown) << typed;
    EXPECT_EQ(thing(0).level, level) << typed;
  }
  type("Size", "1,5");
  author.press("Return");
  EXPECT_EQ(in<engine::TextInput>("Size").text(), "1.5");
  EXPECT_EQ(thing(0).size, 1.5);
}

TEST_F(EditorForms, changeAnIdentifierOnPurpose) {
  // Button 0 starts the edit and, pressed again, submits it; button 1 drops it.
  const auto press = [&](int button) {
    click(*row("Identifier")->getAllInChildren<engine::Button>()[std::size_t(button)]);
  };
  press(0);  // the pen: the text can now be edited
  author.press("Backspace");
  author.type(" rat_1 ");
  press(0);  // refused, because another object has this id
  EXPECT_EQ(thing(0).id, "boss_1");
  // A refusal leaves the typed text to be corrected, spaces included, although the comparison with
  // the other ids ignored them.
  EXPECT_EQ(in<engine::TextInput>("Identifier").text(), " rat_1 ");
  author.type("");
  press(1);
  EXPECT_EQ(in<engine::TextInput>("Identifier").text(), "boss_1");

  // The same with keys only.
  engine::selection::set(&row("Identifier")->getInChildren<engine::Button>()->object());
  // Return on the pen opens the text for editing, and Return in the text submits it. The id is
  // stored without its spaces and the field locks again.
  author.press("Return");
  author.press("Backspace");
  author.type(" lich ");
  author.press("Return");
  EXPECT_EQ(thing(0).id, "lich");
  EXPECT_TRUE(in<engine::TextInput>("Identifier").readOnly);
}

TEST_F(EditorForms, changeNothingWhenOneOnlyLooks) {
  thing(0).size = 1.23456;  // more decimals than the field shows
  // Fills the rows again, so that the field holds the shortened number. Leaving it unedited must
  // not write that number back over 1.23456.
  page->ShowThing();
  const auto before = page->things;
  for (const char* label : {"Faction", "Thing", "Is it night?"}) {
    const engine::ComboBox& box = in<engine::ComboBox>(label);
    click(box);
    EXPECT_TRUE(box.isOpen()) << label;
    author.back();
    EXPECT_FALSE(box.isOpen()) << label;
  }
  EXPECT_EQ(in<engine::ComboBox>("Is it night?").text(), "true");
  for (const char* label : {"Name", "Notes", "Level", "Size"}) {
    click(in<engine::TextInput>(label));
    author.press("Tab");
  }
  click(*row("Colour")->getInChildren<engine::Button>());
  author.use("picker/Btn_Close");
  EXPECT_EQ(page->things, before);
}

TEST_F(EditorForms, leaveTheKeysWhereTheyWere) {
  engine::selection::set(&in<engine::ComboBox>("Thing").object());
  // Return opens the list, Down moves from the first thing to the second, Return takes it. The
  // refilled form must leave the focus on the same box, from where Down leads on to Name.
  for (const char* key : {"Return", "Down", "Return"}) author.press(key);
  EXPECT_EQ(page->shown, 1);  // the form now shows another object
  EXPECT_EQ(engine::selection::get(), &in<engine::ComboBox>("Thing").object());
  author.press("Down");
  EXPECT_EQ(engine::selection::get(), &in<engine::TextInput>("Name").object());
}

TEST_F(EditorForms, closeFromTheInnermostWindowOutwards) {
  const auto isOpen = [](const auto& window) { return window->object().isActiveInHierarchy(); };
  EXPECT_FALSE(isOpen(page->picker));
  click(*row("Colour")->getInChildren<engine::Button>());
  ASSERT_TRUE(isOpen(page->picker));
  // While the picker is open, a click on the form's close button must not close the form.
  author.use("thing/Btn_Close");
  EXPECT_TRUE(isOpen(page->thing));
  author.use("redRow/field");
  author.press("Backspace");
  author.type("250");
  // The field counts in hundredths: 250 is held at 1, and 50 below gives 50 / 100 = 0.5.
  EXPECT_EQ(thing(0).colour, (engine::Colour{1, 1, 1, 1}));
  for (int i = 0; i < 3; ++i) author.press("Backspace");
  author.type("50");
  EXPECT_EQ(thing(0).colour, (engine::Colour{0.5f, 1, 1, 1}));
  author.use("picker/Btn_Close");

  author.use("thing/Btn_Close");  // asks first, because a colour has changed
  // Cancel returns to the form; the third button closes it and brings back the colour from before
  // the edit, 1 instead of 0.5.
  author.use("question/btn_cancel");
  EXPECT_TRUE(isOpen(page->thing));
  author.use("thing/Btn_Close");
  author.use("question/btn_third");
  EXPECT_FALSE(isOpen(page->thing));
  EXPECT_EQ(thing(0).colour, (engine::Colour{1, 1, 1, 1}));
}

TEST_F(EditorForms, askOneQuestionAfterAnother) {
  std::string answers;
  // The second question is opened from inside the answer to the first. The popup must not close it
  // while finishing the first, nor run an answer twice.
  const auto second = [&] {
    answers += "1";
    page->popup->Show("Really?", "", "", [&] { answers += "2"; });
  };
  page->popup->Show("Delete?", "", "", second);
  game.run(0.4);
  author.use("question/btn_confirm");
  EXPECT_EQ(page->popup->txt_message->text(), "Really?");
  EXPECT_EQ(page->popup->txt_confirmLabel->text(), "OK");
  author.use("question/btn_confirm");
  EXPECT_EQ(answers, "12");
  EXPECT_FALSE(page->popup->object().isActive());
}

TEST_F(EditorForms, closeOneWindowAtATimeByGamepad) {
  Visitor visitor(Visitor::With::Gamepad);
  const auto isOpen = [](const auto& window) { return window->object().isActiveInHierarchy(); };
  engine::selection::set(&row("Colour")->getInChildren<engine::Button>()->object());
  visitor.press("a");
  ASSERT_TRUE(isOpen(page->picker));
  EXPECT_EQ(Visitor::selected(), "slider");
  visitor.back();
  EXPECT_FALSE(isOpen(page->picker));
  EXPECT_TRUE(isOpen(page->thing));
  EXPECT_EQ(Visitor::selected(), "colour");
  visitor.back();
  EXPECT_FALSE(isOpen(page->thing));
  EXPECT_TRUE(isOpen(page->gallery));
}

// Finishing an edit can rebuild the form during the click, which must still reach the next field.
TEST_F(EditorForms, letTheAuthorTypeOnInTheNextField) {
  std::string first, second;
  // A std::function, because the callbacks made inside call fill again and an auto lambda cannot
  // name itself. They hold references to fill, first and second, which live until the test ends.
  std::function<void()> fill = [&] {
    // Reports are off while the rows are replaced; a row that reported its text during the rebuild
    // would start another rebuild inside this one.
    page->thing->SuppressFormCallbacks(true);
    page->thing->ClearDynamicRows();
    const auto take = [&](std::string& into) {
      return [&](const std::string& text) {
        into = text;
        fill();
      };
    };
    page->thing->AddDynamicInputRow("First", first, "", take(first));
    page->thing->AddDynamicInputRow("Second", second, "", take(second));
    page->thing->SuppressFormCallbacks(false);
  };
  fill();
  game.run(0.1);
  type("First", "one");
  // The click on Second ends the edit of First, whose callback replaces both rows before the click
  // is done. The new Second must take the focus and the text.
  type("Second", "two");
  author.press("Tab");
  EXPECT_EQ(first, "one");
  EXPECT_EQ(second, "two");
}

TEST_F(EditorForms, placeTheirButtons) {
  // The hidden middle button keeps its gap, so A and C stand 119 to either side of the centre.
  const auto row = page->thing->AddDynamicButtonRow(std::vector{
      InEditor_DynamicFormButtonSpec::Create("A", {}), InEditor_DynamicFormButtonSpec::Hidden(),
      InEditor_DynamicFormButtonSpec::Create("C", {})});
  const auto place = [&](int slot) {
    return row->GetSlot(slot).root->get<engine::RectTransform>()->anchored.x;
  };
  EXPECT_EQ(place(0), -119);
  EXPECT_FALSE(row->GetSlot(1).root->isActive());
  EXPECT_EQ(place(2), 119);
  row->Setup("Alone", [] {});
  EXPECT_EQ(place(0), 0);
  EXPECT_EQ(row->GetSlot(0).root->get<engine::RectTransform>()->size, (Vec2{250, -20}));
}

// The seed 11 makes the input repeatable; the check is the destructor's, that no error was logged.
TEST_F(EditorForms, bearRandomInput) { author.mash(400, 11); }

TEST(FormNumbers, areReadAsAuthorsTypeThem) {
  // isInteger is passed in, isNumber is the expected result. A comma may be the decimal sign and a
  // no-break space may part thousands, but comma and point together are refused. Read as an
  // integer, 2.0 is refused, 2147483647 still fits 32 bits and 2147483648 does not.
  const struct {
    const char* text;
    bool isInteger, isNumber;
    double value;
  } cases[] = {{"1,5", false, true, 1.5},      {" 1\u00A0234,5 ", false, true, 1234.5},
               {"1,000.5", false, false, 0},   {"+2e2", false, true, 200},
               {"nan", false, false, 0},       {"1e60", false, false, 0},
               {"2.0", true, false, 0},        {"2147483647", true, true, 2147483647},
               {"2147483648", true, false, 0}, {"-3", true, true, -3},
               {" ", true, false, 0},          {"5 gold", false, false, 0}};
  for (const auto& [text, isInteger, isNumber, value] : cases) {
    // Starts at -1, so the 0 expected for refused texts shows that a failed read writes zero.
    double read = -1;
    EXPECT_EQ(InEditor_DynamicFormNumberUtil::TryParse(text, isInteger, read), isNumber) << text;
    EXPECT_EQ(read, value) << text;
  }
  // Halves go to the even neighbour, 2.5 to 2 and 3.5 to 4. Fractions keep four decimals, and 100
  // must not lose the zeros that are its own.
  const struct {
    double value;
    Number spec;
    const char* text;
  } shown[] = {{2.5, Number::Integer(0, 9, " gold"), "2 gold"},
               {3.5, Number::Integer(0, 9), "4"},
               {0.123456, Number::FloatOptionalRange(), "0.1235"},
               {100, Number::FloatOptionalRange(), "100"}};
  for (const auto& [value, spec, text] : shown)
    EXPECT_EQ(InEditor_DynamicFormNumberUtil::Format(value, spec), text);
}
