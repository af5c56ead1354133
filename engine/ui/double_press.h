#pragma once

namespace engine {

// Players often press twice without looking in between. The second press of such a pair is meant
// for the same thing as the first, and must not use something that has appeared in its place.
class DoublePress {
 public:
  // Seconds between the presses. Shorter in lists, where players often use the next item quickly.
  static constexpr double slowest = 0.42, slowestInList = 0.25;

  DoublePress() = default;
  explicit DoublePress(double longest) : longest_(longest) {}

  // To be called for each press. Returns false if the press was meant for something else than
  // `target`, which it hits now.
  bool tryPress(const void* target);
  void forget() { at_ = -slowest; }  // the player has made a new choice

 private:
  double longest_ = slowest;
  const void* target_ = nullptr;
  double at_ = -slowest;
};

}  // namespace engine
