/*
 * Queues what the device reports and applies it in `nextFrame`, so the queue does not affect
 * queries before then. Muting and swallowing change the current state at once.
 */
#include "engine/input/buttons.h"

namespace engine::input {

void Buttons::change(int button, bool down) {
  if (button >= 0 && std::size_t(button) < states_.size()) waiting_.push_back({button, down});
}

void Buttons::releaseAll() {
  for (std::size_t i = 0; i < states_.size(); ++i)
    if (states_[i] & Held) waiting_.push_back({int(i), false});
  // Counts down from the old size because the loop appends to the list it reads.
  for (std::size_t i = waiting_.size(); i-- > 0;)
    if (waiting_[i].down) waiting_.push_back({waiting_[i].button, false});
}

void Buttons::nextFrame() {
  for (int button : changed_) states_[std::size_t(button)] &= std::uint8_t(~(Pressed | Released));
  changed_.clear();
  std::vector<Change> later;
  for (Change c : waiting_) {
    std::uint8_t& state = states_[std::size_t(c.button)];
    if (state & (Pressed | Released)) {
      // Press, release and press again in one frame thus take three frames, in order.
      later.push_back(c);
    } else if (bool(state & Held) != c.down) {
      // Overwrites the whole state, so a release also ends muting.
      state = c.down ? Held | Pressed : Released;
      changed_.push_back(c.button);
    }
  }
  waiting_ = std::move(later);
}

void Buttons::mute() {
  for (std::uint8_t& state : states_)
    if (state & Held) state |= Muted;
}

void Buttons::swallow() {
  mute();
  for (int button : changed_) states_[std::size_t(button)] &= std::uint8_t(~Pressed);
}

bool Buttons::anyHeld() const {
  return std::any_of(states_.begin(), states_.end(), [](std::uint8_t s) { return s & Held; });
}

int Buttons::first(Bits bit) const {
  for (int button : changed_)
    if (state(button) & bit) return button;
  return -1;
}

}  // namespace engine::input
