#pragma once

#include <cstdint>

// A hero trades at random with everybody in the camp, while windows are closed, the game ends or is
// killed, and he visits floors. Fails the test if an item, a coin or a gem is lost or duplicated.
void dealAtRandom(std::uint64_t seed, int deeds);
