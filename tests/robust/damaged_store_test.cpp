#include "tests/robust/damaged_store.h"

#include <gtest/gtest.h>

#include "tests/together.h"

// All keys at once, in the worst ways; the long test knows more, and damages few at a time.
TEST(DamagedStore, lastsForAGameAllTheSame) {
  constexpr int worst = 4;
  const engine::store::Values sound = storeOfAPlayer();
  const std::vector<std::string> keys = keysOf(sound);
  const auto faults = doTogether(
      worst, 60, [&](int i) { return playDamaged(sound, damages[std::size_t(i)], keys); });
  for (std::size_t i = 0; i < worst; ++i) EXPECT_EQ(faults[i], "") << damages[i].name;
}
