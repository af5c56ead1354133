#pragma once

namespace engine {

// Converts to the empty value of whatever type is asked for.
struct Nothing {
  template <class T>
  operator T() const {
    return T{};
  }
};

void reportUnbuilt(const char* function);  // once each, in a debug build

inline Nothing unbuilt(const char* function) {
  reportUnbuilt(function);
  return {};
}
template <class Answer>
Answer unbuilt(const char* function, Answer answer) {
  reportUnbuilt(function);
  return answer;
}

}  // namespace engine

// The body of a declared operation that is still to be written: `return UNBUILT(true);`. It gives
// the answer with which its callers can go on, and does nothing else.
#define UNBUILT(...) ::engine::unbuilt(__PRETTY_FUNCTION__ __VA_OPT__(, ) __VA_ARGS__)
