#pragma once

#include <cstdint>

// A hero deals at random with all who serve him in the camp, while windows close over his head, the
// program ends or is killed, and he goes on to a floor and comes back. Fails the test when an item,
// a coin or a gem is lost or doubled.
void dealAtRandom(std::uint64_t seed, int deeds);
