/*
 * Measures how tower rules change the game and compares each with floors played without a rule.
 * playWith() writes the rule into the preferences, so it must run before the floor is built. The
 * first test has measures that act on heroes and monsters, so each measurement gets a game of its
 * own. The second only counts what a floor holds, so one plain floor serves all its measures. Both
 * print a table row per rule and then check the ratio of the two results.
 */
#include <gtest/gtest.h>

#include "engine/core/time.h"
#include "engine/scene/scene.h"
#include "game/combat/projectiles/arrow_controller.h"
#include "game/dungeon/objects/container.h"
#include "game/dungeon/objects/spawners.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/traps/trap.h"
#include "game/dungeon/usables/altars.h"
#include "game/dungeon/usables/stairs.h"
#include "game/flow/fading.h"
#include "game/flow/tower/tower_mods.h"
#include "game/foundation/prefs.h"
#include "game/heroes/character.h"
#include "game/heroes/control/player_controller.h"
#include "game/items/drop.h"
#include "game/monsters/ai/ai_controller.h"
#include "game/monsters/mob.h"
#include "game/skills/character_skill.h"
#include "tests/floors/inspect.h"

namespace {

using Mods = TowerMod::ModTypes;
using Measure = double (*)(const FloorVisit&);

// The condition is a template argument, so each lambda yields a plain function that fits the
// Measure pointer in the table.
template <bool counts(const Mob&)>
double monsters(const FloorVisit&) {
  const auto all = engine::findAll<Mob>();
  return double(std::ranges::count_if(all, [](const auto& mob) { return counts(*mob); }));
}
// The divisor is at least 1, so a floor without monsters gives 0 and not 0 / 0.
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
double altars(const FloorVisit& visit) {
  const auto all = engine::findAll<Altar>();
  return double(std::ranges::count_if(
      all, [&](const auto& altar) { return roomAt(visit, cellOf(altar->object())).empty(); }));
}
double cells(const FloorVisit& visit) {
  double sum = 0;
  for (const auto& room : visit.generator().rooms)
    sum += (room->x2 - room->x1) * (room->y2 - room->y1);
  return sum;
}

void print(Mods rule, const char* what, double before, double after) {
  const auto mod = TowerModsDB::Instance()->GetTowerMod(rule);
  std::printf("| %-21s | %-38s | %7.1f | %7.1f | +%d %% |\n", engine::enumName(rule).c_str(), what,
              before, after, mod->modScoreValue);
}

// With _none it still switches on the same modes, so the two sides of a comparison differ only in
// the towerMods_ key.
void playWith(Mods rule) {
  for (const char* key : {"Endless", "prison", "prisonEndless", "ObsidianTowerMode"})
    FileBasedPrefs::SetInt(key, 1);
  FileBasedPrefs::SetInt("towerMods_" + engine::enumName(rule), 3);
}

// --- Effects on heroes and monsters ---

Character& hero() { return *GameManager::localHero(); }
void pass(double seconds) { engine::Game::current()->run(seconds); }
// Makes a new list of living monsters on each call; those of the human faction are left out.
std::vector<engine::Ref<Mob>> enemies() {
  auto all = engine::findAll<Mob>();
  std::erase_if(all,
                [](const auto& mob) { return !mob->alive || mob->faction == c::Factions::Human; });
  return all;
}

double timeWithOpenBag() {
  GameManager::Instance->ShowInventory(0);
  pass(0.3);
  return engine::time::scale();
}
double darkness() { return bool(GameManager::Instance->DarknessObject); }
double chanceOfAmbush() { return 100 * Fading::AmbushChance(); }
double chanceOfCamp() {
  // The last camp is put seven floors back, so the chance is measured at the same distance with
  // and without the rule.
  FileBasedPrefs::SetInt("lastShopFloor", GameManager::Instance->curDungLvl - 7);
  return 100 * Fading::TraderChance(0);
}
// Needs at least one living enemy, as it divides by their number.
double sightOfMonsters() {
  double sum = 0;
  for (const auto& mob : enemies()) sum += mob->get<AIController>()->agrRange;
  return sum / double(enemies().size());
}
double strangers() {
  // A monster without any listed home is no stranger, nor is one that lists prison among several.
  const auto isStrange = [](const auto& mob) {
    return !mob->locations.empty() && std::ranges::none_of(mob->locations, [](const auto& home) {
      return home.location == Locations::prison;
    });
  };
  return double(std::ranges::count_if(enemies(), isStrange));
}
double shadows() {
  for (const auto& mob : enemies()) mob->SetDamage(99999, {.ignoreShield = true});
  pass(0.5);
  const auto all = engine::findAll<Mob>();
  return double(std::ranges::count_if(all, [](const auto& mob) { return mob->isShadow; }));
}
// Keeps one attacker and reads the hero's health right after each blow, so the sum holds what he
// loses in the quarter second that follows and not the blow itself. If he has 999 after a blow and
// 997 after the pause, 2 are added. The 1000 health let him outlast all 40 blows.
double healthLostAfterBlows() {
  const auto all = enemies();
  for (std::size_t i = 1; i < all.size(); ++i) engine::destroy(engine::Ref(&all[i]->object()));
  const auto attacker = all.at(0);
  attacker->get<AIController>()->staing = 99;
  hero().hpMax = hero().HP = 1000;
  double lost = 0;
  for (int blow = 0; blow < 40; ++blow) {
    hero().SetDamage(1, {.source = attacker->ctrl, .ignoreShield = true});
    const double left = hero().HP;
    pass(0.25);
    lost += left - hero().HP;
  }
  return lost;
}
double monstersAtStairs() {
  const auto stairs = engine::findFirst<UO_Stairs>();
  // No monsters come if the floor is crowded, or cleared.
  const auto all = enemies();
  for (std::size_t i = 1; i < all.size(); ++i) all[i]->SetDamage(99999, {.ignoreShield = true});
  hero().Immortal = true;
  hero().object().position(stairs->object().position());
  pass(120);
  return stairs->get<SpawnerByLocation>()->spawnedCount;
}
// The disabled arrow serves only as the source of the damage, and the 1 subtracted at the end is
// this arrow itself. The check in the loop skips containers that were destroyed after the list was
// made.
double fireballs() {
  auto& arrow = engine::createObject("arrow")->add<ArrowController>();
  arrow.setEnabled(false);
  for (const auto& container : engine::findAll<Container>())
    if (container) container->SetDamage(0.01f, false, false, &arrow.object());
  return double(engine::findAll<ArrowController>().size()) - 1;
}
double spheresOfLife() {
  const auto model = engine::resources::find<engine::SceneObject>("Drops/Drop_EatHP");
  double left = 0;
  for (int i = 0; i < 20; ++i) {
    const auto drop = engine::spawn(model, {hero().object().position() + engine::Vec3{3, 0, 0}});
    drop->get<ItemDrop>()->Init(0);
    left += drop->isActive();
  }
  return left;
}
double pushed() {
  const auto victim = enemies().at(0);
  victim->get<AIController>()->staing = 9;
  const engine::Vec2 before = victim->object().position();
  // Pushes from a point one cell off in y. The result is in hundredths, so a quarter of a cell
  // gives 25.
  victim->ctrl->PushMeFromPoint(before + engine::Vec2{0, 1}, 6);
  pass(0.5);
  return 100 * distance(before, engine::Vec2(victim->object().position()));
}
double newSkills() {
  int count = 0;
  for (const auto slot :
       {SkillType::SpeedAttack, SkillType::StrengthSkill, SkillType::SpecialSkill})
    count += !hero().get<PlayerController>()->GetSkill(slot)->skill->IsDefault();
  return count;
}
double experienceAfterBlow() {
  hero().xp_cur = 50;
  hero().SetDamage(20, {.source = enemies().at(0)->ctrl, .ignoreShield = true});
  return hero().xp_cur;
}

}  // namespace

