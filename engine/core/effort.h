#pragma once

#include <array>

namespace engine {

// Where the time of a frame goes, for benchmarks: work belongs to the innermost Effort that lives.
// While nobody measures, one costs a single test.
class Effort {
 public:
  enum Kind : int { Rest, Physics, Paths, Queries, Animation, Interface };
  static constexpr std::size_t kinds = 6;
  using Seconds = std::array<double, kinds>;

  explicit Effort(Kind kind) : before_(measures_ ? change(kind) : -1) {}
  ~Effort() {
    if (before_ >= 0) change(before_);
  }
  Effort(const Effort&) = delete;

  static void measure();      // from now on
  static Seconds measured();  // until now; ends it

 private:
  static int change(int kind);
  static inline bool measures_ = false;
  int before_;
};

}  // namespace engine
