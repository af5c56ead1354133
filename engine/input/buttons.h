#pragma once

#include <cstdint>
#include <vector>

namespace engine::input {

// Whatever a device has that goes down and up again, by number. Each changes at most once in a
// frame; what comes faster waits for the next one. So no tap is lost, however slow the game runs,
// and nobody sees a press and its release at the same time.
class Buttons {
 public:
  explicit Buttons(int count) : states_(std::size_t(count)) {}

  void change(int button, bool down);  // as the device reports it
  void letGo();                        // all of them
  void nextFrame();
  // Those that are down count for no action until they are let go.
  void mute();
  void swallow();  // the same, and this frame's presses have not happened

  bool isHeld(int button) const { return state(button) & Held; }
  bool wasPressed(int button) const { return state(button) & Pressed; }
  bool wasReleased(int button) const { return state(button) & Released; }
  bool counts(int button) const { return (state(button) & (Held | Muted)) == Held; }

  int anyPressed() const { return first(Pressed); }  // -1: none in this frame
  bool anyReleased() const { return first(Released) >= 0; }
  bool anyHeld() const;

 private:
  enum Bits : std::uint8_t { Held = 1, Pressed = 2, Released = 4, Muted = 8 };
  struct Change {
    int button;
    bool down;
  };
  std::uint8_t state(int button) const { return states_[std::size_t(button)]; }
  int first(Bits bit) const;

  std::vector<std::uint8_t> states_;
  std::vector<int> changed_;  // in this frame
  std::vector<Change> waiting_;
};

}  // namespace engine::input