TEST(TowerRules, changeWhatHappensOnFloors) {
  using enum TowerMod::ModTypes;
  const struct {
    Mods rule;
    double (*measure)();
    const char* what;
    double share;  // as in changeWhatFloorsHold
  } cases[] = {
      {DisableInvPause, timeWithOpenBag, "speed of time while the bag is open", 1.1},
      {Darkness, darkness, "floors without a light of their own", 1.1},
      {Ambushes, chanceOfAmbush, "% of the stairs lead into an ambush", 2},
      {Rush, sightOfMonsters, "cells from which monsters notice him", 1.3},
      {AnyMobs, strangers, "monsters from other places", 1.5},
      {RareCamp, chanceOfCamp, "% of the stairs lead to the camp", 0.5},
      {MobsShadows, shadows, "slain monsters that rise again", 1.1},
      {PoisonAttacks, healthLostAfterBlows, "health lost in the pauses of 40 blows", 1.2},
      {MobsOnStairs, monstersAtStairs, "monsters up the stairs in two minutes", 1.1},
      {ContainersExplosion, fireballs, "shots from struck containers", 1.5},
      {NoLifeSpheres, spheresOfLife, "of 20 spheres of life can be taken", 0.5},
      {DisableMonstersPush, pushed, "hundredths of a cell that a push moves", 0.5},
      {RandomSkillsEachFloor, newSkills, "skills that he did not choose", 1.1},
      {RemoveXpWithDamage, experienceAfterBlow, "of 50 experience left after a blow", 0.8}};
  // Returns the mean of three seeds. Each seed starts a new game, because the measures kill
  // monsters, move the hero or change preferences. The rule and the depth are set before the scene
  // is loaded, and two seconds pass before anything is measured.
  const auto sum = [](Mods rule, double (*measure)()) {
    constexpr int seeds = 3;
    double all = 0;
    for (std::uint64_t seed = 1; seed <= seeds; ++seed) {
      engine::Game game({.content = "content", .baked = "baked", .headless = true, .seed = seed});
      playWith(rule);
      FileBasedPrefs::SetInt("curDeep", 12);
      engine::scenes::load("floor_prison");
      game.run(2);
      all += measure();
    }
    return all / seeds;
  };
  for (const auto& [rule, measure, what, share] : cases) {
    const double before = sum(Mods::_none, measure), after = sum(rule, measure);
    print(rule, what, before, after);
    // A share above 1 is a minimum: at 1.3, a mean of 10 must rise above 13. A share below 1 is a
    // maximum: at 0.5, a mean of 20 must fall below 10. If the mean is 0 without the rule, any
    // positive value passes the first check.
    if (share > 1)
      EXPECT_GT(after, before * share) << engine::enumName(rule);
    else
      EXPECT_LT(after, before * share) << engine::enumName(rule);
  }
}

