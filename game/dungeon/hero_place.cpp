/*
 * Defines the two ways to create a hero at a position: with a camera flag, or with an index and an
 * optional random offset.
 */
#include "game/dungeon/generation.h"

#include "engine/core/unbuilt.h"

void Generation::CreateCharacter(float x, float y, bool moveCamera) { UNBUILT(); }

void Generation::CreateCharacter(float x, float y, int index, bool useRandomOffset) { UNBUILT(); }
