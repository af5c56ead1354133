#pragma once

#include "engine/core/word_filter.h"

// Knows the swear words of all five languages, whatever the player's language is.
const engine::WordFilter& profanityFilter();
