/*
 * Plays the game in tests through faked mouse, touch, keyboard and gamepad input, and runs the
 * frames in which the game reacts. Controls are looked up by name; a pointer then goes to the
 * middle of the control, while a gamepad steers the selection there by a search over neighbouring
 * controls. A press and its release come in separate frames. Frames pass through two helpers,
 * which leave them to the Partner if there is one.
 */
#include "tests/visitor.h"

#include <gtest/gtest.h>

#include <random>

#include "engine/input/devices.h"
#include "engine/platform/window.h"
#include "engine/scene/game.h"
#include "engine/scene/scene.h"
#include "engine/ui/control.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/selection.h"
#include "engine/ui/slider.h"
#include "game/foundation/keys/settings.h"
#include "game/foundation/prefs.h"
#include "game/ui/kit/window_layer.h"
#include "game/ui/settings/settings_manager.h"
#include "tests/party.h"

using engine::Control;
using engine::Ref;
using engine::SceneObject;
using engine::Vec2;
namespace fake = engine::input::fake;

namespace {

constexpr double patience = 0.4;  // seconds after an action, until windows have opened or closed

constexpr std::pair<const char*, engine::Int2> arrows[] = {
    {"dpup", {0, 1}}, {"dpdown", {0, -1}}, {"dpleft", {-1, 0}}, {"dpright", {1, 0}}};

engine::Game& game() { return *engine::Game::current(); }

// In a party, frames must be run by the partner, so that all games stay in step.
void frame() {
  if (Partner::present)
    Partner::present->frame();
  else
    game().frame();
}

void run(double seconds) {
  Partner::present ? Partner::present->run(seconds) : game().run(seconds);
}

Vec2 middleOf(const SceneObject& object) {
  return object.get<engine::RectTransform>()->onScreen().centre();
}

bool isNamed(const SceneObject& object, std::string_view path) {
  // Without a slash, npos + 1 wraps to 0, so the whole path is compared with the name.
  const std::size_t slash = path.rfind('/');
  if (object.templateName() != path.substr(slash + 1)) return false;
  if (slash == path.npos) return true;
  // Any ancestor may match the rest, which is how a path skips levels. The search goes on above a
  // failed match: for "A/B/c", a B outside of A does not end it.
  for (auto above = object.parent(); above; above = above->parent())
    if (isNamed(*above, path.substr(0, slash))) return true;
  return false;
}

// Returns the first button of the shortest way, or null if there is none.
const char* firstStep(const Ref<Control>& from, const Ref<SceneObject>& goal) {
  // A breadth-first search: the list is both the queue and the record of controls already seen.
  // Each entry carries the first button of its way, so after down and then right the last control
  // still holds "dpdown".
  std::vector<std::pair<Ref<Control>, const char*>> reached{{from, nullptr}};
  for (std::size_t i = 0; i < reached.size(); ++i) {
    // A copy, because emplace_back below may move the entries.
    const auto [control, first] = reached[i];
    // Null if the goal is the start itself; wayTo handles that case before it calls this.
    if (goal == &control->object()) return first;
    // Left and right do not lead away from a slider, so only up and down count as ways out.
    const bool keepsSideways = bool(control->get<engine::Slider>());
    for (const auto& [arrow, direction] : arrows)
      if (const auto next =
              keepsSideways && direction.x != 0 ? Ref<Control>() : control->neighbour(direction);
          next && std::ranges::none_of(reached, [&](auto& known) { return known.first == next; }))
        reached.emplace_back(next, first ? first : arrow);
  }
  return nullptr;
}

}  // namespace

// Sets the device in the stored preferences and also in the SettingsManager, if one exists
// already. The frame at the end lets the game run once with the change before the first action.
Visitor::Visitor(With device) : device_(device) {
  const int type = int(device == With::Gamepad ? InputTypes::GAMEPAD
                       : device == With::Touch ? InputTypes::STICK
                                               : InputTypes::PC);
  if (device == With::Gamepad) pad_ = fake::connectPad();
  FileBasedPrefs::SetInt(keys::input, type);
  if (SettingsManager::Instance) SettingsManager::Instance->Inp_SetInputType(type);
  frame();
}

void Visitor::readQuestion() {
  while (WindowLayer::isDialogOpen() && !WindowLayer::wasRead()) frame();
}

// Only objects with a RectTransform are searched, because middleOf needs one. Of several matches,
// the first in the order of findAll counts.
Ref<SceneObject> Visitor::find(const std::string& name) {
  for (const auto& rect : engine::findAll<engine::RectTransform>())
    if (isNamed(rect->object(), name)) return &rect->object();
  return {};
}

std::string Visitor::selected() {
  return engine::selection::get() ? engine::selection::get()->name : "";
}

const char* Visitor::wayTo(const Ref<SceneObject>& goal) {
  const auto here = engine::selection::get();
  if (here == goal) return "a";
  return here && here->get<Control>() ? firstStep(here->get<Control>(), goal) : nullptr;
}

