/*
 * Makes a boss perform a chosen move and measures what it does to the hero. provoke() comes first,
 * as it gets the fight going and places the hero; begin() then forces a move through the boss's
 * animator. Both measurements give the hero 100,000 health, so that he survives the blows and each
 * loss can be read.
 */
#include "tests/play/runs/boss_moves.h"

#include "engine/animation/animator.h"
#include "engine/core/time.h"
#include "game/combat/effects/effect_asset.h"
#include "game/monsters/masters/boss_wizard.h"
#include "game/monsters/mob.h"

using engine::AnimatorParameter;
using engine::Vec2;

static constexpr double frameSeconds = 1. / 60;

// Places the hero a few steps in front of the boss, where its projectiles hit him.
static void faceIt(const Arena& arena) {
  // Tries distances from 4 down to 1.5 cells and takes the first without an obstacle, looking half
  // a cell further so that he doesn't stand in a wall. If none is free, he stays where he is.
  const Vec2 here = arena.boss->object().position(), ahead = arena.boss->object().forward();
  for (float cells = 4; cells > 1; cells -= 0.5f)
    if (!arena.boss->ObstacleToTarget(here + ahead * (cells + 0.5f), true))
      return arena.player.hero()->object().position(here + ahead * cells);
}

void provoke(Arena& arena) {
  const auto hero = arena.player.hero();
  hero->Immortal = true;
  // Waits at most 600 frames, and hurts the boss a little at frame 180 if it still hasn't noticed
  // him.
  for (int i = 0; i < 600 && !arena.boss->FightStarted; ++i) {
    if (i == 180) arena.boss->_creature->SetDamage(1, {.source = hero->ctrl});
    arena.game.frame();
  }
  arena.game.run(3);
  faceIt(arena);  // champions only fight heroes whom they see
  arena.game.run(0.5);
}

static const engine::AnimatorGraph& graphOf(const BossAI& boss) {
  return *boss.get<engine::Animator>()->graph;
}

std::vector<std::string> movesOf(const BossAI& boss) {
  std::vector<std::string> moves;
  const auto& graph = graphOf(boss);
  // Only states entered by a trigger count, since begin() can't set parameters of other kinds.
  for (const engine::AnimatorState& state : graph.layers.at(0).states)
    if (std::ranges::any_of(graph.parameters, [&](const AnimatorParameter& one) {
          return one.name == state.on && one.kind == AnimatorParameter::Kind::Trigger;
        }))
      moves.push_back(state.name);
  return moves;
}

bool begin(Arena& arena, const std::string& move) {
  const auto& states = graphOf(*arena.boss).layers.at(0).states;
  // The move must be one of movesOf(), as the result of the search is used unchecked.
  const auto state = std::ranges::find(states, move, &engine::AnimatorState::name);
  const auto animator = arena.boss->get<engine::Animator>();
  if (const auto wizard = arena.boss->get<BossAI_M_DarkWizard>(); wizard && move == "FireRain")
    wizard->lastAttacks[1] = BossAI_M_DarkWizard::AttackTypes::fireArea;  // or no fire falls
  for (int i = 0; i < 300 && animator->state() != move; ++i) {
    // Fired again on each frame, because the boss may be busy with another move.
    animator->trigger(state->on);
    arena.game.frame();
  }
  // A trigger left over would start the move a second time.
  animator->resetTrigger(state->on);
  return animator->state() == move;
}

double longestPeace(Arena& arena, double seconds, float towards,
                    const std::function<void()>& eachFrame) {
  const auto hero = arena.player.hero();
  hero->hpMax = 1e5f;
  hero->Immortal = false;
  Hands hands;
  double longest = 0, peace = 0;
  for (double time = 0; time < seconds; time += frameSeconds) {
    const Vec2 way = arena.boss->object().position() - hero->object().position();
    if (towards != 0) hands.walk(way * towards);
    // Healed before each frame, so that health below the maximum afterwards means a hit in this
    // very frame. Hits after 2 s and 5 s of 8 s give a longest peace of 3 s.
    hero->HP = hero->HP_max();
    if (eachFrame) eachFrame();
    arena.game.frame();
    peace = hero->HP < hero->HP_max() ? 0 : peace + frameSeconds;
    longest = std::max(longest, peace);
  }
  hands.letGo();
  return longest;
}

void standIdle(engine::Game& game, double seconds) {
  for (double left = seconds; left > 0; left -= frameSeconds) {
    // Set on each frame, because the game may stop time again.
    engine::time::scale(1);
    game.frame();
  }
}

Aftermath dieBehind(const BossCase& c, const std::string& move) {
  engine::Game game({.content = "content", .baked = "baked", .headless = true, .seed = 2});
  Arena arena = enter(game, c, CharacterClasses::WARRIOR);
  const auto hero = arena.player.hero();
  const int carried = hero->object().childCount();
  // Without other monsters, the harm can only come from the boss.
  for (const auto& other : engine::findAll<Mob>())
    if (other != arena.boss->_creature) destroy(engine::Ref(&other->object()));
  provoke(arena);
  const float health = hero->hpMax;
  hero->HP = hero->hpMax = 1e5f;
  hero->Immortal = false;
  faceIt(arena);
  const auto animator = arena.boss->get<engine::Animator>();
  if (begin(arena, move))
    for (int i = 0; i < 480 && animator->state() == move; ++i) game.frame();
  game.run(0.3);  // objects on a chain are only thrown now
  arena.boss->_creature->SetDamage(1e6f, {.source = hero->ctrl});
  // Works on a copy, as removing effects changes the list. Effects from before the death must not
  // count as harm.
  for (const auto& effect : std::vector(hero->buffsList)) hero->RemoveEffect(effect);
  // With his usual health back, the harm is a true share: 75 left of 100 gives 0.25.
  hero->HP = hero->hpMax = health;
  standIdle(game, 10);
  Aftermath after{.harm = hero ? 1 - hero->HP / hero->HP_max() : 1};
  standIdle(game, 5);
  if (hero) after.carries = std::max(hero->object().childCount() - carried, 0);
  return after;
}
