/*
 * Gathers SDL's events for keyboard, mouse and touch screen and presents them as a state that
 * holds still for a frame. `receive()` sorts each event into the static `state`, mostly into the
 * `arrived` fields and a queue of finger events. `readRaw()` then moves all of that into the
 * fields that the queries read. The functions in `fake` mostly build SDL events and pass them to
 * `receive()`, so tests take the same way as real input.
 */
#include "engine/input/raw.h"

#include <SDL.h>

#include "engine/core/clock.h"
#include "engine/input/letters.h"
#include "engine/input/state.h"
#include "engine/platform/device.h"
#include "engine/platform/window.h"

namespace engine::input {

bool touchIsMouse = true;

namespace {

struct FingerEvent {
  SDL_FingerID finger;
  Uint32 type;
  Vec2 place;
};

// Events since the last frame, and the state shown during this frame.
struct State {
  Raw raw;
  // `place` changes as soon as an event arrives, `moved` only in `readRaw()`.
  Vec2 place, moved, arrivedMove;
  float wheel = 0, arrivedWheel = 0;
  std::string text, arrivedText;
  std::vector<int> repeated, arrivedRepeats;
  std::map<std::string, std::string, std::less<>> fakeLayout;  // letter -> key

  std::vector<FingerEvent> fingerEvents;
  std::vector<SDL_FingerID> fingers;  // of `touches`, in the same order
  std::vector<Touch> touches;
  int mouseFinger = -1;       // the one acting as the left button; -1: none
  bool mouseTouches = false;  // the mouse acts as a finger, and its button is down

