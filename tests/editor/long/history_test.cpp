#include "tests/editor/tile_author.h"

using EditorHistory = TileAuthor;

TEST_F(EditorHistory, holdsFiveHundredSteps) { tryHistory(500); }
