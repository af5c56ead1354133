/*
 * Rolls a monster's level in a fixed order: a gain from heroes, guild and party, then shifts by
 * depth, then the tower's doubling, and last the cut for beginners.
 */
#include "game/dungeon/generation/monster_level.h"

#include "engine/core/random.h"

int randomMonsterLevel(const MonsterLevelBasis& basis, engine::Random& random) {
  const int depth = std::clamp(basis.depth, 1, deepestFloor);
  const int guild = random.range(0, basis.guildLevel / 15);
  const int spread = random.range(18, 26);
  const int most = basis.peers ? spread * (*basis.peers + 1) : spread + 5 * depth;
  const int bonus = guild + basis.heroEighths + basis.partyBonus;

  // A negative bonus counts as zero, so that it cannot pull the upper bound below 8.
  int gain = random.range(-16, bonus < 0 ? 8 : std::min(most, bonus) + 8);
  if (basis.heroLevels <= 24 && depth <= 3) gain -= random.range(5, 10);
  if (basis.heroLevels <= 39 && depth <= 6)
    gain -= random.range(4, 8);
  else if (depth >= 15)
    gain += random.range(12, 25);
  else if (depth >= 8)
    gain += random.range(8, 18);

  int level = std::max(gain, 0) + depth / 2;
  level += random.range(1, depth);
  level += random.range(0, depth / (depth < 3 ? 2 : 1));
  if (basis.doubledByTower) level = depth + 2 * level;

  constexpr struct {
    float least, most;
  } beginners[] = {{0.2f, 0.45f}, {0.35f, 0.6f}, {0.6f, 0.9f}, {0.8f, 1}};
  if (basis.openedRegions < 4) {
    // The index needs a value from 0 to 3; at 0, a level of 10 ends between 2 and 4.
    const auto [least, most] = beginners[basis.openedRegions];
    level = int(float(level) * random.range(least, most));
  }
  return level > 0 ? level : random.range(1, 5);
}
