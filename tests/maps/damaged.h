#pragma once

#include <cstdint>

#include "engine/scene/game.h"

// Plays maps whose text was damaged or written to do harm, one for each seed.
void playDamagedMaps(engine::Game& game, std::uint64_t first, std::uint64_t last);
