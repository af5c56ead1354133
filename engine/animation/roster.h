#pragma once

#include "engine/scene/lifecycle.h"

namespace engine {

// All enabled components of a class. They can be added and removed while `run` goes through them.
// `place` is the member that holds a component's index, or -1.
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
  // Components that are added meanwhile wait for the next call.
  template <class F>
  void run(const char* name, F&& call) {
    close();
    for (std::size_t i = 0, n = all_.size(); i < n; ++i)
      if (T* c = all_[i]; c && Lifecycle::getsCallbacks(*c)) guarded(name, c, [&] { call(*c); });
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
