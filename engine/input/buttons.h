#pragma once

#include <cstdint>
#include <vector>

namespace engine::input {

// The buttons of a device, by number. Each changes at most once per frame; faster changes wait for
// the next one. So no tap is lost, and a press and its release are never in the same frame.
class Buttons {
 public:
  explicit Buttons(int count) : states_(std::size_t(count)) {}

  void change(int button, bool down);  // to be called when the device reports it
  void releaseAll();
  void nextFrame();
  // Buttons that are held stop counting for actions until they are released.
  void mute();
  void swallow();  // also cancels this frame's presses

  bool isHeld(int button) const { return state(button) & Held; }
  bool wasPressed(int button) const { return state(button) & Pressed; }
  bool wasReleased(int button) const { return state(button) & Released; }
  bool counts(int button) const { return (state(button) & (Held | Muted)) == Held; }

  int anyPressed() const { return first(Pressed); }  // -1: none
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
