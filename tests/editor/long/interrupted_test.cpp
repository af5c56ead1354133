/*
 * Repeats the random session with the seeds 1 to 8, interrupted forty times each.
 */
#include "tests/editor/interrupted_author.h"

#include <gtest/gtest.h>

class ManyMapsInWork : public testing::TestWithParam<unsigned> {};

TEST_P(ManyMapsInWork, outliveTheProgram) { expectNoMapIsLost(GetParam(), 40); }

INSTANTIATE_TEST_SUITE_P(Seeds, ManyMapsInWork, testing::Range(1u, 9u));
