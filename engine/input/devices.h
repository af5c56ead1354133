#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/types/values.h"

// Keyboard, mouse, touches and gamepads. Presses and releases hold for exactly one frame, for
// every reader.
namespace engine::input {

ENUM(Device, None, Keyboard, Mouse, Gamepad, Touch)

// Raw
bool keyPressed(std::string_view key);  // "A", "Left Shift", "Escape", "F2": names of SDL
bool keyHeld(std::string_view key);
bool keyReleased(std::string_view key);
bool keyRepeated(std::string_view key);  // pressed, or held so long that it repeats, as in texts
std::string typed();                     // characters of this frame
void expectText(bool on);  // on a touch screen without keys the system shows its keyboard meanwhile
Vec2 mouse();              // pixels from the lower left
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
// One touch counts as the left button and moves the mouse; at first it does.
extern bool touchIsMouse;
bool anythingSinceStep();  // any key, button or touch since the last physics step
bool anythingHeld();

struct Gamepad {
  int id;
  std::string model;  // as its maker names it
};
const std::vector<Gamepad>& gamepads();
// "leftx", "righttrigger": names of SDL, but up is positive. No dead zone.
float padAxis(int gamepad, std::string_view axis);
bool padHeld(int gamepad, std::string_view button);
bool padPressed(int gamepad, std::string_view button);
void rumble(int gamepad, float strong, float weak, float seconds);
void phoneVibration(float seconds, int player = 0);
// What is held down on it counts for nobody until it is let go: it goes to another player.
void restPad(int gamepad);

// Players and named actions: content/input.json lists them with their first bindings.
struct Binding {
  std::string action;
  Device device = Device::Keyboard;
  std::string element;  // key, button or axis
  // Which way a key or button pushes an axis action, or which half of a stick works as a button. A
  // stick on an axis action always counts as a whole.
  bool positive = true;

  friend bool operator==(const Binding&, const Binding&) = default;
};
// In the order of the file.
const std::vector<std::string>& actions();
bool isAxis(std::string_view action);

class Player {
 public:
  bool playing = false;  // for the game to set and to ask; his actions work all the same
  bool usesKeyboard = false, usesMouse = false;
  // A new gamepad goes to whoever had it before, or who plays without any device, or to the first
  // player. Who plays and has nothing gets one from a player with several.
  std::vector<int> pads;

  bool pressed(std::string_view action) const;
  bool held(std::string_view action) const;
  bool released(std::string_view action) const;
  float axis(std::string_view action) const;  // inside the dead zone exactly 0
  Device lastDevice() const { return lastDevice_; }
  bool lastDeviceReleased() const;  // a button of it went up in this frame

  const std::vector<Binding>& bindings() const { return bindings_; }
  void bind(std::vector<Binding> bindings);  // what names no action or element is left out
  void resetBindings();
  std::string bindingsText() const;          // to be stored
  bool bindingsText(std::string_view text);  // false: broken, the old ones stay
  // What the on-screen buttons say.
  void virtualButton(std::string_view action, bool held);

 private:
  friend struct Players;
  std::vector<Binding> bindings_;
  std::vector<struct BoundElement> elements_;  // what the bindings name
  std::vector<struct ActionState> actions_;    // in the order of actions()
  Device lastDevice_ = Device::None;
  int lastPad_ = -1;
};
constexpr int playerCount = 2;
Player& player(int index);
extern float deadZone;  // share of a stick's way
// Waits for the next key, button or moved axis; none after the time-out, in real seconds. Meanwhile
// all actions rest, and what was pressed counts for none until it is let go.
void capture(std::vector<Device> devices, float seconds, std::function<void(const Binding*)> done);
bool isCapturing();
void stopCapture();                                  // as if the time were over
std::string elementCaption(const Binding& binding);  // as players read it

// Cursor
bool cursorVisible();
void cursorVisible(bool on);
bool cursorLocked();  // hidden and held in place; only its moves are told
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
int connectPad(const std::string& model = "Gamepad");
void disconnectPad(int gamepad);
void padAxis(int gamepad, std::string_view axis, float value);
void padButton(int gamepad, std::string_view button, bool down);
Vec2 rumbling(int gamepad);  // strong and weak motor
}  // namespace fake

}  // namespace engine::input
