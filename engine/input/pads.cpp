/*
 * Follows gamepads from connection to removal and turns their sticks, triggers and buttons into
 * state that lasts for a frame. SDL's events come in through `receivePad()`, which opens or closes
 * pads, tells the players about it and notes button changes. Once per frame `readPads()` reads the
 * axes, derives buttons from them and moves all buttons on to the new frame. The functions in
 * `fake` attach virtual joysticks to SDL, so simulated pads take the same path as real ones.
 */
#include <SDL.h>

#include "engine/core/log.h"
#include "engine/input/state.h"
#include "engine/scene/game.h"

namespace engine::input {

// SDL's numbers are used directly as indices and button numbers, so a differing count must stop
// the build.
static_assert(padAxes == SDL_CONTROLLER_AXIS_MAX && padButtons == SDL_CONTROLLER_BUTTON_MAX);

float deadZone = 0.2f;

namespace {

// Pointers from `findPad()` point into this vector and are valid only until the next pad connects
// or disconnects.
std::vector<Pad> connected;
// The public part of `connected`, so both lists must be changed together.
std::vector<Gamepad> shown;
// Set by the first `readPads()` even if SDL could not start, so the search is tried once and not
// every frame.
bool searched = false;

bool start() {
  // Buttons are named by position, not by the label on them.
  SDL_SetHint(SDL_HINT_GAMECONTROLLER_USE_BUTTON_LABELS, "0");
  if (!SDL_InitSubSystem(SDL_INIT_GAMECONTROLLER)) return true;
  log::warning(std::string("No gamepads: ") + SDL_GetError());
  return false;
}

std::string kindOf(SDL_GameController* controller) {
  // 32 hexadecimal digits and the final zero.
  char text[33];
  SDL_JoystickGetGUIDString(SDL_JoystickGetGUID(SDL_GameControllerGetJoystick(controller)), text,
                            sizeof text);
  return text;
}

// Tests only see the gamepads that they create, not those connected to the computer.
bool isWanted(int device) {
  return SDL_IsGameController(device) &&
         (!Game::current()->options().headless || SDL_JoystickIsVirtual(device));
}

void connect(int device) {
  // A pad can be announced twice, by the search in `readPads()` and by SDL's event. The second
  // call ends here because its instance ID is already known.
  if (!isWanted(device) || findPad(SDL_JoystickGetDeviceInstanceID(device))) return;
  SDL_GameController* controller = SDL_GameControllerOpen(device);
  if (!controller) return log::warning(std::string("A gamepad stays silent: ") + SDL_GetError());
  const char* name = SDL_GameControllerName(controller);
  connected.push_back({.id = SDL_JoystickGetDeviceInstanceID(device),
                       .model = name ? name : "",
                       .kind = kindOf(controller),
                       .controller = controller});
  shown.push_back({connected.back().id, connected.back().model});
  padConnected(connected.back());
}

void disconnect(int id) {
  Pad* pad = findPad(id);
  if (!pad) return;
  // Must come before the erasure, because the players need the pad's id and kind, and `pad` points
  // into the vector.
  padDisconnected(*pad);
  SDL_GameControllerClose(pad->controller);
  connected.erase(connected.begin() + (pad - connected.data()));
  std::erase_if(shown, [id](const Gamepad& g) { return g.id == id; });
}

Pad& knownPad(int id) {
  if (Pad* pad = findPad(id)) return *pad;
  throw std::invalid_argument("there is no gamepad " + std::to_string(id));
}

int checkedNumber(int number, std::string_view name) {
  if (number < 0) throw std::invalid_argument("gamepads have no \"" + std::string(name) + "\"");
  return number;
}

// In SDL, down is positive; in the game, up is.
bool pointsDown(int axis) {
  return axis == SDL_CONTROLLER_AXIS_LEFTY || axis == SDL_CONTROLLER_AXIS_RIGHTY;
}

void readAxes(Pad& pad) {
  for (int axis = 0; axis < padAxes; ++axis) {
    Sint16 value = SDL_GameControllerGetAxis(pad.controller, SDL_GameControllerAxis(axis));
    // The range of Sint16 is lopsided: -32768 / 32767 is slightly below -1, hence the limit.
    float share = std::max(-1.f, float(value) / 32767);
    if (pointsDown(axis)) share = -share;
    pad.axes[std::size_t(axis)] = share;
    for (int half : {0, 1}) {
      // Each half of an axis also acts as a button, numbered after the real ones. A left stick
      // pushed fully up is axis 1 with a share of 1, so button `padButtons + 2` is held and
      // `padButtons + 3`, the lower half, is not.
      int button = padButtons + 2 * axis + half;
      float depth = half ? -share : share;
      // Releasing needs a smaller value than pressing, or a trembling finger would press
      // repeatedly.
      pad.buttons.change(button, depth > (pad.buttons.isHeld(button) ? 0.35f : 0.5f));
    }
  }
}

}  // namespace

std::vector<Pad>& pads() { return connected; }

Pad* findPad(int id) {
  auto found =
      std::find_if(connected.begin(), connected.end(), [id](const Pad& p) { return p.id == id; });
  return found == connected.end() ? nullptr : &*found;
}

void receivePad(const SDL_Event& event) {
  switch (event.type) {
    case SDL_CONTROLLERDEVICEADDED:
      // For an added device SDL sends its index in the device list, for a removed one its instance
      // ID. The two must not be mixed up.
      return connect(event.cdevice.which);
    case SDL_CONTROLLERDEVICEREMOVED:
      return disconnect(event.cdevice.which);
    case SDL_CONTROLLERBUTTONDOWN:
    case SDL_CONTROLLERBUTTONUP:
      if (Pad* pad = findPad(event.cbutton.which))
        pad->buttons.change(event.cbutton.button, event.type == SDL_CONTROLLERBUTTONDOWN);
  }
}

void readPads() {
  if (!searched && !Game::current()->options().headless && start())
    for (int device = 0; device < SDL_NumJoysticks(); ++device) connect(device);
  searched = true;
  for (Pad& pad : connected) {
    // Axes are read before `nextFrame()`, so the buttons derived from them enter the frame
    // together with those that came as events.
    readAxes(pad);
    pad.buttons.nextFrame();
  }
}

void forgetPads() {
  while (!connected.empty()) {
    // Copied, because `disconnect()` destroys the pad it is read from.
    int id = connected.back().id;
    disconnect(id);
    // Runs backwards, since detaching a device shifts the indices of those behind it.
    for (int device = SDL_NumJoysticks(); device-- > 0;)
      if (SDL_JoystickGetDeviceInstanceID(device) == id && SDL_JoystickIsVirtual(device))
        SDL_JoystickDetachVirtual(device);
  }
  searched = false;
  deadZone = 0.2f;
}

// Like `padAxisNumber()`, gives a negative number for a name that SDL does not know;
// `checkedNumber()` turns that into an exception.
int padButtonNumber(std::string_view name) {
  return SDL_GameControllerGetButtonFromString(std::string(name).c_str());
}
int padAxisNumber(std::string_view name) {
  return SDL_GameControllerGetAxisFromString(std::string(name).c_str());
}

// The value for an axis action: 0 inside the dead zone, then growing from 0 so that there is no
// jump at its edge. With a dead zone of 0.2, a trigger at 0.6 gives (0.6 - 0.2) / 0.8 = 0.5.
float tilt(const Pad& pad, int axis) {
  if (axis >= SDL_CONTROLLER_AXIS_TRIGGERLEFT) {
    float depth = pad.axes[std::size_t(axis)];
    return depth <= deadZone ? 0 : (depth - deadZone) / (1 - deadZone);
  }
  std::size_t x = std::size_t(axis) & ~std::size_t(1);  // a stick's two axes are consecutive
  Vec2 stick{pad.axes[x], pad.axes[x + 1]};
  float length = stick.length();
  if (length <= deadZone) return 0;
  // The dead zone is round, so both axes are scaled by the same factor and the direction is kept.
  // A stick at (0.36, 0.48) has length 0.6, which becomes 0.5, so the axes give 0.3 and 0.4. The
  // limit of 1 matters in the corners, where the length can exceed 1.
  float share = std::min(1.f, (length - deadZone) / (1 - deadZone)) / length;
  return pad.axes[std::size_t(axis)] * share;
}

const std::vector<Gamepad>& gamepads() { return shown; }

float padAxis(int gamepad, std::string_view axis) {
  const Pad* pad = findPad(gamepad);
  // An absent pad gives 0 before the name is looked at, so an unknown name throws only while the
  // pad is connected.
  return pad ? pad->axes[std::size_t(checkedNumber(padAxisNumber(axis), axis))] : 0;
}
bool padHeld(int gamepad, std::string_view button) {
  const Pad* pad = findPad(gamepad);
  return pad && pad->buttons.isHeld(checkedNumber(padButtonNumber(button), button));
}
bool padPressed(int gamepad, std::string_view button) {
  const Pad* pad = findPad(gamepad);
  return pad && pad->buttons.wasPressed(checkedNumber(padButtonNumber(button), button));
}

void rumble(int gamepad, float strong, float weak, float seconds) {
  // Strengths outside 0 to 1 are limited first, as they would not fit into 16 bits.
  auto motor = [](float share) { return Uint16(std::clamp(share, 0.f, 1.f) * 65535); };
  if (const Pad* pad = findPad(gamepad))
    SDL_GameControllerRumble(pad->controller, motor(strong), motor(weak),
                             Uint32(std::clamp(seconds, 0.f, 60.f) * 1000));
}

void mutePad(int gamepad) {
  if (Pad* pad = findPad(gamepad)) pad->buttons.mute();
}

// Desktops cannot vibrate, so the gamepad does, if the player is using one.
void phoneVibration(float seconds, int index) {
  if (player(index).lastDevice() != Device::Gamepad) return;
  for (int pad : player(index).pads) rumble(pad, 0, 0.5f, seconds);
}

namespace fake {

namespace {

std::map<int, Vec2> motors;  // strengths, by gamepad

int recordRumble(void* device, Uint16 strong, Uint16 weak) {
  // SDL passes back the `userdata` given in `connectPad()`, which is a plain number and not an
  // address.
  motors[int(reinterpret_cast<std::intptr_t>(device))] = Vec2(float(strong), float(weak)) / 65535.f;
  return 0;
}

SDL_Joystick* joystick(int gamepad) {
  return SDL_GameControllerGetJoystick(knownPad(gamepad).controller);
}

// Real gamepads report changes on their own.
void report() { SDL_JoystickUpdate(); }

}  // namespace

int connectPad(const std::string& model) {
  // Otherwise SDL drops joystick input while no window has the focus.
  SDL_SetHint(SDL_HINT_JOYSTICK_ALLOW_BACKGROUND_EVENTS, "1");
  // Otherwise, SDL would turn the signal of a test's time limit into a request to close the game.
  SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, "1");
  if (!start()) return -1;
  // Counts on for the whole run, so a new pad never finds the strengths of an earlier one in
  // `motors`.
  static std::intptr_t made = 0;
  SDL_VirtualJoystickDesc pad{.version = SDL_VIRTUAL_JOYSTICK_DESC_VERSION,
                              .type = SDL_JOYSTICK_TYPE_GAMECONTROLLER,
                              .naxes = padAxes,
                              .nbuttons = padButtons,
                              .name = model.c_str(),
                              .userdata = reinterpret_cast<void*>(++made),
                              .Rumble = recordRumble};
  int device = SDL_JoystickAttachVirtualEx(&pad);
  if (device < 0) throw std::runtime_error(SDL_GetError());
  int id = SDL_JoystickGetDeviceInstanceID(device);
  // Connects at once, so the pad can be used before SDL's event for it is handled.
  connect(device);
  knownPad(id).made = int(made);
  // A virtual axis starts at 0, the middle of its range, which would read as a half-pulled
  // trigger.
  for (const char* trigger : {"lefttrigger", "righttrigger"}) padAxis(id, trigger, 0);
  return id;
}

void disconnectPad(int gamepad) {
  for (int device = SDL_NumJoysticks(); device-- > 0;)
    if (SDL_JoystickGetDeviceInstanceID(device) == gamepad) SDL_JoystickDetachVirtual(device);
}

void padAxis(int gamepad, std::string_view axis, float value) {
  int number = checkedNumber(padAxisNumber(axis), axis);
  if (pointsDown(number)) value = -value;
  // SDL maps a joystick's full range to a trigger, so 0 must be sent as -1, 0.5 as 0 and 1 as 1.
  if (number >= SDL_CONTROLLER_AXIS_TRIGGERLEFT) value = value * 2 - 1;
  SDL_JoystickSetVirtualAxis(joystick(gamepad), number,
                             Sint16(std::clamp(value * 32767.f, -32768.f, 32767.f)));
  report();
}

void padButton(int gamepad, std::string_view button, bool down) {
  SDL_JoystickSetVirtualButton(joystick(gamepad), checkedNumber(padButtonNumber(button), button),
                               down);
  report();
}

Vec2 rumbling(int gamepad) { return motors[knownPad(gamepad).made]; }

}  // namespace fake

}  // namespace engine::input
