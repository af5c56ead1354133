#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/types/values.h"

// Keyboard, mouse, touch screen and gamepads. Presses and releases last for exactly one frame.
namespace engine::input {

ENUM(Device, None, Keyboard, Mouse, Gamepad, Touch)

// Raw
bool keyPressed(std::string_view key);  // "A", "Left Shift", "Escape", "F2": SDL's names
bool keyHeld(std::string_view key);
bool keyReleased(std::string_view key);
bool keyRepeated(std::string_view key);  // pressed, or repeated while held, as when typing
std::string typed();                     // in this frame
void expectText(bool on);                // also shows a touch screen's keyboard
Vec2 mouse();                            // pixels from the lower left corner
Vec2 mouseMoved();
float wheel();                  // one notch is 0.1
bool mousePressed(int button);  // 0 left, 1 right, 2 middle; the first touch counts as left
bool mouseHeld(int button);
bool mouseReleased(int button);
struct Touch {
  int finger;
  Vec2 position, moved;
  bool began, ended;
};
const std::vector<Touch>& touches();
// Whether the first touch also acts as the mouse with its left button. On by default.
extern bool touchIsMouse;
bool anyInputSinceStep();  // any key, button or touch since the last physics step
bool anyInputHeld();

struct Gamepad {
  int id;
  std::string model;  // as reported by the device
};
const std::vector<Gamepad>& gamepads();
// Names as in SDL ("leftx", "righttrigger"), but up is positive. Without a dead zone.
float padAxis(int gamepad, std::string_view axis);
bool padHeld(int gamepad, std::string_view button);
bool padPressed(int gamepad, std::string_view button);
void rumble(int gamepad, float strong, float weak, float seconds);
void phoneVibration(float seconds, int player = 0);
// Ignores what is held on the gamepad until it is released, because another player gets it.
void mutePad(int gamepad);

// Players and named actions. content/input.json lists the actions with their default bindings.
struct Binding {
  std::string action;
  Device device = Device::Keyboard;
  std::string element;  // key, button or axis
  // The direction in which a key or button moves an axis action, or the half of a stick that acts
  // as a button. For a stick on an axis action it has no effect.
  bool positive = true;

  friend bool operator==(const Binding&, const Binding&) = default;
};
// In the order of the file.
const std::vector<std::string>& actions();
bool isAxis(std::string_view action);

class Player {
 public:
  bool playing = false;  // for the game's own use; actions work anyway
  bool usesKeyboard = false, usesMouse = false;
  // A new gamepad goes to the player who had it before, else to one who is playing without any
  // device, else to the first player. Whenever a player has no device while playing, he gets a
  // gamepad from one who has several.
  std::vector<int> pads;

  bool pressed(std::string_view action) const;
  bool held(std::string_view action) const;
  bool released(std::string_view action) const;
  float axis(std::string_view action) const;  // exactly 0 in the dead zone
  Device lastDevice() const { return lastDevice_; }
  bool lastDeviceReleased() const;  // one of its buttons was released in this frame

  const std::vector<Binding>& bindings() const { return bindings_; }
  void bind(std::vector<Binding> bindings);  // ignores unknown actions and elements
  void resetBindings();
  std::string bindingsText() const;          // for storing
  bool bindingsText(std::string_view text);  // false: invalid, nothing changed
  // For on-screen buttons.
  void virtualButton(std::string_view action, bool held);

 private:
  friend struct Players;
  std::vector<Binding> bindings_;
  std::vector<struct BoundElement> elements_;  // read by the bindings
  std::vector<struct ActionState> actions_;    // in the order of actions()
  Device lastDevice_ = Device::None;
  int lastPad_ = -1;
};
constexpr int playerCount = 2;
Player& player(int index);
extern float deadZone;  // share of a stick's range
// Waits for the next key, button or axis and passes it to `done`, or null when the time is up.
// Until then, actions do nothing, and what was pressed is ignored until it is released.
void capture(std::vector<Device> devices, float seconds, std::function<void(const Binding*)> done);
bool isCapturing();
void stopCapture();                                  // as if the time had run out
std::string elementCaption(const Binding& binding);  // for players

// Cursor
bool cursorVisible();
void cursorVisible(bool on);
bool cursorLocked();  // hidden and fixed in place; only movements are reported
void cursorLocked(bool on);
void cursorPicture(const Ref<Picture>& picture, Vec2 hot);

// For tests: simulated events, which are read in the next frame.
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
