/*
 * Starts one seeded Moments run and leaves the checks to expectAllKept.
 */
#include "tests/play/runs/moments.h"

#include <gtest/gtest.h>

TEST(Moments, loseAndDoubleNothing) { Moments{.seed = 3, .rarity = 20}.expectAllKept(); }
