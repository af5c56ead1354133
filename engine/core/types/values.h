#pragma once

#include <string>
#include <vector>

#include "engine/core/event.h"
#include "engine/core/forward.h"
#include "engine/core/maths.h"
#include "engine/core/ref.h"
#include "engine/core/types/enums.h"

// Small types for fields.
namespace engine {

// A text given by its term, the key of its translations.
struct LocalText {
  std::string term;

  std::string text() const;  // empty if the term has no text
  friend bool operator==(const LocalText&, const LocalText&) = default;
};

// A set of physics layers.
struct LayerMask {
  std::uint32_t bits = 0;

  static LayerMask all() { return {~0u}; }
  static LayerMask of(std::initializer_list<int> layers) {
    LayerMask mask;
    for (int layer : layers) mask.bits |= 1u << layer;
    return mask;
  }
  constexpr bool has(int layer) const { return bits >> layer & 1; }
  friend constexpr bool operator==(LayerMask, LayerMask) = default;
};

// A smooth curve through its keys, constant before the first and after the last.
struct Curve {
  struct Key {
    float time = 0, value = 0, slopeIn = 0, slopeOut = 0;
    friend bool operator==(const Key&, const Key&) = default;
  };
  std::vector<Key> keys;  // sorted by time

  float at(float time) const;
  friend bool operator==(const Curve&, const Curve&) = default;
};

}  // namespace engine
