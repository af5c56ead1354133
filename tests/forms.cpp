/*
 * Turns a row's name into an object of the live scene, brings its control under the mouse and then
 * sends keys. Choosing, typing, editing and pressing a lone button share one path: rowOf finds the
 * row, and pressed scrolls to the control, points at it and lets the game run briefly. The caller
 * then types into whatever has the focus, so keys may only follow a pressed that found its part.
 * Failures are reported to the running test and end the action.
 */
#include "tests/forms.h"

#include <gtest/gtest.h>

#include "engine/input/devices.h"
#include "engine/scene/game.h"
#include "engine/scene/scene.h"
#include "engine/ui/pointer.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/text/label.h"
#include "engine/ui/text/text_input.h"
#include "engine/ui/widgets/combo_box.h"
#include "game/foundation/players_language.h"
#include "tests/visitor.h"

using engine::ComboBox;
using engine::Ref;
using engine::SceneObject;
using engine::TextInput;
using engine::Vec2;

// Labels are tried before buttons, with one shared counter. For "Scope:#2" the text is "Scope:"
// and place starts at 2; the first match lowers it to 1, the second to 0 and wins. The counter may
// fall only after the text has matched, so the order of the conditions matters.
static Ref<SceneObject> rowOf(const std::string& row) {
  const std::size_t mark = row.find('#');
  int place = mark == row.npos ? 1 : std::stoi(row.substr(mark + 1));
  const std::string text = inPlayersLanguage(row.substr(0, mark));
  for (const auto& label : engine::findAll<engine::Label>())
    if (label->object().name == "label" && label->text() == text && --place == 0)
      return label->object().parent();
  for (const auto& button : engine::findAll<engine::Button>())
    if (const auto label = button->object().getInChildren<engine::Label>();
        label && label->text() == text && --place == 0)
      return engine::Ref(&button->object());
  return Visitor::find(row);
}

template <class Part>
Ref<Part> Forms::pressed(const std::string& row) {
  const Ref<SceneObject> found = rowOf(row);
  const Ref<Part> part = found ? found->template getInChildren<Part>() : nullptr;
  if (!part) {
    ADD_FAILURE() << "there is no row " << row;
    return {};
  }
  const auto middle = [&] {
    return part->template get<engine::RectTransform>()->onScreen().centre();
  };
  const auto isInSight = [&] {
    const auto front = engine::pointer::objectAt(middle());
    return front && front->isBelow(part->object());
  };
  const auto list = part->object().template getInParents<engine::ScrollView>();
  // Each pass rolls one notch and runs 0.05 seconds, so the search gives up after 60 passes or 3
  // seconds. The middle is measured anew each time because scrolling moves the part.
  for (int rolls = 0; list && !isInSight() && rolls < 60; ++rolls) {
    const Vec2 centre = list->template get<engine::RectTransform>()->onScreen().centre();
    engine::input::fake::mouseMove(centre);
    engine::input::fake::wheel(middle().y < centre.y ? -1.f : 1.f);
    engine::Game::current()->run(0.05);
  }
  const auto front = engine::pointer::objectAt(middle());
  EXPECT_TRUE(isInSight()) << row << " lies behind " << (front ? front->name : "nothing");
  hands_.point(middle());
  engine::Game::current()->run(0.05);
  return part;
}

void Forms::choose(const std::string& row, const std::string& option) {
  if (!pressed<ComboBox>(row)) return;
  hands_.type(inPlayersLanguage(option));
  hands_.press("Return");
}

void Forms::type(const std::string& row, const std::string& text) {
  if (!pressed<TextInput>(row)) return;
  // One key empties the field only while its whole text is selected after the click.
  hands_.press("Backspace");
  hands_.type(text);
  hands_.press("Tab");
}

void Forms::press(const std::string& button) { pressed<engine::Button>(button); }

void Forms::edit(const std::string& row) { pressed<engine::Control>(row); }

void Forms::press(const std::string& row, const std::string& button) {
  const Ref<SceneObject> found = rowOf(row);
  if (!found) FAIL() << "there is no row " << row;
  // Buttons within a row are told apart by template name, not by text. Nothing scrolls here, so
  // the row must already be in sight.
  for (const auto& part : found->getAllInChildren<engine::Button>())
    if (part->object().templateName() == button)
      return hands_.point(part->get<engine::RectTransform>()->onScreen().centre());
  ADD_FAILURE() << row << " has no " << button;
}

bool Forms::has(const std::string& row) { return bool(rowOf(row)); }

std::string Forms::shown(const std::string& row) {
  const Ref<SceneObject> found = rowOf(row);
  if (!found) return "(no row)";
  if (const auto choice = found->getInChildren<ComboBox>()) return choice->text();
  return found->getInChildren<TextInput>()->text();
}
