#include "tests/robust/damaged_store.h"

#include <gtest/gtest.h>

#include "tests/together.h"

class DamagedKeys : public testing::TestWithParam<std::size_t> {};

// What is damaged together hides faults of the road that is then not taken.
TEST_P(DamagedKeys, doNotStopTheGame) {
  constexpr std::size_t together = 12;
  const Damage& damage = damages[GetParam()];
  const engine::store::Values sound = storeOfAPlayer();
  const std::vector<std::string> keys = keysOf(sound);
  const auto group = [&](int i) {
    const auto first = keys.begin() + std::ptrdiff_t(std::size_t(i) * together);
    return std::vector(first, std::min(first + together, keys.end()));
  };
  const int groups = int((keys.size() + together - 1) / together);
  const auto faults =
      doTogether(groups, 60, [&](int i) { return playDamaged(sound, damage, group(i)); });
  for (int i = 0; i < groups; ++i)
    EXPECT_EQ(faults[std::size_t(i)], "")
        << damage.name << " in " << testing::PrintToString(group(i));
}

INSTANTIATE_TEST_SUITE_P(Damages, DamagedKeys, testing::Range(std::size_t{}, damages.size()));
