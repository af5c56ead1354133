#include "tests/robust/damaged_store.h"

#include <gtest/gtest.h>

#include "tests/amount.h"
#include "tests/together.h"

namespace {

using Keys = std::vector<std::string>;

// The fewest of them that still do it.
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

// Each key once, in one of the ways; with FULL=1 alone. What is damaged together hides faults of
// the road that is then not taken, so keys of one name's family are dealt to different groups.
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
