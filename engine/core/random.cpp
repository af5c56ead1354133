/*
 * Produces random numbers, ranges and points from a seeded state, and ids from the system's random
 * device. The other drawing methods of Random get their numbers through bits, so a LoadedDice,
 * which replaces its result for random() and floorRandom(), affects them all. The state of those
 * two does not advance meanwhile.
 */
#include "engine/core/random.h"

#include <bit>
#include <optional>
#include <random>

#include "engine/core/loaded_dice.h"

namespace engine {

static std::optional<std::uint32_t> loaded;
static bool isLoaded(const Random& dice) {
  return loaded && (&dice == &random() || &dice == &floorRandom());
}

// Calculated as double because a float cannot hold 0xffffffff: it would round up, and a part of 1
// would overflow.
LoadedDice::LoadedDice(float part) { loaded = std::uint32_t(double(part) * 0xffffffff); }
LoadedDice::~LoadedDice() { loaded.reset(); }

void Random::seed(std::uint64_t seed) {
  for (std::uint64_t& word : state_) {  // spreads small seeds over all bits
    std::uint64_t z = seed += 0x9e3779b97f4a7c15;
    z = (z ^ z >> 30) * 0xbf58476d1ce4e5b9;
    z = (z ^ z >> 27) * 0x94d049bb133111eb;
    word = z ^ z >> 31;
  }
}

// The algorithm is xoshiro256**.
std::uint32_t Random::bits() {
  if (isLoaded(*this)) return *loaded;
  std::uint64_t result = std::rotl(state_[1] * 5, 7) * 9, shifted = state_[1] << 17;
  state_[2] ^= state_[0];
  state_[3] ^= state_[1];
  state_[1] ^= state_[2];
  state_[0] ^= state_[3];
  state_[2] ^= shifted;
  state_[3] = std::rotl(state_[3], 45);
  return std::uint32_t(result >> 32);
}

// Keeps 24 bits, which a float holds exactly. The divisor is the largest such number, so 1 can be
// reached.
float Random::unit() { return float(bits() >> 8) / 16777215.f; }
float Random::range(float a, float b) { return lerpUnclamped(a, b, unit()); }

int Random::range(int a, int b) {
  if (b <= a) return a;
  std::uint64_t span = std::uint64_t(std::int64_t(b) - a);
  // Scales by taking the upper half of the product: from 0 to 6, bits of 0x80000000 give 3. As
  // bits stay below 2^32, b is never reached.
  return int(a + std::int64_t(bits() * span >> 32));
}

int Random::rangeInclusive(int a, int b) {
  if (b <= a) return a;
  std::uint64_t span = std::uint64_t(std::int64_t(b) - a) + 1;
  return int(a + std::int64_t(bits() * span >> 32));
}

Vec2 Random::inDisc() {
  for (;;) {
    Vec2 v{range(-1.f, 1.f), range(-1.f, 1.f)};
    // Loaded dice repeat the same point. At part 1 it is (1, 1), outside the circle, and the loop
    // would never end.
    if (v.squaredLength() <= 1 || isLoaded(*this)) return v;
  }
}

Random& random() {
  static Random r;
  return r;
}
Random& shuffleRandom() {
  static Random r;
  return r;
}
Random& floorRandom() {
  static Random r;
  return r;
}
Random& cosmeticRandom() {
  static Random r;
  return r;
}

// From the system, not from a seed: players exchange files that contain these ids.
std::string newGuid() {
  static std::random_device device;
  std::string text;
  for (int i = 0; i < 4; ++i) {
    std::uint32_t bits = device();
    for (int shift = 28; shift >= 0; shift -= 4) text += "0123456789abcdef"[bits >> shift & 15];
  }
  // These two digits mark the version and variant of a random (version 4) UUID.
  text[12] = '4';
  text[16] = "89ab"[text[16] & 3];
  return text;
}

std::string newLongGuid() {
  std::string text = newGuid();
  // Goes from back to front, so that an inserted dash does not move the positions still to come.
  for (int dash : {20, 16, 12, 8}) text.insert(std::size_t(dash), 1, '-');
  return text;
}

}  // namespace engine
