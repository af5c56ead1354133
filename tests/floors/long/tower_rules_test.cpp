#include <gtest/gtest.h>

#include "engine/scene/scene.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/traps/trap.h"
#include "game/dungeon/usables/altars.h"
#include "game/flow/tower_mods.h"
#include "game/foundation/prefs.h"
#include "game/monsters/mob.h"
#include "tools/floors/visit.h"

namespace {

using Mods = TowerMod::ModTypes;
using Measure = double (*)(const FloorVisit&);

template <bool counts(const Mob&)>
double monsters(const FloorVisit&) {
  const auto all = engine::findAll<Mob>();
  return double(std::ranges::count_if(all, [](const auto& mob) { return counts(*mob); }));
}
double levels(const FloorVisit&) {
  double sum = 0;
  const auto all = engine::findAll<Mob>();
  for (const auto& mob : all) sum += mob->lvl;
  return sum / double(std::max<std::size_t>(all.size(), 1));
}
template <class T>
double objects(const FloorVisit&) {
  return double(engine::findAll<T>().size());
}
double cells(const FloorVisit& visit) {
  double sum = 0;
  for (const auto& room : visit.generator().rooms)
    sum += (room->x2 - room->x1) * (room->y2 - room->y1);
  return sum;
}

}  // namespace

// What they change is summed up over the same floors with and without them.
TEST(TowerRules, changeWhatFloorsHold) {
  const struct {
    Mods rule;
    Measure measure;
    double share;  // of what it is without: above 1 at least, below 1 at most
  } cases[] = {
      {Mods::MobsMany, monsters<[](const Mob&) { return true; }>, 1.1},
      {Mods::LocationsBig, cells, 1.2},
      {Mods::LocationsGiant, cells, 1.5},
      {Mods::UpgradedMobs, monsters<[](const Mob& m) { return m.upper != MobUppers::normal; }>, 2},
      {Mods::MobsLvlsUp, levels, 1.5},
      {Mods::HeroesCaptains,
       monsters<[](const Mob& m) { return m.upper == MobUppers::HERO_CAPTAIN; }>, 1.1},
      {Mods::HeroesTwo, monsters<[](const Mob& m) { return m.mobPriority == MobPriority::hero; }>,
       1.2},
      {Mods::TrapsPower, objects<TrapObject>, 1.5},
      {Mods::RareAltars, objects<Altar>, 0.8},
  };
  const auto sum = [](Mods rule, Measure measure) {
    double all = 0;
    for (std::uint64_t seed = 1; seed <= 20; ++seed)
      all += measure(FloorVisit({.seed = seed, .depth = 12, .adjust = [&](Generation&) {
                                   FileBasedPrefs::SetInt("Endless", 1);
                                   FileBasedPrefs::SetInt("prison", 1);
                                   FileBasedPrefs::SetInt("ObsidianTowerMode", 1);
                                   FileBasedPrefs::SetInt("towerMods_" + engine::enumName(rule), 3);
                                 }}));
    return all;
  };
  for (const auto& [rule, measure, share] : cases) {
    const double before = sum(Mods::_none, measure), after = sum(rule, measure);
    if (share > 1)
      EXPECT_GT(after, before * share) << engine::enumName(rule);
    else
      EXPECT_LT(after, before * share) << engine::enumName(rule);
  }
}
