#pragma once

#include "engine/core/word_filter.h"

// Knows the swear words of all five languages, whichever the player has chosen.
const engine::WordFilter& profanityFilter();
