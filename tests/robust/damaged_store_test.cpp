#include "tests/robust/damaged_store.h"

#include <gtest/gtest.h>

#include "tests/together.h"

// Damages all keys at once, in the worst ways. The long test has more ways, with few keys each.
TEST(DamagedStore, doesNotStopTheGame) {
  constexpr int worst = 4;
  const engine::store::Values sound = storeOfAPlayer();
  const std::vector<std::string> keys = keysOf(sound);
  const auto faults = doTogether(
      worst, 60, [&](int i) { return playDamaged(sound, damages[std::size_t(i)], keys); });
  for (std::size_t i = 0; i < worst; ++i) EXPECT_EQ(faults[i], "") << damages[i].name;
}