// Compares totals of the same floors with and without each rule.
TEST(TowerRules, changeWhatFloorsHold) {
  const struct {
    Mods rule;
    Measure measure;
    const char* what;
    double share;     // the minimum ratio to floors without the rule; if below 1, the maximum
    int floors = 20;  // more for rare things
  } cases[] = {
      {Mods::MobsMany, monsters<[](const Mob&) { return true; }>, "monsters", 1.1},
      {Mods::LocationsBig, cells, "cells of all rooms", 1.2},
      {Mods::LocationsGiant, cells, "cells of all rooms", 1.5},
      {Mods::UpgradedMobs, monsters<[](const Mob& m) { return m.upper != MobUppers::normal; }>,
       "monsters with a special power", 2},
      {Mods::MobsLvlsUp, levels, "level of the monsters", 1.5},
      {Mods::HeroesCaptains,
       monsters<[](const Mob& m) { return m.upper == MobUppers::HERO_CAPTAIN; }>, "captains", 1.1,
       60},
      {Mods::HeroesTwo, monsters<[](const Mob& m) { return m.mobPriority == MobPriority::hero; }>,
       "champions", 1.2},
      {Mods::TrapsPower, objects<TrapObject>, "traps", 1.5},
      {Mods::RareAltars, altars, "altars outside of hand-made rooms", 0.9, 60},
  };
  // Sets the rule through the adjust hook, with the same seed and depth on both sides of a
  // comparison.
  const auto visit = [](Mods rule, int seed) {
    return FloorVisit(
        {.seed = std::uint64_t(seed), .depth = 12, .adjust = [&](Generation&) { playWith(rule); }});
  };
  double before[std::size(cases)] = {}, after[std::size(cases)] = {};
  // 60 is the largest number of floors in the table. It must grow with the table, or the means
  // below would be divided by more floors than were visited.
  for (int seed = 1; seed <= 60; ++seed) {
    {
      // The block ends the plain visit before a floor with a rule is created, since findAll() is
      // not told which floor to search.
      const FloorVisit plain = visit(Mods::_none, seed);
      for (std::size_t i = 0; i < std::size(cases); ++i)
        if (seed <= cases[i].floors) before[i] += cases[i].measure(plain);
    }
    for (std::size_t i = 0; i < std::size(cases); ++i)
      if (seed <= cases[i].floors) after[i] += cases[i].measure(visit(cases[i].rule, seed));
  }
  for (std::size_t i = 0; i < std::size(cases); ++i) {
    const auto& [rule, measure, what, share, floors] = cases[i];
    // The table shows means per floor, but the check compares totals. Both sides cover the same
    // number of floors, so the ratio is the same.
    print(rule, what, before[i] / floors, after[i] / floors);
    if (share > 1)
      EXPECT_GT(after[i], before[i] * share) << engine::enumName(rule);
    else
      EXPECT_LT(after[i], before[i] * share) << engine::enumName(rule);
  }
}
