#pragma once

namespace engine {

// Players press twice without a look in between. The second half of such a double press is meant
// for what the first one met, and must not use what has come in its place.
class DoublePress {
 public:
  // Seconds between its halves. In a list, where the next thing like it moves up, many go on fast.
  static constexpr double slowest = 0.42, slowestInList = 0.25;

  DoublePress() = default;
  explicit DoublePress(double longest) : longest_(longest) {}

  // Of each press: whether it is meant for something else than what it meets now.
  bool misses(const void* met);
  void forget() { at_ = -slowest; }  // the player has chosen anew

 private:
  double longest_ = slowest;
  const void* met_ = nullptr;
  double at_ = -slowest;
};

}  // namespace engine
