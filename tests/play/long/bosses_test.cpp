/*
 * Fights each listed boss until it has been beaten and has shown the moves of its animation graph,
 * and checks that it survives a player who only holds the button. Each fight runs in a new game
 * with its own seed, while one Observer per boss gathers moves and rests across all its fights.
 * After each frame, the boss is observed, the hero may be moved to provoke a special move, and a
 * fresh Witness looks for faults.
 */
#include <gtest/gtest.h>

#include <set>

#include "engine/animation/animator.h"
#include "engine/core/time.h"
#include "engine/physics/collider.h"
#include "engine/physics/query.h"
#include "game/monsters/mob.h"
#include "tests/play/player/witness.h"
#include "tests/play/runs/boss_cases.h"

namespace {

engine::GameOptions newGame(int seed) {
  return {.content = "content", .baked = "baked", .headless = true, .seed = std::uint64_t(seed)};
}

// Records what a boss does in a fight.
class Observer {
 public:
  std::set<std::string> moves;
  float longestRest = 0;  // seconds

  void look(const BossAI& boss) {
    const std::string& move = boss.get<engine::Animator>()->state();
    const engine::Vec2 here = boss.object().position();
    // A rest ends with a new animation state or more than 0.05 away from the place where it began.
    // As that place stays fixed meanwhile, slow drifting adds up and counts as movement, too.
    if (move != last_ || distance(here, place_) > 0.05f) {
      restedSince_ = engine::time::now();
      place_ = here;
    }
    longestRest = std::max(longestRest, float(engine::time::now() - restedSince_));
    moves.insert(last_ = move);
  }

 private:
  std::string last_;
  engine::Vec2 place_;
  double restedSince_ = engine::time::now();
};

// Returns all moves that only this boss has.
std::set<std::string> movesOf(const BossAI& boss) {
  std::set<std::string> all;
  for (const engine::AnimatorState& state :
       boss.get<engine::Animator>()->graph->layers.at(0).states)
    all.insert(state.name);
  return all;
}

// Moves behind the boss, while it attacks or at any time. Some have a special move against that.
void slipBehind(const Arena& arena, bool atAnyTime) {
  const engine::SceneObject& boss = arena.boss->object();
  const auto hero = arena.player.hero();
  // Acts on every 45th frame at most, and only from within 3 cells, so the boss has time to react
  // between two slips.
  if ((arena.boss->staing != 0 && !atAnyTime) || !hero || engine::time::frameNumber() % 45 != 0 ||
      distance(hero->object().position(), boss.position()) > 3)
    return;
  // A boss at (0, 0) that faces (1, 0) gets the hero at (-1.6, 0), unless an obstacle lies
  // between.
  const engine::Vec2 behind = engine::Vec2(boss.position()) - boss.forward() * 1.6f;
  if (!arena.boss->ObstacleToTarget(behind, true)) hero->object().position(behind);
}

// Some bosses retreat if the hero has not avoided their attack.
void holdGround(const Arena& arena) {
  const engine::SceneObject& boss = arena.boss->object();
  const auto hero = arena.player.hero();
  if (arena.boss->staing != 0 || !hero) return;
  // There is no pause between frames here, so the hero is put back in front of the boss for as
  // long as staing is 0.
  const engine::Vec2 before = engine::Vec2(boss.position()) + boss.forward() * 1.3f;
  if (engine::physics::inCircle(before, 0.5f, arena.boss->obstaclesLayer).empty() &&
      !arena.boss->ObstacleToTarget(before, true))
    hero->object().position(before);
}

// Far enough for the longest moves, with a wall behind the hero.
void stepAway(const Arena& arena) {
  const engine::Vec2 here = arena.boss->object().position();
  const auto hero = arena.player.hero();
  if (arena.boss->staing == 0 || !hero || engine::time::frameNumber() % 120 != 0) return;
  // Tries 24 directions with 3 distances each and takes the first spot that has no wall within 0.5
  // but one within 1.3, and is not cut off from the boss. If there is none, the hero stays where
  // he is.
  for (int degrees = 0; degrees < 360; degrees += 15)
    for (const float cells : {4.2f, 5.f, 6.f}) {
      const engine::Vec2 there = here + engine::Vec2{cells, 0}.turned(float(degrees));
      const auto walls = [&](float within) {
        return !engine::physics::inCircle(there, within, arena.boss->obstaclesLayer).empty();
      };
      if (!walls(0.5f) && walls(1.3f) && !arena.boss->ObstacleToTarget(there, true))
        return hero->object().position(there);
    }
}

// Provokes special moves in one of four ways.
void provoke(const Arena& arena, int method) {
  // The caller passes the fight's number modulo 4 from fight 2 on: fight 2 holds the ground, 3
  // steps away, 4 slips behind during attacks, and 5 does so at any time.
  if (method < 2) return slipBehind(arena, method == 1);
  method == 2 ? holdGround(arena) : stepAway(arena);
}

std::string missing(const std::set<std::string>& wanted, const std::set<std::string>& seen) {
  std::string names;
  for (const std::string& one : wanted)
    if (!seen.contains(one)) names += one + " ";
  return names;
}

}  // namespace

// Moves are random, so seeing all can take dozens of fights. After a victory, fights last longer.
TEST(Bosses, areBeatenAndShowAllTheirMoves) {
  for (const BossCase& c : bossCases) {
    SCOPED_TRACE(c.boss);
    Observer observer;
    std::set<std::string> wanted;
    int victories = 0;
    // At first, wanted is empty and nothing is missing, so the condition on victories keeps the
    // loop going. For champions, wanted stays empty, and the first victory ends it.
    for (int fights = 0;
         fights < 100 && (victories < 1 || !missing(wanted, observer.moves).empty()); ++fights) {
      engine::Game game(newGame(fights + 1));
      Arena arena =
          enter(game, c, fights % 2 ? CharacterClasses::ARCHER : CharacterClasses::WARRIOR);
      // Champions share another boss's graph, but never use its second phase.
      const std::string name = c.boss;
      if (!name.starts_with("Hero_") && name != "H_SunMonk") wanted = movesOf(*arena.boss);
      if (victories > 0) {
        arena.player.hero()->HP = arena.player.hero()->hpMax = 2000;
        arena.player.hero()->attackDamage = 12;
      }
      Witness witness;
      arena.fight([&] {
        // The wait before the fight must not count as a rest.
        if (arena.boss->FightStarted) observer.look(*arena.boss);
        if (fights > 1) provoke(arena, fights % 4);
        witness.look(arena.player);
      });
      EXPECT_EQ(witness.faults, std::vector<std::string>{});
      victories += !arena.boss->_creature->alive;
    }
    EXPECT_GE(victories, 1);
    EXPECT_EQ(missing(wanted, observer.moves), "");
    EXPECT_LT(observer.longestRest, 10);
  }
}

TEST(Bosses, winAgainstAPlayerWhoOnlyHoldsTheButton) {
  for (const BossCase& c : bossCases) {
    engine::Game game(newGame(1));
    Arena arena = enter(game, c, CharacterClasses::WARRIOR);
    // He keeps his usual health and damage, unlike the hero in the test above after its first
    // victory.
    arena.player.style = styles::masher;
    arena.fight([] {});
    EXPECT_TRUE(arena.boss->_creature->alive) << c.boss;
  }
}
