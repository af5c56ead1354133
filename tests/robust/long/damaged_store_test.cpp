#include "tests/robust/damaged_store.h"

#include <gtest/gtest.h>

#include "tests/amount.h"
#include "tests/together.h"

class DamagedKeys : public testing::TestWithParam<std::size_t> {};

// What is damaged together hides faults of the road that is then not taken. Usually a damage meets
// a sixth of the groups, and the next one others.
TEST_P(DamagedKeys, doNotStopTheGame) {
  constexpr std::size_t together = 12;
  const Damage& damage = damages[GetParam()];
  const engine::store::Values sound = storeOfAPlayer();
  const std::vector<std::string> keys = keysOf(sound);
  const auto part = std::size_t(amount(6, 1));
  std::vector<std::vector<std::string>> groups;
  for (std::size_t i = GetParam() % part; i * together < keys.size(); i += part)
    groups.emplace_back(keys.begin() + std::ptrdiff_t(i * together),
                        keys.begin() + std::ptrdiff_t(std::min((i + 1) * together, keys.size())));
  const auto faults = doTogether(int(groups.size()), 60, [&](int i) {
    return playDamaged(sound, damage, groups[std::size_t(i)]);
  });
  for (std::size_t i = 0; i < groups.size(); ++i)
    EXPECT_EQ(faults[i], "") << damage.name << " in " << testing::PrintToString(groups[i]);
}

INSTANTIATE_TEST_SUITE_P(Damages, DamagedKeys, testing::Range(std::size_t{}, damages.size()));
