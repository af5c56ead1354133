#include "game/heroes/quick_slots.h"

#include <gtest/gtest.h>

#include <limits>

#include "engine/scene/game.h"
#include "game/foundation/keys/buildings.h"
#include "game/foundation/prefs.h"

// With a damaged level, the game once tried to create two billion slots.
TEST(QuickSlots, aDamagedLevelGivesNoMoreThanThereAre) {
  engine::Game game({.headless = true, .seed = 1});
  constexpr std::pair<int, int> cases[] = {{std::numeric_limits<int>::max(), mostQuickSlots},
                                           {std::numeric_limits<int>::min(), 0},
                                           {3, 3}};
  for (const auto& [stored, slots] : cases) {
    FileBasedPrefs::SetInt(keys::bld_pockets, stored);
    EXPECT_EQ(quickSlotsOfFortress(), slots);
  }
}
