/*
 * Plays one random session with seed 1, interrupted four times.
 */
#include "tests/editor/interrupted_author.h"

#include <gtest/gtest.h>

TEST(MapsInWork, outliveTheProgram) { expectNoMapIsLost(1, 4); }
