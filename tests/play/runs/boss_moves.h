#pragma once

#include "tests/play/runs/boss_cases.h"

// Until the boss fights, also when it waits for whoever strikes first. The hero bears everything.
void provoke(Arena& arena);

// Those that something tells it to begin, by the names of their states.
std::vector<std::string> movesOf(const BossAI& boss);
bool begin(Arena& arena, const std::string& move);

// The longest time, in seconds, that a boss left a hero alone who does not fight back. He stands,
// walks towards it (1) or away from it (-1).
double longestPeace(Arena& arena, double seconds, float towards = 0,
                    const std::function<void()>& eachFrame = {});

// Time passes, also while the perks of a victory wait to be chosen.
void standIdle(engine::Game& game, double seconds);

// The boss dies right behind a move, and its victor stands where he is.
struct Aftermath {
  float harm = 0;   // share of his health that he loses in 10 s
  int carries = 0;  // what sticks in him 5 s later
};
Aftermath dieBehind(const BossCase& c, const std::string& move);
