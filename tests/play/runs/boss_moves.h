#pragma once

#include "tests/play/runs/boss_cases.h"

// Waits until the boss fights, and attacks it if necessary. The hero is invulnerable.
void provoke(Arena& arena);

// The moves that can be started from outside, by the names of their states.
std::vector<std::string> movesOf(const BossAI& boss);
bool begin(Arena& arena, const std::string& move);

// Returns the longest time, in seconds, for which a boss leaves a hero alone who doesn't fight
// back. `towards`: 1 if he walks towards it, -1 if away; 0: he stands.
double longestPeace(Arena& arena, double seconds, float towards = 0,
                    const std::function<void()>& eachFrame = {});

// Lets time pass, even while perks are offered after a victory.
void standIdle(engine::Game& game, double seconds);

// The result of killing a boss right after a move, while the hero stays where he is.
struct Aftermath {
  float harm = 0;   // share of his health lost within 10 s
  int carries = 0;  // number of objects stuck in him after 5 s
};
Aftermath dieBehind(const BossCase& c, const std::string& move);