  int lastStep = -1;  // number of physics steps at the last press
};
State state;

// Converts a position in the window, from its upper left corner, to pixels from the lower left.
Vec2 fromWindow(Uint32 id, int x, int y) {
  Int2 pixels = window::size();
  int width = pixels.x, height = pixels.y;
  // SDL counts in window units, which can be larger than pixels on dense screens. With a window of
  // 800 x 600 units and 1600 x 1200 pixels, x = 400 becomes 800. If the id belongs to no window,
  // as in simulated events, the scale is 1.
  if (SDL_Window* w = SDL_GetWindowFromID(id)) SDL_GetWindowSize(w, &width, &height);
  return {float(x) * float(pixels.x) / float(std::max(1, width)),
          float(height - 1 - y) * float(pixels.y) / float(std::max(1, height))};
}

void moveMouse(Vec2 place) {
  // Added up, as several movements can arrive in one frame.
  state.arrivedMove += place - state.place;
  state.place = place;
}

// `state.place` must be set before the call, as it becomes the finger's position.
void touchByMouse(Uint32 type) {
  constexpr SDL_FingerID finger = -1;
  state.mouseTouches = type != SDL_FINGERUP;
  state.fingerEvents.push_back({finger, type, state.place});
}

void receiveMotion(const SDL_MouseMotionEvent& e) {
  // SDL also makes mouse events out of touches. Those fingers arrive in `receiveFinger()` already
  // and would count twice.
  if (e.which == SDL_TOUCH_MOUSEID) return;
  const Vec2 place = fromWindow(e.windowID, e.x, e.y);
  if (platform::device() == platform::Device::Phone) {
    state.place = place;  // but no mouse movement: fingers do not hover
    if (state.mouseTouches) touchByMouse(SDL_FINGERMOTION);
    return;
  }
  if (!cursorLocked()) return moveMouse(place);
  // The position stays fixed while locked, so only SDL's relative movement is used, turned so that
  // up is positive.
  state.arrivedMove += Vec2(float(e.xrel), float(-e.yrel));
}

void receiveButton(const SDL_MouseButtonEvent& e) {
  if (e.which == SDL_TOUCH_MOUSEID) return;
  const Vec2 place = fromWindow(e.windowID, e.x, e.y);
  if (platform::device() == platform::Device::Phone) {
    state.place = place;
    if (e.button == SDL_BUTTON_LEFT)
      touchByMouse(e.type == SDL_MOUSEBUTTONDOWN ? SDL_FINGERDOWN : SDL_FINGERUP);
    return;
  }
  if (!cursorLocked()) moveMouse(place);
  // Indexed by SDL's number: right is 3 there and becomes 1, middle is 2 and stays 2. Buttons
  // beyond the table are ignored.
  constexpr int numbers[] = {-1, 0, 2, 1, 3, 4};  // SDL's order is left, middle, right
  if (e.button < std::size(numbers))
    state.raw.mouse.change(numbers[e.button], e.type == SDL_MOUSEBUTTONDOWN);
}

void receiveFinger(const SDL_TouchFingerEvent& e) {
  // The reverse of the check for mouse events: touches that SDL makes out of the mouse are
  // skipped.
  if (e.touchId == SDL_MOUSE_TOUCHID) return;
  Vec2 size = window::size();
  state.fingerEvents.push_back(
      {e.fingerId, e.type, {e.x * (size.x - 1), (1 - e.y) * (size.y - 1)}});
}

// The smallest free number, so with fingers 0 and 2 down the next one is 1. A touch that has ended
// keeps its number until it is removed.
int unusedNumber() {
  for (int n = 0;; ++n)
    if (std::none_of(state.touches.begin(), state.touches.end(),
                     [n](const Touch& t) { return t.finger == n; }))
      return n;
}

// Returns false if the event must wait, because the touch would begin and end in one frame.
bool applyFingerEvent(const FingerEvent& e) {
  auto known = std::find(state.fingers.begin(), state.fingers.end(), e.finger);
  if (known == state.fingers.end()) {
    // Movements and releases of a finger that is not down are dropped as done.
    if (e.type != SDL_FINGERDOWN) return true;
    if (touchIsMouse && state.touches.empty()) {
      state.mouseFinger = unusedNumber();
      // Set directly and not through `moveMouse()`, or the jump to the new finger would be
      // reported as mouse movement.
      state.place = e.place;
      state.raw.mouse.change(0, true);
    }
    state.fingers.push_back(e.finger);
    // `touches` has not changed since `mouseFinger` was chosen, so this call gives the same
    // number.
    state.touches.push_back({unusedNumber(), e.place, {}, true, false});
    return true;
  }
  Touch& touch = state.touches[std::size_t(known - state.fingers.begin())];
  // Also waits when the finger comes down again while its ended touch is still shown.
  if (touch.ended || (e.type == SDL_FINGERUP && touch.began)) return false;
  touch.moved += e.place - touch.position;
  touch.position = e.place;
  touch.ended = e.type == SDL_FINGERUP;
  if (touch.finger == state.mouseFinger) {
    moveMouse(e.place);
    if (touch.ended) state.raw.mouse.change(0, false);
    if (touch.ended) state.mouseFinger = -1;
  }
  return true;
}

// Clears what lasts for one frame, removes ended touches, then applies the waiting events. A quick
// tap whose down and up arrive together begins in the first frame, ends in the second and is gone
// in the third.
void readFingers() {
  for (std::size_t i = state.touches.size(); i-- > 0;) {
    state.touches[i].began = false;
    state.touches[i].moved = {};
    if (!state.touches[i].ended) continue;
    // `touches` and `fingers` share their indices, so both lose the same entry. Running backwards
    // keeps the remaining indices valid.
    state.touches.erase(state.touches.begin() + std::ptrdiff_t(i));
    state.fingers.erase(state.fingers.begin() + std::ptrdiff_t(i));
  }
  std::vector<FingerEvent> later;
  for (const FingerEvent& e : std::exchange(state.fingerEvents, {})) {
    // Once an event waits, later ones of the same finger wait too, or they would overtake it.
    bool waits = std::any_of(later.begin(), later.end(),
                             [&e](const FingerEvent& l) { return l.finger == e.finger; });
    if (waits || !applyFingerEvent(e)) later.push_back(e);
  }
  state.fingerEvents = std::move(later);
}

// Called when the window loses the focus, since the real releases may then never arrive. Fingers
// are released through the queue, so their touches end like any other.
void releaseAll() {
  state.raw.keys.releaseAll();
  state.raw.mouse.releaseAll();
  for (SDL_FingerID finger : state.fingers)
    state.fingerEvents.push_back({finger, SDL_FINGERUP, state.place});
}

int checkedKey(std::string_view name) {
  int number = keyNumber(name);
  if (number < 0) throw std::invalid_argument("there is no key \"" + std::string(name) + "\"");
  return number;
}

int realButton(int button) {
  // The wheel's directions are numbered from `wheelUp` on. Bindings can use them, but callers
  // asking for a mouse button cannot.
  if (button < 0 || button >= wheelUp) throw std::out_of_range("a mouse has the buttons 0 to 4");
  return button;
}

}  // namespace

Raw& raw() { return state.raw; }

void receive(const SDL_Event& event) {
  switch (event.type) {
    case SDL_KEYDOWN:
      // Repeats are kept apart, so a held key is pressed only once.
      if (event.key.repeat) return state.arrivedRepeats.push_back(event.key.keysym.scancode);
      [[fallthrough]];
    case SDL_KEYUP:
      return state.raw.keys.change(event.key.keysym.scancode, event.type == SDL_KEYDOWN);
    case SDL_TEXTINPUT:
      state.arrivedText += event.text.text;
      return;
    case SDL_MOUSEMOTION:
      return receiveMotion(event.motion);
    case SDL_MOUSEBUTTONDOWN:
    case SDL_MOUSEBUTTONUP:
      return receiveButton(event.button);
    case SDL_MOUSEWHEEL:
      state.arrivedWheel += event.wheel.preciseY * 0.1f;
      return;
    case SDL_FINGERDOWN:
    case SDL_FINGERMOTION:
    case SDL_FINGERUP:
      return receiveFinger(event.tfinger);
    case SDL_WINDOWEVENT:
      if (event.window.event == SDL_WINDOWEVENT_FOCUS_LOST) releaseAll();
      return;
    default:
      receivePad(event);
  }
}

void readRaw() {
  // Must come first, because the mouse's finger changes the left button and adds to `arrivedMove`.
  readFingers();
  state.moved = std::exchange(state.arrivedMove, {});
  state.wheel = std::exchange(state.arrivedWheel, 0);
  state.text = std::exchange(state.arrivedText, {});
  state.repeated = std::exchange(state.arrivedRepeats, {});
  // One notch up presses `wheelUp` in this frame, and the next frame without movement releases it.
  state.raw.mouse.change(wheelUp, state.wheel > 0);
  state.raw.mouse.change(wheelDown, state.wheel < 0);
  state.raw.keys.nextFrame();
  state.raw.mouse.nextFrame();
}

void forgetRaw() {
  state = {};
  touchIsMouse = true;
}

// Called every frame, so the results are kept: SDL would compare hundreds of names.
int keyNumber(std::string_view name) {
  static std::map<std::string, int, std::less<>> numbers;
  auto found = numbers.find(name);
  if (found == numbers.end()) {
    std::string text(name);
    int number = SDL_GetScancodeFromName(text.c_str());
    // Unknown names are kept too, as -1.
    found = numbers.emplace(text, number == SDL_SCANCODE_UNKNOWN ? -1 : number).first;
  }
  return found->second;
}

bool keyPressed(std::string_view key) { return state.raw.keys.wasPressed(checkedKey(key)); }
bool keyHeld(std::string_view key) { return state.raw.keys.isHeld(checkedKey(key)); }
bool keyReleased(std::string_view key) { return state.raw.keys.wasReleased(checkedKey(key)); }
bool keyRepeated(std::string_view key) {
  int number = checkedKey(key);
  return state.raw.keys.wasPressed(number) ||
         std::find(state.repeated.begin(), state.repeated.end(), number) != state.repeated.end();
}
std::string typed() { return state.text; }
// If the player's keyboard has no such letter, as on Russian ones, the English position is used.
std::string keyPrinting(std::string_view letter) {
  if (const auto faked = state.fakeLayout.find(letter); faked != state.fakeLayout.end())
    return faked->second;
  const std::string text(letter);
  const std::string key =
      SDL_GetScancodeName(SDL_GetScancodeFromKey(SDL_GetKeyFromName(text.c_str())));
  return key.empty() ? text : key;
}
void expectText(bool on) {
  if (on) SDL_StartTextInput();
  // Without an on-screen keyboard, text input always stays on.
  else if (SDL_HasScreenKeyboardSupport())
    SDL_StopTextInput();
}

Vec2 mouse() { return state.place; }
Vec2 mouseMoved() { return state.moved; }
float wheel() { return state.wheel; }
bool mousePressed(int button) { return state.raw.mouse.wasPressed(realButton(button)); }
bool mouseHeld(int button) { return state.raw.mouse.isHeld(realButton(button)); }
bool mouseReleased(int button) { return state.raw.mouse.wasReleased(realButton(button)); }
const std::vector<Touch>& touches() { return state.touches; }

void noteActivity() {
  bool any = raw().keys.anyPressed() >= 0 || raw().mouse.anyPressed() >= 0;
  for (const Pad& pad : pads()) any = any || pad.buttons.anyPressed() >= 0;
  // Keys and buttons count when pressed, but a finger counts in every frame in which it is down.
  if (any || !state.touches.empty()) state.lastStep = clockState.steps;
}

// During a step, the counter has already been increased.
bool anyInputSinceStep() { return state.lastStep >= clockState.steps - int(clockState.inStep); }

bool anyInputHeld() {
  bool any = !state.touches.empty() || raw().keys.anyHeld() || raw().mouse.anyHeld();
  for (const Pad& pad : pads()) any = any || pad.buttons.anyHeld();
  return any;
}

namespace fake {

void key(std::string_view key, bool down) {
  SDL_Event e{.type = Uint32(down ? SDL_KEYDOWN : SDL_KEYUP)};
  e.key.keysym.scancode = SDL_Scancode(checkedKey(key));
  receive(e);
}

void text(std::string_view utf8) { state.arrivedText += utf8; }

void keyPrinting(std::string_view letter, std::string_view key) {
  state.fakeLayout[std::string(letter)] = key;
}

void mouseMove(Vec2 position) {
  SDL_Event e{.type = SDL_MOUSEMOTION};
  e.motion.x = int(position.x);
  // Undoes the conversion in `fromWindow()`: with a height of 600, y = 0 is sent as 599 and comes
  // back as 0.
  e.motion.y = window::size().y - 1 - int(position.y);
  e.motion.xrel = int(position.x - state.place.x);
  e.motion.yrel = int(state.place.y - position.y);
  receive(e);
}

void mouseButton(int button, bool down) {
  // The reverse of the table in `receiveButton()`.
  constexpr Uint8 numbers[] = {SDL_BUTTON_LEFT, SDL_BUTTON_RIGHT, SDL_BUTTON_MIDDLE, SDL_BUTTON_X1,
                               SDL_BUTTON_X2};
  SDL_Event e{.type = Uint32(down ? SDL_MOUSEBUTTONDOWN : SDL_MOUSEBUTTONUP)};
  e.button.button = numbers[realButton(button)];
  e.button.x = int(state.place.x);
  e.button.y = window::size().y - 1 - int(state.place.y);
  receive(e);
}

void wheel(float notches) {
  SDL_Event e{.type = SDL_MOUSEWHEEL};
  e.wheel.preciseY = notches;
  receive(e);
}

void touch(int finger, Vec2 position, bool down) {
  Vec2 size = window::size();
  auto isThis = [finger](SDL_FingerID f) { return f == finger; };
  const auto known = std::find_if(state.fingers.begin(), state.fingers.end(), isThis);
  bool lies = known != state.fingers.end() &&
              !state.touches[std::size_t(known - state.fingers.begin())].ended;
  // Waiting events are newer than the shown touches, so the last one for this finger decides. Two
  // calls with `down` before a frame thus send a touch and then a movement, not two touches.
  for (const FingerEvent& e : state.fingerEvents)
    if (isThis(e.finger)) lies = e.type != SDL_FINGERUP;
  SDL_Event e{.type = Uint32(!down ? SDL_FINGERUP : lies ? SDL_FINGERMOTION : SDL_FINGERDOWN)};
  e.tfinger.fingerId = finger;
  // The reverse of the conversion in `receiveFinger()`.
  e.tfinger.x = position.x / (size.x - 1);
  e.tfinger.y = 1 - position.y / (size.y - 1);
  receive(e);
}

}  // namespace fake

}  // namespace engine::input
