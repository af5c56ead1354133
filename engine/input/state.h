#pragma once

#include <array>
#include <string>
#include <string_view>
#include <vector>

#include "engine/input/buttons.h"
#include "engine/input/devices.h"

struct _SDL_GameController;
union SDL_Event;

// The state of all devices in this frame. Internal to this folder.
namespace engine::input {

// Keyboard, mouse, touches: raw.cpp
constexpr int wheelUp = 5, wheelDown = 6;  // after the mouse's real buttons
struct Raw {
  Buttons keys{512}, mouse{7};
};
Raw& raw();
void readRaw();
void noteActivity();  // called after all devices have been read
void forgetRaw();
int keyNumber(std::string_view name);  // -1: unknown

// Gamepads: pads.cpp
constexpr int padAxes = 6, padButtons = 21;
struct Pad {
  int id;
  std::string model, kind;  // kind: equal for all pads of a model
  _SDL_GameController* controller;
  int made = 0;  // number, if a test created it
  std::array<float, padAxes> axes{};
  // The real buttons, followed by both halves of each axis, positive first.
  Buttons buttons{padButtons + 2 * padAxes};
};
std::vector<Pad>& pads();
Pad* findPad(int id);
void receivePad(const SDL_Event& event);
void readPads();
void forgetPads();
int padButtonNumber(std::string_view name);  // -1: unknown
int padAxisNumber(std::string_view name);
// The position of a stick's axis: 0 in the round dead zone, from where it grows steadily.
float tilt(const Pad& pad, int axis);

void forgetPointing();  // pointing.cpp
void forgetCursor();    // cursor.cpp

// Players: players.cpp
void padConnected(const Pad& pad);
void padDisconnected(const Pad& pad);
void readPlayers();
void forgetPlayers();

// Actions and what can be bound to them: actions.cpp
int actionNumber(std::string_view name);  // -1: unknown
bool isAxis(int action);
const std::vector<Binding>& firstBindings();
void forgetActions();

struct Element {
  Device device = Device::None;  // None: unknown element
  int button = -1;               // for an axis, the half that acts as a button
  int axis = -1;
  bool isStick() const { return device == Device::Gamepad && axis >= 0 && axis < 4; }
};
Element findElement(const Binding& binding);
Binding bindingOf(Device device, int button);  // without an action

}  // namespace engine::input
