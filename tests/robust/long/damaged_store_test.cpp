#include "tests/robust/damaged_store.h"

#include <gtest/gtest.h>

#include "tests/amount.h"
#include "tests/together.h"

namespace {

using Keys = std::vector<std::string>;

// Returns the smallest group of keys that still causes the fault.
Keys culprits(const engine::store::Values& sound, const Damage& damage, Keys keys) {
  while (keys.size() > 1) {
    const auto middle = keys.begin() + std::ptrdiff_t(keys.size() / 2);
    const Keys halves[] = {{keys.begin(), middle}, {middle, keys.end()}};
    const auto faults =
        doTogether(2, 60, [&](int i) { return playDamaged(sound, damage, halves[i]); });
    if (faults[0].empty() && faults[1].empty()) break;
    keys = halves[faults[0].empty() ? 1 : 0];
  }
  return keys;
}

}  // namespace

// Damages each key once, in one of the ways; with FULL=1, one key at a time. Similar keys are put
// into different groups, because a damaged key can hide faults of related ones.
TEST(DamagedKeys, doNotStopTheGame) {
  const engine::store::Values sound = storeOfAPlayer();
  const Keys keys = keysOf(sound);
  std::vector<Keys> groups(std::size_t(amount(12, int(keys.size()))));
  for (std::size_t i = 0; i < keys.size(); ++i) groups[i % groups.size()].push_back(keys[i]);
  const auto damageOf = [](std::size_t group) { return damages[group % damages.size()]; };
  const auto faults = doTogether(int(groups.size()), 60, [&](int i) {
    return playDamaged(sound, damageOf(std::size_t(i)), groups[std::size_t(i)]);
  });
  for (std::size_t i = 0; i < groups.size(); ++i)
    if (!faults[i].empty())
      ADD_FAILURE() << damageOf(i).name << " in "
                    << testing::PrintToString(culprits(sound, damageOf(i), groups[i])) << ": "
                    << faults[i];
}
