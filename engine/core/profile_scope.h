#pragma once

#include <array>

namespace engine {

// Measures how the time of a frame is spent, for benchmarks. Time counts for the innermost
// ProfileScope. While nothing is measured, a ProfileScope costs a single comparison.
class ProfileScope {
 public:
  enum Kind : int { Rest, Physics, Paths, Queries, Animation, Interface };
  static constexpr std::size_t kinds = 6;
  using Seconds = std::array<double, kinds>;

  explicit ProfileScope(Kind kind) : before_(measures_ ? change(kind) : -1) {}
  ~ProfileScope() {
    if (before_ >= 0) change(before_);
  }
  ProfileScope(const ProfileScope&) = delete;

  static void measure();      // starts measuring
  static Seconds measured();  // stops, and returns the results

 private:
  static int change(int kind);
  static inline bool measures_ = false;
  int before_;
};

}  // namespace engine
