/*
 * Keeps the one selected object and lets keys and gamepads act on it. In each frame runInterface
 * handles the pointers, then readKeys gathers a direction, submit or cancel and offers it to an
 * edited text field, to open menus and lists, and finally to the selected control. selection::set
 * tells the controls about a change. Everything shares the single `state`, and handlers of
 * controls may change it while they run, so the code looks at it again after such calls.
 */
#include "engine/ui/selection.h"

#include "engine/core/time.h"
#include "engine/input/devices.h"
#include "engine/scene/frame_steps.h"
#include "engine/ui/control.h"
#include "engine/ui/double_press.h"
#include "engine/ui/dropdown.h"
#include "engine/ui/text/text_input.h"
#include "engine/ui/tree.h"

namespace engine {

namespace {

constexpr double firstRepeat = 0.4, nextRepeat = 0.11;  // seconds until a held direction repeats
constexpr float tilt = 0.5f;                            // of a stick, to count as a direction

struct State {
  Ref<SceneObject> selected;
  Ref<SceneObject> suspended;  // removed by a press elsewhere; returns with the next key
  bool isShown = false;
  int cancelFrame = -1;
  Int2 held;  // direction held on gamepads
  double repeatAt = 0;
  bool wasCapturing = false;
  DoublePress submits;
  Ref<SceneObject> root;  // limits where keys can lead
  Ref<SceneObject> reserved;
  int owner = 0;  // player for whom the window is reserved
};
State state;

// Returns the only player who may control the interface, or null if all can.
const input::Player* owner() {
  // The reservation ends by itself once the window is inactive, without a call to undo it.
  if (!state.reserved || !state.reserved->isActiveInHierarchy()) return nullptr;
  const input::Player& player = input::player(state.owner);
  // A player without any device could not operate the window, so everyone may in that case.
  const bool hasHands = player.usesKeyboard || player.usesMouse || !player.pads.empty();
  return hasHands ? &player : nullptr;
}

bool obeysKeys() { return !owner() || owner()->usesKeyboard; }
bool obeys(const input::Gamepad& pad) {
  return !owner() || std::ranges::count(owner()->pads, pad.id) > 0;
}

bool anyPadPressed(std::string_view button) {
  for (const input::Gamepad& pad : input::gamepads())
    if (obeys(pad) && input::padPressed(pad.id, button)) return true;
  return false;
}

// Returns the direction on the first gamepad that is being used.
Int2 padDirection() {
  for (const input::Gamepad& pad : input::gamepads()) {
    if (!obeys(pad)) continue;
    auto held = [&](std::string_view button) { return int(input::padHeld(pad.id, button)); };
    // Opposite buttons cancel each other out, and the pad's buttons take precedence over its
    // stick.
    Int2 d{held("dpright") - held("dpleft"), held("dpup") - held("dpdown")};
    Vec2 stick{input::padAxis(pad.id, "leftx"), input::padAxis(pad.id, "lefty")};
    // Only the stronger axis counts, so a stick at (0.7, 0.6) means right and never a diagonal.
    if (d == Int2{} && std::max(std::abs(stick.x), std::abs(stick.y)) > tilt)
      d = std::abs(stick.x) > std::abs(stick.y) ? Int2{stick.x > 0 ? 1 : -1, 0}
                                                : Int2{0, stick.y > 0 ? 1 : -1};
    if (d != Int2{}) return d;
  }
  return {};
}

// Returns the direction once at first, then repeatedly while it is held.
Int2 repeatedPadDirection() {
  Int2 now = padDirection();
  double time = time::unscaledNow();
  // Any change counts at once, including a release, which makes the next press immediate again. A
  // direction held from 0 seconds is returned at about 0, 0.4, 0.51 and 0.62. Unscaled time keeps
  // this working while the game is paused.
  if (now != state.held) {
    state.held = now;
    state.repeatAt = time + firstRepeat;
    return now;
  }
  if (now == Int2{} || time < state.repeatAt) return {};
  state.repeatAt = time + nextRepeat;
  return now;
}

Int2 keyDirection() {
  if (!obeysKeys()) return {};
  auto pressed = [](std::string_view key) { return int(input::keyRepeated(key)); };
  return {pressed("Right") - pressed("Left"), pressed("Up") - pressed("Down")};
}

// Notes whether players are using the selection or the pointer.
void watchDevices(bool steered) {
  // Small movements of the mouse do not count, so a nudge of the table does not hide the
  // selection.
  bool pointed = input::mouseMoved().length() > 3 || input::mousePressed(0);
  // Keys win if both are used in the same frame. If neither is, or the mouse belongs to a player
  // who has no say, the mode stays.
  if (!steered && !(pointed && selection::obeysPointer())) return;
  if (state.isShown == steered) return;
  state.isShown = steered;
  if (Ref<Control> control = state.selected ? state.selected->get<Control>() : Ref<Control>())
    Interface::showState(*control);
  Interface::showHovered();
}

void steer(Int2 direction) {
  state.submits.forget();
  Ref<Control> control = state.selected->get<Control>();
  if (!control) return;
  bool used = false;
  guarded("steered", control.get(), [&] { used = control->steered(direction); });
  // The control may be gone after its own handler, so it is checked again. A handler that returned
  // true has used the direction itself, as a slider does with left and right.
  if (used || !control) return;
  if (Ref<Control> next = control->neighbour(direction)) selection::set(&next->object());
}

}  // namespace

Ref<SceneObject> selection::get() {
  // An object that became inactive is dropped when someone next asks, and its control gets no
  // deselected call.
  if (state.selected && !state.selected->isActiveInHierarchy()) state.selected = {};
  return state.selected;
}

// The events may change the selection again.
void selection::set(const Ref<SceneObject>& object) {
  Ref<SceneObject> before = get(), now = object;
  // A refused object leaves both the selection and the suspended one as they were.
  if (now && !now->isActiveInHierarchy()) return;
  state.suspended = {};
  if (now == before) return;
  // Changed before the handlers run, so that they already see the new selection.
  state.selected = now;
  Ref<Control> left = before ? before->get<Control>() : Ref<Control>();
  if (left) guarded("deselected", left.get(), [&] { left->deselected(); });
  // If deselected has chosen something else, the nested call has already informed that control,
  // and `now` must not be told that it is selected.
  Ref<Control> chosen = now ? now->get<Control>() : Ref<Control>();
  if (chosen && state.selected == now)
    guarded("selected", chosen.get(), [&] { chosen->selected(); });
}

void selection::clear() { set({}); }

Ref<SceneObject> selection::last() {
  if (state.suspended && !state.suspended->isActiveInHierarchy()) state.suspended = {};
  return get() ? get() : state.suspended;
}

bool selection::isShown() { return state.isShown; }
bool selection::tookCancel() { return state.cancelFrame == time::frameNumber(); }

void Interface::noteCancel() { state.cancelFrame = time::frameNumber(); }

void Interface::suspendSelection() {
  // Remembered first and stored last, because clear empties `suspended`. If a handler selects
  // something else meanwhile, there is nothing to bring back.
  const Ref<SceneObject> before = selection::get();
  selection::clear();
  if (!selection::get()) state.suspended = before;
}

void Interface::readKeys() {
  // While a player assigns a key, it must not move the selection, however long it is held.
  if (std::exchange(state.wasCapturing, input::isCapturing()) || state.wasCapturing) {
    // Noting the direction with an endless wait makes it count as already used, until it changes
    // or is released. The exchange in the condition extends this by one frame after capturing
    // ends.
    state.held = padDirection();
    state.repeatAt = infinity;
    return;
  }
  Int2 byPad = repeatedPadDirection(), byKey = keyDirection();
  bool submits = anyPadPressed("a"),
       enters = obeysKeys() && (input::keyPressed("Return") || input::keyPressed("Keypad Enter"));
  bool cancels = anyPadPressed("b"),
       escapes = input::keyPressed("Escape") && selection::obeysPointer();
  // Escape is left out on purpose of this sum: pressing it does not switch to showing the
  // selection.
  watchDevices(byPad != Int2{} || byKey != Int2{} || submits || enters || cancels);

  if (Ref<SceneObject> o = selection::get())
    if (Ref<TextInput> field = o->get<TextInput>(); field && field->isEditing()) {
      // While a field is edited, the keyboard belongs to it. A gamepad direction only ends the
      // editing and does not also move the selection in this frame.
      if (cancels || byPad != Int2{}) {
        field->endEdit();
        if (cancels) noteCancel();
      } else {
        guarded("text field", field.get(), [&] { field->readKeys(); });
      }
      return;
    }
  // closeList runs only if closeMenu returns false. The cancel is noted only if one of them
  // returned true, so others can still react to it.
  if ((cancels || escapes) && (closeMenu() || closeList())) return noteCancel();
  if ((submits || enters) && !state.submits.tryPress(selection::last().get())) return;
  // Read again, because closing or submitting elsewhere may have changed it. Without a selection,
  // the input is used up by bringing back the last one.
  Ref<SceneObject> selected = selection::get();
  if (!selected) {
    // This press only makes the selection visible.
    if (submits || enters || byPad != Int2{} || byKey != Int2{}) selection::set(selection::last());
    return;
  }
  // A submit takes precedence over a direction in the same frame, and is used up even if the
  // control is not usable.
  if (submits || enters) {
    Ref<Control> control = selected->get<Control>();
    if (control && control->isUsable())
      guarded("submitted", control.get(), [&] { control->submitted(); });
    return;
  }
  // The gamepad wins over the arrow keys, so there is at most one step per frame.
  if (Int2 d = byPad != Int2{} ? byPad : byKey; d != Int2{}) steer(d);
}

void selection::reveal() { watchDevices(true); }
void selection::confine(const Ref<SceneObject>& root) { state.root = root; }
bool selection::reaches(const SceneObject& object) {
  return !state.root || object.isBelow(*state.root);
}

void selection::reserve(const Ref<SceneObject>& window, int player) {
  state.reserved = window;
  state.owner = player;
}
bool selection::obeysPointer() { return !owner() || owner()->usesMouse; }

void Interface::forgetSelection() { state = {}; }

void steps::runInterface() {
  // Pointers come first, so readKeys works with the selection that they leave behind.
  Interface::readPointers();
  Interface::readKeys();
}

void steps::forgetInterface() {
  Interface::forgetPointers();
  Interface::forgetSelection();
  Interface::forgetDebugGui();
}

}  // namespace engine
