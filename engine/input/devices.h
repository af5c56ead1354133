#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/values.h"

// Keyboard, mouse, touches and gamepads. Presses and releases hold for exactly one frame, for
// every reader.
namespace engine::input {

ENUM(Device, None, Keyboard, Mouse, Gamepad, Touch)

// Raw
bool keyPressed(std::string_view key);  // "A", "Left Shift", "Escape", "F2": names of SDL
bool keyHeld(std::string_view key);
bool keyReleased(std::string_view key);
std::string typed();  // characters of this frame
Vec2 mouse();         // pixels from the lower left
Vec2 mouseMoved();
float wheel();                  // a notch is 0.1
bool mousePressed(int button);  // 0 left, 1 right, 2 middle; one touch counts as the left
bool mouseHeld(int button);
bool mouseReleased(int button);
struct Touch {
  int finger;
  Vec2 position, moved;
  bool began, ended;
};
const std::vector<Touch>& touches();
bool anythingSinceStep();  // any key, button or touch since the last physics step

struct Gamepad {
  int id;
  std::string model;  // as its maker names it
};
const std::vector<Gamepad>& gamepads();
float padAxis(int gamepad, std::string_view axis);  // "leftx", "righttrigger": names of SDL
bool padHeld(int gamepad, std::string_view button);
bool padPressed(int gamepad, std::string_view button);
void rumble(int gamepad, float strong, float weak, float seconds);
void phoneVibration(float seconds);

// Players and named actions: content/input.json lists them with their first bindings.
struct Binding {
  std::string action;
  Device device = Device::Keyboard;
  std::string element;   // key, button or axis
  bool positive = true;  // for an axis made of two keys, or half of a stick's
};
class Player {
 public:
  bool playing = false;
  bool usesKeyboard = false, usesMouse = false;
  std::vector<int> pads;

  bool pressed(std::string_view action) const;
  bool held(std::string_view action) const;
  bool released(std::string_view action) const;
  float axis(std::string_view action) const;  // inside the dead zone exactly 0
  Device lastDevice() const { return lastDevice_; }

  const std::vector<Binding>& bindings() const { return bindings_; }
  void bind(std::vector<Binding> bindings);
  void resetBindings();
  std::string bindingsText() const;  // to be stored
  bool bindingsText(std::string_view text);
  // What the on-screen stick and buttons say.
  void virtualAxis(std::string_view action, float value);
  void virtualButton(std::string_view action, bool held);

 private:
  friend struct Devices;
  std::vector<Binding> bindings_;
  std::vector<struct ActionState> actions_;
  Device lastDevice_ = Device::None;
};
Player& player(int index);  // 0 or 1
extern float deadZone;
// Waits for the next key, button or moved axis; none after the time-out.
void capture(int player, std::vector<Device> devices, float seconds,
             std::function<void(const Binding*)> done);
bool isCapturing();
std::string elementCaption(const Binding& binding);  // as players read it

// Cursor
void cursorVisible(bool on);
void cursorLocked(bool on);
void cursorPicture(const Ref<Picture>& picture, Vec2 hot);

// For tests: events as the devices would send them, read in the next frame.
namespace fake {
void key(std::string_view key, bool down);
void text(std::string_view utf8);
void mouseMove(Vec2 position);
void mouseButton(int button, bool down);
void wheel(float notches);
void touch(int finger, Vec2 position, bool down);
int connectPad();
void padAxis(int gamepad, std::string_view axis, float value);
void padButton(int gamepad, std::string_view button, bool down);
}  // namespace fake

}  // namespace engine::input
