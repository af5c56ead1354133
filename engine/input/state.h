#pragma once

#include <array>
#include <string>
#include <string_view>
#include <vector>

#include "engine/input/buttons.h"
#include "engine/input/devices.h"

struct _SDL_GameController;
union SDL_Event;

// What the devices say in this frame, for the .cpp files of this folder.
namespace engine::input {

// Keyboard, mouse, touches: raw.cpp
constexpr int wheelUp = 5, wheelDown = 6;  // behind the real buttons of the mouse
struct Raw {
  Buttons keys{512}, mouse{7};
};
Raw& raw();
void readRaw();
void noteActivity();  // once all devices are read
void forgetRaw();
int keyNumber(std::string_view name);  // -1: there is none

// Gamepads: pads.cpp
constexpr int padAxes = 6, padButtons = 21;
struct Pad {
  int id;
  std::string model, kind;  // kind: the same for all pads of a model
  _SDL_GameController* controller;
  int made = 0;  // the number of one that a test made
  std::array<float, padAxes> axes{};
  // The real ones, then both halves of each axis, the positive one first.
  Buttons buttons{padButtons + 2 * padAxes};
};
std::vector<Pad>& pads();
Pad* findPad(int id);
void receivePad(const SDL_Event& event);
void readPads();
void forgetPads();
int padButtonNumber(std::string_view name);  // -1: there is none
int padAxisNumber(std::string_view name);
// Of a stick, 0 inside the dead zone, which is round; from there it grows without a jump.
float tilt(const Pad& pad, int axis);

void forgetPointing();  // pointing.cpp
void forgetCursor();    // cursor.cpp

// Players: players.cpp
void padCame(const Pad& pad);
void padLeft(const Pad& pad);
void readPlayers();
void forgetPlayers();

// Actions and what can be bound to them: actions.cpp
int actionNumber(std::string_view name);  // -1: there is none
bool isAxis(int action);
const std::vector<Binding>& firstBindings();
void forgetActions();

struct Element {
  Device device = Device::None;  // None: there is no such element
  int button = -1;               // of an axis, the half that works as one
  int axis = -1;
  bool isStick() const { return device == Device::Gamepad && axis >= 0 && axis < 4; }
};
Element findElement(const Binding& binding);
Binding bindingOf(Device device, int button);  // without an action

}  // namespace engine::input