void Visitor::reach(const std::string& name) {
  const auto goal = find(name);
  ASSERT_TRUE(goal) << name << " is not shown";
  if (device_ == With::Gamepad) {
    ASSERT_TRUE(steerTo(goal)) << "no way leads to " << name << " from " << selected();
    return;
  }
  const auto front = engine::pointer::objectAt(middleOf(*goal));
  // A control that lets clicks through to the fight still takes taps.
  ASSERT_TRUE(front ? front->isBelow(*goal) : device_ == With::Touch)
      << name << " lies behind " << (front ? front->name : "");
  if (device_ == With::Mouse) fake::mouseMove(middleOf(*goal));
  frame();
}

void Visitor::use(const std::string& name) {
  if (reads) readQuestion();
  // A failed ASSERT only returns from reach, so it is checked here before anything is pressed.
  ASSERT_NO_FATAL_FAILURE(reach(name));
  if (device_ == With::Gamepad)
    pressButton("a");
  else if (const auto control = find(name))  // it may have closed meanwhile, like a vote
    click(middleOf(*control), device_ == With::Touch);
  run(patience);
}

void Visitor::point(Vec2 screen) { click(screen, device_ == With::Touch); }

// Moves in 8 equal steps, one for each frame: i = 0 presses at the start, i = 4 is halfway, i = 8
// arrives still pressed, and i = 9 lets go.
void Visitor::drag(Vec2 from, Vec2 to) {
  constexpr int steps = 8;
  const bool byFinger = device_ == With::Touch;
  if (!byFinger) fake::mouseMove(from);
  for (int i = 0; i <= steps + 1; ++i) {
    const Vec2 at = engine::lerp(from, to, float(i) / steps);
    const bool isDown = i <= steps;
    if (byFinger) {
      fake::touch(0, at, isDown);
    } else {
      fake::mouseMove(at);
      fake::mouseButton(0, isDown);
    }
    frame();
  }
}

void Visitor::back() { press(device_ == With::Gamepad ? "b" : "Escape"); }

void Visitor::press(const std::string& key) {
  if (reads) readQuestion();
  device_ == With::Gamepad ? pressButton(key) : pressKey(key);
  run(patience);
}

void Visitor::type(const std::string& text) {
  fake::text(text);
  frame();
}

// Does not look at the chosen device and does not wait for questions to be read. The same seed
// gives the same series of numbers, so a run can be repeated if the game itself behaves the same.
void Visitor::mash(int presses, std::uint64_t seed) {
  static constexpr const char *keys[] = {"Escape", "Return", "Up",  "Down",     "Left",
                                         "Right",  "E",      "Tab", "Backspace"},
                              *buttons[] = {"a",
                                            "a",
                                            "b",
                                            "x",
                                            "y",
                                            "start",
                                            "dpup",
                                            "dpdown",
                                            "dpleft",
                                            "dpright",
                                            "leftshoulder",
                                            "rightshoulder"},
                              *texts[] = {"7", "-", "99999999999", "ß<b>"};
  if (pad_ < 0) pad_ = fake::connectPad();
  std::mt19937_64 dice(seed);
  const auto any = [&](const auto& list) { return list[dice() % std::size(list)]; };
  while (presses-- > 0) {
    const auto controls = engine::findAll<Control>();
    const engine::Int2 screen = engine::window::size();
    const Vec2 anywhere{float(dice() % screen.x), float(dice() % screen.y)};
    // Of ten deeds, 0 clicks anywhere, 1 to 3 click a control, 4 to 6 press a button, 7 and 8 a
    // key, and 9 types a text.
    const int deed = int(dice() % 10);
    if (deed < 4)
      click(deed == 0 || controls.empty() ? anywhere : middleOf(any(controls)->object()),
            dice() % 2);
    else if (deed < 7)
      pressButton(any(buttons));
    else if (deed < 9)
      pressKey(any(keys));
    else
      type(any(texts));
    if (dice() % 4 == 0) run(0.2);
  }
}

void Visitor::click(Vec2 at, bool byFinger) {
  if (!byFinger) fake::mouseMove(at);
  for (const bool down : {true, false}) {
    byFinger ? fake::touch(0, at, down) : fake::mouseButton(0, down);
    frame();
  }
}

void Visitor::pressKey(const std::string& key) {
  for (const bool down : {true, false}) {
    fake::key(key, down);
    frame();
  }
}

void Visitor::pressButton(const std::string& button) {
  for (const bool down : {true, false}) {
    // Triggers are axes: down becomes 1 and released 0.
    button.ends_with("trigger") ? fake::padAxis(pad_, button, down)
                                : fake::padButton(pad_, button, down);
    frame();
  }
}

// Searches again after each step, because lists may scroll.
bool Visitor::steerTo(const Ref<SceneObject>& goal) {
  if (!engine::selection::get()) pressButton("dpdown");  // a click may have cleared the selection
  // The limit ends a search that goes round in circles. At the goal wayTo would answer "a", but
  // the loop stops before that, so the control is selected and not pressed.
  for (int steps = 0; steps < 100 && engine::selection::get() != goal; ++steps) {
    const char* arrow = wayTo(goal);
    if (!arrow) return false;
    pressButton(arrow);
  }
  return engine::selection::get() == goal;
}
