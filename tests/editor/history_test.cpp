#include "tests/editor/tireless_author.h"

class EditorHistory : public TirelessAuthor, public testing::WithParamInterface<unsigned> {};

TEST_P(EditorHistory, canBeUndoneAndDoneAgain) { tryHistory(40, GetParam()); }

INSTANTIATE_TEST_SUITE_P(Seeds, EditorHistory, testing::Range(1u, 3u));
