/*
 * Runs tryHistory over 500 steps with the seeds 1 to 4.
 */
#include "tests/editor/tireless_author.h"

class EditorHistory : public TirelessAuthor, public testing::WithParamInterface<unsigned> {};

TEST_P(EditorHistory, holdsFiveHundredSteps) { tryHistory(500, GetParam()); }

INSTANTIATE_TEST_SUITE_P(Seeds, EditorHistory, testing::Range(1u, 5u));
