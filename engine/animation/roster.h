#pragma once

#include "engine/scene/lifecycle.h"

namespace engine {

// All components of a kind that are switched on, while they come and go during a pass. `place` is
// the member in which each one keeps its number; -1: it is not in the list.
template <class T, int T::*place>
class Roster {
 public:
  void add(T& component) {
    if (component.*place >= 0) return;
    component.*place = int(all_.size());
    all_.push_back(&component);
  }
  void remove(T& component) {
    if (component.*place < 0) return;
    all_[std::size_t(component.*place)] = nullptr;
    component.*place = -1;
    hasGaps_ = true;
  }
  // Those that are added meanwhile have their turn in the next pass.
  template <class F>
  void run(const char* name, F&& call) {
    close();
    for (std::size_t i = 0, n = all_.size(); i < n; ++i)
      if (T* c = all_[i]; c && Lifecycle::lives(*c)) guarded(name, c, [&] { call(*c); });
  }
  void clear() { all_.clear(); }

 private:
  void close() {
    if (!hasGaps_) return;
    hasGaps_ = false;
    std::erase(all_, nullptr);
    for (std::size_t i = 0; i < all_.size(); ++i) all_[i]->*place = int(i);
  }

  std::vector<T*> all_;
  bool hasGaps_ = false;
};

}  // namespace engine
